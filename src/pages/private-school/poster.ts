/** Draws the certificate and the name as they stand on the screen, in the picture's own size. Gives a data address. */
export async function drawPoster(block: HTMLElement): Promise<string> {
  const picture = block.querySelector('img')!
  const name = block.querySelector('b')!
  await picture.decode()

  const { left, top, width, height } = picture.getBoundingClientRect()
  const scale = Math.max(2, picture.naturalWidth / width)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  const context = canvas.getContext('2d')!
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)

  const { color, fontFamily, fontSize, fontWeight } = getComputedStyle(name)
  Object.assign(context, { font: `${fontWeight} ${Number.parseFloat(fontSize) * scale}px ${fontFamily}`, fillStyle: color, textAlign: 'center', textBaseline: 'middle' })
  for (const { char, box } of charactersOf(name))
    context.fillText(char, (box.left + box.width / 2 - left) * scale, (box.top + box.height / 2 - top) * scale)
  return canvas.toDataURL('image/jpeg', 0.92)
}

/** Each character, and where the browser has set it. */
function* charactersOf({ firstChild }: HTMLElement) {
  const range = document.createRange()
  let end = 0
  for (const char of firstChild?.textContent ?? '') {
    range.setStart(firstChild!, end)
    range.setEnd(firstChild!, end += char.length)
    yield { char, box: range.getBoundingClientRect() }
  }
}
