import type { Course, Lesson } from './courses.ts'

// Short courses on single subjects, so that lists are as long as a real school's.

interface Series {
  title: (subject: string) => string
  subtitle: string
  lessons: string[]
}

interface Group {
  /** One of the course types. */
  type: number
  tag: string
  teacher: string
  subjects: string
  series: Series[]
}

const herbs: Series[] = [
  { title: herb => `${herb}：性味、归经与用量`, subtitle: '看一眼，闻一闻，再说它能做什么', lessons: ['长在哪里，哪一段入药', '四气五味，落在哪条经', '用几克，哪些人别用'] },
  { title: herb => `${herb}的五个老搭档`, subtitle: '同一味药，换个同伴就换了方向', lessons: ['最常见的一对', '一散一收的一对', '古方里的另外三对', '自己配一次'] },
]

const groups: Group[] = [
  {
    type: 1,
    tag: '内经',
    teacher: '陶俊杰',
    subjects: '上古天真论 四气调神大论 生气通天论 金匮真言论 阴阳应象大论 灵兰秘典论 六节藏象论 五脏别论 异法方宜论 经脉别论 太阴阳明论 热论 咳论 举痛论 痹论 痿论',
    series: [
      { title: chapter => `《${chapter}》逐句读`, subtitle: '先断句，再释义，最后合上书说一遍', lessons: ['通读一遍，把字认全', '上半篇：它在问什么', '下半篇：岐伯怎么答', '合上书，说给人听'] },
      { title: chapter => `带着问题读《${chapter}》`, subtitle: '一篇古文，三个今天还在问的问题', lessons: ['古人为什么关心这个', '三段历代注家的争论', '放到今天的诊室里'] },
    ],
  },
  {
    type: 1,
    tag: '伤寒金匮',
    teacher: '周文海',
    subjects: '太阳病 阳明病 少阳病 太阴病 少阴病 厥阴病 痰饮病 胸痹 血痹虚劳 百合病 水气病 黄疸病',
    series: [
      { title: illness => `${illness}：从提纲到主方`, subtitle: '抓住提纲证，方子自己会站出来', lessons: ['提纲里的每一个字', '主方与它的方后注', '相邻的两张方，差在哪里'] },
      { title: illness => `${illness}医案四则`, subtitle: '先写下你的方，再翻开老师的', lessons: ['第一案：典型', '第二案：夹杂', '第三案：误治以后', '第四案：留给你'] },
    ],
  },
  { type: 2, tag: '解表清热', teacher: '林素芬', subjects: '麻黄 桂枝 荆芥 防风 薄荷 菊花 柴胡 葛根 石膏 知母 黄芩 金银花', series: herbs },
  { type: 2, tag: '补益', teacher: '林素芬', subjects: '人参 黄芪 白术 山药 甘草 当归 熟地黄 白芍 麦冬 枸杞子 杜仲 菟丝子', series: herbs },
  {
    type: 2,
    tag: '方剂',
    teacher: '林素芬',
    subjects: '四君子汤 四物汤 二陈汤 逍遥散 六味地黄丸 补中益气汤 归脾汤 温胆汤 生脉散 玉屏风散',
    series: [
      { title: formula => `${formula}方解`, subtitle: '君臣佐使，各自做了什么', lessons: ['出处与原文', '一味一味看进去', '煎服与禁忌'] },
      { title: formula => `${formula}，加一味减一味`, subtitle: '看老师怎样把一张老方改到合身', lessons: ['什么时候可以加减', '临床常用的六种变化', '改过头的教训'] },
    ],
  },
  {
    type: 3,
    tag: '腧穴',
    teacher: '何志诚',
    subjects: '足三里 三阴交 合谷 太冲 内关 百会 关元 中脘 风池 委中 阳陵泉 涌泉',
    series: [
      { title: point => `${point}：取穴与手法`, subtitle: '跟着镜头，在自己身上找准它', lessons: ['骨头和肌肉给的路标', '按、揉、灸，各用多大力气', '常见的三种找错'] },
      { title: point => `${point}能管多远`, subtitle: '从近处的酸痛，到远处的脏腑', lessons: ['它在哪条经上', '配上另一个穴', '四个临床片段'] },
    ],
  },
  {
    type: 3,
    tag: '经络',
    teacher: '何志诚',
    subjects: '手太阴肺经 手阳明大肠经 足阳明胃经 足太阴脾经 手少阴心经 手太阳小肠经 足太阳膀胱经 足少阴肾经 手厥阴心包经 手少阳三焦经 足少阳胆经 足厥阴肝经',
    series: [
      { title: channel => `循着${channel}走一遍`, subtitle: '卷起袖子，用手指走完全程', lessons: ['起点在哪里', '沿途的重要穴位', '这条经不舒服时，身体怎么说', '每天五分钟的循经按揉'] },
    ],
  },
  {
    type: 4,
    tag: '内科',
    teacher: '宋立新',
    subjects: '失眠 头痛 眩晕 胃痛 便秘 久咳 心悸 汗多 耳鸣 腰痛 水肿 口疮',
    series: [
      { title: illness => `${illness}的辨证思路`, subtitle: '先分寒热虚实，再谈用什么方', lessons: ['问诊时别漏掉的五句话', '四种常见证型', '什么情况要先去医院'] },
      { title: illness => `${illness}跟诊录`, subtitle: '三位病人，三条不同的路', lessons: ['第一位：说不清哪里不舒服', '第二位：药吃了不少', '第三位：换个角度'] },
    ],
  },
  {
    type: 4,
    tag: '妇儿',
    teacher: '许晓梅',
    subjects: '痛经 月经不调 产后调养 更年期 小儿积食 小儿咳嗽 小儿夜啼 小儿发热',
    series: [
      { title: topic => `${topic}：家里人先学的一课`, subtitle: '看得懂变化，才不会慌', lessons: ['身体正在发生什么', '在家可以做的三件事', '哪些信号不能等'] },
    ],
  },
]

/** Numbers that look as if they had grown by themselves, the same at every start. */
const spread = (id: number, step: number, range: number) => id * step % range

export const moreCourses: Course[] = groups
  .flatMap(group => group.series.flatMap(series => group.subjects.split(' ').map(subject => ({ ...group, ...series, subject }))))
  .map(({ type, tag, teacher, subject, title, subtitle, lessons }, index) => {
    const id = 101 + index
    const price = 19 + 10 * spread(id, 7, 12)
    return {
      id,
      type,
      tag,
      title: title(subject),
      subtitle,
      teacher,
      price,
      originalPrice: price + 40,
      memberPrice: spread(id, 3, 5) ? price - 10 : 0,
      learners: 160 + spread(id, 7919, 26_000),
      chapters: [{
        title: subject,
        lessons: lessons.map((lesson, number): Lesson => ({
          title: lesson,
          type: spread(id + number, 5, 3) ? 'video' : 'audio',
          duration: 420 + spread(id + number, 131, 900),
          isFree: number === 0 && spread(id, 3, 4) ? true : undefined,
        })),
      }],
    }
  })
  // a school's courses do not come sorted by subject
  .sort((a, b) => spread(a.id, 59, 193) - spread(b.id, 59, 193))
