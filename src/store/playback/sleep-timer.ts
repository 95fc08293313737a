import { countdownText } from '@/common/time'
import { store } from '@/store'

/** The options of the sleep timer: 0 is off, 1 stops after the current track, the others after some time. */
export const sleepTimes = [
  { text: '取消定时', seconds: 0 },
  { text: '播放完当前音频', seconds: 0 },
  { text: '10分钟', seconds: 600 },
  { text: '20分钟', seconds: 1200 },
  { text: '30分钟', seconds: 1800 },
  { text: '60分钟', seconds: 3600 },
  { text: '90分钟', seconds: 5400 },
] as const

export function vuexTimeClick(index: number) {
  const { seconds } = sleepTimes[index]!
  clearTimestamp()
  store.timestampData = { index, time: seconds, date: countdownText(seconds) }
  if (index > 1)
    timestamp()
}

function timestamp() {
  // compute the time left from the clock: a phone may skip ticks while its screen is off
  const end = Date.now() + 1000 * store.timestampData.time
  store.time = setInterval(() => {
    const time = Math.round((end - Date.now()) / 1000)
    store.timestampData = { ...store.timestampData, time, date: countdownText(Math.max(0, time)) }
    // a timer that runs out while nothing plays must not stop later playback
    if (store.paused)
      takeSleep()
  }, 1000)
}

function clearTimestamp() {
  clearInterval(store.time ?? undefined)
  store.time = null
}

/** The time is up: playback must stop, and the timer is shown as off. */
export function takeSleep(): boolean {
  const { index, time } = store.timestampData
  const isOver = index > 1 && time < 0
  if (isOver)
    vuexTimeClick(0)
  return isOver
}
