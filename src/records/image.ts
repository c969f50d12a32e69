/** An uploaded picture. It shows nowhere until its id is sent with a record. */
export interface UploadedImage {
  id: number
  path: string
  paththumb: string
  /** The text in the picture, where it was asked for. */
  ocr?: string | null
  /** What the picture shows, where it was asked for. */
  items?: unknown[] | null
}

/** What a picture belongs to. Each kind has ids of its own. */
export type ImageKind = 'message' | 'user' | 'communityevent' | 'volunteering' | 'story'
