import { watch } from 'vue'
import { useRouter } from 'vue-router'
import { focusStart } from '@/composables/focusStart'

/**
 * After a page change, the keyboard and screen readers go on at the new page, not at the bar above it. A part of the page
 * that already has the focus keeps it.
 */
export function usePageFocus(place: () => HTMLElement | undefined) {
  const { currentRoute } = useRouter()
  let shownPath: string | undefined

  watch(
    [place, () => currentRoute.value.path],
    ([place, path]) => {
      const main = place?.closest('main')
      if (!main || path === shownPath) return
      const isFirst = !shownPath
      shownPath = path
      // By the next frame, the page has its title, and the focus if it takes it itself.
      requestAnimationFrame(() => {
        if (isFirst || main.contains(document.activeElement) || document.activeElement?.closest('.modal'))
          return
        main.ariaLabel = main.querySelector('h1') ? null : document.title
        focusStart(main, { preventScroll: true })
      })
    },
    { flush: 'post' },
  )
}
