// Builds the app, serves it with its sample servers and measures how fast it is, as a phone with a quarter of this processor would be.
// Addresses on the command line are measured instead, in turns: `node tools/measure.mjs http://localhost:5173 http://localhost:5174`.
import process from 'node:process'
import { chromium } from '@playwright/test'
import { build, preview } from 'vite'
import { findChromium } from './chromium.mjs'

/**
 * Odd, so that the median is the middle one of the measured times: the fifth of nine.
 */
const rounds = 9
const today = new Intl.DateTimeFormat('sv-SE').format()
const storage = {
  isPrivacy: true,
  launchFlag: true,
  openScreen: { date: today, isOpen: true },
  lifeData: { token: 'measure', userBaseInfo: { userId: 1 }, vuex_userInfo: {} },
}
const home = '/pages/listening/listening'
const article = '.home .content-row h3'
const courseCard = '.course-card h3'

/** Runs in the page. `stands` gives the moment at which something is painted, `longestFrame` the longest frame until then, or 0 when none took over 50 ms. */
function installClock() {
  const frame = () => new Promise(requestAnimationFrame)
  // A frame's callback runs before the browser paints; the timeout lets that paint go first.
  const painted = () => new Promise(resolve => setTimeout(resolve))
  // Looks once in each frame until `count` elements match. It gives Date.now(), which can be set
  // against times taken in Node, as both run on one machine.
  window.stands = async (selector, count = 1) => {
    do
      await frame()
    while (document.querySelectorAll(selector).length < count)
    await painted()
    return Date.now()
  }
  window.longestFrame = async (selector, count) => {
    let longest = 0
    const observer = new PerformanceObserver(list => list.getEntries().forEach(({ duration }) => (longest = Math.max(longest, duration))))
    observer.observe({ type: 'long-animation-frame' })
    await window.stands(selector, count)
    // frames are reported a little later
    await new Promise(resolve => setTimeout(resolve, 200))
    observer.disconnect()
    return longest
  }
}

const reply = data => ({ json: { code: 200, msg: '', data } })

/** Answers like a server that is some way off, and gives the moment of the answer. */
function answer(page, name, data) {
  // Handed back while still empty: `at` is filled when the request is answered, and a second
  // request would overwrite it.
  const served = {}
  page.route(`**/${name}`, async (route) => {
    await new Promise(resolve => setTimeout(resolve, 200))
    // The delay lies before this moment, so it is no part of the times counted from `served.at`.
    served.at = Date.now()
    await route.fulfill(reply(data))
  })
  return served
}

/** A list of articles without end. */
function serveArticles(page) {
  return page.route('**/getArticleList', (route) => {
    const { pageNo, pageSize } = route.request().postDataJSON()
    const records = Array.from({ length: pageSize }, (_, index) => {
      // Numbers go on from page to page: page 3 of size 10 begins at 21, so no id comes twice.
      const articleid = (pageNo - 1) * pageSize + index + 1
      return { articleid, title: `第${articleid}篇：从一张方子读懂一个病`, photo: `/sample/pictures/${articleid}.svg`, countView: 1200, formatPublishTime: '昨天' }
    })
    return route.fulfill(reply({ records, pages: 1000 }))
  })
}

/** Opens an address and gives the moment at which `selector` stands. The page looks by itself: a question from here would come too late. */
async function open(page, path, selector) {
  // Init scripts stay with the page and run again at each navigation, so a selector is added only
  // when it differs from the last. The second argument both notes it and hands it over.
  if (page.awaited !== selector)
    await page.addInitScript(selector => (window.opened = window.stands(selector)), page.awaited = selector)
  // Waiting only for the commit lets the page's own promise, not the load event, decide when the
  // measurement ends.
  await page.goto(page.origin + path, { waitUntil: 'commit' })
  return page.evaluate(() => window.opened)
}

async function startHome(page) {
  const start = Date.now()
  return await open(page, home, article) - start
}

async function startEmptyPage(page) {
  await page.route('**/empty', route => route.fulfill({ contentType: 'text/html', body: '<button>好</button>' }))
  const start = Date.now()
  return await open(page, '/empty', 'button') - start
}

/** Until `selector` stands, in a process of its own, as after the phone has ended the app. */
function startAgain(selector) {
  return async (page) => {
    // a browser keeps compiled scripts from the second time on
    for (let start = 1; start <= 2; start++) {
      await startHome(page)
      // The app must have stored this before the page is left, or the next start could not find
      // it.
      await page.waitForFunction(() => localStorage.getItem('homePicture'))
      await page.goto('about:blank')
    }
    // A new page in the same context keeps what the earlier starts stored. The clock begins only
    // after it is set up.
    const phone = await openPhone(page.context(), page.origin)
    const start = Date.now()
    return await open(phone, home, selector) - start
  }
}

async function openCourseCentre(page) {
  await startHome(page)
  await page.waitForLoadState('networkidle')
  // Clock and click both run in the page, so no message between Node and browser is counted.
  // Module constants do not exist there, hence the argument.
  return page.evaluate(async (card) => {
    const start = Date.now()
    document.querySelector('.types button').click()
    return await window.stands(card) - start
  }, courseCard)
}

async function openFeed(page) {
  await startHome(page)
  await page.waitForLoadState('networkidle')
  return page.evaluate(async (row) => {
    const start = Date.now()
    dispatchEvent(new CustomEvent('newintent', { detail: 'redade://pages/find/find' }))
    return await window.stands(row) - start
  }, '.find-item .content-row h3')
}

async function lengthenList(page) {
  const row = '.paged-list .content-row h3'
  await serveArticles(page)
  await open(page, '/pages/find/article-list', row)
  let longest
  // Each step waits for the rows so far, scrolls to the end and watches the next ten come.
  // `longest` is overwritten, so what counts is the last step, from 210 to 220 rows.
  for (let count = 20; count <= 220; count += 10) {
    longest = await page.evaluate(async ([row, count]) => {
      await window.stands(row, count - 10)
      const main = document.querySelector('main')
      main.scrollTo(0, main.scrollHeight)
      return window.longestFrame(row, count)
    }, [row, count])
  }
  return longest
}

async function openLongCourse(page) {
  answer(page, 'getUserCourseInfo4AppV3', { courseAudios: [{ id: 1, title: '第一条' }] })
  const list = Array.from({ length: 1000 }, (_, index) => ({ materialId: index + 1, title: `第${index + 1}课`, conType: 6, isHidden: 0 }))
  const served = answer(page, 'getCourseContents4App', { courseName: '千课', list })
  // The left side is awaited first, so `served.at` is read after the reply has been given; read
  // earlier, it would be undefined.
  return await open(page, '/pages/listening/curriculum/curriulum-detail-video?courseId=1', '.contents-tree section') - served.at
}

/** What fits the window stands first; the rest follows in later frames. */
async function openLongEntry(page) {
  const fields = 'ingredient traits functionIndication specification dosage adverseReactions prohibition precautions medicineInteractions store medicinePackage validPeriod executiveStandard approvalNumber manualRevision enterprise productionAddress postalCode phone faxNumber internetSite'
  const sections = Object.fromEntries(fields.split(' ').map(field => [field, '<p>本品辛温发散，甘温助阳，可行里达表，温通一身之阳气，流畅血脉，故凡虚寒之证，皆可用之。</p>'.repeat(4)]))
  const served = answer(page, 'getMedicineChinesePatentDetail', { drugName: '桂枝茯苓丸', ...sections })
  return await open(page, '/pages/knowledge/chinese-patent?id=1', '.section') - served.at
}

/** As many hits as fit the window; the others follow in later frames. */
async function openFound(page) {
  const content = '<p>桂枝汤主之。服已须臾，啜热稀粥一升余，以助药力。</p>'.repeat(20)
  const list = Array.from({ length: 30 }, (_, index) => ({ businessType: 3, businessId: index + 1, businessName: `桂枝汤${index + 1}`, content }))
  const served = answer(page, 'searchMedicineListByFieldPage?*', { totalCount: 30, list })
  return await open(page, '/pages/search/search-medicine?search=桂枝', '.found-rows > :nth-child(8)') - served.at
}

async function openLongArticle(page) {
  // Eleven sentences of 18 characters make 198; five such paragraphs after each of 20 pictures
  // make 19,800.
  const paragraph = `<p>${'服已须臾，啜热稀粥一升余，以助药力。'.repeat(11)}</p>`
  const picture = '<p><img src="/sample/pictures/article.svg?w=700&h=420"></p>'
  const served = answer(page, 'getArticleDetail', { title: '长文', content: Array.from({ length: 20 }, () => picture + paragraph.repeat(5)).join('') })
  return await open(page, '/pages/find/article?articleid=1', '.rich-text p') - served.at
}

/** A book with one chapter of this many characters. */
function serveBook(page, length) {
  const sentence = '服已须臾，啜热稀粥一升余，以助药力。'
  // A paragraph holds 8 times 18, or 144 characters. A length of 20,000 is rounded up to 139
  // paragraphs, or 20,016 characters.
  const content = `<p>${sentence.repeat(8)}</p>`.repeat(Math.ceil(length / sentence.length / 8))
  answer(page, 'selectBookDirectoryList', [{ title: '长章', materialId: 1, conType: 0, conId: 1 }])
  // Of the two replies, this one's moment is returned, so times count from the chapter and not
  // from the directory.
  return answer(page, 'getBookContentList', [{ articleId: 1, materialId: 1, materialName: '长章', content }])
}

const book = '/pages/book/read?bookId=1'
const pageText = '.book-pages .page-text p'

function openChapter(length) {
  return async (page) => {
    const served = serveBook(page, length)
    return await open(page, book, pageText) - served.at
  }
}

async function turnPages(page) {
  serveBook(page, 100_000)
  await open(page, book, pageText)
  await page.waitForLoadState('networkidle')
  return page.evaluate(async () => {
    // Not awaited yet, as the observer has to run while the pages turn. It ends once the body gets
    // the class `turned` below, which this selector waits for.
    const longest = window.longestFrame('.turned')
    for (let turn = 0; turn < 100; turn++) {
      dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight' }))
      await new Promise(resolve => setTimeout(resolve, 60))
    }
    document.body.classList.add('turned')
    return longest
  })
}

/**
 * Each key is the printed label; each value takes a fresh page and gives milliseconds.
 * `startAgain` and `openChapter` are called here to make such functions.
 */
const measures = {
  'an empty page with one button': startEmptyPage,
  'home tab, first start': startHome,
  'home tab, started again': startAgain(article),
  'home tab, started again, until it answers': startAgain(`.phone:not([inert]) ${article}`),
  'home tab to course centre': openCourseCentre,
  'home tab to the feed with its four lists': openFeed,
  '10 articles more than 210, longest frame': lengthenList,
  '1,000 lessons after their reply': openLongCourse,
  'an entry with 21 sections after its reply': openLongEntry,
  '30 hits of a search after their reply': openFound,
  'an article of 20,000 characters and 20 pictures after its reply': openLongArticle,
  'a chapter of 20,000 characters after its reply': openChapter(20_000),
  'a chapter of 190,000 characters after its reply': openChapter(190_000),
  '100 pages turned, longest frame': turnPages,
}

async function openPhone(context, origin) {
  const page = await context.newPage()
  page.origin = origin
  await page.addInitScript(installClock)
  await page.addInitScript((kept) => {
    // A blank page has no storage to read, and a page opened in a used context must keep what the
    // app stored there.
    if (location.protocol === 'http:' && !localStorage.length)
      Object.entries(kept).forEach(([key, value]) => localStorage.setItem(key, JSON.stringify(value)))
  }, storage)
  // The throttle belongs to one page, so each phone sets its own.
  await (await context.newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return page
}

/**
 * A new context starts with empty storage and cache, so one run does not speed up the next.
 */
async function measure(browser, origin, run) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true, deviceScaleFactor: 2, locale: 'zh-CN' })
  try {
    // Without `await` here, the context would be closed while the run was still going on.
    return await run(await openPhone(context, origin))
  }
  finally {
    await context.close()
  }
}

async function serve() {
  const outDir = 'node_modules/.measured'
  await build({ logLevel: 'warn', build: { outDir } })
  // Port 0 lets the system pick a free one, which is read from the server's address below.
  return preview({ build: { outDir }, preview: { port: 0 } })
}

/**
 * Sorts in place and by value, since the default order compares text and would put 1000 before
 * 200.
 */
const median = times => times.sort((a, b) => a - b)[times.length >> 1]

const server = process.argv.length > 2 ? undefined : await serve()
const origins = server ? [`http://localhost:${server.httpServer.address().port}`] : process.argv.slice(2)
const browser = await chromium.launch({ executablePath: findChromium() })
for (const [name, run] of Object.entries(measures)) {
  const times = origins.map(() => [])
  for (let round = 0; round < rounds; round++) {
    // Addresses take turns within a round, so a slow spell of the machine falls on all of them
    // rather than on one.
    for (const [index, origin] of origins.entries())
      times[index].push(await measure(browser, origin, run))
  }
  console.info(`${name}: ${times.map(each => `${Math.round(median(each))} ms`).join(' | ')}`)
}
await browser.close()
// There is no server to close when addresses were given.
await server?.close()
