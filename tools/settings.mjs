// What a build makes of its settings.
import { createHash } from 'node:crypto'
import process from 'node:process'
import { loadEnv, runnerImport } from 'vite'

/**
 * The settings, and the names of those that only suit the sample servers.
 * @param {string} mode
 * @param {string | false} folder has the files with settings; false heeds the environment alone
 */
export async function readSettings(mode, folder = '.') {
  Object.assign(process.env, loadEnv(mode, folder, 'VITE_'))
  return (await runnerImport('./src/config.ts')).module
}

/** Without its beginning, an address would lead the app to its own site. `/api` means to; phones have only their pictures there. */
export function checkAddresses(settings, isForPhones = Boolean(process.env.FOR_PHONES)) {
  const own = isForPhones ? '/static/' : '/'
  const wrong = Object.entries(settings).find(([name, value]) => /^VITE_.*_(?:URL|ORIGIN|LINK)$/.test(name) && value && !value.includes('://') && !value.startsWith(own))
  if (wrong)
    throw new Error(`${wrong.join('=')} is no address. It has to begin with https://`)
}

/** Names what learners would miss in a build with servers of its own. */
export function tellSamples({ config, samples }, tell = console.warn) {
  if (!config.isSample && samples.length)
    tell(`\nThese settings still have the values of the sample servers; README.md tells what they are for.\n  ${samples.join('\n  ')}\n`)
}

/** Which scripts a page may run: its own and those of the makers whom the settings name, whatever else gets into the page. */
export function writePolicy(html, { courseUrl, wechatSdkUrl, payResultScriptUrl }, isForPhones = Boolean(process.env.FOR_PHONES)) {
  // browsers read the ends of lines so, however Windows has written them
  const inline = [...html.replaceAll('\r\n', '\n').matchAll(/<script>([\s\S]*?)<\/script>/g)].map(([, code]) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`)
  const makers = [wechatSdkUrl, payResultScriptUrl].filter(Boolean).map(url => new URL(url).origin)
  return [
    // the second is an iPhone's name for the app itself; the database is a program of the kind that the third allows
    ['script-src', '\'self\'', 'capacitor://localhost', '\'wasm-unsafe-eval\'', ...inline, ...new Set(makers)],
    // films and live lessons begin workers of their own
    ['worker-src', '\'self\'', 'capacitor://localhost', 'blob:'],
    ['object-src', '\'none\''],
    ['base-uri', '\'none\''],
    // phones load no picture, sound or film by http, and servers name some so. In Safari, a site on this machine would stay empty
    ...isForPhones && courseUrl.startsWith('https:') ? [['upgrade-insecure-requests']] : [],
  ].map(rule => rule.join(' ')).join('; ')
}
