import CapApp_SPM
import Capacitor
import SwiftUI

class AppViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        bridge?.registerPluginInstance(FileTransfer())
        // A swipe from the screen's edge goes back one page.
        webView?.allowsBackForwardNavigationGestures = true
    }
}

struct CapacitorView: UIViewControllerRepresentable {
    func makeUIViewController(context: Context) -> CAPBridgeViewController {
        AppViewController()
    }

    func updateUIViewController(_ controller: CAPBridgeViewController, context: Context) {}
}
