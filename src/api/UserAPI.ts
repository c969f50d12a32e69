import { BaseAPI } from './BaseAPI'

export class UserAPI extends BaseAPI {
  /** A known address is refused with its reason, which the dialog shows. */
  signUp(person: { firstname: string; lastname: string; email: string; password: string }) {
    return this.$put<{ id: number }>('/user', person, false)
  }
}
