import type { CoinTask } from './operations'

/** How many coins a task gives each time. */
export const coinsOf = ({ coinNum }: CoinTask) => coinNum === -1 ? '实际支付额' : String(coinNum)

/** How often it can be done. */
export const timesOf = ({ num }: CoinTask) => num === -1 ? '不限' : String(num)
