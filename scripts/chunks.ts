import { fileURLToPath } from 'node:url'
import type { Rolldown } from 'vite'

const source = fileURLToPath(new URL('../src/', import.meta.url)).replaceAll('\\', '/')

/**
 * What people open most. On a slow line each further file costs half a second, so the code of each comes in one file,
 * without what an earlier one has. All other code is split as the imports have it.
 */
const SCREENS = {
  members: [
    'layouts/default.vue',
    'pages/message/[[id]].vue',
    // Small, and otherwise in the file of the maps, which the text editor doesn't need.
    'utils/addStyleSheet.ts',
  ],
  browse: ['pages/browse/[[term]].vue'],
  console: ['layouts/tendrix.vue'],
  queue: ['pages/tendrix/messages/pending/[[id]].vue'],
  login: ['components/account/login/LoginModal.vue'],
  chats: ['pages/chats/[[id]].vue'],
  people: ['pages/tendrix/members/approved/[[id]].vue'],
  newsfeed: ['pages/chitchat/index.vue'],
  map: ['components/maps/leaflet.ts'],
}

const names = Object.keys(SCREENS) as (keyof typeof SCREENS)[]
type Screen = (typeof names)[number]
type Context = Parameters<Rolldown.CodeSplittingNameFunction>[1]

const modules = new Map<Screen, Set<string>>()

/** The modules of this app that a screen can't be shown without. */
function modulesOf(screen: Screen, context: Context) {
  const known = modules.get(screen)
  if (known) return known
  const found = new Set<string>()
  const add = (id: string) => {
    if (found.has(id) || !id.startsWith(source)) return
    found.add(id)
    context.getModuleInfo(id)?.importedIds.forEach(add)
  }
  SCREENS[screen].forEach((file) => add(source + file))
  modules.set(screen, found)
  return found
}

const group = (name: string, priority: number, belongs: (isIn: (screen: Screen) => boolean) => boolean) => ({
  priority,
  // A page keeps a small file of its own, by which the manifest names it.
  test: (id: string) => !id.startsWith(`${source}pages/`),
  debugName: name,
  name: (id: string, context: Context) =>
    belongs((screen) => modulesOf(screen, context).has(id)) ? name : null,
})

export const groups = [
  // What `preload.ts` needs to find the page, and must be there before all else.
  {
    name: 'preload',
    test: /auto-routes|preload-helper|src[\\/](preload|utils[\\/](fetchFirst|findPage)|layouts[\\/]index)\.ts/,
    priority: 99,
  },
  {
    name: 'app',
    tags: ['$initial' as const],
    test: (id: string) => !/src[\\/]main\.ts|index\.html/.test(id),
    priority: 98,
  },
  group('shared', 97, (isIn) => (isIn('members') || isIn('browse')) && (isIn('console') || isIn('queue'))),
  ...names.map((name, index) => group(name, names.length - index, (isIn) => isIn(name))),
]
