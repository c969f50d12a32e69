import { defineStore } from 'pinia'

interface MiscState {
  time: number | null
  values: Record<string, unknown>
}

// How somebody likes the screens stays with the device; everything else goes with the person.
const DISPLAY_CHOICES =
  /^(tendrix|enternewline|enternewlinetx|hidepostmap|chatinfoheader|dashboardShowInfo|tendrixMessagesApprovedSummary|help-.*)$/

/** Small flags and choices by key, and the clock that makes screens work out times again. */
export const useMiscStore = defineStore('misc', {
  state: (): MiscState => ({ time: null, values: {} }),

  getters: {
    get:
      (state) =>
      <Value = unknown>(key: string) =>
        (state.values[key] ?? undefined) as Value | undefined,
  },

  actions: {
    set({ key, value }: { key: string; value: unknown }) {
      this.values[key] = value
    },

    setTime() {
      this.time = Date.now()
    },

    forgetPerson() {
      for (const key of Object.keys(this.values)) {
        if (!DISPLAY_CHOICES.test(key)) delete this.values[key]
      }
    },
  },
})
