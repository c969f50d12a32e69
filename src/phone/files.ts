import { share } from './links'
import { isPhone } from './platform'

interface SavedFile {
  name: string
  type: string
  text: string
}

/** Saves a file: a browser downloads it, a phone asks where to put it. */
export async function saveFile({ name, type, text }: SavedFile) {
  if (!isPhone()) {
    const href = URL.createObjectURL(new Blob([text], { type }))
    Object.assign(document.createElement('a'), { href, download: name }).click()
    // The download starts asynchronously.
    setTimeout(() => URL.revokeObjectURL(href), 1000)
    return
  }
  const { Directory, Encoding, Filesystem } = await import('@capacitor/filesystem')
  const file = { path: name, data: text, directory: Directory.Cache, encoding: Encoding.UTF8 }
  const { uri } = await Filesystem.writeFile(file)
  await share({ title: name, files: [uri] })
}
