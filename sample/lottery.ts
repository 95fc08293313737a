import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { addCoins, coinsOf } from './coins.ts'
import { addCoupon } from './coupons.ts'
import { hasRedeemed } from './mall.ts'
import { addCourse, courseOrdersOf } from './orders.ts'
import { isRegular } from './profile.ts'
import { paged, Refusal } from './server.ts'

const lotteryId = 5
const price = 100
const drawsADay = 5

interface Prize {
  id: number
  /** As it stands on the wheel. */
  prizeName: string
  /** What else the learner is told who wins it, and how it is called there. */
  won: { prizeType: number, prizeName?: string, tongBaoMultiple?: number, couponAmount?: number, prizeId?: number }
  give?: (learner: Learner, winRecordId: string) => void
}

function coins(tongBaoMultiple: number): Pick<Prize, 'won' | 'give'> {
  return {
    won: { prizeType: 2, prizeName: '通宝', tongBaoMultiple },
    give: learner => addCoins(learner, price * tongBaoMultiple, '通宝抽奖：中奖'),
  }
}

function giveCourse(learner: Learner, winRecordId: string) {
  if (!courseOrdersOf(learner).some(({ courseId }) => courseId === 13))
    addCourse(learner, 13, `prize-${winRecordId}`)
}

/** The wheel's sectors, the way round. Goods are products of the mall. */
const prizes: Prize[] = [
  { id: 1, prizeName: '谢谢参与', won: { prizeType: 1 } },
  { id: 2, prizeName: '3倍通宝', ...coins(3) },
  { id: 3, prizeName: '六经提纲书签', won: { prizeType: 4, prizeId: 302 } },
  { id: 4, prizeName: '1倍通宝', ...coins(1) },
  { id: 5, prizeName: '10元课程券', won: { prizeType: 3, prizeName: '课程优惠券', couponAmount: 10 }, give: learner => addCoupon(learner, { couponId: 51, type: 1, amount: 10, cond: 49, couponName: '转盘上的课程券' }, 30) },
  { id: 6, prizeName: '谢谢参与', won: { prizeType: 1 } },
  { id: 7, prizeName: '《素问》抄写本', won: { prizeType: 4, prizeId: 303 } },
  { id: 8, prizeName: '冰箱里的本草课', won: { prizeType: 5, prizeName: '免费学《冰箱里的本草课》' }, give: giveCourse },
]

const findPrize = (id: number) => prizes.find(prize => prize.id === id)!

/** What comes up, by the sectors' ids: who tries the wheel soon sees each kind of prize. */
const turns = [2, 3, 1, 5, 8, 4, 6, 7, 4, 1]

interface Win { winRecordId: string, prize: Prize, time: string, isClaimed?: true }

/** One prize in each state, for who has been here for long. */
function pastWins(): Win[] {
  const win = (prizeId: number, daysAgo: number, isClaimed?: true): Win => (
    { winRecordId: `${prizeId}${daysAgo}`, prize: findPrize(prizeId), time: dayjs().subtract(daysAgo, 'day').hour(20).minute(16).format(), isClaimed })
  return [win(3, 2), win(2, 3), win(7, 12, true), win(1, 13), win(5, 30), win(3, 75)]
}

/** What the learner has drawn, the latest first. */
const winsOf = (learner: Learner): Win[] => learner.wins ??= isRegular(learner) ? pastWins() : []
const drawsLeft = (learner: Learner) => drawsADay - winsOf(learner).filter(({ time }) => dayjs(time).isSame(dayjs(), 'day')).length

/** Goods are to be claimed within a month. */
function statusOf({ prize, winRecordId, time, isClaimed }: Win, learner: Learner) {
  if (prize.won.prizeType !== 4)
    return prize.won.prizeType === 1 ? 0 : 1
  return isClaimed || hasRedeemed(learner, winRecordId) ? 3 : dayjs().diff(time, 'day') < 30 ? 2 : 4
}

/** Paper lanterns at both sides of the page's head. */
const lantern = (x: number, length: number) => `<path d="M${x} 0v${length}M${x} ${length + 78}v34" stroke="#f3cf93" stroke-width="2"/><ellipse cx="${x}" cy="${length + 40}" rx="38" ry="34" fill="#e8604a"/><ellipse cx="${x}" cy="${length + 40}" rx="17" ry="34" fill="none" stroke="#f3cf93" stroke-opacity=".6" stroke-width="1.5"/><path d="M${x - 18} ${length + 6}h36M${x - 18} ${length + 74}h36" stroke="#f3cf93" stroke-width="6"/>`
const promotionalImg = `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 750 400">${lantern(62, 60)}${lantern(688, 90)}</svg>`)}`

/** A wreath of leaves around the wheel. */
const springBase = `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="-116 -116 232 232"><circle r="110" fill="#dfe5dc"/>${Array.from({ length: 36 }, (_, index) => `<path d="M0-102q8-7 3-14q-10 4-3 14" fill="${index % 2 ? '#7fa08b' : '#f3cf93'}" transform="rotate(${index * 10})"/>`).join('')}</svg>`)}`

export default {
  // /sample/faults?getLotteryHomePage=soon keeps the wheel closed for two days, =none takes it away, and =spring dresses it in green
  '/api/lottery/getLotteryHomePage': (_, learner, wish) => wish === 'none'
    ? {}
    : {
        lotteryId,
        lotteryCount: drawsLeft(learner),
        backgroundColor: wish === 'spring' ? '#4e7361' : '',
        promotionalImg,
        turntableBase: wish === 'spring' ? springBase : '',
        lotteryRule: [
          `1. 每转一次用${price}通宝，每天最多${drawsADay}次。`,
          '2. 抽中的通宝、优惠券和课程马上到账；在“我的中奖记录”里都能查到。',
          '3. 抽中的物品请在30天内填写地址领取，过期就不能领了。不收邮费。',
          '4. 奖品不能换成现金，也不能转让。',
          '5. 通宝是学习攒下来的。玩一玩就好，别为了抽奖耽误睡觉。',
        ].join('\n'),
        startTime: (wish === 'soon' ? dayjs().add(2, 'day').add(3, 'hour') : dayjs().startOf('month')).format('YYYY-MM-DD HH:mm:ss'),
        endTime: dayjs().add(wish === 'soon' ? 1 : 0, 'month').endOf('month').format('YYYY-MM-DD HH:mm:ss'),
        prizeList: prizes.map(({ id, prizeName }) => ({ id, prizeName, prizeWeight: 1 })),
      },

  '/api/lottery/doLottery': ({ token }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    if (drawsLeft(learner) <= 0)
      throw new Refusal(1001, '今日抽奖次数已用完')
    if (coinsOf(learner) < price)
      throw new Refusal(1001, '抱歉，您的通宝不足')
    const wins = winsOf(learner)
    const prize = findPrize(turns[wins.length % turns.length]!)
    const winRecordId = String(wins.length + 1)
    addCoins(learner, -price, '通宝抽奖')
    wins.unshift({ winRecordId, prize, time: dayjs().format() })
    prize.give?.(learner, winRecordId)
    return { id: prize.id, prizeName: prize.prizeName, winRecordId, ...prize.won }
  },

  '/api/lottery/getLastWiningRecord': () => Object.entries({ '138****2046': 2, '159****7713': 5, '186****0398': 7, '133****5520': 8 }).map(([phone, id]) => (
    { phone, prizeName: findPrize(id).prizeName })),

  '/api/lottery/myWinningRecord': (page, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    return paged(winsOf(learner).map(win => (
      { winTime: dayjs(win.time).format('YYYY-MM-DD HH:mm:ss'), prizeName: win.prize.prizeName, winStatus: statusOf(win, learner), prizeId: win.prize.won.prizeId, winRecordId: win.winRecordId })), page)
  },
} satisfies Endpoints
