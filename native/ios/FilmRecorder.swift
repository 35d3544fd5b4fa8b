import AVFoundation
import Capacitor
import UniformTypeIdentifiers

/// Films with the system's camera, small, and tells it when to stop.
public class FilmRecorder: CAPInstancePlugin, CAPBridgedPlugin {
    public let identifier = "FilmRecorder"
    public let jsName = "FilmRecorder"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "record", returnType: CAPPluginReturnPromise)
    ]

    private var call: CAPPluginCall?

    @objc func record(_ call: CAPPluginCall) {
        AVCaptureDevice.requestAccess(for: .video) { isGranted in
            DispatchQueue.main.async {
                guard isGranted, UIImagePickerController.isSourceTypeAvailable(.camera) else {
                    return call.reject("no camera")
                }
                self.call = call
                self.bridge?.viewController?.present(self.camera(maxSeconds: call.getInt("maxSeconds", 0)), animated: true)
            }
        }
    }

    private func camera(maxSeconds: Int) -> UIImagePickerController {
        let camera = UIImagePickerController()
        camera.sourceType = .camera
        camera.mediaTypes = [UTType.movie.identifier]
        camera.videoQuality = .typeMedium
        camera.videoMaximumDuration = TimeInterval(maxSeconds)
        camera.delegate = self
        return camera
    }
}

extension FilmRecorder: UIImagePickerControllerDelegate, UINavigationControllerDelegate {
    public func imagePickerController(
        _ camera: UIImagePickerController,
        didFinishPickingMediaWithInfo info: [UIImagePickerController.InfoKey: Any]
    ) {
        camera.dismiss(animated: true)
        guard let film = info[.mediaURL] as? URL, let place = URL(string: call?.getString("file") ?? "") else {
            call?.reject("no film")
            return
        }
        do {
            try FileManager.default.moveItem(at: film, to: place)
            call?.resolve()
        } catch {
            call?.reject(error.localizedDescription)
        }
    }

    public func imagePickerControllerDidCancel(_ camera: UIImagePickerController) {
        camera.dismiss(animated: true)
        call?.reject("cancelled")
    }
}
