import type { Os } from './index'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import settings from '../../capacitor.config'

interface Method { name: string, rtype?: 'promise' | 'callback' }
export interface PluginHeader { name: string, methods: Method[] }

const returning = (rtype: string) => rtype === 'none' ? {} : { rtype: rtype as Method['rtype'] }

/** What every plugin has: `Plugin.java`, and `createPluginHeader` in `JSExport.swift`. */
const common: Method[] = [
  { name: 'addListener' },
  { name: 'removeListener' },
  ...['removeAllListeners', 'checkPermissions', 'requestPermissions'].map(name => ({ name, ...returning('promise') })),
]

/** Where each system's plugins say what they are called and what they can do. */
const languages = {
  android: {
    folder: 'android/src/main',
    own: 'node_modules/@capacitor/android/capacitor/src/main/java/com/getcapacitor/plugin',
    plugin: /^@CapacitorPlugin(?:\(\s*name = "(\w+)"|[\s\S]+?\sclass (\w+))/m,
    method: /@PluginMethod(?:\((?:returnType = PluginMethod\.RETURN_(?<rtype>\w+))?\))?\s+(?:@\w+(?:\(.*\))?\s+)*(?:(?:override|public|void|fun)\s+)+(?<name>\w+)/g,
  },
  ios: {
    folder: 'ios',
    own: 'node_modules/@capacitor/ios/Capacitor/Capacitor/Plugins',
    plugin: /let jsName = "(\w+)"/,
    method: /(?:name: "|#selector\()(?<name>\w+)[")], returnType: CAPPluginReturn(?<rtype>\w+)/g,
  },
}

/** The plugins in a phone's project, with just the methods that their native source declares. */
export function readPlugins(os: Os): PluginHeader[] {
  const { folder, own, plugin, method } = languages[os]
  const folders = [own, ...settings[os].includePlugins.map(name => `node_modules/${name}/${folder}`).filter(existsSync)]
  const sources = folders.flatMap(folder => readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(file => /\.(?:java|kt|swift)$/.test(file))
    .map(file => readFileSync(`${folder}/${file}`, 'utf8')))
  return sources.flatMap((source) => {
    const [, id, className] = plugin.exec(source) ?? []
    const methods = [...source.matchAll(method)].map(({ groups }) => ({ name: groups!.name!, ...returning(groups!.rtype?.toLowerCase() ?? 'promise') }))
    return id || className ? [{ name: id ?? className!, methods: [...common, ...methods] }] : []
  })
}
