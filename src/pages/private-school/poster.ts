/** Draws the certificate and the name as they stand on the screen, in the picture's own size. Gives a data address. */
export async function drawPoster(block: HTMLElement): Promise<string> {
  const picture = block.querySelector('img')!
  const name = block.querySelector('svg')!
  await picture.decode()

  const { left, top, width, height } = picture.getBoundingClientRect()
  const scale = Math.max(2, picture.naturalWidth / width)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  const context = canvas.getContext('2d')!
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)

  // from here on, one unit is as long as the name's own
  const column = name.getBoundingClientRect()
  const unit = column.width / name.viewBox.baseVal.width * scale
  context.setTransform(unit, 0, 0, unit, (column.left - left) * scale, (column.top - top) * scale)
  const { fill, fontFamily, fontWeight } = getComputedStyle(name)
  Object.assign(context, { font: `${fontWeight} ${name.getAttribute('font-size')}px ${fontFamily}`, fillStyle: fill, textAlign: 'center', textBaseline: 'middle' })
  for (const character of name.querySelectorAll('text'))
    context.fillText(character.textContent, Number(character.getAttribute('x')), Number(character.getAttribute('y')))
  return canvas.toDataURL('image/jpeg', 0.92)
}
