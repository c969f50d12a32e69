import { defineStore } from 'pinia'

interface ComposeState {
  /** A photo is on its way: what would send it has to wait. */
  uploading: boolean
}

export const useComposeStore = defineStore('compose', {
  state: (): ComposeState => ({ uploading: false }),

  // An upload ends with the app.
  saved: () => ({}),

  actions: {
    setUploading(uploading: boolean) {
      this.uploading = uploading
    },
  },
})
