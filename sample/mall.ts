import type { Product } from './products.ts'
import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import addresses from './addresses.ts'
import { addCoins, coinsOf } from './coins.ts'
import { addCourse, saleOf } from './orders.ts'
import { awaitPayment, cancelPayment, newOrderNo } from './payments.ts'
import { products } from './products.ts'
import { isRegular, profileOf } from './profile.ts'
import { purseOf, takeFromPurse } from './purse.ts'
import { paged, picture, Refusal } from './server.ts'
import { courseOf } from './study.ts'

interface MallOrder {
  orderNo: string
  product: Product
  num: number
  /** What one piece costs this learner. */
  unit: { price: number, coinNum: number }
  /** In yuan, and in coins, which are gone as soon as it is ordered. */
  amount: number
  coinNum: number
  device: string
  payType: number
  /** The prize of the wheel that it redeems. */
  winRecordId?: string
  time: string
  isPaid: boolean
  isRefunded?: true
}

const toYuan = (price: number) => Math.round(price * 100) / 100

function findProduct(id: unknown) {
  const product = products.find(product => String(product.id) === String(id))
  if (!product)
    throw new Refusal(1001, '这件商品已经下架了')
  return product
}

function priceFor({ price, coinNum, discount }: Product, isMember: boolean) {
  const part = isMember && discount ? discount / 10 : 1
  return { price: toYuan(price * part), coinNum: Math.round(coinNum * part) }
}

const unitFor = (product: Product, learner: Learner) => priceFor(product, profileOf(learner).isVip === 1 || profileOf(learner).isSecretVip === 1)

/** What a learner has ordered who has been here for long: one order in each state, the latest first. */
function pastOrders(): MallOrder[] {
  const order = (productId: number, daysAgo: number, more: Partial<MallOrder> = {}): MallOrder => {
    const product = findProduct(productId)
    const unit = priceFor(product, false)
    const time = dayjs().subtract(daysAgo, 'day')
    const amount = product.paymentType === 2 ? 0 : unit.price
    return { orderNo: `${time.format('YYYYMMDDHHmmss')}${productId}0`, product, num: 1, unit, amount, coinNum: product.paymentType === 1 ? 0 : unit.coinNum, device: 'android', payType: 2, time: time.format(), isPaid: true, ...more }
  }
  return [order(302, 0), order(301, 6, { amount: 9.9, coinNum: 3000 }), order(303, 20, { isRefunded: true }), order(305, 60)]
}

/** Orders that are not cancelled, the latest first. */
const ordersOf = (learner: Learner): MallOrder[] => learner.mallOrders ??= isRegular(learner) ? pastOrders() : []

/** How many the learner has ordered; prizes don't count. */
function countOrdered(product: Product, learner: Learner) {
  return ordersOf(learner).filter(order => order.product === product && !order.winRecordId).reduce((sum, { num }) => sum + num, 0)
}

/** Whether the prize with this record was claimed: each is, once. */
export const hasRedeemed = (learner: Learner, winRecordId: string) => ordersOf(learner).some(order => order.winRecordId === winRecordId)

/** The entries of the 秘典 library that their orders have opened. */
export const secretsBoughtBy = (learner: Learner) => ordersOf(learner).filter(({ isPaid }) => isPaid).flatMap(({ product }) => product.secrets ?? [])

/** What others have bought is gone before the learner comes. */
const leftOf = (product: Product, learner: Learner) => product.stock! - product.numSale - countOrdered(product, learner)

/** As the app calls the prices, with -1 for what has no limit. */
function toPrices(product: Product, learner: Learner) {
  const { id, type, paymentType, title, price, coinNum, discount } = product
  const vip = priceFor(product, true)
  return { id, type, paymentType, title, price, coinNum, discount: discount ?? '', vipPrice: vip.price, vipCoinNum: vip.coinNum, totalCoinNum: coinsOf(learner) }
}

function toInfo(product: Product, learner: Learner) {
  const { title, shows, paymentType, priceOrigin, numSale, stock, about } = product
  const balance = coinsOf(learner)
  const unit = unitFor(product, learner)
  return {
    ...toPrices(product, learner),
    flag: balance < (paymentType === 1 ? unit.price * 100 : unit.coinNum) ? 1 : 0,
    limitNum: stock ?? -1,
    residualLimitNum: stock ? leftOf(product, learner) : -1,
    priceOrigin,
    numSale: numSale + countOrdered(product, learner),
    offsetMoney: balance / 100,
    infoPics: [title, ...shows].map(subject => picture(subject, 780, 780)).join(','),
    listProductInfo: about,
  }
}

function toTile(product: Product, learner: Learner) {
  return { ...toPrices(product, learner), listPics: picture(product.title, 716, 400), unitPrice: product.price, priceOrigin: product.priceOrigin }
}

/** What an order has to cost, in yuan and in coins. Where coins may pay a part of the money, the learner says how many. */
function costOf({ paymentType }: Product, { price, coinNum }: MallOrder['unit'], num: number, offset: number) {
  return {
    amount: paymentType === 2 ? 0 : toYuan(price * num - offset / 100),
    coinNum: paymentType === 2 || paymentType === 3 ? coinNum * num : offset,
  }
}

function checkOrder(product: Product, num: number, learner: Learner) {
  if (product.limit && countOrdered(product, learner) + num > product.limit)
    throw new Refusal(1001, `这件商品每人限购${product.limit}件`)
  if (product.stock && leftOf(product, learner) < num)
    throw new Refusal(1001, '库存不够了')
}

function setPaid(order: MallOrder, learner: Learner) {
  if (order.isPaid)
    return
  order.isPaid = true
  if (order.payType === 4)
    takeFromPurse(learner, order.device, order.amount)
  if (order.product.courseId)
    addCourse(learner, order.product.courseId, order.orderNo)
}

/** Goods are on their way a minute after they were paid for. */
function toRecord({ product, num, unit, amount, coinNum, isPaid, isRefunded, orderNo, time }: MallOrder) {
  const { id, type, paymentType, title, courseId } = product
  const isSent = type === 1 && isPaid && !isRefunded && dayjs().diff(time, 'minute') >= 1
  const inCoins = paymentType === 2
  return {
    productId: id,
    type,
    status: isPaid ? 20 : 10,
    refundStatus: isRefunded ? 2 : 0,
    expressCompany: isSent ? '中通快递' : '',
    expressNo: isSent ? `SL${orderNo.slice(-10)}` : '',
    paymentType,
    picS: picture(title, 240, 240),
    title,
    unitPrice: inCoins ? unit.coinNum : unit.price,
    tongBaoNum: paymentType === 3 ? unit.coinNum : 0,
    num,
    totalPrice: inCoins ? unit.coinNum * num : toYuan(unit.price * num),
    formatOffsetMoney: paymentType === 1 ? coinNum / 100 : 0,
    formatRealPrice: amount,
    coinNum,
    formatTime: dayjs(time).format('YYYY-MM-DD HH:mm'),
    sourceid: courseId ?? '',
  }
}

export default {
  '/api/product/selectProductPage': (page, learner) => paged(products.map(product => toTile(product, learner)), page),
  '/api/product/selectNewProductPage': (page, learner) => paged(products.map(product => toTile(product, learner)), page),
  '/api/product/getProductInfoNew': ({ productId }, learner) => toInfo(findProduct(productId), learner),

  '/api/product/getProductPurchaseNew': ({ token, productId }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    const product = findProduct(productId)
    const { isVip, isSecretVip } = profileOf(learner)
    return {
      ...toPrices(product, learner),
      sourceid: product.courseId ?? '',
      picS: picture(product.title, 240, 240),
      userAddr: addresses['/api/userAddress/selectUserAddressList']({}, learner).find(({ isDefault }) => isDefault) ?? null,
      limitPurchase: product.limit ?? -1,
      residualLimitPurchase: product.limit ? Math.max(0, product.limit - countOrdered(product, learner)) : -1,
      isVip,
      isSecretVip,
    }
  },

  '/api/product/dealProductOrderNew': ({ token, productId, num, payType, device, addressId, realPrice, coinNum, isLottery, useCoin, winRecordId }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    const product = findProduct(productId)
    const unit = isLottery ? { price: 0, coinNum: 0 } : unitFor(product, learner)
    const cost = costOf(product, unit, num, product.paymentType === 1 && useCoin === 1 ? coinNum : 0)
    if (isLottery && hasRedeemed(learner, String(winRecordId)))
      throw new Refusal(1001, '这份奖品已经领过了')
    if (!isLottery)
      checkOrder(product, num, learner)
    if (product.courseId && saleOf(courseOf(product.courseId), learner).hasCourseBuyoutRight)
      throw new Refusal(1001, '这门课您已经有了')
    // the coins that are shown beside an offset that is off are not spent
    if (realPrice !== cost.amount || cost.amount < 0 || cost.coinNum < 0 || ((product.paymentType !== 1 || useCoin) && coinNum !== cost.coinNum))
      throw new Refusal(1001, '价格有变化，请重新确认')
    if (cost.coinNum > coinsOf(learner))
      throw new Refusal(1001, '抱歉，您的通宝不足')
    if (product.type === 1 && !addressId)
      throw new Refusal(1001, '请先添加收货地址')
    if (payType === 4 && cost.amount > purseOf(learner, device))
      throw new Refusal(1022, '荷包余额不足')
    const order: MallOrder = { orderNo: newOrderNo(), product, num, unit, ...cost, device, payType, winRecordId: isLottery ? String(winRecordId) : undefined, time: dayjs().format(), isPaid: false }
    ordersOf(learner).unshift(order)
    addCoins(learner, -cost.coinNum, product.title)
    awaitPayment(order, learner, () => setPaid(order, learner))
    if (payType === 4 || !cost.amount)
      setPaid(order, learner)
    return order.orderNo
  },

  '/api/product/dealCancelOrder': ({ orderNo }, learner) => {
    const order = ordersOf(learner).find(order => order.orderNo === orderNo)
    if (!order)
      throw new Refusal(1001, '没有这个订单')
    cancelPayment(order)
    ordersOf(learner).splice(ordersOf(learner).indexOf(order), 1)
    addCoins(learner, order.coinNum, `退回：${order.product.title}`)
  },

  '/api/product/getCourseOrder': (page, learner) => paged(ordersOf(learner).map(toRecord), page),
} satisfies Endpoints
