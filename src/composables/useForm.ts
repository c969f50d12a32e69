import { inject, nextTick, provide, type InjectionKey, type Ref } from 'vue'
import { forgetKeptTexts } from './forgetKeptTexts'
import { useChange } from './useChange'

interface Field {
  element: Readonly<Ref<HTMLElement | null>>
  error: Readonly<Ref<string | undefined>>
  /** The field shows whether it is valid. */
  touched: Ref<boolean>
}

interface FormContext {
  fields: Set<Field>
  busy: Ref<boolean>
  succeeded: Ref<boolean>
  failure: Ref<string>
  /** What a field still looks up. A press right after typing waits for it. */
  lookups: Set<() => Promise<unknown>>
  keepAs?: string
}

export interface FormOptions {
  /** The failure text while a field is invalid, for fields without messages of their own. */
  invalidText?: string
  /** Gives the text for a failure of the action, where `explain` is not enough. */
  describeFailure?: (error: unknown) => string
  /**
   * What the fields say, for a form whose last state counts. If it changes while it is sent and the button is pressed
   * again, that is sent too.
   */
  value?: string | number
  /**
   * Names a form for something new, and what it is about. The device keeps its texts of several lines under that name,
   * until they are sent or `forgetKept` is called.
   */
  keepAs?: string
}

const FORM: InjectionKey<FormContext> = Symbol('form')

/** The state of the form that a field or button stands in. */
export const useParentForm = () => inject(FORM, undefined)

/** Tells the page and the dialog around a form that what was typed there is sent, so that nobody is asked about it. */
export const announceSent = (form?: Element | null) =>
  form?.dispatchEvent(new Event('sent', { bubbles: true }))

/**
 * Enter in a field sends a short form. In one with a longer text, people press it to go on, and what can't be undone is
 * only done by its button.
 */
export function blockEnterInLongForm(event: KeyboardEvent) {
  if (!(event.target instanceof HTMLInputElement)) return
  const controls = [...(event.target.form?.elements ?? [])]
  if (controls.some((control) => control.matches('textarea, .btn-danger'))) event.preventDefault()
}

function focusFirst(fields: Field[]) {
  // Fields register as they are mounted, which needn't be their order on the page.
  const [first] = fields
    .flatMap(({ element }) => element.value ?? [])
    .sort((a, b) => (a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1))
  const control = first?.querySelector<HTMLElement>('input, textarea, select, [contenteditable]')
  const target = control ?? first?.querySelector('button')
  target?.focus({ preventScroll: true })
  first?.scrollIntoView({ block: 'center' })
}

/** Makes a component the form of all fields below it. Screens use it through `ValidatingForm` or `AppModal`. */
export function useForm(action: () => unknown, options: FormOptions = {}) {
  const fields = new Set<Field>()
  const lookups: FormContext['lookups'] = new Set()
  const { busy, saved: succeeded, failure, run } = useChange(options)
  /** What the fields said when the button was pressed while the action ran. */
  let pressedWith: FormOptions['value']
  provide(FORM, { fields, busy, succeeded, failure, lookups, keepAs: options.keepAs })

  const forgetKept = (rest?: string) => options.keepAs && forgetKeptTexts(options.keepAs, rest)

  /** Shows what is wrong, focuses the first invalid field, and returns whether all are valid. */
  function validate(): boolean {
    for (const { touched } of fields) touched.value = true
    const invalid = [...fields].filter(({ error }) => error.value !== undefined)
    failure.value = invalid.length ? (options.invalidText ?? '') : ''
    succeeded.value = false
    focusFirst(invalid)
    return !invalid.length
  }

  /** Waits until the fields know what was typed. */
  async function settle() {
    await Promise.all([...lookups].map((finished) => finished()))
    // A value that has only just changed reaches its field with the next render.
    await nextTick()
  }

  /** Validates, runs the action unless it is running already, and resolves to whether it succeeded. */
  async function submit(): Promise<boolean> {
    await settle()
    if (busy.value) pressedWith = options.value
    if (busy.value || !validate()) return false
    let sent
    do {
      pressedWith = sent = options.value
      await run(action)
      // What was typed after the press isn't meant to be sent yet.
    } while (pressedWith !== sent && pressedWith === options.value && validate())
    // A form that its action has emptied must not show errors for its empty fields, nor one whose action asks for a
    // sign-in first show ticks for what isn't saved.
    if (!failure.value) for (const { touched } of fields) touched.value = false
    if (succeeded.value) forgetKept()
    return succeeded.value
  }

  return { submit, settle, validate, busy, succeeded, failure, forgetKept }
}
