import { computed, reactive } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { session } from './session'

const texts: Record<string, string> = reactive({})

/**
 * What the learner is writing, for a text field. It is there again after a failed request, a new sign-in or a page
 * left too early. Empty it once the text has arrived: then it is forgotten, also when its page is gone.
 */
export function useDraft(key: string) {
  const place = `draft-${session.userBaseInfo && session.userBaseInfo.userId}-${key}`
  texts[place] ??= getStorage<string>(place) ?? ''
  return computed({
    get: () => texts[place]!,
    set(text) {
      texts[place] = text
      if (text)
        setStorage(place, text)
      else
        removeStorage(place)
    },
  })
}
