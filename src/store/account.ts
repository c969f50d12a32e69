import { defineStore } from 'pinia'
import { SignedOutError } from '@/api/errors'
import type { MyChanges } from '@/api/SessionAPI'
import type { Answer, Picture } from '@/records/common'
import type { Me, UserSettings } from '@/records/user'
import { logFailure } from '@/utils/logFailure'
import { EMAIL_SENT, ownChanges, refusalOf, useAuthStore } from './auth'
import { acceptedFields } from './helpers/ownRecord'
import { sendChange } from './helpers/sendChange'
import { unlessMade } from './helpers/unlessMade'

/** Changes to one's own record, which `auth` holds. */
export const useAccountStore = defineStore('account', {
  getters: { auth: () => useAuthStore() },

  actions: {
    /** Saves changes to one's own record; resolves to the record as it now is. */
    async saveAndGet(changes: MyChanges) {
      await this.save(changes)
      return this.auth.user
    },

    /** A phone's keyboard leaves a space behind a name that it suggests, with which a search wouldn't find it. */
    saveName(name: string) {
      return this.saveAndGet({ displayname: name.trim() })
    },

    /** Changes some of one's settings. They are sent whole, so they are read first: other devices change them too. */
    async saveSettings(change: (current: UserSettings) => Partial<UserSettings>) {
      await ownChanges.save(this.auth.ownerId ?? 0, async () => {
        await this.auth.fetchUser({ components: ['me'] })
        const current = this.auth.user?.settings ?? {}
        await this.patch({ settings: { ...current, ...change(current) } })
      })
    },

    /** A new address counts only once its owner has followed the link in the mail: the answer's `ret` is 10 then. */
    saveEmail({ email }: { email: string }) {
      return this.save({ email: email.trim() })
    },

    /** The server has removed one of one's other addresses. */
    dropEmail(email: string) {
      ownChanges.noteChange()
      if (this.auth.user) this.auth.user.emails = this.auth.user.emails?.filter((one) => one.email !== email)
    },

    /** Each text that is sent makes a newsfeed post, so nobody is asked to repeat one that has arrived. */
    async saveAboutMe(text: string) {
      await unlessMade(this.save({ aboutme: text }), async () => this.auth.user?.aboutme?.text === text)
    },

    save(changes: MyChanges): Promise<Answer> {
      return ownChanges.save(this.auth.ownerId ?? 0, () => this.patch(changes))
    },

    patch(changes: MyChanges): Promise<Answer> {
      const id = this.auth.user?.id
      const parts = (['phone', 'aboutme'] as const).filter((part) => part in changes)
      return sendChange(this.sendPatch(changes), {
        apply: ({ ret }) => {
          if (this.auth.user?.id === id)
            Object.assign(this.auth.user!, acceptedFields(changes, ret !== EMAIL_SENT))
        },
        reread: () => this.auth.reread('me', ...parts),
      })
    },

    /** Sends pushes to this phone. Nothing shows it, and the plugin tries again when one's record changes. */
    async savePushes(push: { type: string; subscription: string }) {
      await this.sendPatch({ notifications: { push } })
    },

    async sendPatch(changes: MyChanges): Promise<Answer> {
      const answer = await this.$api.session.save(changes)
      if (answer.ret !== 0 && answer.ret !== EMAIL_SENT) throw refusalOf('PATCH', answer)
      return answer
    },

    /** Marks one's address as no longer bouncing. */
    async unbounce({ id }: { id: number }) {
      await this.change(this.$api.user.unbounce(id), { bouncing: false })
    },

    /** Says whether one wants small tasks. */
    async setTrustLevel(trustlevel: 'Basic' | 'Declined') {
      await this.change(this.$api.user.save({ id: this.auth.user!.id, trustlevel }), { trustlevel })
    },

    async change(request: Promise<unknown>, fields: Partial<Me>) {
      await sendChange(request, {
        apply: () => this.auth.user && Object.assign(this.auth.user, fields),
        reread: () => this.auth.reread('me'),
      })
    },

    /** Shows a picture that was uploaded, unless it was taken as a visitor's because the sign-in had ended. */
    async showPicture(profile: Picture) {
      if (this.auth.user) this.auth.user.profile = profile
      await this.auth.reread('me').catch(logFailure('Picture not fetched'))
      if (!this.auth.user) throw new SignedOutError()
    },
  },
})
