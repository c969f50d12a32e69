import { createRouter, createWebHistory, START_LOCATION } from 'vue-router'
import { routes } from 'vue-router/auto-routes'
import { holdPlace } from '@/composables/keepPlace'
import type { LayoutName } from '@/layouts'

declare module 'vue-router' {
  interface RouteMeta {
    /** The frame around the page; pages that name none get `default`. */
    layout?: LayoutName
    /** The page takes all the room below the bar, and does its own scrolling. */
    fillsScreen?: boolean
    /** While nobody is signed in, the login dialog stays open over the page. The console always needs a sign-in. */
    needsLogin?: boolean
    /** Whoever comes by a link has an account, so the login doesn't offer to register one first. */
    forMembers?: boolean
    /** What somebody should know who logs in there. */
    loginHint?: string
  }
}

export const createAppRouter = () =>
  createRouter({
    history: createWebHistory(),
    routes: [{ path: '/', redirect: '/tendrix' }, ...routes],
    scrollBehavior: (to, from, saved) => {
      // The first page begins at the top anyway, and scrolling it would lay it out once more.
      const isThere = from === START_LOCATION || to.path === from.path
      const position = saved ?? (isThere ? undefined : { top: 0 })
      // The page that was left may still have been moving, and must not hold the next one back.
      if (position) holdPlace(null)
      return position
    },
  })
