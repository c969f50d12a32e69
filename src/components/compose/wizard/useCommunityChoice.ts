import { computed } from 'vue'
import { useLoad } from '@/composables/useLoad'
import { useMe } from '@/composables/useMe'
import { useComposeStore } from '@/store/compose'
import { useGroupStore } from '@/store/group'

/** The communities that a post can go to, and whether the chosen one takes posts. */
export function useCommunityChoice() {
  const compose = useComposeStore()
  const groups = useGroupStore()
  const { myGroups } = useMe()

  /** Those near the postcode, then the member's own. */
  const options = computed(() => {
    const names = new Map<number, string>()
    for (const group of [...(compose.postcode?.groupsnear ?? []), ...myGroups.value]) {
      if (group.type === 'Trovana') names.set(group.id, group.namedisplay || group.nameshort)
    }
    return [...names].map(([id, name]) => ({ id, name }))
  })
  const chosen = computed(() => options.value.find(({ id }) => id === compose.group))

  const group = useLoad(
    () => compose.group,
    (id) => groups.fetch({ id }),
    { cached: (id) => (groups.get(id)?.settings ? groups.get(id) : undefined) },
  )
  const closed = computed(() => !!group.data?.settings?.closed)

  // If the community can't be fetched, the server still has the last word when the post is sent.
  const canGoOn = computed(
    () => !!compose.postcode && !!chosen.value && group.status !== 'loading' && !closed.value,
  )

  return { options, chosen, closed, canGoOn }
}
