import type { BaseValidation, Validation } from '@vuelidate/core'
import { computed, type Ref } from 'vue'

/** For a form whose fields are validated: feedback shows only once somebody has tried to send it. */
export function useValidation(form: Ref<Validation>) {
  const validationEnabled = computed(() => form.value.$dirty)

  /** The wrapper of each field is found by the path of its data: `data-field="eventEdit.title"`. */
  function validationFocusFirstError(root: HTMLElement) {
    for (const { $propertyPath } of form.value.$errors) {
      const field = root.querySelector(`[data-field="${$propertyPath}"]`)
      if (!field) continue
      field.scrollIntoView({ block: 'center' })
      field.querySelector<HTMLElement>('input, textarea')?.focus({ preventScroll: true })
      return
    }
  }

  return { validationEnabled, validationFocusFirstError }
}

export interface ValidationFieldProps {
  id: string
  /** The field's node in the form's validation. */
  validation: BaseValidation
  /** The form's own `validationEnabled`. */
  validationEnabled?: boolean
  /** What to say when a rule fails, by the rule's name; a function is given the rule's parameters. */
  validationMessages: Record<string, string | ((params: Record<string, unknown>) => string)>
}

/** For a widget that wraps one validated input. */
export function useValidationField(props: ValidationFieldProps) {
  const showing = computed(() => !!props.validationEnabled && props.validation.$dirty)

  return {
    feedbackId: computed(() => `${props.id}-feedback`),
    hasValidationError: computed(() => showing.value && props.validation.$error),
    /** For the control's look: valid, invalid, or null for neither. */
    validationState: computed(() => (showing.value ? !props.validation.$error : null)),
    firstValidationError: computed(() => {
      const [failed] = props.validationEnabled ? props.validation.$silentErrors : []
      if (!failed) return undefined
      const message = props.validationMessages[failed.$validator]
      return typeof message === 'function' ? message(failed.$params as Record<string, unknown>) : message
    }),
  }
}
