/** What the mall sells. Prices are those for everybody; members pay `discount` tenths of them. */
export interface Product {
  id: number
  /** 1 goods, 2 a course, 5 what members of the 秘典 library have anyway. */
  type: 1 | 2 | 5
  /** 1 money that coins may pay a part of, 2 coins, 3 both together, 4 money. */
  paymentType: 1 | 2 | 3 | 4
  title: string
  /** What the pictures show, beside what the title speaks of. */
  shows: string[]
  price: number
  coinNum: number
  priceOrigin: number
  discount?: number
  numSale: number
  /** How many there are. */
  stock?: number
  /** How many each learner may buy. */
  limit?: number
  /** The course that it opens. */
  courseId?: number
  /** The entries of the 秘典 library that it opens. */
  secrets?: number[]
  about: { title: string, content: string }[]
}

/** The same is said of all that is sent by post. */
const delivery = {
  title: '发货',
  content: '<p>付款后三天内寄出，寄到中国内地的地址不另收运费。收到时有破损，请拍下来联系客服，我们补寄。</p>',
}

export const products: Product[] = [
  {
    id: 301,
    type: 1,
    paymentType: 1,
    title: '十四经循行挂图',
    shows: ['合谷'],
    price: 39.9,
    coinNum: 3990,
    priceOrigin: 59,
    discount: 8,
    numSale: 2186,
    about: [
      {
        title: '一面墙，十四条路',
        content: `
          <p>正面、背面、侧面各一幅，十二正经和任脉、督脉一条一种颜色。穴名和定位依国家标准《经穴名称与定位》（GB/T 12346）。</p>
          <p>挂在书桌对面最好用：抬头找一条，从起点念到终点，再低头在自己手上走一遍。</p>
          <ul><li>每幅宽50厘米，高110厘米</li><li>无纺布面，可以卷，不反光</li><li>上下有木轴，带挂绳</li></ul>
          <p>挂图用来认路。扎针请找医生。</p>`,
      },
      delivery,
    ],
  },
  {
    id: 302,
    type: 1,
    paymentType: 2,
    title: '《伤寒论》六经提纲书签',
    shows: ['条文'],
    price: 0,
    coinNum: 600,
    priceOrigin: 18,
    discount: 8,
    numSale: 5320,
    about: [
      {
        title: '六枚书签，六句话',
        content: `
          <p>读《伤寒论》，先记住这六句。竹片上只刻原文，不加解释，解释留给您自己写在书边。</p>
          <blockquote>太阳之为病，脉浮，头项强痛而恶寒。<br>阳明之为病，胃家实是也。<br>少阳之为病，口苦，咽干，目眩也。</blockquote>
          <p>另外三枚是太阴、少阴和厥阴，收到再读。</p>
          <ul><li>每枚长12厘米，宽1.8厘米</li><li>竹子会随天气微微弯，压在书里就平了</li></ul>`,
      },
      delivery,
    ],
  },
  {
    id: 303,
    type: 1,
    paymentType: 3,
    title: '《素问》抄写本',
    shows: ['抄写'],
    price: 9.9,
    coinNum: 500,
    priceOrigin: 25,
    discount: 8,
    numSale: 1874,
    about: [
      {
        title: '抄一遍，比看三遍记得牢',
        content: `
          <p>左页印《上古天真论》到《生气通天论》三篇原文，竖排，有句读；右页是空的格子。一天一页，一个半月抄完。</p>
          <p>纸偏厚，钢笔、毛笔都不洇。抄错了不用撕，在旁边点一点，古人也是这样改的。</p>
          <ul><li>大16开，96页，线装，可以摊平</li><li>不含笔</li></ul>`,
      },
      delivery,
    ],
  },
  {
    id: 304,
    type: 1,
    paymentType: 4,
    title: '薄荷种植盒',
    shows: [],
    price: 29,
    coinNum: 0,
    priceOrigin: 35,
    discount: 9,
    numSale: 963,
    about: [
      {
        title: '先养活一味药',
        content: `
          <p>一只陶盆，一包土，一小包薄荷种子。种子比芝麻还小，撒在湿土面上，不要埋，放在亮的地方，土别干。</p>
          <p>长到一掌高就可以掐尖，越掐越密。揉一片叶子闻一闻，再去翻《药典》里“薄荷”那一条，会记得很牢。</p>
          <p>盆里的薄荷用来认药、闻香，做菜时添一两片。身体不舒服，还是去看医生。</p>
          <ul><li>陶盆口径14厘米，有底孔和托盘</li><li>冬天家里低于十度时，等开春再种</li></ul>`,
      },
      delivery,
    ],
  },
  {
    id: 305,
    type: 2,
    paymentType: 2,
    title: '用通宝换课：冰箱里的本草课',
    shows: ['陈皮'],
    price: 0,
    coinNum: 1800,
    priceOrigin: 19.9,
    discount: 8,
    numSale: 742,
    limit: 1,
    courseId: 13,
    about: [
      {
        title: '换了就能学',
        content: '<p>和花钱买的是同一门课，长期有效。换好以后，在“我的订单”里点“去学习”。</p><p>已经有这门课的同学，不用再换。</p>',
      },
    ],
  },
  {
    id: 306,
    type: 5,
    paymentType: 2,
    title: '锦囊：五则读原文',
    shows: ['桂枝汤'],
    price: 0,
    coinNum: 900,
    priceOrigin: 12,
    discount: 8,
    numSale: 418,
    limit: 1,
    secrets: [1, 2, 4, 24, 25],
    about: [
      {
        title: '先看原文，再听老师讲',
        content: '<p>从秘典里选出的五则，都是周文海老师讲怎么读原文的：“主之”和“宜”差在哪里，方后的小字要不要背，“知犯何逆”是谁犯的。换好以后，在秘典的“已购买”里就能读全文。</p><p>秘典会员可以免费看全部锦囊，不用兑换。</p><p>古方是读的，不是照着吃的，不要自己抓药。</p>',
      },
    ],
  },
  {
    id: 307,
    type: 1,
    paymentType: 3,
    title: '《大医精诚》手抄卷轴',
    shows: [],
    price: 58,
    coinNum: 800,
    priceOrigin: 128,
    numSale: 17,
    stock: 30,
    limit: 1,
    about: [
      {
        title: '三十卷，写完为止',
        content: `
          <p>一位退休的老药师，每天早上写一卷。起首是这一句：</p>
          <blockquote>凡大医治病，必当安神定志，无欲无求，先发大慈恻隐之心，誓愿普救含灵之苦。</blockquote>
          <p>每一卷的墨色和行气都不一样，寄出哪一卷，不能挑。</p>
          <ul><li>宣纸，宽34厘米，长138厘米</li><li>挂在避开阳光和灶台的地方</li></ul>`,
      },
      delivery,
    ],
  },
  {
    id: 308,
    type: 1,
    paymentType: 1,
    title: '艾灸用灭火筒',
    shows: [],
    price: 16,
    coinNum: 1600,
    priceOrigin: 22,
    discount: 9,
    numSale: 3051,
    about: [
      {
        title: '灸完，看着它灭',
        content: `
          <p>艾条外面黑了，里面还红着。插进筒里，没有空气，一会儿就灭，比用水浇干净，剩下的半根下次还能点。</p>
          <p>筒身会烫，放在瓷盘上，别放在床边。拔出来以前，先等它凉透。</p>
          <p>发热、怀孕、手脚感觉变钝、对艾烟过敏的人不要灸，孩子不要在家灸。还没有学过，先看免费课《在家艾灸之前，先看完这四课》。</p>
          <ul><li>黄铜，高7厘米，配直径1.8厘米的艾条</li></ul>`,
      },
      delivery,
    ],
  },
]
