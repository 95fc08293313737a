// Makes the Android and iOS projects, or brings those that stand up to date.
import { execSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import process from 'node:process'
import { loadEnv, runnerImport } from 'vite'
import { drawPhonePictures } from './phone-pictures.mjs'
import { finishAndroid, finishIos, leavePurchasesToApp } from './phone-projects.mjs'

Object.assign(process.env, loadEnv('production', '.', 'VITE_'))
// on a phone the app's own address is no web site: without a setting it looks for the sample servers
process.env.VITE_SITE_URL ??= 'http://localhost:5173'
const { config } = (await runnerImport('./src/config.ts')).module

const run = command => execSync(command, { stdio: 'inherit' })
// the only command that needs a newer Node than all others
const cap = task => run(`npx -y -p node@22 -c "cap ${task}"`)

run('npx vite build --logLevel warn')
leavePurchasesToApp('node_modules/@capgo/native-purchases')

for (const [project, pictures, finish] of [
  ['android', 'android/app/src/main/res', finishAndroid],
  ['ios', 'ios/App/App/Assets.xcassets', finishIos],
]) {
  if (!existsSync(project)) {
    cap(`add ${project}`)
    await drawPhonePictures(pictures)
  }
  finish(project, config)
  cap(`sync ${project}`)
}

process.env.PHONE_MADE = '1'
run('npx vitest run tools')
