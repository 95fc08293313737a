/** One day, or one week, of a camp. Each of its days names the lessons to study. */
interface Period {
  /**
   * Shown as it stands. Daily camps get theirs from daily, weekly ones have it written out.
   */
  title: string
  /**
   * The outer list holds days, the inner one the lesson ids of a day: [1006, 1901] is one day with
   * two lessons.
   */
  days: number[][]
}

/**
 * Stores no state such as running or ended, since that follows from start, the periods and the
 * clock.
 */
export interface Camp {
  id: number
  /** 0 has a task for each day, 1 a week at a time. */
  type: 0 | 1
  /**
   * Also the text from which the camp's homepage picture is made, and the camp's name on a
   * certificate.
   */
  theme: string
  /** The camp's first day, counted from the day on which the servers were started. */
  start: number
  people: number
  isFull?: true
  /** A class of the private school: everybody who gets there belongs to it, and no list shows it. */
  isSchool?: true
  /**
   * Must not be empty: the link on the camp's page leads to the first one.
   */
  courses: number[]
  /**
   * HTML, and may be empty, as for camp 21.
   */
  about: string
  periods: Period[]
}

/**
 * Index equals number, so numerals[3] is 三. The first slot only keeps the others in place.
 */
const numerals = ['', '一', '二', '三', '四', '五', '六', '七', '八', '九', '十']
/**
 * Holds for 1 to 99. From 11 on it joins tens and ones, dropping 一 before 十: 14 gives 十四, 21 gives
 * 二十一.
 */
const numeral = (count: number) => count < 11 ? numerals[count]! : `${numerals[Math.floor(count / 10)]!.replace('一', '')}十${numerals[count % 10]}`

/** Lessons from one to another. */
const lessons = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, index) => [first + index])
/**
 * Makes each day a period of its own, so eight lessons from 1801 to 1808 become 第一天 to 第八天. Within
 * the callback, lessons is the day's list of ids, not the function above.
 */
const daily = (days: number[][]): Period[] => days.map((lessons, index) => ({ title: `第${numeral(index + 1)}天`, days: [lessons] }))

/**
 * Camps 11 and 21 share this very array, so a change reaches both. A week may have fewer than
 * seven days with lessons: these have five, seven, four and five.
 */
const readingTogether: Period[] = [
  { title: '第一周　太阳在最外面', days: [[1001], [1002], [1801], [1003], [1802]] },
  { title: '第二周　有汗与无汗', days: [[1004], [1803], [1005], [1006, 1901], [1903], [1007], [1902]] },
  { title: '第三周　热有没有形', days: [[1008], [1804], [1009], [1805]] },
  { title: '第四周　三阴', days: [[1010], [1806], [1011], [1807], [1012]] },
]

/**
 * A negative start lies in the past. Camp 2 began at -3 with eight days, so it is in its fourth
 * day when the servers start, and camp 4 began at -50 with seven days and is over. The tests
 * expect certain standings from camps 1, 2, 3, 4, 12 and 14, so their dates and flags can't be
 * moved freely.
 */
export const camps: Camp[] = [
  {
    id: 2,
    type: 0,
    theme: '每天一条原文：跟读打卡',
    start: -3,
    people: 932,
    courses: [1, 12],
    about: '<p>一天只读一条《伤寒论》，跟着周文海老师念，念顺了再往下。第四天多读一篇短文，讲方子后面的小字。</p><p>通勤路上就能做完。念得慢没关系，别在心里默读，要出声。</p>',
    periods: daily(lessons(1801, 1808).map((day, index) => index === 3 ? [...day, 1901] : day)),
  },
  {
    id: 12,
    type: 1,
    theme: '三周，认识厨房里的药',
    start: -10,
    people: 1764,
    courses: [2, 13, 28],
    about: '<p>从灶台、茶罐走到药房的柜台，林素芬老师带大家把每天见面的东西重新认一遍：它是植物的哪一部分，什么脾气，谁不该多吃。</p><p>请准备一只白盘子，作业要拍照。只看、只闻、只当菜吃，<b>不把它当药</b>；正在长期服药的朋友，第二周第四天那篇短文请一定读。</p>',
    periods: [
      { title: '第一周　灶台边', days: [[13001], [13002], [13003], [13004], [13005], [2031], [2032]] },
      { title: '第二周　茶罐里', days: [[2001], [2002], [2015], [2008, 28001], [2012], [2022], [2028]] },
      { title: '第三周　药柜前', days: [[2021], [2033], [2034], [2039], [2040], [25001], [28004]] },
    ],
  },
  {
    id: 1,
    type: 0,
    theme: '二十一天，从太阳走到厥阴',
    start: 16,
    people: 1286,
    courses: [1],
    about: '<p>十二讲，中间夹着八条跟读，最后一天读一篇课外文章。每天二十分钟左右，第三周会觉得长，那是阳明和少阳，熬过去就好了。</p><p>读过白话本就能跟上。手边有一本带原文的《伤寒论》更好，哪个出版社的都行。</p>',
    periods: daily([...lessons(1001, 1004), ...lessons(1801, 1803), ...lessons(1005, 1009), ...lessons(1804, 1805), ...lessons(1010, 1012), ...lessons(1806, 1808), [1901]]),
  },
  {
    id: 11,
    type: 1,
    theme: '四周共读《伤寒论》',
    start: 13,
    people: 658,
    courses: [1],
    about: '<p>每周有四到七天上课，早上听、睡前听都行，当天听完才算。每周写一篇作业，助教会看，同学也会看。</p>',
    periods: readingTogether,
  },
  {
    id: 3,
    type: 0,
    theme: '十四天，走完十四条经',
    start: 5,
    people: 500,
    isFull: true,
    courses: [3, 14],
    about: '<p>何志诚老师每天带大家认一条经，在上面找到一个穴。卷起袖子和裤腿，用能洗掉的水笔点上，洗澡前都来得及改。</p><p>只找、只轻轻地按，不扎针。怀孕的朋友，合谷、三阴交和腰腹部的穴只看不按。</p>',
    periods: daily(lessons(3001, 3014)),
  },
  {
    id: 13,
    type: 1,
    theme: '两周，摸清自己的脉',
    start: 6,
    people: 300,
    isFull: true,
    courses: [10],
    about: '<p>每天早上起床前摸一分钟，记下位置和快慢，不下诊断。脉忽快忽慢、自己觉得心慌的，先去做心电图，再来上课。</p>',
    periods: [
      { title: '第一周　三根手指站哪里', days: lessons(10001, 10003) },
      { title: '第二周　浮沉迟数', days: lessons(10004, 10006) },
    ],
  },
  {
    id: 4,
    type: 0,
    theme: '桂枝汤类方共读',
    start: -50,
    people: 2110,
    courses: [1],
    about: '<p>七天，从桂枝汤读到五苓散。只看配伍怎样变，不讲怎么吃。</p>',
    periods: daily(lessons(1001, 1007)),
  },
  {
    id: 14,
    type: 1,
    theme: '两周，看懂自己的舌头',
    start: -40,
    people: 3475,
    courses: [4],
    about: '<p>每天早上对着窗户拍一张，两周以后把照片排成一排。舌边的溃疡或硬块两周没有好，请去口腔科，不要等结营。</p>',
    periods: [
      { title: '第一周　先拍准', days: lessons(4001, 4003) },
      { title: '第二周　再看懂', days: lessons(4004, 4006) },
    ],
  },
  {
    id: 21,
    type: 1,
    theme: '医塾·伤寒研读班',
    start: -10,
    people: 46,
    isSchool: true,
    courses: [1],
    about: '',
    periods: readingTogether,
  },
  {
    id: 22,
    type: 1,
    theme: '医塾·经络腧穴跟练班',
    start: -3,
    people: 38,
    isSchool: true,
    courses: [3],
    about: '<p>何志诚老师每天带大家认一条经，在上面找到一个穴。只找、只轻轻地按，不扎针。怀孕的同学，合谷、三阴交和腰腹部的穴只看不按。</p>',
    periods: [
      { title: '第一周　肺经到膀胱经', days: lessons(3001, 3007) },
      { title: '第二周　肾经到督脉', days: lessons(3008, 3014) },
    ],
  },
]
