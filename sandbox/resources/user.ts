import { isSupport, moderatedBy } from '../groups'
import { enrol, personByEmail } from '../people'
import { open, refuse, resource, type Call } from '../server'

const madeUp = () => Math.random().toString(36).slice(2, 10)

resource('/user', {
  PUT: open((call: Call) => {
    const email = call.text('email')
    const known = personByEmail(email)
    if (known) {
      const { visitor } = call
      // Moderators add people to their groups by address, so they are told whose it is.
      if (visitor && (isSupport(visitor) || moderatedBy(visitor).length)) return { id: known.id }
      refuse('That email address is already in use. Please sign in instead.')
    }
    const name = ['firstname', 'lastname'].flatMap((field) => call.optionalText(field) ?? []).join(' ')
    const password = call.optionalText('password')
    const person = enrol(name || email.split('@')[0], email, { password: password ?? madeUp() })
    return { id: person.id, ...(!password && { password: person.password }) }
  }),
})
