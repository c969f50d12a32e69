import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Context } from '../../src/records/common'
import type { BoundingBox } from '../../src/records/group'
import { signedInBy } from './sessions'
import type { Person } from '../data/people'

/** Answers a request with `ret` and `status` instead of a payload; nothing may have changed by then. */
class Refusal extends Error {
  constructor(
    readonly ret: number,
    status: string,
  ) {
    super(status)
  }
}

export function refuse(status: string, ret = 3): never {
  throw new Refusal(ret, status)
}

export const deny = () => refuse('Permission denied', 2)

type Fields = Record<string, unknown>

/** A request as its handler sees it: the query of a GET, the body of everything else. */
export class Call {
  constructor(
    readonly fields: Fields,
    /** Who is signed in, if anybody. */
    readonly visitor: Person | undefined,
    /** The path parameters, by name. */
    readonly params: Record<string, string>,
    /** Where pictures are found: the address that this request was sent to. */
    readonly origin: string,
    /** The body as it came, for uploads. */
    readonly body: Buffer,
    readonly headers: IncomingMessage['headers'],
  ) {}

  /** Who is signed in. Only handlers marked `open` are called without anybody. */
  get me(): Person {
    return this.visitor ?? refuse('Not logged in', 1)
  }

  has(name: string) {
    return this.fields[name] !== undefined && this.fields[name] !== null
  }

  number(name: string): number {
    return this.optionalNumber(name) ?? refuse(`Missing ${name}`)
  }

  optionalNumber(name: string): number | undefined {
    if (!this.has(name) || this.fields[name] === '') return undefined
    const value = Number(this.fields[name])
    return Number.isFinite(value) ? value : refuse(`${name} must be a number`)
  }

  text(name: string): string {
    return this.optionalText(name) || refuse(`Missing ${name}`)
  }

  optionalText(name: string): string | undefined {
    if (!this.has(name)) return undefined
    const value = this.fields[name]
    return typeof value === 'object' ? refuse(`${name} must be a text`) : String(value)
  }

  flag(name: string): boolean {
    return [true, 1, 'true', '1'].includes(this.fields[name] as string)
  }

  list<Entry = string>(name: string): Entry[] {
    const value = this.fields[name]
    return value && typeof value === 'object' ? (Object.values(value) as Entry[]) : []
  }

  /** The part of the map that is asked for. */
  box(): BoundingBox {
    return {
      swlat: this.number('swlat'),
      swlng: this.number('swlng'),
      nelat: this.number('nelat'),
      nelng: this.number('nelng'),
    }
  }

  /** Of the fields that were sent, those that may be changed. */
  pick(...names: string[]): Fields {
    return Object.fromEntries(
      names.filter((name) => name in this.fields).map((name) => [name, this.fields[name]]),
    )
  }

  /** One page of a list, and where the next begins. */
  page<Entry>(entries: Entry[], size = 20): { entries: Entry[]; context: Context } {
    const start = Number((this.fields.context as { next?: string } | undefined)?.next ?? 0)
    const page = entries.slice(start, start + (this.optionalNumber('limit') ?? size))
    return { entries: page, context: { next: start + page.length } }
  }

  /**
   * The same for a list that loses entries while somebody pages through it, such as a queue. It is sorted by
   * the key, last first.
   */
  pageAfter<Entry>(
    entries: Entry[],
    keyOf: (entry: Entry) => string,
    size = 20,
  ): { entries: Entry[]; context: Context } {
    const context = (this.fields.context ?? {}) as { last?: string }
    const rest = context.last ? entries.filter((entry) => keyOf(entry) < context.last!) : entries
    const page = rest.slice(0, this.optionalNumber('limit') ?? size)
    return { entries: page, context: page.length ? { last: keyOf(page.at(-1)!) } : context }
  }
}

/** An id as a text that sorts like the number, for the keys of `pageAfter`. */
export const idKey = (id: number) => String(id).padStart(12, '0')

type Verb = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
type Handler = ((call: Call) => object | void | Promise<object | void>) & { open?: boolean }

interface Route {
  pattern: RegExp
  handlers: Partial<Record<Verb, Handler>>
}

const routes: Route[] = []

/** Registers the handlers of a path below `/api`; a path parameter is written `:id`. */
export function resource(path: string, handlers: Route['handlers']) {
  const pattern = new RegExp(`^${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`)
  routes.push({ pattern, handlers })
}

/** Marks a handler that serves visitors too. */
export const open = (handler: Handler): Handler => Object.assign(handler, { open: true })

type Page = (
  path: string,
  call: { query: URLSearchParams },
) => { type: string; body: string | Buffer } | undefined
const files: { prefix: string; page: Page }[] = []

/** Answers everything below a path outside `/api`: tiles, pictures. */
export const serve = (prefix: string, page: Page) => files.push({ prefix, page })

/** Parses a query: `name[0]=` makes a list, `name[key]=` a record. */
function readQuery(query: URLSearchParams): Fields {
  const fields: Fields = {}
  for (const [name, value] of query) {
    const [, outer, inner = ''] = name.match(/^(\w+)\[(.*)\]$/) ?? []
    if (outer) ((fields[outer] ??= {}) as Fields)[inner] = value
    else fields[name] = value
  }
  return fields
}

async function readBody(request: IncomingMessage) {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk)
  return Buffer.concat(chunks)
}

const CORS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': 'Authorization, Content-Type, X-HTTP-Method-Override, X-Velmo-PHP-Session',
  'Access-Control-Allow-Methods': 'GET, POST',
}

async function answer(
  request: IncomingMessage,
  url: URL,
  body: Buffer,
): Promise<{ code: number; body: object }> {
  const path = url.pathname.replace(/^\/api/, '')
  const verb = String(request.headers['x-http-method-override'] ?? request.method) as Verb

  for (const { pattern, handlers } of routes) {
    const match = path.match(pattern)
    const handler = handlers[verb]
    if (!match || !handler) continue

    try {
      const isJson = request.headers['content-type']?.includes('json')
      const fields =
        request.method === 'GET' ? readQuery(url.searchParams) : isJson ? JSON.parse(String(body)) : {}
      const visitor = signedInBy(request.headers)
      if (!visitor && !handler.open) refuse('Not logged in', 1)
      const call = new Call(fields, visitor, { ...match.groups }, url.origin, body, request.headers)
      return { code: 200, body: { ret: 0, status: 'Success', ...(await handler(call)) } }
    } catch (error) {
      if (error instanceof Refusal) return { code: 200, body: { ret: error.ret, status: error.message } }
      console.error(`Sandbox: ${verb} ${path}`, error)
      return { code: 500, body: { ret: 500, status: 'The sandbox failed' } }
    }
  }
  return { code: 404, body: { ret: 404, status: `No ${verb} ${path}` } }
}

export async function handle(request: IncomingMessage, response: ServerResponse, next: () => void) {
  const url = new URL(`http://${request.headers.host}${request.url}`)
  const file = files.find(({ prefix }) => url.pathname.startsWith(prefix))
  const page = file?.page(url.pathname.slice(file.prefix.length), { query: url.searchParams })
  if (page) {
    response.writeHead(200, { 'Content-Type': page.type, 'Cache-Control': 'max-age=3600', ...CORS })
    response.end(page.body)
    return
  }
  if (!url.pathname.startsWith('/api/')) return next()

  if (request.method === 'OPTIONS') {
    response.writeHead(204, CORS).end()
    return
  }
  // A client that leaves in the middle of its request gets no answer.
  const sent = await readBody(request).catch(() => undefined)
  if (!sent) return
  const { code, body } = await answer(request, url, sent)
  response.writeHead(code, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store', ...CORS })
  response.end(JSON.stringify(body))
}
