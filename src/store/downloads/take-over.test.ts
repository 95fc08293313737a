import type { Material } from './take-over'
import type { DownInfo } from './types'
import type { LegacyDownload } from '@/store'
import { expect, it } from 'vitest'
import { keyOf, matchRecords } from './take-over'

function record(more: Partial<LegacyDownload>): LegacyDownload {
  return { courseId: 1, unionId: '', videoAudioId: 11, type: 0, status: 1, id: 'https://a/x/11.mp3', name: '11.mp3', title: '甲', ...more }
}
function material(more: Partial<Material>): Material {
  return { courseId: 1, conId: 11, conType: 5, title: '课', photo: 'p', endtime: 'e', materialId: 101, unionId: 9, ...more }
}
const lesson = { courseId: '1', videoAudioId: '11', type: 0 } as DownInfo

it.each([
  ['a single audio', {}, {}, { conId: 11, conType: 5 }, { unionId: '9', url: 'https://a/x/11.mp3', name: '11.mp3', type: 0 }],
  ['a single film', { type: 1, id: 'vid' }, { conType: 3 }, { conId: 11, conType: 3 }, { unionId: '9', url: 'vid', name: 'vid', type: 1 }],
  ['an album\'s audio', { unionId: 5 }, { conType: 6, conId: 5 }, { conId: 5, conType: 6 }, { unionId: '5', type: 0 }],
  ['an album\'s film', { unionId: 5, type: 1 }, { conType: 7, conId: 5 }, { conId: 5, conType: 7 }, { unionId: '5', type: 1 }],
] as const)('%s becomes a finished row', (_, old, found, key, row) => {
  const one = record(old)
  expect(keyOf(one)).toEqual({ courseId: 1, ...key })
  expect(matchRecords([one], [material(found)], [], '7')).toEqual({
    taken: [one],
    rows: [expect.objectContaining({ ...row, courseId: '1', courseTitle: '课', videoAudioId: '11', userId: '7', status: 6, percent: 100, isDown: 1, isOld: 1, materialId: '101' })],
  })
})

it('only what the server knows is done with, and no lesson comes twice', () => {
  const [known, again, unknown, there] = [record({}), record({ title: '乙' }), record({ videoAudioId: 12 }), record({ courseId: 2 })]
  const materials = [material({}), material({}), material({ courseId: 2 })]
  const { rows, taken } = matchRecords([known, again, unknown, there], materials, [{ ...lesson, courseId: '2' }], '7')
  expect(taken).toEqual([known, again, there])
  expect(rows.map(({ title }) => title)).toEqual(['甲'])
})
