import { expect, type Page } from '@playwright/test'

/** Runs in the page. It finds nothing until the app has set up its database. */
const readSavedState = () =>
  new Promise<string>((resolve) => {
    const opening = indexedDB.open('tendrix')
    opening.onupgradeneeded = () => opening.transaction!.abort()
    opening.onerror = () => resolve('')
    opening.onsuccess = () => {
      const database = opening.result
      if (database.objectStoreNames.contains('state')) {
        const reading = database.transaction('state').objectStore('state').getAll()
        reading.onsuccess = () => resolve(JSON.stringify(reading.result))
      } else resolve('')
      database.close()
    }
  })

export const savedState = (page: Page) => page.evaluate(readSavedState)

/** Waits until the state on the device holds `text`. A restart before that would lose it. */
export const expectSaved = (page: Page, text: string) => expect.poll(() => savedState(page)).toContain(text)
