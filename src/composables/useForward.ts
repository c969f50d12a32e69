import { useRoute, useRouter } from 'vue-router'
import { pathInside } from '@/utils/paths'

/** For a page that only forwards. A link to outside the app, or to that page itself, leads home. */
export function useForward() {
  const router = useRouter()
  const { name } = useRoute()

  return (link: string) => {
    const path = pathInside(link)
    return router.replace(path && router.resolve(path).name !== name ? path : '/')
  }
}
