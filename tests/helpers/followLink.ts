import type { Page } from '@playwright/test'
import type { App } from 'vue'

/** Opens another page of the app as a link does, without loading the app anew. */
export const followLink = (page: Page, path: string) =>
  page.evaluate((path) => {
    const { __vue_app__: app } = document.querySelector('#app') as Element & { __vue_app__: App }
    return app.config.globalProperties.$router.push(path)
  }, path)
