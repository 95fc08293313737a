import type { Endpoints } from './server.ts'

let lastKey = 0

/** The key of a shared link, which everybody who follows it brings along. */
const newKey = () => `share-${++lastKey}`

export default {
  '/api/lectures/shareRecord': newKey,
  '/api/lectures/shareRecordArticle': newKey,
  '/api/lectures/activityPromoteShare': newKey,
  '/api/trainingCamp/trainingCampShare': newKey,
  '/api/trainingCamp/weekHomeworkShare': newKey,
  '/api/privateSchool/psHomeworkShare': newKey,
  '/api/privateSchool/getMyCertificateShareKey': newKey,
  '/api/secret/dealShare': () => null,
  // WeChat's web SDK, asking whether a page of the web site may use it
  '/signature': () => ({ appId: 'sample-wechat-app', timestamp: Math.floor(Date.now() / 1000), nonceStr: 'sample', signature: 'sample' }),
} satisfies Endpoints
