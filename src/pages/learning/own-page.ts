import type { PageTarget } from '@/platform/pages'
import { navigateTo } from '@/platform/pages'
import { trackEvent } from '@/platform/statistics'
import { store } from '@/store'

/** Opens what belongs to the learner, whom a guest has to become first. */
export function openOwn({ to, query }: PageTarget, event: Parameters<typeof trackEvent>) {
  if (!store.token)
    return navigateTo('/pages/login/login')
  trackEvent(...event)
  navigateTo(to, query)
}
