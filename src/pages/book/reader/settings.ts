import { computed, reactive, watch } from 'vue'
import { getStorage, setStorage } from '@/platform/storage'

export const fontSizes = { 小: 20, 中: 24, 大: 28 }
export const lineHeights = [1.5, 1.8, 2.1]

export const TurnType = { cover: 0, none: 1, vertical: 2 } as const

export const themes = [
  { id: 1, name: '灰色', paper: '#f7f7f7', ink: '#333333' },
  { id: 2, name: '米色', paper: '#f3ebdb', ink: '#462e0f' },
  { id: 3, name: '绿色', paper: '#e1eae0', ink: '#333333' },
  { id: 4, name: '粉色', paper: '#ede2e3', ink: '#333333' },
  { id: 5, name: '夜间', paper: '#333333', ink: '#afafaf' },
]
const night = 5

/** How the learner likes to read, in every book. */
export const settings = reactive({ fontSize: 20, lineHeight: 1.5, background: 1, turnType: 0 })

for (const key of Object.keys(settings) as (keyof typeof settings)[]) {
  const kept = getStorage(key)
  if (typeof kept === 'number')
    settings[key] = kept
  watch(() => settings[key], value => setStorage(key, value))
}

export const theme = computed(() => themes.find(({ id }) => id === settings.background) ?? themes[0]!)
export const isNight = computed(() => settings.background === night)
