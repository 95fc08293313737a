// What browsers of 2021 lack and the app takes for granted. index.html loads this ahead of the app, and only there.
import 'core-js/actual/array/at'
import 'core-js/actual/array/find-last'
import 'core-js/actual/array/find-last-index'
import 'core-js/actual/object/has-own'
import 'core-js/actual/string/at'
import 'core-js/actual/typed-array/at'
import 'wicg-inert'

if (!('reason' in AbortSignal.prototype)) {
  const { abort } = AbortController.prototype
  AbortController.prototype.abort = function (reason = new DOMException('signal is aborted without reason', 'AbortError')) {
    if (!this.signal.aborted)
      Object.assign(this.signal, { reason })
    abort.call(this)
  }
}
AbortSignal.prototype.throwIfAborted ??= function () {
  if (this.aborted)
    throw this.reason
}
AbortSignal.timeout ??= (milliseconds) => {
  const controller = new AbortController()
  setTimeout(() => controller.abort(new DOMException('signal timed out', 'TimeoutError')), milliseconds)
  return controller.signal
}

// listeners that end with a signal
let knowsSignals = false
new EventTarget().addEventListener('', null, Object.defineProperty({}, 'signal', { get: () => void (knowsSignals = true) }))
if (!knowsSignals) {
  const { addEventListener } = EventTarget.prototype
  EventTarget.prototype.addEventListener = function (type, listener, options) {
    // the window's own is called without it
    const target = this ?? window
    addEventListener.call(target, type, listener, options)
    const details = options as AddEventListenerOptions | null | undefined
    details?.signal?.addEventListener('abort', () => target.removeEventListener(type, listener, options))
  }
}

// what stands in for `inert`, and pictures that have not come near the window, hold on to parts of the page that have gone
const addresses = new WeakMap<Element, string>()
new MutationObserver((changes) => {
  const nodes = changes.flatMap(({ addedNodes, removedNodes }) => [...addedNodes, ...removedNodes])
  for (const part of nodes.flatMap(node => node instanceof HTMLElement ? [node, ...node.querySelectorAll<HTMLElement>('[inert], img')] : [])) {
    if (!part.isConnected) {
      part.inert = false
      if (part instanceof HTMLImageElement && !part.complete) {
        addresses.set(part, part.src)
        part.removeAttribute('src')
      }
    }
    // a part may come back
    else if (addresses.has(part) && !part.hasAttribute('src')) {
      part.setAttribute('src', addresses.get(part)!)
    }
  }
}).observe(document, { childList: true, subtree: true })

// the address of a file in memory ends with such an id
crypto.randomUUID ??= () => {
  const address = URL.createObjectURL(new Blob())
  URL.revokeObjectURL(address)
  return address.slice(-36) as ReturnType<Crypto['randomUUID']>
}

// what can be seen of the window: `vh`, which stands in for `dvh`, is higher by the address bar
const measure = () => document.documentElement.style.setProperty('--dvh', `${innerHeight / 100}px`)
addEventListener('resize', measure)
measure()
