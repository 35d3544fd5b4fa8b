import Capacitor
import SwiftUI

class AppViewController: CAPBridgeViewController {
    // A swipe from the screen's edge goes back one page.
    override func capacitorDidLoad() {
        webView?.allowsBackForwardNavigationGestures = true
    }
}

struct CapacitorView: UIViewControllerRepresentable {
    func makeUIViewController(context: Context) -> CAPBridgeViewController {
        AppViewController()
    }

    func updateUIViewController(_ controller: CAPBridgeViewController, context: Context) {}
}
