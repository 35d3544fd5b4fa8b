package com.tandrel.app;

import android.app.Activity;
import android.content.ActivityNotFoundException;
import android.content.Intent;
import android.net.Uri;
import android.provider.MediaStore;
import androidx.activity.result.ActivityResult;
import androidx.core.content.FileProvider;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.ActivityCallback;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;

/** Films with the phone's camera app and tells it when to stop. */
@CapacitorPlugin(name = "FilmRecorder")
public class FilmRecorder extends Plugin {

    @PluginMethod
    public void record(PluginCall call) {
        File film = new File(Uri.parse(call.getString("file")).getPath());
        Uri place = FileProvider.getUriForFile(getContext(), getContext().getPackageName() + ".fileprovider", film);
        int maxSeconds = call.getInt("maxSeconds", 0);
        Intent camera = new Intent(MediaStore.ACTION_VIDEO_CAPTURE)
            .putExtra(MediaStore.EXTRA_OUTPUT, place)
            .putExtra(MediaStore.EXTRA_DURATION_LIMIT, maxSeconds)
            .addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION | Intent.FLAG_GRANT_WRITE_URI_PERMISSION);
        try {
            startActivityForResult(call, camera, "receive");
        } catch (ActivityNotFoundException error) {
            call.reject("no camera app");
        }
    }

    @ActivityCallback
    private void receive(PluginCall call, ActivityResult result) {
        if (result.getResultCode() == Activity.RESULT_OK) call.resolve();
        else call.reject("cancelled");
    }
}
