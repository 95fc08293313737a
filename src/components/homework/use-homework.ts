import type { HomeworkIds, HomeworkKind } from './kinds'
import { ref } from 'vue'
import { readIdentifiers } from '@/common/cipher'
import { useLoad } from '@/components/page/use-load'
import { navigateTo, onShow, usePage } from '@/platform/pages'
import { lockPortrait } from '@/platform/screen'
import { store } from '@/store'
import { homeworkKinds } from './kinds'

/** What a homework's page loads first. The school's pages are for learners only: guests are asked to sign in, once. */
export function useHomework<Data>(name: HomeworkKind, ask: (ids: HomeworkIds) => Promise<Data>) {
  const { query } = usePage()
  const ids: HomeworkIds = readIdentifiers(query, ...homeworkKinds[name].ids)
  const isGuest = ref(homeworkKinds[name].isForLearners && !store.token)
  const sheet = useLoad(() => ask(ids), { isImmediate: !isGuest.value })
  const toLogin = () => navigateTo('/pages/login/login')

  if (isGuest.value)
    toLogin()
  onShow(() => {
    lockPortrait()
    if (!isGuest.value || !store.token)
      return
    isGuest.value = false
    sheet.load()
  })

  return { query, ids, isGuest, toLogin, sheet }
}
