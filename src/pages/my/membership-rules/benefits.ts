// The benefits of each membership, in the order of their icons where it is sold, and the files of their pictures.
const pictures = {
  redade: 'redade1 vurivi2 redade3 redade4 redade5 redade6 redade7 redade8 vurivi5 redade10 redade11 redade12',
  secret: 'vurivi4 redade2 vurivi3 vurivi1 redade9 vurivi6 vurivi7 vurivi11 vurivi8 vurivi9 vurivi10',
}

interface Benefit { name: string, image: string }

const names = {
  redade: '入会返券 上新特惠 会员折扣 等级特权 专属课程 明师讲座 专题优选 好文朗诵 通宝商城 缓存容量提升 经典诵读下载 长期有效',
  secret: '海量秘典 上新特惠 专属讲堂 入会返券 通宝商城 缓存容量提升 经典诵读下载 名医经验 专属身份标识 生日特权 节日特权',
}

export function benefitsOf(membership: keyof typeof pictures): Benefit[] {
  const files = pictures[membership].split(' ')
  return names[membership].split(' ').map((name, index) => ({ name, image: `/static/member_benefits/${files[index]}.png` }))
}
