import { Capacitor, registerPlugin } from '@capacitor/core'

export type EventValue = string | Record<string, string>

const Statistics = registerPlugin<{ trackEvent: (event: { name: string, value: EventValue }) => Promise<void> }>('Statistics')

/** Counts a named event, if the phone app was built with a statistics module. */
export function trackEvent(name: string, value: EventValue) {
  if (Capacitor.isPluginAvailable('Statistics'))
    Statistics.trackEvent({ name, value }).catch(error => console.warn('event not counted', name, error))
}
