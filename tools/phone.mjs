// Makes the Android and iOS projects, or brings those that stand up to date.
import { execSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import process from 'node:process'
import { loadEnv } from 'vite'
import { drawPhonePictures } from './phone-pictures.mjs'
import { finishAndroid, finishIos } from './phone-projects.mjs'
import { readSettings, tellSamples } from './settings.mjs'

// on a phone the app's own address is no web site: without a setting it looks for the sample servers
const { VITE_SITE_URL } = loadEnv('production', '.', 'VITE_')
process.env.VITE_SITE_URL = VITE_SITE_URL ?? 'http://localhost:5173'
const { config, samples } = await readSettings('production')
if (!VITE_SITE_URL)
  samples.unshift('VITE_SITE_URL')
// Capacitor's own command reads no .env.local
process.env.VITE_APP_PACKAGE = config.callAppPackage

const run = command => execSync(command, { stdio: 'inherit' })
// the only command that needs a newer Node than all others
const cap = task => run(`npx -y -p node@22 -c "cap ${task}"`)

run('npx patch-package --error-on-fail')
// what the build has to say comes at the end
process.env.FOR_PHONES = '1'
run('npx vite build --logLevel error')

for (const [project, pictures, finish] of [
  ['android', 'android/app/src/main/res', finishAndroid],
  ['ios', 'ios/App/App/Assets.xcassets', finishIos],
]) {
  if (!existsSync(project))
    cap(`add ${project}`)
  // each time, for an earlier run may have broken off here
  await drawPhonePictures(pictures)
  finish(project, config)
  cap(`sync ${project}`)
}

process.env.PHONE_MADE = '1'
run('npx vitest run tools/phone.test.mjs')
tellSamples({ config, samples })
