// An at sign after a letter or digit belongs to an email address. Names may hold blanks.
const OPEN_MENTION = /(?:^|[^\p{L}\p{N}])@([^@\n]*)$/u

/** What has been typed of a name, if the text before the caret ends in a mention. */
export const typedName = (beforeCaret: string) => OPEN_MENTION.exec(beforeCaret)?.[1]

export const filterMatch = (name: string, typed: string) => name.toLowerCase().startsWith(typed.toLowerCase())
