/*
 * Looks up one setting by its key and answers with a list that holds its value, or nothing for an
 * unknown key.
 */
import { open, resource } from '../server/server'

const values: Record<string, string> = {
  app_tx_version_android_required: '0.3.100',
  app_tx_version_android_latest: '0.3.104',
  app_tx_version_ios_required: '0.3.100',
  app_tx_version_ios_latest: '0.3.104',
}

resource('/config', {
  GET: open((call) => {
    const value = values[call.text('key')]
    return { values: value ? [{ value }] : [] }
  }),
})
