import { defineStore } from 'pinia'
import { versionOutOfDate } from '@/utils/version'

interface MobileAppState {
  isiOS: boolean
  /** 2 once the phone has a registration for pushes. */
  pushAccepted: number | null
  /** The lowest version that may still be used, and the newest. Empty until the server has told. */
  apprequiredversion: string
  applatestversion: string
}

export const useMobileAppStore = defineStore('mobileapp', {
  state: (): MobileAppState => ({
    isiOS: false,
    pushAccepted: null,
    apprequiredversion: '',
    applatestversion: '',
  }),

  getters: {
    mustUpdate: (state) => versionOutOfDate(state.apprequiredversion),
    canUpdate: (state) => versionOutOfDate(state.applatestversion),
  },

  actions: {
    setisiOS(isiOS: boolean) {
      this.isiOS = isiOS
    },

    setpushAccepted(registrationId: string | null) {
      this.pushAccepted = registrationId ? 2 : null
    },

    async checkForAppUpdate() {
      const key = `app_tx_version_${this.isiOS ? 'ios' : 'android'}`
      this.apprequiredversion = await this.fetchVersion(`${key}_required`)
      this.applatestversion = await this.fetchVersion(`${key}_latest`)
    },

    /** A setting is used only if the server has exactly one value for it. */
    async fetchVersion(key: string) {
      const { values } = await this.$api.config.fetch({ key })
      return (values.length === 1 && values[0]?.value) || ''
    },
  },
})
