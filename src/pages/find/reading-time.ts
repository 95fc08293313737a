import type { Id } from '@/common/contents'
import { useDocumentVisibility } from '@vueuse/core'
import { watch } from 'vue'
import { usePage } from '@/platform/pages'
import { countToday } from '@/store/account/coins'

/** Counts towards the day's coins while the learner has the article before them. */
export function useReadingTime(articleId: Id) {
  const { page } = usePage()
  const app = useDocumentVisibility()
  watch(() => page.isVisible && app.value === 'visible', (isSeen, _, onEnd) => {
    const timer = isSeen && countToday('read_article', () => articleId)
    onEnd(() => timer && clearInterval(timer))
  }, { immediate: true })
}
