import { trackEvent } from '@/platform/statistics'

/** What learners do with a player is counted under one name for courses, and under another for albums. */
const names = {
  pause: ['course_audio_paused', 'find_audio_paused'],
  previous: ['coures_audio_playlast', 'find_audio_playlast'],
  next: ['coures_audio_playnext', 'find_audio_playnext'],
  mode: ['course_audio_play_list', 'find_audio_play_list'],
  timer: ['course_radio_timing', 'find_audio_timing'],
} as const

export function countAction(action: keyof typeof names, isAlbum = false) {
  trackEvent(names[action][Number(isAlbum)]!, '1')
}
