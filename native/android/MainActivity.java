package com.tandrel.app;

import android.content.Intent;
import android.os.Bundle;
import android.webkit.WebSettings;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        // Android starts an app that it has ended with the link, shortcut or message that once opened it.
        if (savedInstanceState != null) setIntent(new Intent(Intent.ACTION_MAIN));
        registerPlugin(FileTransfer.class);
        registerPlugin(FilmRecorder.class);
        super.onCreate(savedInstanceState);
        EdgeToEdge.enable(this);
        if (getBridge() == null) return;
        // Larger letters than these no longer fit the wheels for dates.
        WebSettings settings = getBridge().getWebView().getSettings();
        settings.setTextZoom(Math.min(settings.getTextZoom(), 150));
    }
}
