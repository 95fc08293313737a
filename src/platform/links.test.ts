import { expect, it } from 'vitest'
import { formatQuery, parseLink } from './links'

it('carries every value unchanged', () => {
  const query = {
    title: '100% 桂枝&芍药 = 1+1 #2?',
    src: 'https://example.com/a?b=1&c=%E4%B8%AD#d',
    obj: JSON.stringify({ a: '"&"', b: [1] }),
    id: 'VXmiDWu1VFi%2Be5gdCLGr0Q%3D%3D',
    empty: '',
  }
  expect(parseLink(`/pages/my/my${formatQuery(query)}`)).toEqual({ path: 'pages/my/my', query })
  expect(formatQuery({ title: '养生😀'.slice(0, -1) })).toBe(formatQuery({ title: '养生' }))
  expect(formatQuery({ none: undefined, nothing: null, zero: 0, no: false })).toBe('?zero=0&no=false')
})

it.each([
  ['/pages/a/b', {}],
  ['pages/a/b?', {}],
  ['/pages/a/b#top', {}],
  ['/pages/a/b?title=降到100%&id=3', { title: '降到100%', id: '3' }],
  ['/pages/a/b?half=%E4%B8&ok=%E4%B8%AD', { half: '%E4%B8', ok: '中' }],
  ['/pages/a/b?id=ab+c/d==&n=1', { id: 'ab+c/d==', n: '1' }],
  ['/pages/a/b?src=https://example.com/x?y=1&z=2#top', { src: 'https://example.com/x?y=1&z=2#top' }],
  ['/pages/a/b?src=https://example.com/x?to=%2Fy%3Fa%3D1%26b%3D2&z=3', { src: 'https://example.com/x?to=%2Fy%3Fa%3D1%26b%3D2&z=3' }],
  ['/pages/a/b?n=1&id=ab%2Bc%3D#wechat_redirect', { n: '1', id: 'ab+c=' }],
  ['/pages/a/b?title=桂枝#甘草', { title: '桂枝#甘草' }],
  ['/pages/a/b?src=https://example.com/x?y=1#wechat_redirect', { src: 'https://example.com/x?y=1#wechat_redirect' }],
  ['/pages/a/b?src=https://example.com/x&title=a', { src: 'https://example.com/x', title: 'a' }],
])('reads the plain link %s', (link, query) => {
  expect(parseLink(link)).toEqual({ path: 'pages/a/b', query })
})
