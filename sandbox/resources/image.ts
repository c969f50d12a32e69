import { Table } from '../data/network'
import { posts, rotations } from '../data/posts'
import { open, refuse, resource, serve, type Call } from '../server/server'
import { stories } from './stories'

interface Image {
  id: number
  type: string
  body: Buffer
  /** How far it has been turned to the left, in degrees. */
  turned: number
}

const LARGEST = 10 * 1024 * 1024

const images = new Table<Image>(() => [])

serve('/pictures/upload/', (id) => {
  const image = images.get(Number(id))
  if (!image?.turned) return image
  const data = `data:${image.type};base64,${image.body.toString('base64')}`
  return {
    type: 'image/svg+xml',
    body: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><image width="100" height="100" transform="rotate(${-image.turned} 50 50)" href="${data}"/></svg>`,
  }
})

async function upload({ body, headers, origin, visitor }: Call) {
  const form = await new Response(new Uint8Array(body), {
    headers: { 'Content-Type': headers['content-type']! },
  }).formData()
  const photo = form.get('photo')
  if (!(photo instanceof Blob) || !photo.type.startsWith('image/')) refuse("This isn't a photo.")
  if (photo.size > LARGEST) refuse('This photo is too large.')
  if (!form.get('imgtype')) refuse('Missing imgtype')

  const { id } = images.add({
    type: photo.type,
    body: Buffer.from(await photo.arrayBuffer()),
    turned: 0,
  })
  const place = `/pictures/upload/${id}`
  // Somebody's own picture is in use at once; all others wait for the record that they belong to.
  if (form.get('imgtype') === 'User' && visitor?.id === Number(form.get('msgid'))) {
    visitor.profile = { id, url: place, turl: place, ours: true }
  }
  const path = origin + place
  return {
    id,
    path,
    paththumb: path,
    ocr: form.get('ocr') === 'true' ? 'Swap day on Saturday' : null,
    items: form.get('identify') === 'true' ? [{ id: 1, name: 'chair' }] : null,
  }
}

const published = (id: number) =>
  [...posts.all().flatMap(({ attachments }) => attachments), ...stories.all().map(({ photo }) => photo)].find(
    (one) => one?.id === id,
  )

/** The photos of the sample posts and stories are drawn when they are asked for. */
function drawn(id: number) {
  const { path } = published(id) ?? refuse('No such photo')
  return rotations.find((rotation) => rotation.path === path) ?? rotations.add({ path, turned: 0 })
}

function rotate(call: Call) {
  const id = call.number('id')
  // Visitors can turn what they have uploaded for a post that isn't out yet.
  if (!call.visitor && (!images.get(id) || published(id))) refuse('Not logged in', 1)
  const image = images.get(id) ?? drawn(id)
  image.turned = (image.turned + call.number('rotate')) % 360
}

resource('/image', {
  POST: open((call) =>
    call.headers['content-type']?.startsWith('multipart/') ? upload(call) : rotate(call),
  ),
})
