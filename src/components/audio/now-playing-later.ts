import { defineAsyncComponent } from 'vue'

/** What sounds, for tabs that are there before anything does. Code that gets lost on the way is asked for again. */
export const NowPlaying = defineAsyncComponent({
  loader: () => import('./now-playing.vue'),
  onError: (_, retry) => void setTimeout(retry, 3000),
})
