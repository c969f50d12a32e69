/** A text that was written for markup, as people read it: "&amp;" is "&". Tags stay what they are here: text. */
export const decodeText = (text: string) =>
  new DOMParser().parseFromString(text.replaceAll('<', '&lt;'), 'text/html').body.textContent ?? ''
