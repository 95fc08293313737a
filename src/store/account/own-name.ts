import { store } from '@/store'

/** What the learner is called: by the number they signed in with as long as they have no name. */
export function ownName(profile = store.vuex_userInfo || store.userBaseInfo): string {
  const { phone } = store.userBaseInfo || {}
  return (profile && profile.alias) || phone?.replace(/\d{4}(?=\d{4}$)/, '****') || '学员'
}
