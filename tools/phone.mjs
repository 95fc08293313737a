// Makes the Android and iOS projects, or brings those that stand up to date.
import { execSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import process from 'node:process'
import { drawPhonePictures } from './phone-pictures.mjs'

// on a phone the app's own address is no web site: without a setting it looks for the sample servers
const site = process.env.VITE_SITE_URL ?? 'http://localhost:5173'
const run = command => execSync(command, { stdio: 'inherit', env: { ...process.env, VITE_SITE_URL: site } })

function edit(path, changes) {
  let text = readFileSync(path, 'utf8')
  for (const [from, to] of changes) {
    if (!text.includes(from))
      throw new Error(`${path} has changed: it no longer holds ${from}`)
    text = text.replace(from, to)
  }
  writeFileSync(path, text)
}

run('npx vite build --logLevel warn')

if (existsSync('android')) {
  run('npx cap sync android')
}
else {
  run('npx cap add android')
  await drawPhonePictures('android/app/src/main/res')
  edit('android/app/src/main/AndroidManifest.xml', [
    // the session is kept in the app's storage and stays out of backups
    ['android:allowBackup="true"', `android:allowBackup="false"${site.startsWith('http:') ? '\n        android:usesCleartextTraffic="true"' : ''}`],
    ['</activity>', `    <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="redade" />
            </intent-filter>
        </activity>`],
    // a new version is downloaded by the app itself
    ['</manifest>', '    <uses-permission android:name="android.permission.REQUEST_INSTALL_PACKAGES" />\n</manifest>'],
  ])
}

if (existsSync('ios')) {
  run('npx cap sync ios')
}
else {
  run('npx cap add ios')
  await drawPhonePictures('ios/App/App/Assets.xcassets')
  const texts = {
    NSCameraUsageDescription: '用于拍摄头像、作业和认证图片',
    NSPhotoLibraryUsageDescription: '用于选取头像、作业和认证图片',
    NSPhotoLibraryAddUsageDescription: '用于把图片保存到相册',
  }
  edit('ios/App/App/Info.plist', [
    ['<key>LSRequiresIPhoneOS</key>', `<key>CFBundleURLTypes</key>
  <array>
    <dict>
      <key>CFBundleURLSchemes</key>
      <array>
        <string>redade</string>
      </array>
    </dict>
  </array>
  <key>UIBackgroundModes</key>
  <array>
    <string>audio</string>
  </array>
${Object.entries(texts).map(([key, text]) => `  <key>${key}</key>\n  <string>${text}</string>\n`).join('')}  <key>LSRequiresIPhoneOS</key>`],
  ])
}
