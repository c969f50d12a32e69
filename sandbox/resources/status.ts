/*
 * Answers everybody with the same fixed status: no errors, but a warning that comes from `db1`.
 */
import type { PlatformStatus } from '../../src/records/status'
import { open, resource } from '../server/server'

const status: PlatformStatus = {
  error: false,
  warning: true,
  info: {
    app1: { error: false, warning: false },
    db1: { error: false, warning: true, warningtext: 'Security updates are waiting' },
  },
}

resource('/status', { GET: open(() => status) })
