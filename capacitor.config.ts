/*
 * Wraps the web build in dist-phone as an Android and an iOS app, each including the plugins among
 * the dependencies except the push plugin meant for the other platform.
 */
import type { CapacitorConfig } from '@capacitor/cli'
import { dependencies } from './package.json'

// Android gets data-only pushes: the first plugin shows the notification, with a reply field.
const ANDROID_PUSHES = '@havesource/cordova-plugin-push'
const IOS_PUSHES = '@capacitor/push-notifications'

/**
 * Reads package.json's dependencies only, so a plugin listed under devDependencies reaches neither
 * app.
 */
const allBut = (plugin: string) => Object.keys(dependencies).filter((name) => name !== plugin)

const config: CapacitorConfig = {
  appId: process.env.TENDRIX_APP_ID || 'test.sandbox.tendrix',
  appName: 'Tendrix',
  webDir: 'dist-phone',
  zoomEnabled: true,
  android: { includePlugins: allBut(IOS_PUSHES), minWebViewVersion: 111 },
  ios: { includePlugins: allBut(ANDROID_PUSHES) },
  plugins: {
    PushNotifications: { presentationOptions: ['badge', 'sound', 'alert'] },
    SocialLogin: { providers: { google: true, apple: true, facebook: false, twitter: false } },
  },
}

export default config
