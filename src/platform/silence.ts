/** Pauses what sounds on a page, or on all of them; one may go on. */
export function silence(pages: ParentNode, except?: EventTarget | null) {
  for (const media of pages.querySelectorAll<HTMLMediaElement>('audio, video')) {
    if (media !== except)
      media.pause()
  }
}

/** Whether it still plays when word comes that it has begun: of two that begin together, only one may silence the other. */
export const isOn = (media: EventTarget | null) => !(media as HTMLMediaElement).paused
