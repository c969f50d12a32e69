// Loads the page that is opened, and the frame around it, beside the rest of the app, which would ask for them only once
// it runs.
import { routes } from 'vue-router/auto-routes'
import { layouts } from './layouts'
import { findPage } from './utils/findPage'

// The app opens on the console.
const page = findPage(routes, location.pathname === '/' ? '/tendrix' : location.pathname)
const layout = page?.meta?.layout ?? 'default'
document.documentElement.dataset.layout = layout

// The app asks for both again, and handles a failure.
const ignore = () => {}
layouts[layout]().catch(ignore)
if (typeof page?.component === 'function') (page.component as () => Promise<unknown>)().catch(ignore)
