import type { ConnectionStatus } from '@capacitor/network'
import { Network } from '@capacitor/network'
import { isPhoneApp } from './device'

export interface NetworkState { isConnected: boolean, type: 'wifi' | 'cellular' | 'none' | 'unknown' }

interface BrowserConnection extends EventTarget { type?: string }
const connection = (globalThis.navigator as { connection?: BrowserConnection } | undefined)?.connection

/** Android calls a network connected only once it has reached the phone's maker through it, and some never let it. */
const readStatus = ({ connectionType: type }: ConnectionStatus): NetworkState => ({ isConnected: type !== 'none', type })

export async function getNetworkState(): Promise<NetworkState> {
  if (isPhoneApp)
    return readStatus(await Network.getStatus())
  // if the browser does not tell the kind of network, assume Wi-Fi
  return { isConnected: navigator.onLine, type: !navigator.onLine ? 'none' : connection?.type === 'cellular' ? 'cellular' : 'wifi' }
}

export function onNetworkChange(run: (state: NetworkState) => void) {
  const tell = async () => run(await getNetworkState())
  // Android's half of the plugin hears nothing while the app is out of sight, where lessons sound on
  if (isPhoneApp)
    Network.addListener('networkStatusChange', status => run(readStatus(status)))
  addEventListener('online', tell)
  addEventListener('offline', () => run({ isConnected: false, type: 'none' }))
  connection?.addEventListener('change', tell)
}
