import { computed, reactive } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { session } from './session'

const texts: Record<string, string> = reactive({})

function read(place: string) {
  return texts[place] ?? getStorage<string>(place) ?? ''
}

function write(place: string, text: string) {
  texts[place] = text
  if (text)
    setStorage(place, text)
  else
    removeStorage(place)
}

/**
 * Keeps what the learner writes in a text field, so that it is still there after a failed request, a new sign-in or
 * closing the page. Other learners do not see it; a guest's text goes to whoever signs in next. Empty the field once
 * the text was sent, even if its page is closed by then: that deletes the draft.
 */
export function useDraft(key: string) {
  const place = () => `draft-${session.userBaseInfo && session.userBaseInfo.userId}-${key}`
  const guestPlace = `draft--${key}`
  return computed({
    get: () => read(place()) || read(guestPlace),
    set(text) {
      write(guestPlace, '')
      write(place(), text)
    },
  })
}
