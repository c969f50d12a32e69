import { defineStore } from 'pinia'

export const useUniqueIdStore = defineStore('uniqueid', {
  state: () => ({ counter: 0 }),

  actions: {
    inc() {
      this.counter++
    },

    /** A number that no earlier call in this run has returned. */
    generate(): number {
      this.inc()
      return this.counter
    },
  },
})
