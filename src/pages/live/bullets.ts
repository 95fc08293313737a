import type { LiveComment } from './discussion'
import { onScopeDispose, reactive, ref, shallowReactive } from 'vue'

// Lengths are in layout units, 750 to the layer's width, which a comment crosses in 6 seconds.
const speed = 750 / 6
const gap = 72
const laneCount = 4

/** A comment that comes while this many are waiting takes the place of the one that has waited longest. */
const queueLength = 20

/** In characters, with the name: as much as can be written here. What is longer would keep its lane for minutes. */
const longest = 120

export interface Bullet {
  id: number
  text: string
  lane: number
  width: number
  /** How long the text flies, in seconds. */
  duration: number
}

/** How long a text flies, and for how many milliseconds nothing can follow it in its lane. */
export function flightOf(text: string) {
  const width = 32 * [...text].length + 36
  return { width, duration: (750 + width) / speed, hold: (width + gap) / speed * 1000 }
}

/** Comments that fly over the picture. Only those that come while it is on do. */
export function useBullets() {
  const danmakuOn = ref(false)
  const danmakuItems = shallowReactive<Bullet[]>([])
  const landings = new Map<number, ReturnType<typeof setTimeout>>()
  /** When something can start again in each lane. */
  const laneAvailableAt = Array.from({ length: laneCount }, () => 0)
  const pending: LiveComment[] = []
  let queueTimer: ReturnType<typeof setTimeout> | undefined

  function pickLane(): number | undefined {
    const now = Date.now()
    const free = laneAvailableAt.flatMap((time, lane) => time <= now ? lane : [])
    return free[Math.floor(Math.random() * free.length)]
  }

  function start({ id, user, text }: LiveComment, lane: number) {
    const whole = [...`${user}：${text}`]
    const shown = whole.length > longest ? `${whole.slice(0, longest).join('')}…` : whole.join('')
    const { hold, ...flight } = flightOf(shown)
    danmakuItems.push({ id, text: shown, lane, ...flight })
    laneAvailableAt[lane] = Date.now() + hold
    landings.set(id, setTimeout(() => {
      landings.delete(id)
      danmakuItems.splice(danmakuItems.findIndex(bullet => bullet.id === id), 1)
    }, flight.duration * 1000 + 300))
  }

  function startPending() {
    queueTimer = undefined
    for (let lane = pickLane(); pending.length && lane !== undefined; lane = pickLane())
      start(pending.shift()!, lane)
    schedulePending()
  }

  function schedulePending() {
    if (pending.length)
      queueTimer ??= setTimeout(startPending, Math.max(50, Math.min(...laneAvailableAt) - Date.now()))
  }

  function enqueueDanmaku(comment: LiveComment) {
    if (!danmakuOn.value)
      return
    const lane = pending.length ? undefined : pickLane()
    if (lane !== undefined)
      return start(comment, lane)
    pending.push(comment)
    pending.splice(0, pending.length - queueLength)
    schedulePending()
  }

  function clearDanmaku() {
    clearTimeout(queueTimer)
    queueTimer = undefined
    landings.forEach(clearTimeout)
    landings.clear()
    danmakuItems.length = pending.length = 0
    laneAvailableAt.fill(0)
  }

  function toggleDanmaku() {
    danmakuOn.value = !danmakuOn.value
    clearDanmaku()
  }

  onScopeDispose(clearDanmaku)

  return reactive({ danmakuOn, danmakuItems, enqueueDanmaku, toggleDanmaku, clearDanmaku })
}
