// Builds the app and generates its Android and iOS projects, with the files of phone/ copied over them.
import { cpSync, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { install, root, run } from './tools.js'

install()
const { loadEnv } = await import('vite')
const settings = loadEnv('production', root, 'TENDRIX_')
Object.assign(process.env, settings)

run('npx', 'vite', 'build')
for (const platform of ['android', 'ios']) {
  if (!existsSync(join(root, platform))) run('npx', 'cap', 'add', platform)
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
const google = settings.TENDRIX_GOOGLE_CLIENT_IOS || 'test.sandbox.tendrix'

edit(
  'android/app/build.gradle',
  [/versionCode \d+/, `versionCode ${build}`],
  [/versionName ".*"/, `versionName "${version}"`],
)
// Older systems get no web view that can run the app.
edit('android/variables.gradle', [/minSdkVersion = \d+/, 'minSdkVersion = 24'])
edit('android/app/src/main/AndroidManifest.xml', ['%SITE_HOST%', new URL(site).host])
edit(
  'ios/App/App.xcodeproj/project.pbxproj',
  [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`],
  [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${build};`],
  [/IPHONEOS_DEPLOYMENT_TARGET = .*;/g, 'IPHONEOS_DEPLOYMENT_TARGET = 16.4;'],
)
edit('ios/App/App/Info.plist', ['%GOOGLE_SCHEME%', google.split('.').reverse().join('.')])
edit(
  'ios/App/Podfile',
  ['# Add your Pods here', "pod 'FirebaseMessaging'"],
  [/platform :ios, '.*'/, "platform :ios, '16.4'"],
)
run('npx', 'cap', 'sync')

if (!settings.TENDRIX_API_HOST) {
  console.warn('\nTENDRIX_API_HOST is not set: on a phone, this build finds no server.')
}
