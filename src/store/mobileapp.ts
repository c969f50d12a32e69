import { defineStore } from 'pinia'

interface MobileAppState {
  isiOS: boolean
  /** 2 once the phone has a registration for pushes. */
  pushAccepted: number | null
}

export const useMobileAppStore = defineStore('mobileapp', {
  state: (): MobileAppState => ({ isiOS: false, pushAccepted: null }),

  actions: {
    setisiOS(isiOS: boolean) {
      this.isiOS = isiOS
    },

    setpushAccepted(registrationId: string | null) {
      this.pushAccepted = registrationId ? 2 : null
    },
  },
})
