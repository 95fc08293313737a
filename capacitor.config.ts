import type { CapacitorConfig } from '@capacitor/cli'

export default {
  appId: 'io.redade',
  appName: '青穹中医',
  webDir: 'dist',
  // what is handed to plugins holds tokens and order texts
  loggingBehavior: 'none',
  plugins: {
    // requests leave through the phone's own client, which asks no server for cross-origin leave
    CapacitorHttp: { enabled: true },
    SplashScreen: { launchAutoHide: false, backgroundColor: '#ffffff' },
    StatusBar: { style: 'LIGHT' },
  },
} satisfies CapacitorConfig
