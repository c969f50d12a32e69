import type { App, ObjectDirective } from 'vue'

declare module 'vue' {
  interface GlobalDirectives {
    vFocus: ObjectDirective<HTMLElement>
  }
}

/** `v-focus` gives its element the focus as soon as it is on the page. */
export function registerFocus(app: App) {
  app.directive('focus', { mounted: (element: HTMLElement) => element.focus() })
}
