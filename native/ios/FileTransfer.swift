import Capacitor

/// Sends a file inside a form, or fetches one, without its bytes passing through the web view.
public class FileTransfer: CAPInstancePlugin, CAPBridgedPlugin {
    public let identifier = "FileTransfer"
    public let jsName = "FileTransfer"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "upload", returnType: CAPPluginReturnCallback),
        CAPPluginMethod(name: "download", returnType: CAPPluginReturnCallback),
        CAPPluginMethod(name: "abort", returnType: CAPPluginReturnPromise)
    ]

    private lazy var session = URLSession(configuration: .default, delegate: self, delegateQueue: nil)
    /// What servers have answered to uploads so far; only the session's own queue touches it.
    private var bodies: [Int: Data] = [:]

    @objc func upload(_ call: CAPPluginCall) {
        start(call) { request in
            request.httpMethod = "POST"
            return session.uploadTask(with: request, fromFile: try writeForm(of: call))
        }
    }

    @objc func download(_ call: CAPPluginCall) {
        start(call) { session.downloadTask(with: $0) }
    }

    @objc func abort(_ call: CAPPluginCall) {
        session.getAllTasks { tasks in
            tasks.first { $0.taskDescription == call.getString("id") }?.cancel()
        }
        call.resolve()
    }

    private func start(_ call: CAPPluginCall, _ makeTask: (inout URLRequest) throws -> URLSessionTask) {
        do {
            guard let url = URL(string: call.getString("url", "")) else { throw URLError(.badURL) }
            // The app itself ends what takes too long.
            var request = URLRequest(url: url, timeoutInterval: .infinity)
            for (name, value) in call.getObject("headers", [:]) {
                request.setValue(value as? String, forHTTPHeaderField: name)
            }
            let task = try makeTask(&request)
            task.taskDescription = call.callbackId
            call.keepAlive = true
            bridge?.saveCall(call)
            task.resume()
        } catch {
            call.reject(error.localizedDescription)
        }
    }

    private func callOf(_ task: URLSessionTask) -> CAPPluginCall? {
        task.taskDescription.flatMap { bridge?.savedCall(withID: $0) }
    }

    private func fileOf(_ call: CAPPluginCall) -> URL {
        URL(string: call.getString("file", "")) ?? URL(fileURLWithPath: "")
    }

    private func formOf(_ call: CAPPluginCall) -> URL {
        FileManager.default.temporaryDirectory.appendingPathComponent("form-\(call.callbackId ?? "")")
    }

    /// The system streams a body only from a file that holds all of it.
    private func writeForm(of call: CAPPluginCall) throws -> URL {
        let file = try Data(contentsOf: fileOf(call), options: .alwaysMapped)
        let form = formOf(call)
        try Data(call.getString("head", "").utf8).write(to: form)
        let end = try FileHandle(forWritingTo: form)
        defer { try? end.close() }
        try end.seekToEnd()
        try end.write(contentsOf: file)
        try end.write(contentsOf: Data(call.getString("tail", "").utf8))
        return form
    }
}

extension FileTransfer: URLSessionDataDelegate, URLSessionDownloadDelegate {
    public func urlSession(
        _ session: URLSession, task: URLSessionTask,
        didSendBodyData count: Int64, totalBytesSent loaded: Int64, totalBytesExpectedToSend total: Int64
    ) {
        tell(of: task, count, loaded, total)
    }

    public func urlSession(
        _ session: URLSession, downloadTask task: URLSessionDownloadTask,
        didWriteData count: Int64, totalBytesWritten loaded: Int64, totalBytesExpectedToWrite total: Int64
    ) {
        tell(of: task, count, loaded, total)
    }

    private func tell(of task: URLSessionTask, _ count: Int64, _ loaded: Int64, _ total: Int64) {
        let step = total > 0 ? total / 100 + 1 : 1 << 20
        guard loaded / step > (loaded - count) / step || loaded == total else { return }
        callOf(task)?.resolve(["loaded": Int(loaded), "total": Int(total)])
    }

    public func urlSession(_ session: URLSession, dataTask task: URLSessionDataTask, didReceive data: Data) {
        bodies[task.taskIdentifier, default: Data()].append(data)
    }

    public func urlSession(_ session: URLSession, downloadTask task: URLSessionDownloadTask, didFinishDownloadingTo place: URL) {
        guard let call = callOf(task) else { return }
        try? FileManager.default.moveItem(at: place, to: fileOf(call))
    }

    public func urlSession(_ session: URLSession, task: URLSessionTask, didCompleteWithError error: Error?) {
        let body = bodies.removeValue(forKey: task.taskIdentifier) ?? Data()
        guard let call = callOf(task) else { return }
        call.keepAlive = false
        bridge?.releaseCall(call)
        try? FileManager.default.removeItem(at: formOf(call))

        guard let answer = task.response as? HTTPURLResponse, error == nil, FileManager.default.fileExists(atPath: fileOf(call).path) else {
            return call.reject(error?.localizedDescription ?? "no file")
        }
        call.resolve([
            "status": answer.statusCode,
            "type": answer.value(forHTTPHeaderField: "Content-Type") ?? "",
            "disposition": answer.value(forHTTPHeaderField: "Content-Disposition") ?? "",
            "body": String(decoding: body, as: UTF8.self)
        ])
    }
}
