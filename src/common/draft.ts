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
 * What the learner is writing, for a text field. It is there again after a failed request, a new sign-in or a page
 * left too early, and nobody else finds it: only a guest's text is for whoever signs in to send it. Empty it once the
 * text has arrived: then it is forgotten, also when its page is gone.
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
