import type { CapacitorConfig } from '@capacitor/cli'
import process from 'node:process'

export default {
  appId: process.env.VITE_APP_PACKAGE ?? 'io.redade',
  appName: '青穹中医',
  webDir: 'dist',
  // what is handed to plugins holds tokens and order texts
  loggingBehavior: 'none',
  // older ones lack what the app is built with
  android: { minWebViewVersion: 111 },
  // said to whoever has one. An iPhone would show it for every link that it refuses
  server: process.argv.includes('android') ? { errorPath: 'static/old-web-view.html' } : {},
  plugins: {
    // requests leave through the phone's own client, which asks no server for cross-origin leave
    CapacitorHttp: { enabled: true },
    SplashScreen: { launchAutoHide: false, backgroundColor: '#ffffff' },
    StatusBar: { style: 'LIGHT' },
    // the list of downloads holds no secrets, and a phone's cloud need not keep it
    CapacitorSQLite: { iosDatabaseLocation: 'Library/CapacitorDatabase', iosIsEncryption: false, androidIsEncryption: false },
    // the others would bring their makers' code along
    SocialLogin: { providers: { apple: true, google: false, facebook: false, twitter: false }, logLevel: 1 },
  },
} satisfies CapacitorConfig
