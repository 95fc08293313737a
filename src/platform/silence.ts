/** Pauses what sounds on a page, or on all of them; one may go on. */
export function silence(pages: ParentNode, except?: EventTarget | null) {
  for (const media of pages.querySelectorAll<HTMLMediaElement>('audio, video')) {
    if (media !== except)
      media.pause()
  }
}
