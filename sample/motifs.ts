// What covers show: each thing in a square of 100, in one ink of several strengths and a little white.

/** Draws `count` of the same around a point, the first one upwards. */
const around = (count: number, shape: string, from = 0) => Array.from({ length: count }, (_, index) => `<g transform="rotate(${from + index * 360 / count})">${shape}</g>`).join('')

/** Repeats a shape at each place along a line. */
const at = (places: number[], shape: (place: number, index: number) => string) => places.map(shape).join('')

/**
 * Draws bare lines in the ink colour; without fill="none" each open curve would be closed and
 * filled as a blot. One path string may hold several strokes, each begun by its own M, so a single
 * call gives the bowl three wisps, and the tea and the moxa two each. The strength of .4 is set
 * here for all of them, so a change shows in those three drawings at once.
 */
const smoke = (path: string) => `<path d="${path}" fill="none" stroke="currentColor" stroke-opacity=".4" stroke-width="2.4" stroke-linecap="round"/>`

/**
 * Each value is a piece of SVG without a root element, put together once when the module loads.
 * Shapes that name no fill inherit it, while strokes ask for currentColor, so the surrounding
 * element has to give both the same colour. Later shapes lie over earlier ones, so their order
 * matters. Turns from around() go about 0,0 and need a translated group. Lists picked by index, as
 * in needle, must grow together with their places. In cabinet, index 4 gives column 1 and row 1,
 * so x and y are 16 + 23.5 = 39.5, the darker middle drawer.
 */
export const motifs = {
  bowl: `
    ${smoke('M37 36c-6-6 5-10 0-17M50 32c-6-7 6-12 0-20M63 36c-6-6 5-10 0-17')}
    <path d="M13 47H87C86 67 74 81 62 84H38C26 81 14 67 13 47Z" fill-opacity=".55"/>
    <path d="M37 84H63L61 91H39Z" fill-opacity=".75"/>
    <ellipse cx="50" cy="47" rx="37" ry="7" fill-opacity=".35"/><ellipse cx="50" cy="47.500" rx="31" ry="4.800" fill="#fff" fill-opacity=".6"/>
    <path d="M20 60Q50 72 80 60" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="1.800"/>`,

  tea: `
    ${smoke('M40 27c-5-6 5-9 0-16M53 25c-5-6 5-9 0-16')}
    <path d="M24 42H76C76 62 68 75 58 78H42C32 75 24 62 24 42Z" fill-opacity=".5"/><ellipse cx="50" cy="42" rx="26" ry="5.500" fill="#fff" fill-opacity=".7"/><path d="M36 42Q43 38 50 42Q43 46 36 42Z" fill-opacity=".6"/>
    <g transform="rotate(24 66 36)"><path d="M42 38Q46 27 66 27T90 38Z" fill-opacity=".7"/><path d="M61 27L59 21H73L71 27Z" fill-opacity=".8"/></g>
    <path d="M33 58Q50 65 67 58" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="1.800"/><path d="M14 80H86Q80 91 62 91H38Q20 91 14 80Z" fill-opacity=".65"/>`,

  pot: `
    <path d="M73 45L93 34Q98 32 99.500 36T96 43L75 54Z" fill-opacity=".7"/>
    <path d="M19 58C19 42 31 34 48 34S77 42 77 58S65 80 48 80S19 74 19 58Z" fill-opacity=".55"/>
    <path d="M24 44Q16 42 9 34L5 39Q10 52 19.300 55Q20.500 48 24 44Z" fill-opacity=".55"/>
    <path d="M28 36.500C30 25 66 25 68 36.500Q48 43 28 36.500Z" fill-opacity=".7"/><circle cx="48" cy="24" r="4" fill-opacity=".75"/>
    <path d="M24 53Q48 61 72 53" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="1.800"/>
    <path d="M24 81H72L66 99H30Z" fill-opacity=".75"/><path d="M38 99Q38 88 48 88T58 99Z" fill="#fff" fill-opacity=".6"/><path d="M48 99C40 98 44 93 48 89.500C52 93 56 98 48 99Z" fill="#b9472f" fill-opacity=".8"/>`,

  mortar: `
    <path d="M46 50L66 8Q69 3 74 5T77 13L57 54Z" fill-opacity=".75"/>
    <path d="M20 45H80C80 62 72 74 62 78L67 91H33L38 78C28 74 20 62 20 45Z" fill-opacity=".55"/>
    <path d="M20 45a30 6.500 0 0 0 60 0a30 6.500 0 0 0-23-6.300L52 50L45 47L49 38.600A30 6.500 0 0 0 20 45Z" fill-opacity=".4"/>
    <path d="M25 60Q50 69 75 60M37 79H63" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="1.800"/>`,

  needle: `
    <path d="M16 52H84V88Q84 92 80 92H20Q16 92 16 88Z" fill-opacity=".3"/>
    ${at([28, 39, 50, 61, 72], (x, index) => `<path d="M${x} ${[30, 22, 14, 22, 30][index]}V84" stroke="currentColor" stroke-opacity=".75" stroke-width="1.500"/><path d="M${x} ${[32, 24, 16, 24, 32][index]}v20" stroke="currentColor" stroke-opacity=".8" stroke-width="4" stroke-dasharray="1.800 .6"/><circle cx="${x}" cy="${[28, 20, 12, 20, 28][index]}" r="2.600" fill="none" stroke="currentColor" stroke-opacity=".75" stroke-width="1.400"/>`)}
    <path d="M16 60H84V72H16Z" fill-opacity=".5"/><path d="M16 66H84" stroke="#fff" stroke-opacity=".6" stroke-width="1.400" stroke-dasharray="3 2.500"/>`,

  pillow: `<g transform="translate(8 4) scale(.87)">
    <path d="M24 60Q24 53 32 54Q52 58 72 54Q80 53 80 60V77Q80 84 72 83Q52 79 32 83Q24 84 24 77Z" fill-opacity=".5"/>
    <path d="M24 60Q24 53 32 54L36 54.600V82.400L32 83Q24 84 24 77ZM80 60Q80 53 72 54L68 54.600V82.400L72 83Q80 84 80 77Z" fill-opacity=".4"/>
    <g transform="translate(52 69) scale(.8)" fill="#fff" fill-opacity=".55">${around(6, '<path d="M0-2C-4-5-3-9 0-11C3-9 4-5 0-2Z"/>')}</g>
    <path d="M15 35Q34 36.500 52 39Q60 30 69 25Q74 24 74 28L68 37Q84 38 93 44Q100 50 97 53Q94 55 88 51Q90 56 86 57Q78 58 66 55Q58 56 50 55Q32 57 15 58.500Z" fill-opacity=".62"/>
    <path d="M-8 29Q6 27 17 32V60Q6 65-8 63Z" fill-opacity=".75"/><path d="M13.500 31V61.500" stroke="#fff" stroke-opacity=".5" stroke-width="1.400"/>
    ${at([33, 41.500, 50], x => `<circle cx="${x}" cy="46.500" r="2.800" fill="#fff" fill-opacity=".9"/>`)}</g>`,

  scroll: `
    <path d="M20 24H80V76H20Z" fill="#fff" fill-opacity=".7"/>
    <path d="M71 32V66M62 32V60M53 32V68M44 32V50M35 32V66" stroke="currentColor" stroke-opacity=".5" stroke-width="2.600" stroke-dasharray="4.500 2"/>
    ${at([16, 84], x => `<rect x="${x - 5}" y="20" width="10" height="60" rx="2" fill-opacity=".6"/><rect x="${x - 2.500}" y="11" width="5" height="78" rx="2" fill-opacity=".75"/>`)}`,

  slips: `
    <g transform="rotate(-5 50 50)">${at([0, 1, 2, 3, 4, 5, 6, 7, 8], index => `<rect x="${11 + 9 * index}" y="${12 + [2, 0, 1, 0, 2, 1, 0, 1, 0][index]!}" width="7.600" height="76" rx="1.200" fill-opacity="${index % 2 ? 0.42 : 0.52}"/><path d="M${14.800 + 9 * index} 36V${[60, 62, 52, 62, 46, 62, 58, 62, 40][index]}" stroke="#fff" stroke-opacity=".7" stroke-width="2.200" stroke-dasharray="3.500 2"/>`)}
    <path d="M9 28Q50 31 92 28M9 70Q50 73 92 70" fill="none" stroke="currentColor" stroke-opacity=".85" stroke-width="2.400"/></g>`,

  brush: `
    <path d="M14 22L62 14L74 82L26 90Z" fill="#fff" fill-opacity=".65"/>
    <path d="M57 25L61.500 51M48 26.500L55 67M39 28L43 50M30 29.500L37 70" stroke="currentColor" stroke-opacity=".4" stroke-width="2.600" stroke-dasharray="4.500 2"/>
    <path d="M91 10L95 13L62 62L57 58.500Z" fill-opacity=".6"/><path d="M57 58.500L62 62C60 70 54 75 47 80C48 71 51 64 57 58.500Z" fill-opacity=".85"/>`,

  tongue: `
    <path d="M27 22Q33 10 43 15Q50 19 57 15Q67 10 73 22C79 44 76 66 67 80C59 92 41 92 33 80C24 66 21 44 27 22Z" fill-opacity=".55"/>
    <path d="M36 29Q50 24 64 29C67 45 65 58 59 65Q50 71 41 65C35 58 33 45 36 29Z" fill="#fff" fill-opacity=".4"/>
    <path d="M50 28Q49 52 50 76" fill="none" stroke="currentColor" stroke-opacity=".6" stroke-width="1.800" stroke-linecap="round"/>
    <path d="M26 36Q50 46 74 36M28 66Q50 56 72 66" fill="none" stroke="#fff" stroke-opacity=".9" stroke-width="1.500" stroke-dasharray="3 2.500"/>
    <path d="M62 24H90M66 51H90M60 78H90" stroke="currentColor" stroke-opacity=".6" stroke-width="1.200"/>${at([24, 51, 78], (y, index) => `<circle cx="${[62, 66, 60][index]}" cy="${y}" r="2.200"/><circle cx="92" cy="${y}" r="2.600" fill="none" stroke="currentColor" stroke-opacity=".6" stroke-width="1.200"/>`)}`,

  hand: `
    <g opacity=".5" fill="none" stroke="currentColor" stroke-width="9.500" stroke-linecap="round"><path d="M35 58L29 28M46 55L44 15M57 55L60 18M67.500 60L76 33M37 74Q26 66 16 53"/><path d="M30.500 58Q50 46 72 60Q72 74 66 82Q64 85 64 90H38Q38 86 34 82Q28 72 30.500 58Z" fill="currentColor" stroke="none"/></g>
    <path d="M34 90H68L74 104H28Z" fill-opacity=".75"/><path d="M33 94H69.500" stroke="#fff" stroke-opacity=".5" stroke-width="1.400"/>
    <path d="M51 88V80Q49 66 46.500 54L44 15" fill="none" stroke="#fff" stroke-opacity=".85" stroke-width="1.600" stroke-dasharray="3 2.500"/>
    ${at([15, 52, 71], (y, index) => `<circle cx="${[44, 46.300, 49][index]}" cy="${y}" r="2.800" fill="#fff"/>`)}`,

  mountain: `
    <circle cx="30" cy="26" r="11" fill="#fff" fill-opacity=".6"/>
    <path d="M-14 100L19 62Q25 54 31 62L39 69L58 30Q63 21 69 30L94 68L104 58Q110 53 116 59L160 100Z" fill-opacity=".3"/>
    <path d="M-400 100V92Q-120 96-60 90Q-10 72 22 80Q44 86 64 74Q86 60 110 78Q136 92 200 92T500 92V100Z" fill-opacity=".42"/>
    <path d="M38 100Q66 92 54 86Q47 81 66 75Q74 71 66 65Q61 61 66 52L64.500 51.500Q57 61 62 66Q68 71 62 73.500Q38 80 46 87Q52 92 22 100Z" fill="#fff" fill-opacity=".8"/>`,

  lamp: `
    <circle cx="50" cy="30" r="24" fill="#fff" fill-opacity=".5"/>
    <path d="M50 47C39 40 43 29 50 14C57 29 61 40 50 47Z" fill-opacity=".6"/><path d="M50 46C45 42 47 36 50 30C53 36 55 42 50 46Z" fill="#fff" fill-opacity=".7"/>
    <path d="M23 48H77C75 59 64 64 50 64S25 59 23 48Z" fill-opacity=".6"/><ellipse cx="50" cy="48" rx="27" ry="4" fill-opacity=".4"/>
    <path d="M46 63H54L53 70Q58 73 53 76L55 84H45L47 76Q42 73 47 70Z" fill-opacity=".7"/><path d="M32 90Q34 83 50 83T68 90Z" fill-opacity=".6"/>`,

  rattle: `
    <path d="M47.700 58H52.300L51.500 97Q50 99 48.500 97Z" fill-opacity=".7"/>
    <path d="M27 30Q14 30 13 47M73 30Q86 24 92 34" fill="none" stroke="currentColor" stroke-opacity=".6" stroke-width="1.600"/><circle cx="13" cy="50" r="4.500" fill-opacity=".75"/><circle cx="93" cy="38" r="4.500" fill-opacity=".75"/>
    <circle cx="50" cy="34" r="24" fill-opacity=".55"/><circle cx="50" cy="34" r="18.500" fill="#fff" fill-opacity=".6"/>
    <g transform="translate(50 34)" fill-opacity=".5">${around(5, '<path d="M0-3C-6-6-5-12 0-14C5-12 6-6 0-3Z"/>')}</g>`,

  scale: `
    <g transform="translate(6 8)"><path d="M8 32L92 20V22.500L8 36Z" fill-opacity=".75"/>
    <path d="M38 29V13M38 13a3 3 0 1 1 .1 0" fill="none" stroke="currentColor" stroke-opacity=".7" stroke-width="1.500"/>
    <path d="M14 34L-2 66M14 34L30 66M14 34V62M74 24V48" fill="none" stroke="currentColor" stroke-opacity=".5" stroke-width="1.200"/>
    <path d="M-4 66H32C30 76 22 80 14 80S-2 76-4 66Z" fill-opacity=".6"/><path d="M0 66Q5 57 11 63Q14 53 19 62Q25 57 28 66Z" fill-opacity=".4"/>
    <path d="M70 48H78L84 70Q74 75 64 70Z" fill-opacity=".6"/>
    ${at([46, 52, 58, 64, 70, 76, 82, 88], x => `<circle cx="${x}" cy="${28.600 - (x - 46) * 0.14}" r=".9" fill="#fff"/>`)}</g>`,

  moxa: `
    ${smoke('M50 29C39 21 60 15 50 4M57 30C52 24 64 19 60 12')}
    <ellipse cx="50" cy="80" rx="38" ry="11" fill-opacity=".5"/><ellipse cx="50" cy="75" rx="38" ry="11" fill="#fff" fill-opacity=".7"/><ellipse cx="50" cy="75" rx="38" ry="11" fill-opacity=".25"/>
    <ellipse cx="50" cy="75" rx="30" ry="7.500" fill="none" stroke="currentColor" stroke-opacity=".4" stroke-width="1.200" stroke-dasharray="2 3"/>
    <path d="M46.500 37Q50 32 53.500 37L65 74Q50 80 35 74Z" fill-opacity=".6"/><path d="M46.500 37Q50 32 53.500 37L56 45Q50 48 44 45Z" fill="#b9472f" fill-opacity=".75"/>
    <path d="M42 56Q46 58 49 56M51 65Q55 67 59 64M41 68Q44 70 47 68" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="1.400"/>`,

  orange: `
    <path d="M58 24Q62 12 78 12Q76 25 58 27Z" fill-opacity=".7"/><path d="M56 28Q56 20 52 16" fill="none" stroke="currentColor" stroke-opacity=".8" stroke-width="2.200"/>
    <circle cx="58" cy="52" r="27" fill-opacity=".5"/><path d="M70 34Q79 41 79 53" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="2.600" stroke-linecap="round"/>
    <g transform="translate(30 68)"><circle r="20" fill="#fff" fill-opacity=".9"/><circle r="20" fill-opacity=".5"/><circle r="17" fill="#fff" fill-opacity=".75"/>${around(8, '<path d="M0-2.500L-5.300-14Q0-16.500 5.300-14Z" fill-opacity=".5"/>')}</g>`,

  root: `
    <path d="M50 27Q48 18 50 11" fill="none" stroke="currentColor" stroke-opacity=".7" stroke-width="2.200"/>
    <g transform="translate(50 13)">${at([-98, -58, -20, 20, 58, 98], angle => `<path transform="rotate(${angle})" d="M0 0C7-6 6-17 0-23C-6-17-7-6 0 0Z" fill-opacity=".42"/>`)}</g>
    <g fill="none" stroke="currentColor" stroke-opacity=".5" stroke-linecap="round" stroke-width="1.500"><path d="M41 52Q33 62 34 76M59 50Q68 60 66 74M41 74Q35 84 25 90M38 82Q38 92 33 99M60 72Q68 82 76 86M63 80Q64 90 70 98M50 84Q53 92 50 100"/></g>
    <path d="M46 27Q50 25 54 27L55 33C62 36 63 46 61 54C59 62 62 68 66 82Q58 78 54 68Q52 76 50 88Q46 76 46 69Q43 78 35 86C37 72 41 64 39 54C37 46 38 36 45 33Z" fill-opacity=".6"/>
    <path d="M41 42Q48 45 54 42M44 48Q52 51 60 47M41 55Q47 58 53 55M46 62Q52 64 57 61" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="1.400"/>`,

  cabinet: `
    <path d="M12 12H88V88H12Z" fill-opacity=".4"/><path d="M16 88H24V95H16ZM76 88H84V95H76Z" fill-opacity=".65"/>
    ${at([0, 1, 2, 3, 4, 5, 6, 7, 8], (index) => {
      const [x, y] = [16 + 23.500 * (index % 3), 16 + 23.500 * Math.floor(index / 3)]
      return `<rect x="${x}" y="${y}" width="21" height="21" fill-opacity="${index === 4 ? 0.75 : 0.4}"/><rect x="${x + 6}" y="${y + 3.500}" width="9" height="6.500" fill="#fff" fill-opacity=".75"/><circle cx="${x + 10.500}" cy="${y + 15}" r="1.900" fill="#fff" fill-opacity=".85"/>`
    })}`,

  peony: `
    <path d="M50 62Q52 80 46 100" fill="none" stroke="currentColor" stroke-opacity=".7" stroke-width="2.400"/>
    <path d="M49 84Q60 68 82 72Q74 90 49 88ZM48 90Q36 74 16 80Q24 96 48 94Z" fill-opacity=".45"/>
    <g transform="translate(50 40)">${around(8, '<path d="M0-4C-15-12-14-29-4-32Q0-29 4-32C14-29 15-12 0-4Z" fill-opacity=".3"/>')}${around(6, '<path d="M0-2C-10-8-9-19 0-20C9-19 10-8 0-2Z" fill-opacity=".35"/>', 22)}<circle r="5" fill="#fff" fill-opacity=".8"/></g>`,

  gourd: `
    <path d="M50 18Q49 10 58 7" fill="none" stroke="currentColor" stroke-opacity=".8" stroke-width="3" stroke-linecap="round"/>
    <path d="M50 16C62 16 67 25 66 33C65 41 60 43 60 47C72 51 79 60 78 72C77 86 65 93 50 93S23 86 22 72C21 60 28 51 40 47C40 43 35 41 34 33C33 25 38 16 50 16Z" fill-opacity=".5"/>
    <path d="M39 44Q50 48 61 44V49Q50 53 39 49Z" fill-opacity=".75"/><path d="M59 48Q70 52 72 64M59 49Q64 56 62 68" fill="none" stroke="currentColor" stroke-opacity=".75" stroke-width="1.800"/>
    <path d="M30 66Q31 58 39 55M41 30Q41 24 46 22" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="2.600" stroke-linecap="round"/>`,

  pills: `
    <g transform="rotate(-32 42 40)"><rect x="12" y="29" width="60" height="23" rx="11.500" fill="#fff" fill-opacity=".75"/><path d="M42 29H60.500a11.500 11.500 0 0 1 0 23H42Z" fill-opacity=".65"/><path d="M23.500 29H42V52H23.500a11.500 11.500 0 0 1 0-23Z" fill-opacity=".25"/></g>
    <circle cx="69" cy="70" r="16" fill-opacity=".5"/><path d="M58 74L80 66" stroke="#fff" stroke-opacity=".8" stroke-width="2"/>
    <circle cx="32" cy="80" r="11" fill-opacity=".35"/><path d="M24 80H40" stroke="#fff" stroke-opacity=".8" stroke-width="1.800"/>`,

  planter: `
    <path d="M50 66V16M50 62Q38 50 30 36M50 62Q62 50 71 38" fill="none" stroke="currentColor" stroke-opacity=".65" stroke-width="2"/>
    ${at([14, 27, 41, 54], (y, index) => [-1, 1].map(side => `<path transform="translate(50 ${y + 4}) rotate(${side * (50 + index * 5)})" d="M0 0C7-4 7-13 0-${15 + index * 1.500}C-7-13-7-4 0 0Z" fill-opacity=".5"/>`).join(''))}
    ${at([-1, 1], side => [0, 60, -60].map(angle => `<path transform="translate(${50 + side * 20} 38) rotate(${side * 32 + angle})" d="M0 0C7-4 7-12 0-15C-7-12-7-4 0 0Z" fill-opacity=".4"/>`).join(''))}
    <path d="M24 64H76V72H24Z" fill-opacity=".75"/><path d="M28 72H72L67 96H33Z" fill-opacity=".55"/>`,

  exercise: `
    <g opacity=".55" fill="none" stroke="currentColor" stroke-linecap="round" stroke-linejoin="round" stroke-width="6.500"><path d="M44 42Q30 38 28 26T43 7M56 42Q70 38 72 26T57 7"/><path d="M43 39Q50 36 57 39L59 58L68 92H55L50 68L45 92H32L41 58Z" fill="currentColor" stroke-width="2"/></g>
    <path d="M47.500 32H52.500V38H47.500Z" fill-opacity=".6"/><circle cx="50" cy="26" r="7.500" fill-opacity=".75"/><circle cx="50" cy="17.500" r="3" fill-opacity=".75"/>
    <path d="M40.500 55H59.500L60 60H40Z" fill-opacity=".6"/><path d="M31 93H46L45 97H27Q27 94 31 93ZM54 93H69Q73 94 73 97H55Z" fill-opacity=".8"/>`,

  book: `
    <path d="M50 26Q32 16 10 22V78Q32 72 50 82Q68 72 90 78V22Q68 16 50 26Z" fill="#fff" fill-opacity=".7"/>
    <path d="M50 26Q68 16 90 22V78Q68 72 50 82Z" fill-opacity=".14"/>
    <path d="M50 82Q32 72 10 78V83Q32 77 50 87Q68 77 90 83V78Q68 72 50 82Z" fill-opacity=".7"/><path d="M50 26V82" stroke="currentColor" stroke-opacity=".55" stroke-width="1.500"/>
    <path d="M82 29V68M74 28V56M66 29V68M58 32V70M42 32V70M34 29V50M26 28V67M18 29V67" stroke="currentColor" stroke-opacity=".5" stroke-width="2.600" stroke-dasharray="4.500 2"/>`,
  rain: `
    <g opacity=".5"><path d="M24 52Q10 52 10 40T25 27Q30 12 47 13Q62 13 67 26Q86 23 89 39Q90 52 76 52Z"/></g><path d="M24 42Q24 33 34 32M45 24Q55 20 61 29" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="2.400" stroke-linecap="round"/>
    <path d="M28 61L23 73M46 61L41 73M64 61L59 73M81 61L76 73M35 79L31 89M53 79L49 89M71 79L67 89" stroke="currentColor" stroke-opacity=".55" stroke-width="2.800" stroke-linecap="round"/>`,
}

/**
 * The union of the keys above, so a drawing that is added or renamed there changes this type by
 * itself, and a name without a drawing is refused when types are checked. It depends on motifs
 * having no annotation of its own: declared as Record<string, string>, its keys would widen to
 * string and any name would pass.
 */
export type Motif = keyof typeof motifs
