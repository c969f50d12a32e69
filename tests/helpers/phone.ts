import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'

const PUSHES = '@havesource/cordova-plugin-push'

interface Call {
  name: string
  options: Record<string, unknown>
}

interface PhonePage {
  phone: { calls: Call[]; listeners: Record<string, (data: object) => void>; unanswered?: string }
  androidBridge: { postMessage: (message: string) => void }
  Capacitor: { fromNative?: (result: object) => void; PluginHeaders: object[] }
  cordova: { callbackFromNative: (...result: unknown[]) => void }
}

/** Runs in the page, and fakes the native side of the bridge. */
function startPhone() {
  const page = window as unknown as PhonePage
  const calls: Call[] = []
  const listeners: PhonePage['phone']['listeners'] = {}

  const steps = { App: ['minimizeApp'], AppLauncher: ['openUrl'], Badge: ['set'], Contacts: ['pickContact'] }
  const contact = {
    name: { display: 'Sam Reed' },
    phones: [{ type: 'mobile', number: '(01632) 960001' }],
    emails: [{ type: 'home', address: 'sam@example.test' }],
  }
  page.Capacitor = {
    PluginHeaders: Object.entries(steps).map(([name, methods]) => ({
      name,
      methods: [{ name: 'addListener' }, ...methods.map((method) => ({ name: method, rtype: 'promise' }))],
    })),
  }
  page.phone = { calls, listeners }
  page.androidBridge = {
    postMessage(message) {
      const { type, callbackId, pluginId, methodName, options, service, action, actionArgs } =
        JSON.parse(message)
      if (type === 'cordova') {
        calls.push({ name: `${service}.${action}`, options: actionArgs[0] })
        if (action === 'init') {
          listeners.push = (data) => page.cordova.callbackFromNative(callbackId, true, 1, [data], true)
        }
        return
      }
      const answer = (data: object, save: boolean) =>
        page.Capacitor.fromNative!({ callbackId, pluginId, methodName, success: true, data, save })
      if (methodName === 'addListener') {
        listeners[options.eventName] = (data) => answer(data, true)
      } else {
        calls.push({ name: `${pluginId}.${methodName}`, options })
        if (methodName === page.phone.unanswered) delete page.phone.unanswered
        else answer(methodName === 'pickContact' ? { contact } : { completed: true }, false)
      }
    },
  }
}

/** The scripts that a phone's web view injects before the app: the bridge and the push plugin. */
function bridge() {
  const library = (path: string) => readFileSync(`node_modules/${path}`, 'utf8')
  const entry = { id: 'push', file: 'push.js', pluginId: PUSHES, clobbers: ['PushNotification'] }
  return [
    `(${startPhone})()`,
    library('@capacitor/android/capacitor/src/main/assets/native-bridge.js'),
    library('@capacitor/core/cordova.js'),
    `cordova.define('cordova/plugin_list', (require, exports, module) => {
      module.exports = [${JSON.stringify(entry)}]
      module.exports.metadata = {}
    })`,
    `cordova.define('push', (require, exports, module) => { ${library(`${PUSHES}/www/push.js`)} })`,
  ].join('\n;\n')
}

/** Runs the page as on an Android phone that the test controls. */
export async function playPhone(page: Page) {
  await page.addInitScript({ content: bridge() })

  return {
    /** The options of the app's calls to a plugin method, such as `Badge.set`. */
    calls: (name: string) =>
      page.evaluate(
        (name) =>
          (window as unknown as PhonePage).phone.calls
            .filter((call) => call.name === name)
            .map(({ options }) => options),
        name,
      ),
    /** The next call to a plugin method, such as `pickContact`, gets no answer. */
    ignoreNext: (method: string) =>
      page.evaluate((method) => ((window as unknown as PhonePage).phone.unanswered = method), method),

    /** Sends a native event to the app: `push`, `appUrlOpen`, `backButton`. */
    async deliver(event: string, data: object) {
      await page.waitForFunction((event) => event in (window as unknown as PhonePage).phone.listeners, event)
      await page.evaluate(
        ({ event, data }) => (window as unknown as PhonePage).phone.listeners[event]!(data),
        { event, data },
      )
    },
  }
}
