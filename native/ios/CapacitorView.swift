import CapApp_SPM
import Capacitor
import SwiftUI

class AppViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        bridge?.registerPluginInstance(FileTransfer())
        bridge?.registerPluginInstance(FilmRecorder())
        // A swipe from the screen's edge goes back one page.
        webView?.allowsBackForwardNavigationGestures = true
        NotificationCenter.default.addObserver(
            self, selector: #selector(passOnLink), name: .capacitorOpenUniversalLink, object: nil
        )
    }

    /// The chat app answers by a link, which its plugin awaits under a name of its own.
    @objc private func passOnLink(_ notice: Notification) {
        let activity = NSUserActivity(activityType: NSUserActivityTypeBrowsingWeb)
        activity.webpageURL = (notice.object as? [String: Any])?["url"] as? URL
        NotificationCenter.default.post(
            name: Notification.Name("capacitorContinueUserActivity"), object: ["userActivity": activity]
        )
    }
}

struct CapacitorView: UIViewControllerRepresentable {
    func makeUIViewController(context: Context) -> CAPBridgeViewController {
        AppViewController()
    }

    func updateUIViewController(_ controller: CAPBridgeViewController, context: Context) {}
}
