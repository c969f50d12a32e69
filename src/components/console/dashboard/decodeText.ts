/** Decodes HTML entities: "&amp;" becomes "&". Tags stay as plain text. */
export const decodeText = (text: string) =>
  new DOMParser().parseFromString(text.replaceAll('<', '&lt;'), 'text/html').body.textContent ?? ''
