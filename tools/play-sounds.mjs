// Plays the scores below into sample/media/*.mp3: what the sample courses' audio lessons sound like. Needs ffmpeg.
import { Buffer } from 'node:buffer'
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const rate = 22050
const folder = fileURLToPath(new URL('../sample/media/', import.meta.url))

// Numbered notation, pentatonic: 1 2 3 5 6, 0 is a rest; ' and , shift an octave; each - holds a beat longer,
// / halves the note. `home` is the pitch of 1 (60 is the middle C), `pace` the beats in a minute.
const scores = [
  {
    name: 'pine-moon',
    home: 62,
    pace: 58,
    parts: [
      ['string', `3- 5/ 6/ 5  3 2/ 3/ 1-  6,- 1/ 2/ 3  2---
                  3- 5/ 6/ 1'  6 5/ 6/ 3-  2- 3/ 2/ 1  6,---
                  1'- 6/ 5/ 6  5 3/ 5/ 2-  3- 5/ 3/ 2  1---
                  5,- 6,/ 1/ 2  3 5/ 3/ 2-  1- 2/ 1/ 6,  1---  1--`],
      ['string', `1,--- 5,,---  6,,--- 5,,---  1,--- 6,,---  2,--- 6,,---  6,,--- 3,---  5,,--- 1,---  5,,--- 6,,---  5,,--- 1,---`],
    ],
  },
  {
    name: 'bamboo-spring',
    home: 67,
    pace: 66,
    parts: [
      ['flute', `5, 6,/ 1/ 2-  3/ 2/ 1 6,-  1 2/ 3/ 5-  3---
                 5 3/ 5/ 6-  5/ 3/ 2 3-  2 1/ 2/ 6,-  5,---
                 0---  3- 5 6  1'/ 6/ 5 3-  5 3/ 2/ 1-  2---
                 3 2/ 1/ 6,-  1/ 2/ 3 2-  1 6,/ 1/ 5,-  1-----`],
      ['string', `5,,/ 1,/ 2,/ 5,/ 0- 1,/ 5,/ 1/ 5,/ 0-  6,,/ 3,/ 6,/ 3,/ 0- 5,,/ 2,/ 5,/ 2,/ 0-
                  1,/ 5,/ 1/ 5,/ 0- 6,,/ 3,/ 6,/ 3,/ 0-  2,/ 6,/ 2/ 6,/ 0- 5,,/ 2,/ 5,/ 2,/ 0-
                  1,/ 5,/ 1/ 3/ 0- 6,,/ 3,/ 6,/ 1/ 0-  1,/ 5,/ 1/ 5,/ 0- 5,,/ 2,/ 5,/ 2,/ 0-  3,/ 6,/ 1/ 6,/ 0-
                  6,,/ 3,/ 6,/ 3,/ 0- 5,,/ 2,/ 5,/ 2,/ 0-  6,,/ 3,/ 6,/ 3,/ 0- 1,---`],
    ],
  },
  {
    name: 'listening-to-rain',
    home: 64,
    pace: 84,
    parts: [
      ['string', `6,/ 3/ 6/ 3/ 5/ 3/ 2/ 3/  6,/ 3/ 6/ 3/ 1'/ 6/ 5/ 3/  5,/ 2/ 5/ 2/ 3/ 2/ 1/ 2/  3---
                  6,/ 3/ 6/ 3/ 5/ 3/ 2/ 3/  1/ 5/ 1'/ 5/ 6/ 5/ 3/ 5/  2/ 6/ 2'/ 6/ 1'/ 6/ 5/ 6/  3---
                  1'/ 6/ 5/ 3/ 6/ 5/ 3/ 2/  5/ 3/ 2/ 1/ 3/ 2/ 1/ 6,/  2/ 1/ 6,/ 5,/ 6,/ 1/ 2/ 3/  5---
                  6,/ 3/ 6/ 3/ 5/ 3/ 2/ 3/  6,/ 3/ 6/ 3/ 1'/ 6/ 5/ 3/  5,/ 2/ 5/ 2/ 3/ 2/ 1/ 2/  6,---
                  3/ 6/ 1'/ 6/ 5/ 6/ 3/ 5/  2/ 5/ 6/ 5/ 3/ 5/ 2/ 3/  1/ 3/ 5/ 3/ 2/ 3/ 1/ 2/  6,---
                  6,/ 1/ 2/ 3/ 5- 3/ 2/ 1/ 2/ 6,-  6,,/ 3,/ 6,-- 6,-----`],
      ['string', `6,,------- 0--- 5,,--- 3,---  6,,--- 1,--- 2,--- 3,---  6,,------- 0--- 5,,--- 1,---  6,,------- 0--- 5,,--- 6,,---  3,--- 2,--- 1,--- 6,,---`],
    ],
  },
  {
    name: 'morning-mist',
    home: 65,
    pace: 54,
    parts: [
      ['flute', `6,-- 1/ 2/  3---  5/ 3/ 2- 1  2---  3-- 2/ 1/  6,---  5,/ 6,/ 1- 2  6,---
                 3-- 5/ 6/  5---  6/ 5/ 3- 2  3---  2-- 3/ 5/  2---  1/ 2/ 1- 5,  6,-----`],
      ['string', `6,,--- 3,---  1,--- 5,,---  6,,--- 3,---  5,,--- 6,,---  3,--- 1,---  6,,--- 3,---  5,,--- 2,---  5,,--- 6,,---`],
    ],
  },
  {
    name: 'far-hills',
    home: 57,
    pace: 62,
    parts: [
      ['string', `1- 2 3  5-- 3  6/ 5/ 3 2-  3---  5- 6 1'  6-- 5  3/ 5/ 3 2-  1---
                  2- 3 5  6-- 1'  2'/ 1'/ 6 5-  6---  1'- 6 5  3-- 2  3/ 2/ 1 6,-  1---  5- 3 2  1-----`],
      ['string', `1,- 5,-  1,- 5,-  2,- 6,-  3,- 6,-  5,,- 3,-  6,,- 3,-  5,,- 2,-  1,- 5,-
                  2,- 6,-  6,,- 3,-  5,,- 2,-  6,,- 3,-  1,- 5,-  3,- 6,-  5,,- 2,-  1,- 5,-  5,,- 2,-  1,---`],
    ],
  },
  {
    name: 'lotus-breeze',
    home: 69,
    pace: 88,
    parts: [
      ['flute', `3-5  6-5  3-2  3--  5-6  1'-6  5--  5--  6-5  3-2  1-2  3--  2-3  2-1  6,--  6,--
                 1-2  3-5  6-5  6--  1'-6  5-3  2--  2--  3-5  3-2  1-6,  5,--  6,-1  2-3  1--  1--
                 5-6  5-3  2-1  2--  3-2  1-6,  5,-6,  1-----`],
      ['string', `1, 5, 1  6,, 3, 6,  5,, 2, 5,  6,, 3, 6,  1, 5, 1  6,, 3, 6,  5,, 2, 5,  5,, 2, 5,
                  6,, 3, 6,  5,, 2, 5,  1, 5, 1  6,, 3, 6,  2, 6, 2  5,, 2, 5,  6,, 3, 6,  6,, 3, 6,
                  1, 5, 1  1, 5, 1  6,, 3, 6,  6,, 3, 6,  1, 5, 1  5,, 2, 5,  2, 6, 2  2, 6, 2
                  3, 6, 1  5,, 2, 5,  6,, 3, 6,  5,, 2, 5,  6,, 3, 6,  5,, 2, 5,  1, 5, 1  1, 5, 1
                  1, 5, 1  5,, 2, 5,  5,, 2, 5,  2, 6, 2  6,, 3, 6,  6,, 3, 6,  5,, 2, 5,  1,-----`],
    ],
  },
  {
    name: 'boat-at-dusk',
    home: 60,
    pace: 70,
    parts: [
      ['string', `5/ 6/ 1'- 6/ 5/  3/ 5/ 6--  5/ 3/ 2- 3/ 5/  2---  1/ 2/ 3- 5/ 3/  2/ 1/ 6,--  1/ 2/ 3- 2/ 1/  5,---
                  5/ 6/ 1'- 2'/ 1'/  6/ 5/ 6--  1'/ 6/ 5- 3/ 2/  3---  5/ 3/ 2- 1/ 2/  3/ 2/ 1--  6,/ 1/ 2- 3/ 2/  1---
                  3- 5 6  5- 3 2  1/ 2/ 3 2 6,  1-----`],
      ['string', `1,- 5,-  6,,- 3,-  5,,- 2,-  5,,- 2,-  1,- 5,-  6,,- 3,-  1,- 3,-  5,,- 2,-
                  1,- 5,-  6,,- 3,-  1,- 5,-  6,,- 3,-  5,,- 2,-  1,- 5,-  6,,- 2,-  1,- 5,-
                  6,,- 3,-  5,,- 2,-  1,- 5,,-  1,---`],
    ],
  },
]

function* readNotes(part, { home, pace }) {
  let time = 0.2
  for (const [, degree, shifts, holds, half] of part.matchAll(/(\d)([',]*)(-*)(\/?)/g)) {
    const length = (1 + holds.length) * (half ? 0.5 : 1) * 60 / pace
    const octaves = [...shifts].reduce((sum, shift) => sum + (shift === '\'' ? 1 : -1), 0)
    if (degree !== '0')
      yield { time, length, pitch: 440 * 2 ** ((home - 69 + [0, 2, 4, 5, 7, 9][degree - 1]) / 12 + octaves) }
    time += length
  }
}

let seed = 1
const noise = () => (seed = seed * 16807 % 2147483647) / 1073741823 - 1

/** A plucked string: a burst of noise runs round and loses its edge (Karplus and Strong). */
function* string({ pitch }) {
  const period = rate / pitch - 0.5
  const size = Math.floor(period)
  const line = new Float64Array(size)
  let soft = 0
  for (let index = 0; index < size; index++)
    line[index] = soft += 0.22 * (noise() - soft)
  const mean = line.reduce((sum, value) => sum + value, 0) / size
  const loudest = Math.max(...line.map(value => Math.abs(value - mean)))
  line.forEach((value, index) => (line[index] = (value - mean) / loudest))
  // the rest of the period, which no whole number of samples gives, comes from an all-pass
  const tune = (1 - (period - size)) / (1 + (period - size))
  const loss = 0.5 ** (1 / (pitch * Math.min(2.2, 260 / pitch + 0.5)))
  let last = 0
  let before = 0
  let out = 0
  for (let index = 0; index < rate * 5; index++) {
    const value = line[index % size]
    const mixed = loss * (value + last) / 2
    out = tune * (mixed - out) + before
    before = mixed
    last = value
    line[index % size] = out
    yield 0.5 * value * Math.min(1, index / 40) * Math.min(1, (rate * 5 - index) / rate)
  }
}

/** A bamboo flute: few overtones, some breath, and a tremble that comes late. */
function* flute({ pitch, length }) {
  const size = Math.floor((length + 0.12) * rate)
  let phase = 0
  let breath = 0
  for (let index = 0; index < size; index++) {
    const time = index / rate
    const tremble = Math.min(1, Math.max(0, time - 0.35) * 1.5)
    phase += 2 * Math.PI * pitch * (1 + 0.005 * tremble * Math.sin(31 * time) - 0.012 * Math.exp(-30 * time)) / rate
    breath += 0.25 * (noise() - breath)
    const shape = Math.min(1, time / 0.09) * Math.min(1, (size - index) / rate / 0.14) * (0.85 + 0.15 * tremble * Math.sin(31 * time + 1))
    yield 0.3 * shape * (Math.sin(phase) + 0.3 * Math.sin(2 * phase) + 0.12 * Math.sin(3 * phase) + 0.03 * Math.sin(4 * phase) + 0.09 * breath)
  }
}

const instruments = { string, flute }

/** A quiet room: echoes that fade into one another. */
function addRoom(dry) {
  const wet = new Float64Array(dry.length)
  for (const [delay, stay] of [[0.0297, 0.8], [0.0371, 0.79], [0.0411, 0.78], [0.0437, 0.77]]) {
    const size = Math.round(delay * rate)
    const line = new Float64Array(size)
    let soft = 0
    for (let index = 0; index < dry.length; index++) {
      const value = line[index % size]
      soft += 0.6 * (value - soft)
      line[index % size] = dry[index] + stay * soft
      wet[index] += value / 4
    }
  }
  return dry.map((value, index) => value + 0.4 * wet[index])
}

mkdirSync(folder, { recursive: true })
for (const score of scores) {
  const parts = score.parts.map(([instrument, part]) => [instruments[instrument], [...readNotes(part, score)]])
  const end = Math.max(...parts.flatMap(([, notes]) => notes.map(({ time, length }) => time + length))) + 2.5
  const dry = new Float64Array(Math.ceil(end * rate))
  parts.forEach(([play, notes], place) => {
    for (const note of notes) {
      let index = Math.floor(note.time * rate)
      for (const value of play(note)) {
        if (index < dry.length)
          dry[index++] += value * (place ? 0.55 : 1)
      }
    }
  })
  const sound = addRoom(dry)
  // all pieces are equally loud, and the hardest plucks are rounded off
  const loudness = Math.sqrt(sound.reduce((sum, value) => sum + value ** 2, 0) / sound.length)
  const samples = Int16Array.from(sound, (value, index) => 30000 * Math.tanh(0.13 * value / loudness) * Math.min(1, (sound.length - index) / rate / 2))
  execFileSync('ffmpeg', [
    ...['-v', 'error', '-y', '-f', 's16le', '-ar', rate, '-ac', 1, '-i', '-'],
    ...['-c:a', 'libmp3lame', '-b:a', '24k', `${folder}${score.name}.mp3`],
  ], { input: Buffer.from(samples.buffer) })
  console.info(score.name, `${end.toFixed(1)} s`)
}
