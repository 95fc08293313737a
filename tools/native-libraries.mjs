/**
 * What Gradle and Xcode fetch for the phone projects: how it is called, its licence, where that can be read, and as what
 * plugins ask for it. What comes along with another is asked for by none.
 * @type {[name: string, identifier: string, place: string, asked?: RegExp][]}
 */
export const nativeLibraries = [
  ['AndroidX', 'Apache-2.0', 'github.com/androidx/androidx', /^androidx\./],
  ['Apache Cordova', 'Apache-2.0', 'github.com/apache/cordova-android', /^org\.apache\.cordova:/],
  ['Gson', 'Apache-2.0', 'github.com/google/gson', /^com\.google\.code\.gson:/],
  ['Ionic Native Libraries', 'MIT', 'github.com/ionic-team', /^io\.ionic\.libs:|\/ionic-team\/ion-ios-/],
  ['Kotlin', 'Apache-2.0', 'github.com/JetBrains/kotlin'],
  ['kotlinx.coroutines', 'Apache-2.0', 'github.com/Kotlin/kotlinx.coroutines', /^org\.jetbrains\.kotlinx:/],
  ['Material Components', 'Apache-2.0', 'github.com/material-components/material-components-android', /^com\.google\.android\.material:/],
  ['OkHttp', 'Apache-2.0', 'github.com/square/okhttp', /^com\.squareup\.okhttp3:/],
  ['Okio', 'Apache-2.0', 'github.com/square/okio'],
  ['OpenSSL', 'Apache-2.0', 'github.com/openssl/openssl'],
  ['SDWebImage', 'MIT', 'github.com/SDWebImage/SDWebImage', /\/SDWebImage$/],
  ['SQLCipher', 'BSD-3-Clause', 'github.com/sqlcipher/sqlcipher', /^net\.zetetic:|\/SQLCipher\.swift$/],
  ['Tink', 'Apache-2.0', 'github.com/tink-crypto/tink-java'],
  ['WeChat OpenSDK', '微信开放平台的许可', 'open.weixin.qq.com', /^com\.tencent\.mm\.opensdk:|\/WechatOpenSDK$/],
  ['ZIPFoundation', 'MIT', 'github.com/weichsel/ZIPFoundation', /\/ZIPFoundation$/],
]
