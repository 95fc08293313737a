import { expect, it } from 'vitest'
import { chooseRendition, signQuery } from './video-service'

it.each([
  ['OLeaidS1JvxuMvnyHOwuJ+uX5qY=', 'testsecret', 'Timestamp=2016-02-23T12:46:24Z&Format=XML&AccessKeyId=testid&Action=DescribeRegions&SignatureMethod=HMAC-SHA1&SignatureNonce=3ee8c1b8-83d3-44af-a94f-4e0ad82fd6cf&Version=2014-05-26&SignatureVersion=1.0'],
  ['esc3lfPq4guxC1h5hOJ0AxkyrYU=', 's', 'AccessKeyId=a&Action=GetPlayInfo&AuthTimeout=7200&Channel=HTML5&Format=JSON&Formats=mp4&PlayConfig=%7B%7D&PlayerVersion=2.37.7&Rand=9200b9ac-d86b-4725-8a14-6c7bac495ed7&ReAuthInfo=%7B%7D&SecurityToken=t&SignatureMethod=HMAC-SHA1&SignatureNonce=f1e57628-1d46-4876-8bc1-003ebe44cbc4&SignatureVersion=1.0&StreamType=video&Version=2017-03-21&VideoId=v1'],
])('signs as the cloud does: %s', (signature, secret, query) => {
  expect(signQuery(Object.fromEntries(new URLSearchParams(query)), secret)).toBe(signature)
})

it.each([
  [['FD', 'SD', 'HD', 'OD'], 'HD'],
  [['FD', 'LD'], 'LD'],
  [['4K', '2K'], '2K'],
  [['SQ'], 'SQ'],
  [['HD encrypted', 'SD'], 'SD'],
  [['HD encrypted'], undefined],
])('of %j plays %s', (names, chosen) => {
  const renditions = names.map((name) => {
    const [Definition, encrypted] = name.split(' ')
    return { Definition: Definition!, PlayURL: '', Encrypt: encrypted ? 1 : 0 }
  })
  expect(chooseRendition(renditions)?.Definition).toBe(chosen)
})
