import type { ShallowRef } from 'vue'
import { onScopeDispose, shallowRef } from 'vue'

/** The window's height above the soft keyboard, as a CSS length, for pages whose input field must stay visible. */
export function followKeyboard(): ShallowRef<string | undefined> {
  const height = shallowRef<string>()
  const view = window.visualViewport
  const measure = () => (height.value = view && view.height < innerHeight - 80 ? `${view.height}px` : undefined)
  view?.addEventListener('resize', measure)
  onScopeDispose(() => view?.removeEventListener('resize', measure))
  return height
}
