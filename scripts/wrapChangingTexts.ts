import type { CompilerOptions } from 'vue/compiler-sfc'

type Transform = NonNullable<CompilerOptions['nodeTransforms']>[number]
type Node = Parameters<Transform>[0]

// The compiler's types of nodes, whose names it keeps to itself.
const ELEMENT = 1
const TEXT = 2
const EXPRESSION = 5
const DIRECTIVE = 7
const PLAIN_ELEMENT = 0

const isText = (node?: Node) => node?.type === TEXT || node?.type === EXPRESSION

/** Also `{{ ' ' }}`, which keeps a space at the end of a line. */
function isBlank(node?: Node) {
  if (node?.type !== EXPRESSION) return node?.type === TEXT && !node.content.trim()
  const { ast } = node.content
  return !!ast && ast.type === 'StringLiteral'
}

const comesAndGoes = (node?: Node) =>
  node?.type === ELEMENT && node.props.some(({ type, name }) => type === DIRECTIVE && /^(if|else)/.test(name))

/**
 * A browser's translation replaces each text by an element, and Vue would go on changing the text that is gone. The
 * content of an element it replaces as a whole, which works. So each text that changes beside other nodes gets an element
 * of its own, and so does one before which Vue may have to insert something.
 */
export const wrapChangingTexts: Transform = (parent) => {
  if (!('children' in parent)) return
  const children = parent.children as Node[]
  if (parent.type === ELEMENT && parent.tagType === PLAIN_ELEMENT && children.every(isText)) return

  for (let start = 0; start < children.length; start++) {
    const isAnchor = comesAndGoes(children[start - 1])
    const length = children.slice(start).findIndex((node) => !isText(node))
    const texts = children.slice(start, length < 0 ? undefined : start + length)
    // Spaces stay outside, so that an element without a text is empty and can be hidden.
    for (; isBlank(texts[0]); start++) texts.shift()
    while (isBlank(texts.at(-1))) texts.pop()
    if (!texts.length || !(isAnchor || texts.some(({ type }) => type === EXPRESSION))) continue
    const span = { type: ELEMENT, tagType: PLAIN_ELEMENT, tag: 'span', ns: 0, props: [], children: texts }
    children.splice(start, texts.length, { ...span, loc: texts[0]!.loc } as unknown as Node)
  }
}
