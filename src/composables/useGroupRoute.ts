import { computed, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useGroupStore, type GroupPage } from '@/store/group'
import { useMe } from './useMe'

/**
 * The community that a page is about, from the end of its address. Opened without one, the page goes on to
 * the community that was last chosen there; a community named in a link wins. Only one's own are remembered.
 */
export function useGroupRoute(page: GroupPage, param = 'id') {
  const route = useRoute()
  const router = useRouter()
  const groups = useGroupStore()
  const { anyGroups, myGroup } = useMe()

  const addressOf = (id: number | null) => `/${page}${id ? `/${id}` : ''}`

  const groupid = computed<number | null>({
    get() {
      const id = parseInt(String((route.params as Record<string, unknown>)[param] ?? ''))
      return id > 0 ? id : null
    },
    set(id) {
      const chosen = id && id > 0 ? id : null
      if (chosen === groupid.value) return
      if (!chosen) groups.forget({ id: page })
      void router.push(addressOf(chosen))
    },
  })

  watch(
    [groupid, anyGroups],
    ([id]) => {
      if (!route.path.startsWith(`/${page}`)) return
      const group = myGroup(id ?? groups.remembered(page))
      if (!group) return
      if (id) groups.remember({ id: page, val: id })
      else void router.replace(addressOf(group.id))
    },
    { immediate: true },
  )

  return { groupid }
}
