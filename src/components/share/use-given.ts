import { computed, ref, watch } from 'vue'
import { isCode, ReplyCode } from '@/common/reply'
import { useLoad } from '@/components/page/use-load'
import { takeBackToasts } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { isAnswered } from '@/store/sales/settling'

/** Why the server hands something out no more. Empty where it was not reached, broke down, or only asks who it is. */
function reasonOf(failure: unknown): string {
  if (!(failure instanceof HttpFailure) || !isAnswered(failure))
    return ''
  const { code, msg } = failure.data
  return code !== ReplyCode.appKeyVoid && !isCode(ReplyCode.sessionEnded, code) ? msg || '' : ''
}

/** What a friend is given, until they have taken it or the server says that it is gone. */
export function useGiven<Data>(ask: () => Promise<Data>) {
  const given = useLoad(ask)
  const isTaken = ref(false)
  const refusal = ref('')
  const gone = computed(() => isTaken.value ? '' : refusal.value || reasonOf(given.error))
  // the page says it now
  watch(gone, reason => reason && takeBackToasts())

  async function take(receive: () => Promise<unknown>) {
    try {
      await receive()
      isTaken.value = true
    }
    catch (failure) {
      const reason = reasonOf(failure)
      // a wrong code is refused as well, and what was given is still there
      if (reason && reasonOf(await ask().then(() => undefined, error => error)))
        refusal.value = reason
      throw failure
    }
  }

  return { given, isTaken, gone, take }
}
