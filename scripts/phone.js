// Builds the app and generates its Android and iOS projects, with the files of phone/ copied over them.
import { cpSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { install, root, run } from './tools.js'

install()
const { loadEnv } = await import('vite')
const settings = loadEnv('production', root, 'TENDRIX_')
Object.assign(process.env, settings)

/** Removes the pictures and the activity of the template, in place of which `phone/` has the app's own. */
function removeTemplateFiles(platform) {
  const main = join(root, 'android/app/src/main')
  const folders =
    platform === 'ios'
      ? [join(root, 'ios/App/App/Assets.xcassets/Splash.imageset')]
      : [join(main, 'java'), ...picturesIn(join(main, 'res'))]
  for (const folder of folders) rmSync(folder, { recursive: true })
}

const picturesIn = (folder) =>
  readdirSync(folder)
    .filter((name) => /^(drawable|mipmap)/.test(name))
    .map((name) => join(folder, name))

// Not into `dist/`, which is the build that the site has.
run('npx', 'vite', 'build', '--outDir', 'dist-phone')
for (const platform of ['android', 'ios']) {
  if (!existsSync(join(root, platform))) {
    run('npx', 'cap', 'add', platform)
    removeTemplateFiles(platform)
  }
  cpSync(join(root, 'phone', platform), join(root, platform), { recursive: true })
}

function edit(path, ...changes) {
  const text = changes.reduce(
    (text, [from, to]) => text.replace(from, to),
    readFileSync(join(root, path), 'utf8'),
  )
  writeFileSync(join(root, path), text)
}

const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
const [major, minor, patch] = version.split('.').map(Number)
// The app stores accept an update only with a higher build number.
const build = major * 1_000_000 + minor * 1000 + patch
const site = settings.TENDRIX_SITE || 'https://sandbox.test'
const appId = settings.TENDRIX_APP_ID || 'test.sandbox.tendrix'
const google = settings.TENDRIX_GOOGLE_CLIENT_IOS || appId

edit(
  'android/app/build.gradle',
  // The package of MainActivity, which stays when the app's id changes.
  [/namespace ".*"/, 'namespace "tendrix.phone"'],
  [/applicationId ".*"/, `applicationId "${appId}"`],
  [/versionCode \d+/, `versionCode ${build}`],
  [/versionName ".*"/, `versionName "${version}"`],
)
edit('android/app/src/main/res/values/strings.xml', [
  /(?<=name="(package_name|custom_url_scheme)">)[^<]*/g,
  appId,
])
edit(
  'android/variables.gradle',
  // Older systems get no web view that can run the app.
  [/minSdkVersion = \d+/, 'minSdkVersion = 24'],
  // The Play Store takes no update for an older one.
  [/(?<=(compile|target)SdkVersion = )\d+/g, '36'],
)
// The first version that knows this SDK.
edit('android/build.gradle', [/(?<=com\.android\.tools\.build:gradle:)[\d.]+/, '8.9.1'])
edit('android/app/src/main/AndroidManifest.xml', ['%SITE_HOST%', new URL(site).host])
edit(
  'ios/App/App.xcodeproj/project.pbxproj',
  [/PRODUCT_BUNDLE_IDENTIFIER = .*;/g, `PRODUCT_BUNDLE_IDENTIFIER = ${appId};`],
  [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`],
  [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${build};`],
  [/IPHONEOS_DEPLOYMENT_TARGET = .*;/g, 'IPHONEOS_DEPLOYMENT_TARGET = 16.4;'],
  // Puts the privacy manifest into the app, as a second file like config.xml.
  [/^.*PrivacyInfo.*\n/gm, ''],
  [
    /^.*config\.xml.*\n/gm,
    (line) => line + line.replaceAll('config.xml', 'PrivacyInfo.xcprivacy').replaceAll('2FAD976', '2FAD977'),
  ],
)
edit('ios/App/App/Info.plist', ['%GOOGLE_SCHEME%', google.split('.').reverse().join('.')])
edit(
  'ios/App/Podfile',
  ['# Add your Pods here', "pod 'FirebaseMessaging'"],
  [/platform :ios, '.*'/, "platform :ios, '16.4'"],
)
run('npx', 'cap', 'sync')

// `cap sync` goes on without CocoaPods.
if (!existsSync(join(root, 'ios/App/Pods'))) {
  console.warn("\nThe iOS project can't be built yet: run this again on a Mac with CocoaPods.")
}

if (!settings.TENDRIX_API_HOST) {
  console.warn('\nTENDRIX_API_HOST is not set: on a phone, this build finds no server.')
}
