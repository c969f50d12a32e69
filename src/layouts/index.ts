/** The frames around pages. Each is loaded when a page first needs it. */
export const layouts = {
  tendrix: () => import('./tendrix.vue'),
  default: () => import('./default.vue'),
  empty: () => import('./empty.vue'),
}

export type LayoutName = keyof typeof layouts
