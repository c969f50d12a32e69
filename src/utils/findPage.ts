import type { RouteRecordRaw } from 'vue-router'

function* listPages(routes: readonly RouteRecordRaw[], parent = ''): Generator<[string, RouteRecordRaw]> {
  for (const route of routes) {
    const path = route.path.startsWith('/') ? route.path : `${parent}/${route.path}`.replace(/\/$/, '')
    if (route.component) yield [path, route]
    yield* listPages(route.children ?? [], path)
  }
}

/** Parts of a path such as `/:id(\\d+)?`. */
const PARAMETER = /\/:\w+(\(.*?\))?(\?)?/g

/** The page at an address, without the router. */
export function findPage(routes: readonly RouteRecordRaw[], address: string) {
  const matches = [...listPages(routes)].filter(([path]) => {
    // Only a few pages are left after this, and building a pattern for each of them all takes time.
    if (!address.startsWith(path.split('/:')[0]!)) return false
    const pattern = path.replace(
      PARAMETER,
      (_, inner: string = '([^/]+)', optional = '') => `(/${inner})${optional}`,
    )
    return new RegExp(`^${pattern}/?$`).test(address)
  })
  const fixedLength = (path: string) => path.replace(PARAMETER, '').length
  return matches.sort(([a], [b]) => fixedLength(b) - fixedLength(a))[0]?.[1]
}
