import type { CapacitorConfig } from '@capacitor/cli'

export default {
  appId: 'com.tandrel.app',
  appName: 'Tandrel',
  webDir: 'dist',
  backgroundColor: '#f2f2f2',
  // Each page's viewport says how far.
  zoomEnabled: true,
  plugins: {
    // The server need not know a web view's origin: requests leave through the phone's own network layer.
    CapacitorHttp: { enabled: true },
    // Without an id the phone's own menu shares. What the phones must know besides stands in native/chatApp.yaml.
    CapacitorWechat: { appId: process.env.VITE_CHAT_APP_ID, universalLink: process.env.VITE_CHAT_APP_LINK },
    // The app shows a message that comes while it runs by itself.
    PushNotifications: { presentationOptions: [] },
    // Light text over the theme colour; the pages draw up to the screen's top edge.
    SystemBars: { style: 'DARK', initialViewportFitValueHint: 'cover' },
  },
} satisfies CapacitorConfig
