import { Network } from '@capacitor/network'
import { isPhoneApp } from './device'

export interface NetworkState { isConnected: boolean, type: 'wifi' | 'cellular' | 'none' | 'unknown' }

interface BrowserConnection extends EventTarget { type?: string }
const connection = (globalThis.navigator as { connection?: BrowserConnection } | undefined)?.connection

export async function getNetworkState(): Promise<NetworkState> {
  if (isPhoneApp) {
    const { connected, connectionType } = await Network.getStatus()
    return { isConnected: connected, type: connectionType }
  }
  // if the browser does not tell the kind of network, assume Wi-Fi
  return { isConnected: navigator.onLine, type: !navigator.onLine ? 'none' : connection?.type === 'cellular' ? 'cellular' : 'wifi' }
}

export function onNetworkChange(run: (state: NetworkState) => void) {
  if (isPhoneApp) {
    Network.addListener('networkStatusChange', ({ connected, connectionType }) => run({ isConnected: connected, type: connectionType }))
    return
  }
  const tell = async () => run(await getNetworkState())
  addEventListener('online', tell)
  addEventListener('offline', tell)
  connection?.addEventListener('change', tell)
}
