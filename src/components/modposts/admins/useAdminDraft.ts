import { dequal } from 'dequal/lite'
import { ref, watch } from 'vue'
import { useMe } from '@/composables/useMe'
import type { Admin } from '@/records/admin'
import { useAdminsStore } from '@/store/admins'
import { showToast } from '@/utils/toasts'
import { adminDraftOf, mergeAdminDrafts, type AdminChange, type AdminDraft } from './adminDraft'

/** The draft of a pending mail that colleagues may change, approve or delete meanwhile. */
export function useAdminDraft(admin: () => Admin) {
  const admins = useAdminsStore()
  const { myid } = useMe()

  const draft = ref(adminDraftOf(admin()))
  /** What colleagues have changed since the card was drawn or last saved. */
  const changes = ref<AdminChange[]>([])
  let sent: AdminDraft | undefined

  watch(
    () => adminDraftOf(admin()),
    (theirs, before) => {
      if (dequal(theirs, before) || dequal(theirs, sent)) return
      const result = mergeAdminDrafts(before, draft.value, theirs)
      draft.value = result.merged
      changes.value = result.changes
    },
  )

  function obstacleOf(current?: Admin) {
    if (!current) return 'This ADMIN has been deleted meanwhile.'
    if (!current.pending) return 'This ADMIN has been approved meanwhile.'
    if (current.heldby && current.heldby !== myid.value)
      return 'Another volunteer has held this ADMIN meanwhile.'
  }

  /** Reads the mail again. If it has changed, the card says how, and this resolves to false. */
  async function isUnchanged() {
    const { id } = admin()
    const seen = adminDraftOf(admin())
    await admins.reread()
    const current = admins.get(id)
    const obstacle = obstacleOf(current)
    if (obstacle) showToast({ title: 'That was not done', text: obstacle, variant: 'danger' })
    return !obstacle && dequal(seen, adminDraftOf(current))
  }

  async function save() {
    if (!(await isUnchanged())) return false
    sent = { ...draft.value }
    await admins.edit({ id: admin().id, ...sent, pending: 1 })
    changes.value = []
    return true
  }

  return { draft, changes, isUnchanged, save }
}
