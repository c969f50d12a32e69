/*
 * Gives the path of one icon under the request's origin.
 */
import { open, resource } from '../server/server'

resource('/logo', { GET: open(({ origin }) => ({ logo: { path: `${origin}/icon.svg` } })) })
