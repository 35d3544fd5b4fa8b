package com.tandrel.app;

import android.net.Uri;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.ByteArrayInputStream;
import java.io.ByteArrayOutputStream;
import java.io.File;
import java.io.FileInputStream;
import java.io.FileOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.InterruptedIOException;
import java.io.OutputStream;
import java.net.HttpURLConnection;
import java.net.URL;
import java.nio.charset.StandardCharsets;
import java.util.Iterator;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;

/** Sends a file inside a form, or fetches one, without its bytes passing through the web view. */
@CapacitorPlugin(name = "FileTransfer")
public class FileTransfer extends Plugin {

    private static final int UNKNOWN = -1;

    private interface Work {
        JSObject on(HttpURLConnection connection) throws IOException;
    }

    private final ExecutorService threads = Executors.newCachedThreadPool();
    private final Map<String, HttpURLConnection> running = new ConcurrentHashMap<>();

    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void upload(PluginCall call) {
        start(call, connection -> {
            File file = fileOf(call);
            byte[] head = call.getString("head", "").getBytes(StandardCharsets.UTF_8);
            byte[] tail = call.getString("tail", "").getBytes(StandardCharsets.UTF_8);
            connection.setRequestMethod("POST");
            connection.setDoOutput(true);
            connection.setFixedLengthStreamingMode(head.length + file.length() + tail.length);
            try (InputStream from = new FileInputStream(file); OutputStream to = connection.getOutputStream()) {
                to.write(head);
                copy(from, to, file.length(), call);
                to.write(tail);
            }

            ByteArrayOutputStream body = new ByteArrayOutputStream();
            try (InputStream from = answerOf(connection)) {
                copy(from, body, UNKNOWN, call);
            }
            return new JSObject().put("body", body.toString("UTF-8"));
        });
    }

    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void download(PluginCall call) {
        start(call, connection -> {
            try (InputStream from = answerOf(connection); OutputStream to = new FileOutputStream(fileOf(call))) {
                copy(from, to, connection.getContentLengthLong(), call);
            }
            return new JSObject()
                .put("type", connection.getContentType())
                .put("disposition", connection.getHeaderField("Content-Disposition"));
        });
    }

    @PluginMethod
    public void abort(PluginCall call) {
        HttpURLConnection connection = running.remove(call.getString("id", ""));
        if (connection != null) connection.disconnect();
        call.resolve();
    }

    private void start(PluginCall call, Work work) {
        String id = call.getCallbackId();
        HttpURLConnection connection;
        try {
            connection = (HttpURLConnection) new URL(call.getString("url")).openConnection();
        } catch (IOException | ClassCastException error) {
            call.reject(error.toString());
            return;
        }
        JSObject headers = call.getObject("headers", new JSObject());
        for (Iterator<String> names = headers.keys(); names.hasNext(); ) {
            String name = names.next();
            connection.setRequestProperty(name, headers.getString(name));
        }

        call.setKeepAlive(true);
        running.put(id, connection);
        threads.execute(() -> {
            try {
                JSObject answer = work.on(connection).put("status", connection.getResponseCode());
                call.setKeepAlive(false);
                call.resolve(answer);
            } catch (IOException | RuntimeException error) {
                call.setKeepAlive(false);
                call.reject(error.toString());
            } finally {
                running.remove(id);
                connection.disconnect();
            }
        });
    }

    private void copy(InputStream from, OutputStream to, long total, PluginCall call) throws IOException {
        long step = total > 0 ? total / 100 + 1 : 1 << 20;
        long loaded = 0;
        byte[] piece = new byte[1 << 16];
        for (int count = from.read(piece); count != -1; count = from.read(piece)) {
            if (!running.containsKey(call.getCallbackId())) throw new InterruptedIOException();
            to.write(piece, 0, count);
            loaded += count;
            if (loaded / step > (loaded - count) / step || loaded == total) {
                call.resolve(new JSObject().put("loaded", loaded).put("total", total));
            }
        }
    }

    private static File fileOf(PluginCall call) {
        return new File(Uri.parse(call.getString("file")).getPath());
    }

    /** A refusal has a body too, or none at all. */
    private static InputStream answerOf(HttpURLConnection connection) throws IOException {
        if (connection.getResponseCode() < 400) return connection.getInputStream();
        InputStream refusal = connection.getErrorStream();
        return refusal == null ? new ByteArrayInputStream(new byte[0]) : refusal;
    }
}
