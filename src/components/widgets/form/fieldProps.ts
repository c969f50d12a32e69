import type { Rule } from '@/utils/rules'

/** The props that all fields share. */
export interface FieldProps<Value = string> {
  label?: string
  /** The label is for screen readers only. */
  hideLabel?: boolean
  /** An explanation below the label. */
  help?: string
  /** The message of the first rule that fails is shown. */
  rules?: Rule<Value>[]
  /** Checks the field as soon as it is left, not only when its form is submitted. */
  eager?: boolean
}
