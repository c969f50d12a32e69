import { share } from './links'
import { isPhone } from './platform'

interface SavedFile {
  name: string
  type: string
  text: string
}

const FOLDER = 'saved'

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
  const path = `${FOLDER}/${name}`
  const file = { path, data: text, directory: Directory.Cache, encoding: Encoding.UTF8, recursive: true }
  const { uri } = await Filesystem.writeFile(file)
  await share({ title: name, files: [uri] })
}

/** Deletes the phone's copies of saved files. They can't go at once: the app that got one may still be reading it. */
export async function deleteSavedFiles() {
  if (!isPhone()) return
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  await Filesystem.rmdir({ path: FOLDER, directory: Directory.Cache, recursive: true })
}
