/*
 * Shows teams and lets support change who belongs to them. GET without an id or a name lists just
 * those two fields of each team; with either, it brings one team and the public records of its
 * members. Teams store only the ids of members, and the records are looked up for each answer.
 */
import type { Team } from '../../src/records/team'
import { mustSupport } from '../data/groups'
import { publicRecord } from '../data/members'
import { Table } from '../data/network'
import { people } from '../data/people'
import { open, refuse, resource, type Call } from '../server/server'

type StoredTeam = Omit<Team, 'members'> & { memberids: number[] }

const teams = new Table<StoredTeam>(() => [
  {
    id: 1,
    name: 'Volunteers',
    active: 1,
    memberids: [1, 2, 3, 4, 9],
    description: 'Everybody who keeps the network going.',
  },
  {
    id: 2,
    name: 'Mentors',
    active: 1,
    memberids: [3, 1],
    description: 'Looks after communities that have lost their volunteers.',
    email: 'mentors@sandbox.test',
    wikiurl: 'https://wiki.sandbox.test/Mentors',
  },
  { id: 3, name: 'Leaflets', active: 0, memberids: [4], description: 'Drew posters and leaflets.' },
])

const record = ({ memberids, ...team }: StoredTeam, call: Call): Team => ({
  ...team,
  members: memberids.flatMap((id) => {
    // An id without a person gives an empty list, which `flatMap` drops, so a deleted member
    // disappears from the answer while the id stays stored.
    const person = people.get(id)
    return person ? publicRecord(person, call.origin) : []
  }),
})

resource('/team', {
  GET: open((call) => {
    if (!call.has('id') && !call.has('name')) {
      return { teams: teams.all().map(({ id, name }) => ({ id, name })) }
    }
    const [id, asked] = [call.optionalNumber('id'), call.optionalText('name')]
    const team = teams.find((one) => one.id === id || one.name === asked) ?? refuse('No such team')
    return { team: record(team, call) }
  }),

  PATCH: (call) => {
    mustSupport(call.me)
    const team = teams.get(call.number('id')) ?? refuse('No such team')
    const { id } = people.get(call.number('userid')) ?? refuse('No such member')
    // Taking the id out first means that adding somebody twice doesn't list them twice, but moves
    // them to the end.
    const others = team.memberids.filter((userid) => userid !== id)
    const action = call.text('action')
    if (action !== 'Add' && action !== 'Remove') refuse('Unknown action')
    team.memberids = action === 'Add' ? [...others, id] : others
  },
})
