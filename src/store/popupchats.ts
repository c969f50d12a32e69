import { defineStore } from 'pinia'
import { useMiscStore } from './misc'

/** A chat in a small window beside the page, with the size that somebody has given it. */
export interface PopupChat {
  id: number
  width?: number
  height?: number
  /** It was opened in the console, and shows only there. The others show only on the members' side. */
  tendrix?: boolean
}

export const usePopupChatsStore = defineStore('popupchats', {
  state: () => ({
    list: {} as Record<number, PopupChat>,
    /** Windows that were closed, which open again at their last size. */
    closed: {} as Record<number, PopupChat>,
    /** The chat that was opened or resized last. */
    latest: null as number | null,
  }),

  saved: (state) => state,

  actions: {
    /** Without a size, a chat that has one keeps it. */
    popup({ id, width, height }: Omit<PopupChat, 'tendrix'>) {
      this.list[id] = {
        ...(this.list[id] ?? this.closed[id]),
        id,
        tendrix: !!useMiscStore().get('tendrix'),
        ...(width && { width }),
        ...(height && { height }),
      }
      this.latest = id
    },

    hide({ id }: { id: number }) {
      if (this.list[id]) this.closed[id] = this.list[id]
      delete this.list[id]
    },
  },
})
