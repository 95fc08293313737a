import type { UserBaseInfo, UserInfo } from '.'
import type { PageQuery } from '@/platform/pages'
import { server } from '@/common/server'
import { time3 } from '@/common/time'
import { os } from '@/platform/device'
import { toast } from '@/platform/dialogs'
import { navigateTo, switchTab } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { emptyTask, store } from '.'
import { $anchor } from './data'
import { openAppSendCoin } from './launch'

/** What every sign-in call answers. */
export interface SignInReply { token: string, userBaseInfo: UserBaseInfo }

export function storeSession({ token, userBaseInfo }: SignInReply) {
  store.$uStore('token', token)
  store.$uStore('userBaseInfo', userBaseInfo)
}

/** Brings the profile up to date, after signing in and after it was edited. */
export async function loadProfile() {
  store.$uStore('vuex_userInfo', await server.getMyUsertoken<UserInfo>({ token: store.token, device: os }))
}

interface Route { isSilent?: true, keepsTask?: true, asksNoCoin?: true, keepsDownloads?: true, hasYearCard?: true }

/** The roads to an account, and in what they differ once the server has let the learner in. */
const routes = {
  phone: { hasYearCard: true },
  wechat: {},
  abroad: {},
  apple: { keepsTask: true, asksNoCoin: true },
  web: { isSilent: true, keepsTask: true, keepsDownloads: true },
} satisfies Record<string, Route>

/**
 * Prepares the app for the learner whose session was just stored; the page then leaves by its own rule.
 * Rejects when the profile cannot be had: the session stays, and another try needs nothing but this.
 */
export async function postLogin(name: keyof typeof routes) {
  const { isSilent, keepsTask, asksNoCoin, keepsDownloads, hasYearCard }: Route = routes[name]
  await loadProfile()
  if (!isSilent)
    toast('登录成功')
  if (hasYearCard)
    getUserYearCardRole()
  if (!keepsTask)
    store.taskData = emptyTask()
  if (!asksNoCoin)
    openAppSendCoin()
  if (!keepsDownloads)
    dealDeleteBydeviceId()
  $anchor.userLoginRecord({ id: store.userLoginRecordId, ...signInRecord(), dataSource: 1, loginTime: time3() })
}

/** Who is signing in, for the pair of records that a sign-in page sends. */
export function signInRecord() {
  return {
    userId: store.userBaseInfo ? store.userBaseInfo.userId : undefined,
    macAddress: store.deviceMac,
    alias: store.vuex_userInfo ? store.vuex_userInfo.alias : undefined,
  }
}

export async function getUserYearCardRole() {
  const role = await server.getUserYearCardRole({ token: store.token }).catch(() => undefined)
  if (role)
    store.userYearCard = role
}

/** The server's list of this device's downloads is of no use any more: it is dropped once. */
async function dealDeleteBydeviceId() {
  if (store.downDataAll.length || getStorage('isDelDown'))
    return
  await server.dealDeleteBydeviceId({ token: store.token, deviceId: store.vuex_uuid }).then(() => setStorage('isDelDown', 1), () => {})
}

/** Follows the `state` that a web authorisation was started with. False when it names no page. */
export function routeByState({ state, key, courseId, materialId, conType, conId, third_party }: PageQuery): boolean {
  switch (Number(state)) {
    case 1: return switchTab('/pages/listening/listening')
    case 2: return switchTab('/pages/my/my')
    case 3: return navigateTo('/pages/my/account-balance/recruit', { key })
    case 4: return navigateTo('/pages/my/account-balance/curriculum', { courseId, isFooterShow: true, key, third_party })
    case 5: return navigateTo('/pages/listening/curriculum/curriulum-detail', { courseId, materialId, isPlay: 0, conType, conId })
    default: return false
  }
}
