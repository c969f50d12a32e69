import { useHead } from '@unhead/vue'
import type { MaybeRefOrGetter } from 'vue'

export const usePageTitle = (title: MaybeRefOrGetter<string>) => useHead({ title })
