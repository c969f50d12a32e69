import { useSeoMeta } from '@unhead/vue'
import { toValue, type MaybeRefOrGetter } from 'vue'

type Text = MaybeRefOrGetter<string | null | undefined>

/** Sets the page's title, and what a shared link to it shows. */
export function usePageTitle(
  title: MaybeRefOrGetter<string>,
  preview: { description?: Text; image?: Text } = {},
) {
  const description = () => toValue(preview.description) || undefined
  useSeoMeta({
    title,
    description,
    ogTitle: () => toValue(title),
    ogDescription: description,
    ogImage: () => toValue(preview.image) || undefined,
  })
}
