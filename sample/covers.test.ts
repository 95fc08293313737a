/*
 * Checks that the titles in each list get a word from `subjectOf`, and that adjacent titles differ
 * in motif, so the order of a list matters.
 */
import { expect, it } from 'vitest'
import { albums } from './albums.ts'
import { articles } from './articles.ts'
import { camps } from './camps/camps.ts'
import courseCentre from './course-centre.ts'
import { courses } from './courses.ts'
import { subjectOf } from './covers.ts'
import home from './home.ts'
import { learningPaths } from './learning-paths.ts'
import { products } from './products.ts'
import { topics } from './topics.ts'

/** What a banner shows stands in its picture's address. */
const shownOn = ({ img }: { img: string }) => decodeURIComponent(img.match(/([^/]+)\.svg/)![1]!)

// Each entry spreads into a test's name and its titles.
it.each(Object.entries({
  courses: courses.map(({ title }) => title),
  paths: learningPaths.map(({ title }) => title),
  camps: camps.map(({ theme }) => theme),
  articles: articles.map(({ title }) => title),
  albums: albums.map(({ title }) => title),
  products: products.map(({ title }) => title),
  topics: topics.map(({ title }) => title),
  homeBanners: home['/api/lectures/bannerList']().banners.map(shownOn),
  courseBanners: courseCentre['/api/lectures/bannerList4Selection']({}, { token: '' }, undefined, undefined).banners.map(shownOn),
}))('%s show what they are about, and never the same as their neighbour', (_, titles) => {
  const subjects = titles.map(title => subjectOf(title))
  // Only the fallback `anySprig` has an empty word; the filter keeps titles, so a failure names
  // those that matched no key.
  expect(titles.filter((_, index) => !subjects[index]!.word)).toEqual([])
  // At index 0 the neighbour is undefined and equals no motif. Different words don't help: 本草
  // beside 半夏 fails, as both are `sprig`.
  expect(titles.filter((_, index) => subjects[index]!.motif === subjects[index - 1]?.motif)).toEqual([])
})
