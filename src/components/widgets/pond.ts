// The photo uploader's library, apart so that it loads with the first upload.
import 'filepond/dist/filepond.min.css'
import 'filepond-plugin-image-preview/dist/filepond-plugin-image-preview.min.css'
import { registerPlugin } from 'filepond'
import validateType from 'filepond-plugin-file-validate-type'
import imagePreview from 'filepond-plugin-image-preview'

registerPlugin(validateType, imagePreview)

declare module 'filepond' {
  export interface FilePondOptions {
    imagePreviewFilterItem?: (item: FilePondFile) => boolean
  }
}

export { create, FileStatus } from 'filepond'
