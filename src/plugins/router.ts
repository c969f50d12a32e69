import { createRouter, createWebHistory } from 'vue-router'
import { routes } from 'vue-router/auto-routes'

export type LayoutName = 'default' | 'tendrix' | 'empty'

declare module 'vue-router' {
  interface RouteMeta {
    /** The frame around the page; pages that name none get `default`. */
    layout?: LayoutName
    /** The page takes all the room below the bar, and does its own scrolling. */
    fillsScreen?: boolean
  }
}

export const createAppRouter = () =>
  createRouter({
    history: createWebHistory(),
    routes,
    scrollBehavior: (to, from, saved) => {
      if (saved) return saved
      return to.path === from.path ? undefined : { top: 0 }
    },
  })
