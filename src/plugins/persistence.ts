import type { Pinia } from 'pinia'
import type { Router } from 'vue-router'
import { forgetKeptTexts } from '@/composables/forgetKeptTexts'
import { restored, settleRestored } from '@/store'
import { useAuthStore } from '@/store/auth'
import { useComposeStore } from '@/store/compose'
import { useMiscStore } from '@/store/misc'
import { useReplyStore } from '@/store/reply'
import { followSignIns } from './followSignIns'
import { savedOwner } from './savedOwner'
import { saveStores } from './saveStores'
import { shareWithTabs } from './shareWithTabs'
import { openStorage } from './storage'

/**
 * Restores the stores at the start. From then on `saveStores` saves what changes in them, `followSignIns` decides whose
 * state the device keeps, and `shareWithTabs` brings what one tab has saved to the others.
 */
export function persistStores(pinia: Pinia, router: Router) {
  router.beforeEach(() => restored as Promise<void>)
  const storage = openStorage(() => savedOwner.allows(useAuthStore(pinia).ownerId))
  if (!storage) return settleRestored()

  const saver = saveStores(pinia, storage)
  const restore = async () => {
    const saved = await storage.read()
    // `resetStores` asks these what to keep for the next person, and other tabs send what is new in them.
    const reply = useReplyStore(pinia)
    const compose = useComposeStore(pinia)
    useMiscStore(pinia)
    saver.start(saved)
    followSignIns(pinia, router, saver, storage)
    shareWithTabs(pinia, saver, storage)
    forgetKeptTexts()
    // Whoever comes to this device next must not find what a visitor has written long ago.
    if (useAuthStore(pinia).ownerId) return
    if (reply.replyMessage && !reply.pending()) reply.drop()
    if (Object.keys(compose.messages).length && !compose.isRecent()) compose.forget()
  }
  restore().finally(settleRestored)
}
