import { expect, it } from 'vitest'
import { nameFile, toDownload } from './album-audio'

it.each([
  ['https://a/b/%E8%AF%BE%201.mp3?auth=1', '课 1.mp3'],
  ['https://a/b/1.mp3#t=3', '1.mp3'],
  ['https://a/%ZZ.mp3', '%ZZ.mp3'],
  ['https://a/a%2Fb%3A%22c%22.mp3', 'a_b__c_.mp3'],
  ['lesson.mp3', 'lesson.mp3'],
  ['https://a/b/', '7.mp3'],
])('the file of %s is called %s', (url, name) => {
  expect(nameFile(url, 7)).toBe(name)
})

it.each([
  [{ audioId: 1, id: 2, aliUrl: '/a', url: '/b' }, 1, '/a'],
  [{ audioId: 0, audioid: 3, url: '/b' }, 3, '/b'],
  [{ id: 4, aliUrl: '', downloadUrl: '/c' }, 4, '/c'],
  [{ videoAudioId: 5 }, 5, ''],
])('%j has the id %s and the address "%s"', (audio, videoAudioId, url) => {
  expect(toDownload({ title: '', ...audio })).toMatchObject({ type: 0, videoAudioId, url })
})
