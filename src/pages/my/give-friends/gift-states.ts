import type { SealName } from '@/components/picture/seal.vue'
import type { GiftOrder } from '@/components/share/use-gift'

interface GiftState {
  seal: SealName
  colour: string
  /** What the list says, and the gift's own page. */
  inList?: string
  inDetails?: string
}

const received = { seal: 'zengsongchenggong', colour: 'var(--jade)' } as const

const states: GiftState[] = [
  { seal: 'weizengsong', colour: 'var(--muted)', inList: '共一份，暂未被领取', inDetails: '共1份，暂未被赠送' },
  { seal: 'zengsongzhong', colour: 'var(--bronze)', inList: '共一份，暂未被领取', inDetails: '共1份，暂未被领取' },
  { ...received, inList: '共一份，已领完', inDetails: '共1份，已领完' },
]

/** How far a gift is on its way to the friend. */
export const stateOf = ({ isRecieved }: GiftOrder): GiftState => states[isRecieved] ?? received
