/*
 * Builds the app, connects its parts and mounts it. The API client and the stores need each other:
 * the stores are created with the client, while the client reads them through functions that look
 * them up at each call. So the client can be made first, as long as nothing calls those functions
 * before the stores are installed. Mounting comes last, when the plugins and listeners are in
 * place.
 */
import { createHead } from '@unhead/vue/client'
import { createApp, watch } from 'vue'
import App from './App.vue'
import { createApi, provideApi } from './api'
import { noteTransfer, watchConnection } from './api/connection'
import { closeDialogsOnNavigation, watchSecondEntry } from './composables/useCloseOnNavigation'
import { dropStrayTaps } from './composables/doubleTaps'
import { holdPressed } from './composables/holdPressed'
import { keepPlace } from './composables/keepPlace'
import { useMe } from './composables/useMe'
import { catchErrors, openMaintenancePage } from './plugins/errors'
import { registerFocus } from './plugins/focus'
import { handleMissingCode } from './plugins/missingCode'
import { persistStores } from './plugins/persistence'
import { connectPhone } from './plugins/phone'
import { createAppRouter } from './plugins/router'
import { createStore, restored } from './store'
import { useAuthStore } from './store/auth'
import { useMobileAppStore } from './store/mobileapp'
import { setReportedUser } from './utils/telemetry'
import './assets/theme.scss'

const app = createApp(App)
watchSecondEntry()
const router = createAppRouter()

const api = createApi({
  restored,
  user: () => useAuthStore().user,
  // Becomes undefined unless both sides hold, so neither false nor an empty session is passed on.
  sessionId: () => (useMobileAppStore().isiOS && useAuthStore().session) || undefined,
  pushAccepted: () => useMobileAppStore().pushAccepted,
  check: () => useMe().fetchMe(['me'], true),
  signedOut: () => useAuthStore().expire(),
  suspended: () => useMe().suspended.value,
  maintenance: () => openMaintenancePage(router),
  transferred: noteTransfer,
})

const pinia = createStore(api)
app.use(pinia)
provideApi(app, api)
persistStores(pinia, router)
closeDialogsOnNavigation(router)
app.use(router)
app.use(createHead())
catchErrors(app)
handleMissingCode(router)
registerFocus(app)
watchConnection()
dropStrayTaps()
holdPressed()
keepPlace(router)
watch(useMe().myid, setReportedUser)
// Not awaited, so the app is mounted without waiting for the phone.
void connectPhone(router)
app.mount('#app')
