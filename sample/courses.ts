/*
 * Holds the courses with their chapters and lessons, and serves the four types they are sorted
 * into. The written list is joined with `moreCourses`, and each course gets a cover; the result,
 * `courses`, is what other modules build on. Cards, tags, recommendations and texts to read are
 * derived from it, mostly by position: lessons have no identifiers of their own, and the order of
 * the courses counts as their age. Where something is inserted therefore matters as much as what
 * is inserted.
 */
import type { Endpoints } from './server.ts'
import { moreCourses } from './more-courses.ts'
import { picture } from './server.ts'

/**
 * The numbers tie several tables together: `type` of each course, the banners in the course centre
 * and the keys of its picks all use 1 to 4. A fifth type would need its own picks there, or it
 * would show those for all types. Don't use 0, because `ofType` takes the number 0 for no type at
 * all and would return everything.
 */
const courseTypes = [
  { type: 1, name: '经典', courseImg: picture('松针', 164, 136, '') },
  { type: 2, name: '本草', courseImg: picture('百合', 164, 136, '') },
  { type: 3, name: '针灸', courseImg: picture('柳', 164, 136, '') },
  { type: 4, name: '临证', courseImg: picture('当归', 164, 136, '') },
]

/**
 * A lesson has no identifier. It is worked out from the course and the position among all its
 * lessons, as course id times 1000 plus the position counted from 1: the first lesson of course 1
 * is 1001, and comments are stored under `lesson-1001`. Inserting or removing a lesson shifts all
 * the later ones of the course, and what is stored under the old numbers would then belong to
 * other lessons. Adding at the very end of a course leaves the existing numbers alone.
 */
export interface Lesson {
  /**
   * For a lesson of the type `article`, this is also the title of the text to read and is handed
   * to `picture` for its image. Repeated titles do no harm there, since texts are looked up by
   * number and not by title.
   */
  title: string
  /**
   * The type decides where a lesson turns up. An `article` becomes a text to read, but only if it
   * has `content`; without it, it is left out there, though it still takes up its number. Articles
   * don't count among the lessons to try on a card either, so course 11, with four articles and
   * the first one free, shows 0. The label for courses that can be listened to requires every
   * lesson to be `audio`; a single video, as in course 8, is enough to lose it.
   */
  type: 'audio' | 'video' | 'article'
  /** Seconds to listen, watch or read. */
  duration: number
  /** Open to everyone as a trial. */
  isFree?: true
  /** The article itself, or what a recorded lesson hands out to read. */
  content?: string
}

/**
 * Chapters group the lessons but don't take part in their numbering, which runs on across them.
 * The first chapter of course 1 has four lessons, so the first one of the second chapter is number
 * 5 and gets 1005. Moving the border between two chapters thus changes no identifier as long as
 * the lessons keep their order.
 */
export interface Chapter {
  /**
   * Nothing is looked up by this title, and neither the cards nor the texts to read use it, so it
   * can be reworded freely.
   */
  title: string
  /**
   * The order here is the order of the identifiers. The list may be empty, but it must be there:
   * other modules flatten the chapters with `flatMap`, and a missing list would put an undefined
   * entry among the lessons, on which reading `type` fails.
   */
  lessons: Lesson[]
  /**
   * Belongs to the chapter as a whole and is not a lesson. Adding or removing it shifts no lesson
   * number and doesn't change the count by which a card tells a long course from a short one.
   */
  homework?: string
}

/**
 * What is written down for a course by hand. The cover is not part of it, since it is added when
 * `courses` is built; code that needs `photo` takes its type from `courses` and not from here. Tag
 * numbers, labels and the texts about prices are not stored either but worked out in the course
 * centre, so they follow when a field changes.
 */
export interface Course {
  /**
   * Must be unique across this list and `moreCourses`, which share one range: the list here uses 1
   * to 14, and the recommendations also name ids such as 24 and 31. They search with `find`, so of
   * two courses with the same id only the first would ever be recommended. The id is also the base
   * of the lesson numbers and part of the key under which comments on the course are kept, so
   * changing it cuts the course off from both.
   */
  id: number
  /** One of `courseTypes`. */
  type: number
  /**
   * Equal texts are one tag, so spelling matters. Courses with the same tag should have the same
   * type, because the tag list keeps one type for each, that of the last course; `妇儿` stands on
   * courses 5 and 7, both of type 4. The tag is joined with the other labels by commas, so it must
   * not contain one itself.
   */
  tag: string
  /**
   * Also what the cover is made from, at 360 by 256 here and at 686 by 326 for a card. Some titles
   * name the number of lessons, as in courses 2, 8 and 12, and have to be changed along with them.
   */
  title: string
  /**
   * Goes out as the description on the card. It may state numbers too: the one of course 6 speaks
   * of eight recordings, which is how many lessons it has.
   */
  subtitle: string
  /**
   * Becomes the author of each article among the course's lessons, as with the four of course 11.
   * The album of further reading is not affected, since it chooses by the author that stands on
   * the article itself.
   */
  teacher: string
  /** Prices in yuan. */
  price: number
  /**
   * In this list it is never lower than `price`, and equal to it only for course 9, where both are
   * 0. The cards don't carry it, so changing it has no effect on them.
   */
  originalPrice: number
  /**
   * Zero has a meaning that depends on `price`. With a price above 0, as for course 6 at 49 yuan,
   * it says that members pay nothing; with a price of 0, as for course 9, the course is free to
   * everyone. It can't stand for a course without a special price for members, because the card
   * would then call it free to them. Such a course would have to repeat its `price` here.
   */
  memberPrice: number
  /**
   * A plain number, which the card turns into text. It also decides two other things: a card is
   * marked as hot above 25,000, so course 1 with 24,160 is not and course 5 with 27,450 is, and
   * sorting by type 2 in the course lists goes by it, largest first.
   */
  learners: number
  chapters: Chapter[]
}

/**
 * The order carries meaning. The course centre shows the courses in this order unless told to
 * sort, and takes the last six, reversed, as the newest, so a new course belongs at the end.
 * Putting one in front would also renumber the tags, which are counted by first appearance. Titles
 * and lessons have to agree: course 2 promises fifty herbs and has 13, 13, 12 and 12 lessons,
 * course 8 promises twenty formulas and has 5, 6, 5 and 4. Course 1 has twelve lectures and a
 * closing article, thus 13 lessons.
 */
const list: Course[] = [
  {
    id: 1,
    type: 1,
    tag: '伤寒金匮',
    title: '伤寒论十二讲',
    subtitle: '从一张桂枝汤走进六经，每天二十分钟',
    teacher: '周文海',
    price: 199,
    originalPrice: 299,
    memberPrice: 159,
    learners: 24160,
    chapters: [
      {
        title: '太阳病　上篇',
        lessons: [
          {
            title: '第一讲　一部书，为什么从“脉浮”说起',
            type: 'video',
            duration: 1172,
            isFree: true,
            content: `
              <blockquote>太阳之为病，脉浮，头项强痛而恶寒。</blockquote>
              <p>六经像六道门，太阳在最外面。邪气敲门，正气出来迎，脉就浮到了表面；太阳经从头顶下到后项，所以先是这一带发僵发疼；卫气被困住，暖不到皮肤，人便怕冷。</p>
              <p>记住三样里的最后一样。前人说“有一分恶寒，便有一分表证”，怕冷还在，病多半还没离开门口。</p>`,
          },
          {
            title: '第二讲　营卫不和说的是什么',
            type: 'video',
            duration: 980,
            isFree: true,
            content: `
              <blockquote>病常自汗出者，此为荣气和。荣气和者，外不谐，以卫气不共荣气谐和故尔。</blockquote>
              <p>营（也写作“荣”）在脉里滋养，卫在脉外看守。这位病人营气没有毛病，是看门的卫气走了神，门关不严，汗就自己淌出来。</p>
              <p>两个人合作不好，不一定都有错。读到“不和”，先问是谁没跟上，再去想怎么劝。</p>`,
          },
          {
            title: '第三讲　桂枝为君，芍药为臣',
            type: 'video',
            duration: 1085,
            isFree: true,
            content: `
              <p>桂枝三两，芍药三两，炙甘草二两，生姜三两，大枣十二枚。</p>
              <ul>
                <li>桂枝辛温，走到体表去帮卫气。</li>
                <li>芍药酸敛，留在里面护住营阴。</li>
                <li>生姜帮桂枝，大枣帮芍药，甘草把两边拉到一起。</li>
              </ul>
              <p>君臣的分量一样重，一散一收，方才站得稳。把芍药加到六两，就变成桂枝加芍药汤，转去管太阴的腹满时痛。剂量一动，主意就换了。</p>`,
          },
          {
            title: '第四讲　服桂枝汤，为什么要喝热粥',
            type: 'audio',
            duration: 852,
            content: `
              <p>方后注可以拆成四步，边听边在书上标出来：</p>
              <ul>
                <li>温服一升，过一小会儿，喝一碗热稀粥。</li>
                <li>盖好被子，等全身微微潮润。</li>
                <li>汗出病退，剩下的药不再喝。</li>
                <li>没有汗，照前法再服，间隔逐次缩短。</li>
              </ul>
              <p>热粥有两重用意，一是借谷气助药力，二是替出汗的人预备本钱。</p>`,
          },
        ],
        homework: '写出你理解的“调和营卫”',
      },
      {
        title: '太阳病　下篇',
        lessons: [
          {
            title: '第五讲　无汗的人，遇见麻黄汤',
            type: 'video',
            duration: 1126,
            content: `
              <p>麻黄三两，桂枝二两，炙甘草一两，杏仁七十个。</p>
              <p>同样头痛发热，桂枝汤的病人有汗，脉浮缓；麻黄汤的病人无汗而喘，浑身骨节都疼，脉浮紧。一个门关不严，一个门打不开。</p>
              <p>方后特意写着“不须啜粥”。麻黄发汗的力气已经够大，不用再添柴。平素多汗、心悸或血压高的人，遇到麻黄尤其要先问医生。</p>`,
          },
          {
            title: '第六讲　小青龙汤：水停在心下',
            type: 'video',
            duration: 1214,
            content: `
              <blockquote>伤寒表不解，心下有水气，干呕，发热而咳。</blockquote>
              <p>外面有寒，里面有水，两头夹着一个肺，于是咳喘，痰稀得像蛋清，吐出来带泡沫。</p>
              <p>麻黄、桂枝去开外面的寒，干姜、细辛、半夏去化里面的水，五味子和芍药把散出去的力气收一收，甘草居中。青龙行云布雨，名字起得很有画面。</p>`,
          },
          {
            title: '第七讲　喝了水就吐，五苓散怎么看',
            type: 'audio',
            duration: 934,
            content: `
              <blockquote>渴欲饮水，水入则吐者，名曰水逆，五苓散主之。</blockquote>
              <p>嘴里渴，不一定是身体缺水，也可能是水堵在半路，送不到嘴边。越喝，堵得越厉害。</p>
              <p>茯苓、猪苓、泽泻开下面的水道，白术让脾重新运水，桂枝推动膀胱的气化。服法里有一句“多饮暖水”，水路通了，喝下去的水才算数。</p>`,
          },
        ],
      },
      {
        title: '阳明与少阳',
        lessons: [
          {
            title: '第八讲　白虎与承气：热有没有形',
            type: 'video',
            duration: 1263,
            content: `
              <p>热气弥漫，大热、大汗、大渴、脉洪大，肚子却是软的，用白虎汤清：石膏、知母、炙甘草、粳米。</p>
              <p>热与宿食结成硬块，腹胀满疼，按着更痛，大便不通，用承气汤下：大黄、芒硝、枳实、厚朴，按轻重增减。</p>
              <p>房间里热，开窗；炉膛里堵着煤渣，得把渣掏出来。先分清有形、无形，再谈清和下。</p>`,
          },
          {
            title: '第九讲　少阳是一扇门的枢轴',
            type: 'video',
            duration: 1158,
            content: `
              <p>太阳主开，阳明主合，少阳在中间转。转不动了，人就忽冷忽热，口苦，肋下发胀。</p>
              <p>病在半表半里，发汗伤津液，攻下伤正气，仲景两条路都不许走，只留下“和解”。</p>
              <p>小柴胡汤煎好去渣以后，还要再煎一次，让七味药的脾气磨合均匀。“和”字连煎法都照顾到了。</p>`,
          },
        ],
        homework: '找一则小柴胡汤的医案，圈出你认为的主证，说说理由',
      },
      {
        title: '三阴病',
        lessons: [
          {
            title: '第十讲　太阴：理中汤守住中焦',
            type: 'audio',
            duration: 896,
            content: `
              <blockquote>自利不渴者，属太阴，以其脏有寒故也，当温之。</blockquote>
              <p>拉肚子却不口渴，是一个很好用的线索：里面没有热，是脾阳不够暖。</p>
              <p>人参、干姜、白术、炙甘草，四味都往中间使劲。书里说服药后腹中还没有热起来，可以加量；喝完也要跟一碗热粥，和桂枝汤遥遥相应。</p>`,
          },
          {
            title: '第十一讲　少阴的两条路：四逆汤与黄连阿胶汤',
            type: 'video',
            duration: 1307,
            content: `
              <p>少阴管着心与肾，一火一水。火弱下去，手脚冰冷，脉微欲绝，要用附子、干姜、炙甘草把阳气追回来，这是四逆汤。</p>
              <p>水干下去，心火没人管，烦得整夜睡不着，便用黄连、黄芩清上，阿胶、芍药滋下，再搅进两枚鸡子黄，这是黄连阿胶汤。</p>
              <p>前一条路在今天多半通向急诊室。学它，是为了早一点认出危险。</p>`,
          },
          {
            title: '第十二讲　厥阴：从乌梅丸回望六经',
            type: 'video',
            duration: 1436,
            content: `
              <blockquote>厥阴之为病，消渴，气上撞心，心中疼热，饥而不欲食。</blockquote>
              <p>上面热，下面寒，饿了又不想吃。阴到了尽头，阳正要生出来，两股气拧在一起。</p>
              <p>乌梅丸也就把黄连、黄柏和附子、干姜请进同一张方，用大酸的乌梅领着。学到这里，不妨从第一讲的“脉浮”重新走一遍：每一经都在回答同一个问题，病在哪里，正气还剩多少。</p>`,
          },
        ],
      },
      {
        title: '学完以后',
        lessons: [
          {
            title: '凭记忆画一张六经地图',
            type: 'article',
            duration: 150,
            content: `
              <p>十二讲听完，先别急着从头再来。拿一张白纸，合上书，把六经画出来：三阳在上，三阴在下。</p>
              <ul>
                <li>每一经写一句提纲，记不全，就写你记得的那几个字。</li>
                <li>每一经放一张方，想想它为什么站在那里。</li>
                <li>画上箭头：病从哪里来，会往哪里去。</li>
              </ul>
              <p>空着的地方，就是第二遍要慢慢听的地方。</p>`,
          },
        ],
      },
    ],
  },
  {
    id: 2,
    type: 2,
    tag: '补益',
    title: '本草入门：一年四季里的五十味药',
    subtitle: '从厨房里的生姜、陈皮讲起，学会看性味、归经与配伍',
    teacher: '林素芬',
    price: 198,
    originalPrice: 298,
    memberPrice: 158,
    learners: 16240,
    chapters: [
      {
        title: '第一章　春：疏与养',
        lessons: [
          { title: '薄荷：一片叶子为什么能散风热', type: 'audio', duration: 760, isFree: true },
          { title: '柴胡：升举与疏解，用量说了算', type: 'video', duration: 1085, isFree: true },
          { title: '香附：气病之总司，女科之主帅', type: 'video', duration: 1292 },
          { title: '菊花：黄菊偏散，白菊偏养', type: 'audio', duration: 684 },
          { title: '桑叶：等霜的叶子', type: 'audio', duration: 612 },
          { title: '葛根：脖子发紧时，它来送水', type: 'video', duration: 943 },
          { title: '防风：风药里的润剂', type: 'audio', duration: 705 },
          { title: '荆芥：炒成炭，就换了一份差事', type: 'audio', duration: 668 },
          { title: '白芍：柔肝的人也会止痛', type: 'video', duration: 1017 },
          { title: '当归：名字里藏着回家的意思', type: 'video', duration: 1148 },
          { title: '枸杞子：平补肝肾，急不得', type: 'audio', duration: 639 },
          { title: '茵陈：三月是药，五月是柴', type: 'audio', duration: 592 },
          { title: '蒲公英：田埂上的清热好手', type: 'audio', duration: 576 },
        ],
      },
      {
        title: '第二章　夏：清与化',
        lessons: [
          { title: '金银花：忍冬藤上的两种颜色', type: 'video', duration: 874 },
          { title: '连翘：疮家圣药，也住在银翘散里', type: 'audio', duration: 731 },
          { title: '广藿香：暑天里的一阵芳香', type: 'audio', duration: 695 },
          { title: '荷叶：清暑，也托一托清阳', type: 'audio', duration: 558 },
          { title: '石膏：白虎汤里的那股凉意', type: 'video', duration: 962 },
          { title: '黄连：苦到什么程度才算恰好', type: 'video', duration: 1036 },
          { title: '陈皮：装在罐子里的时间', type: 'audio', duration: 823, isFree: true },
          { title: '茯苓：松根下的安静', type: 'audio', duration: 748 },
          { title: '薏苡仁：生用利湿，炒用健脾', type: 'audio', duration: 624 },
          { title: '白术：替脾撑伞的人', type: 'video', duration: 911 },
          { title: '砂仁：为什么总是最后下锅', type: 'audio', duration: 587 },
          { title: '半夏：有毒的块茎怎样变成良药', type: 'video', duration: 1254 },
          { title: '泽泻：让多余的水有路可走', type: 'audio', duration: 601 },
        ],
      },
      {
        title: '第三章　秋：润与收',
        lessons: [
          { title: '桔梗：一条往上开的船', type: 'audio', duration: 717 },
          { title: '杏仁：甜的上零食架，苦的进药柜', type: 'video', duration: 856 },
          { title: '百合：《金匮》用它命名了一种病', type: 'audio', duration: 792 },
          { title: '麦冬：润肺养胃，顺手清一清心', type: 'audio', duration: 683 },
          { title: '沙参：南北两家，原来不是同一科', type: 'video', duration: 805 },
          { title: '川贝母：润着化痰', type: 'audio', duration: 759 },
          { title: '玉竹：滋阴而不腻', type: 'audio', duration: 564 },
          { title: '五味子：五种味道，酸最当家', type: 'audio', duration: 736 },
          { title: '乌梅：一颗青梅熏黑以后', type: 'video', duration: 828 },
          { title: '山药：脾、肺、肾都认得它', type: 'audio', duration: 702 },
          { title: '酸枣仁：写给睡不着的人', type: 'video', duration: 987 },
          { title: '枇杷叶：刷去绒毛再下锅', type: 'audio', duration: 549 },
        ],
      },
      {
        title: '第四章　冬：温与藏',
        lessons: [
          { title: '生姜：厨房里的第一味药', type: 'audio', duration: 814 },
          { title: '桂枝：一根细枝，暖到指尖', type: 'video', duration: 1063 },
          { title: '肉桂：同一棵树，另一种脾气', type: 'audio', duration: 726 },
          { title: '附子：回阳第一，规矩也第一', type: 'video', duration: 1387 },
          { title: '人参：什么时候不该补', type: 'video', duration: 1241 },
          { title: '黄芪：一堵会呼吸的墙', type: 'video', duration: 1092 },
          { title: '熟地黄：九蒸九晒，黑得发亮', type: 'audio', duration: 847 },
          { title: '山茱萸：酸涩里的挽留', type: 'audio', duration: 653 },
          { title: '杜仲：折断它，看那些丝', type: 'audio', duration: 618 },
          { title: '艾叶：能入煎剂，也能点成一炷暖', type: 'video', duration: 934 },
          { title: '大枣：十二枚，不只是为了甜', type: 'audio', duration: 572 },
          { title: '甘草：最后一讲，留给“国老”', type: 'video', duration: 1176 },
        ],
        homework: '挑一味你家里就有的药食，写下它的性味、归经和一个不适合它的人',
      },
    ],
  },
  {
    id: 3,
    type: 3,
    tag: '经络',
    title: '十四经入门：从手指尖走到脚趾尖',
    subtitle: '卷起袖子，每课认识一条经、找到一个穴',
    teacher: '何志诚',
    price: 239,
    originalPrice: 329,
    memberPrice: 189,
    learners: 18730,
    chapters: [
      {
        title: '第一圈　肺、大肠、胃、脾',
        lessons: [
          { title: '肺经：两手虎口一交叉，摸到列缺', type: 'video', duration: 1124, isFree: true },
          { title: '大肠经：合谷往上，还有曲池', type: 'video', duration: 1068 },
          { title: '胃经：从眼睛下面走到第二脚趾', type: 'video', duration: 1342 },
          { title: '脾经：三阴交，三条阴经在这里会面', type: 'video', duration: 1095 },
        ],
      },
      {
        title: '第二圈　心、小肠、膀胱、肾',
        lessons: [
          { title: '心经：神门，腕横纹上的一扇小门', type: 'video', duration: 873 },
          { title: '小肠经：后溪管着脖子和后背', type: 'video', duration: 946 },
          { title: '膀胱经：背上两条并行的路', type: 'video', duration: 1518 },
          { title: '肾经：涌泉，脚底的一口泉', type: 'video', duration: 982 },
        ],
      },
      {
        title: '第三圈　心包、三焦、胆、肝',
        lessons: [
          { title: '心包经：晕车的人都听说过内关', type: 'video', duration: 837 },
          { title: '三焦经：翻过手来，外关正对着内关', type: 'video', duration: 864 },
          { title: '胆经：在头侧来回转弯', type: 'video', duration: 1276 },
          { title: '肝经：太冲，脚背上的出气口', type: 'video', duration: 1013 },
        ],
      },
      {
        title: '一前一后　任脉与督脉',
        lessons: [
          { title: '任脉：从气海到膻中', type: 'video', duration: 952 },
          { title: '督脉：大椎、百会和一条挺直的脊梁', type: 'video', duration: 1037 },
        ],
        homework: '在自己身上画出一条经，拍照上传，标三个穴位',
      },
    ],
  },
  {
    id: 4,
    type: 4,
    tag: '诊断',
    title: '看懂舌头',
    subtitle: '六次练习，从一张自然光下的照片开始',
    teacher: '宋立新',
    price: 99,
    originalPrice: 129,
    memberPrice: 69,
    learners: 31580,
    chapters: [
      {
        title: '六次练习',
        lessons: [
          {
            title: '怎样拍一张能用的舌象',
            type: 'article',
            duration: 120,
            isFree: true,
            content: `
              <p>早晨起床后，吃东西、刷牙之前最好。面朝窗户，不开闪光灯，不开美颜。</p>
              <p>嘴自然张大，舌尖轻轻向下，放松地伸出来。用力绷着，颜色会变深；伸得太久，颜色会变暗，所以三秒就收。</p>
              <ul>
                <li>第一张拍舌面，要看得到舌根。</li>
                <li>第二张把舌尖翘起，拍舌下的两条青筋。</li>
                <li>旁边写下日期、昨晚睡得怎样、正在吃什么药。</li>
              </ul>
              <p>连续拍七天，你会发现同一个人的舌头也有天晴天阴。</p>`,
          },
          { title: '颜色：淡、红、绛、紫', type: 'video', duration: 1046 },
          { title: '形状：胖瘦、齿痕与裂纹', type: 'video', duration: 978 },
          { title: '舌苔：厚薄看深浅，润燥看津液', type: 'video', duration: 1132 },
          {
            title: '三种最容易看错的情形',
            type: 'article',
            duration: 150,
            content: `
              <p><b>染了色的苔。</b>一杯咖啡能染出黄苔，几颗杨梅能染出黑苔。颜色浮在表面、漱口后变浅的，先不算。</p>
              <p><b>天生的裂纹。</b>不少健康人从小就有，多年不变，也没有不舒服。裂纹新近才出现，又伴着口干，才值得多问几句。</p>
              <p><b>只看舌头。</b>淡胖的舌，可能是阳虚，也可能是气虚夹湿。缺了脉象、症状和病史，它只是一张没有说明的照片。舌边有不愈的溃疡或硬块超过两周，请尽快去口腔科。</p>`,
          },
          { title: '二十张舌象，大家一起猜', type: 'video', duration: 1864 },
        ],
        homework: '上传连续七天的舌象，用一句话说出变化',
      },
    ],
  },
  {
    id: 5,
    type: 4,
    tag: '妇儿',
    title: '从初潮到绝经：写给女性的身体课',
    subtitle: '把不好意思问的事，平平静静讲清楚',
    teacher: '许晓梅',
    price: 168,
    originalPrice: 228,
    memberPrice: 128,
    learners: 27450,
    chapters: [
      {
        title: '二七，天癸至',
        lessons: [
          { title: '第一次月经来之前，妈妈可以说些什么', type: 'audio', duration: 945, isFree: true },
          { title: '痛经不该只靠忍：寒、瘀、虚各有样子', type: 'video', duration: 1267 },
          { title: '早来与迟到，周期里的几种心思', type: 'audio', duration: 1038 },
        ],
      },
      {
        title: '四七，身体盛壮',
        lessons: [
          { title: '备孕这半年，先把觉睡好', type: 'audio', duration: 986 },
          { title: '孕期里哪些药食要绕开', type: 'video', duration: 1154 },
          { title: '产后一百天，气血慢慢回来', type: 'video', duration: 1211 },
        ],
      },
      {
        title: '七七，天癸竭',
        lessons: [
          { title: '潮热和心烦，是换季时的风', type: 'audio', duration: 1073 },
          { title: '绝经以后再出血，请当天就去检查', type: 'audio', duration: 527, isFree: true },
        ],
      },
    ],
  },
  {
    id: 6,
    type: 1,
    tag: '内经',
    title: '一篇《四气调神》，听完一年',
    subtitle: '八段音频，立春听到大寒',
    teacher: '陶俊杰',
    price: 49,
    originalPrice: 69,
    memberPrice: 0,
    learners: 9860,
    chapters: [
      {
        title: '随季节听',
        lessons: [
          { title: '春三月，此谓发陈', type: 'audio', duration: 874, isFree: true },
          { title: '披着头发散步的古人', type: 'audio', duration: 792 },
          { title: '夏三月，此谓蕃秀', type: 'audio', duration: 861 },
          { title: '“无厌于日”，别讨厌太阳', type: 'audio', duration: 738 },
          { title: '秋三月，此谓容平', type: 'audio', duration: 816 },
          { title: '早卧早起，与鸡俱兴', type: 'audio', duration: 704 },
          { title: '冬三月，此谓闭藏', type: 'audio', duration: 885 },
          { title: '心里像藏着一个好消息', type: 'audio', duration: 769 },
        ],
      },
    ],
  },
  {
    id: 7,
    type: 4,
    tag: '妇儿',
    title: '孩子的小肚子',
    subtitle: '积食、挑食、夜里哭，半夜两点也能翻出来看',
    teacher: '郑慧敏',
    price: 89,
    originalPrice: 119,
    memberPrice: 59,
    learners: 42370,
    chapters: [
      {
        title: '先学会观察',
        lessons: [
          { title: '脾常不足，是说还没长大', type: 'video', duration: 836, isFree: true },
          { title: '大便会告诉你的五件事', type: 'video', duration: 914 },
        ],
      },
      {
        title: '再学会照顾',
        lessons: [
          { title: '积食那几天，餐桌怎么摆', type: 'audio', duration: 752 },
          { title: '揉肚子、捏脊，手法轻一点', type: 'video', duration: 1187 },
          { title: '挑食与“喂得太多”，常常是同一件事', type: 'audio', duration: 823 },
          { title: '遇到这些情形，别犹豫，去急诊', type: 'video', duration: 645, isFree: true },
        ],
      },
    ],
  },
  {
    id: 8,
    type: 2,
    tag: '方剂',
    title: '二十张方，学会配伍',
    subtitle: '不背大部头，先和二十位常客交朋友',
    teacher: '林素芬',
    price: 268,
    originalPrice: 368,
    memberPrice: 218,
    learners: 13290,
    chapters: [
      {
        title: '散与和',
        lessons: [
          { title: '银翘散：一股清凉的风', type: 'video', duration: 1103, isFree: true },
          { title: '败毒散：发散的方里，为什么放人参', type: 'audio', duration: 876 },
          { title: '小柴胡汤：进退之间', type: 'video', duration: 1215 },
          { title: '逍遥散：疏、养、健，一次做完', type: 'video', duration: 1142 },
          { title: '半夏泻心汤：辛开苦降', type: 'audio', duration: 958 },
        ],
      },
      {
        title: '清与利',
        lessons: [
          { title: '白虎汤：米在药里做什么', type: 'audio', duration: 817 },
          { title: '黄连解毒汤：三焦各有人管', type: 'audio', duration: 784 },
          { title: '导赤散：心火从小便走', type: 'audio', duration: 741 },
          { title: '五苓散：口渴，未必缺水', type: 'video', duration: 1026 },
          { title: '平胃散：把潮湿的厨房晾干', type: 'audio', duration: 793 },
          { title: '藿香正气散：不只在夏天', type: 'video', duration: 989 },
        ],
      },
      {
        title: '补与养',
        lessons: [
          { title: '四君子汤：温和的力量', type: 'video', duration: 967 },
          { title: '补中益气汤：往上托一把', type: 'video', duration: 1184 },
          { title: '四物汤：有动有静，才养得住血', type: 'video', duration: 1059 },
          { title: '六味地黄丸：补三分，泻三分', type: 'video', duration: 1131 },
          { title: '生脉散：三味药，一夏天的汗', type: 'audio', duration: 698 },
        ],
      },
      {
        title: '化与安',
        lessons: [
          { title: '二陈汤：陈的才好', type: 'audio', duration: 826 },
          { title: '温胆汤：胆小，不全是性格', type: 'audio', duration: 912 },
          { title: '半夏厚朴汤：喉咙里那颗咽不下的梅核', type: 'video', duration: 1048 },
          { title: '酸枣仁汤：虚烦不得眠', type: 'audio', duration: 883 },
        ],
        homework: '任选两张方，比较它们只差的那一两味药',
      },
    ],
  },
  {
    id: 9,
    type: 3,
    tag: '艾灸',
    title: '在家艾灸之前，先看完这四课',
    subtitle: '全部免费，先学安全，再学暖和',
    teacher: '何志诚',
    price: 0,
    originalPrice: 0,
    memberPrice: 0,
    learners: 56120,
    chapters: [
      {
        title: '四课',
        lessons: [
          { title: '哪些人、哪些时候不要灸', type: 'video', duration: 742, isFree: true },
          { title: '艾条离皮肤多远，手知道', type: 'video', duration: 815, isFree: true },
          { title: '三个好找的穴：足三里、关元、神阙', type: 'video', duration: 963, isFree: true },
          { title: '灸完口干、起泡，怎么办', type: 'video', duration: 688, isFree: true },
        ],
      },
    ],
  },
  {
    id: 10,
    type: 1,
    tag: '脉学',
    title: '指尖上的《濒湖脉学》',
    subtitle: '一周摸一种，摸的就是自己的手腕',
    teacher: '宋立新',
    price: 159,
    originalPrice: 199,
    memberPrice: 119,
    learners: 11840,
    chapters: [
      {
        title: '先把手指放对',
        lessons: [
          { title: '寸、关、尺，三根手指各站一处', type: 'video', duration: 937, isFree: true },
          { title: '举、按、寻：轻重之间', type: 'video', duration: 884 },
        ],
      },
      {
        title: '四对最常见的脉',
        lessons: [
          { title: '浮与沉：在哪一层遇见它', type: 'video', duration: 1018 },
          { title: '迟与数：数呼吸，不看表', type: 'audio', duration: 796 },
          { title: '滑与涩：珠子和刀片', type: 'video', duration: 1064 },
          { title: '弦与紧：琴弦和绳索', type: 'video', duration: 1027 },
        ],
        homework: '连续七天记录晨起脉象，只写位置和快慢',
      },
      {
        title: '脉之外',
        lessons: [
          { title: '脉和症状对不上，该信谁', type: 'audio', duration: 1153 },
        ],
      },
    ],
  },
  {
    id: 11,
    type: 4,
    tag: '医案',
    title: '跟着老中医读病案：从一张病历纸上看见辨证的全过程，连划掉的字也不放过',
    subtitle: '四则教学病案，每则都留一处让你先想',
    teacher: '宋立新',
    price: 59,
    originalPrice: 79,
    memberPrice: 39,
    learners: 7430,
    chapters: [
      {
        title: '四则病案',
        lessons: [
          {
            title: '划掉的“阴虚”：一位总是口干的会计',
            type: 'article',
            duration: 240,
            isFree: true,
            content: `
              <p>她三十九岁，每年春天做报表最忙。口干两个月，随身带着大水杯，自己买了麦冬泡水，越喝越胀。</p>
              <p>病历上先写了“阴虚”，又划掉。改动出在一句追问：“渴的时候，想喝多少？”她说，含一口就够，咽下去胃里晃荡。再看舌头，淡胖，苔白而滑。</p>
              <h3>先停在这里想一想</h3>
              <p>津液不足，会想大口喝；水停在中间送不上来，嘴里也干，却不愿多饮。后者要健脾化饮，麦冬滋腻，反倒添了负担。</p>
              <p>这则病案只学一件事：症状的名字相同，追问一句，路就分了岔。口渴又多尿、消瘦的人，要先查血糖。</p>`,
          },
          {
            title: '同一个头痛，换了三个位置',
            type: 'article',
            duration: 220,
            content: `
              <p>装修师傅四十六岁，头痛三年，病历上画了一颗小小的脑袋，三处打着叉。</p>
              <p>第一处在后脑，连着脖子，吹了风就犯。第二处在两侧，跟客户吵完架就跳着疼。第三处在前额，喝酒后的第二天，昏沉，想吐。</p>
              <h3>叉落在哪条经上</h3>
              <p>后脑属太阳，两侧属少阳，前额属阳明。他不是患了一种头痛，是三种日子各留下一种痛。治法随发作时的证候走，戒酒和戴帽子却是每次都写的医嘱。</p>
              <p>突然炸裂般的剧痛，或伴有呕吐、肢体无力、说话不清，不辨经络，直接叫救护车。</p>`,
          },
          {
            title: '怕冷的夏天：里面真的是寒吗',
            type: 'article',
            duration: 260,
            content: `
              <p>七月，一个年轻人穿着长袖进来，手脚冰凉。家人说他“阳虚”，炖了半个月羊肉。</p>
              <p>老师握了握他的手，又去摸胸口和肚子，烫的。再问，口苦，烦躁，大便三四天一次，小便黄。舌红，苔黄，脉弦有力。</p>
              <h3>凉的是手，热的是心</h3>
              <p>阳气郁在里面，到不了四肢，手脚就凉，古人称作“热厥”“阳郁”一类，轻重不同。给它加火，等于往关着门的屋里再搬一只炉子。</p>
              <p>病历边上留着一行铅笔字：“摸手以后，还要摸肚子。”寒热真假最考验人，自己觉得怕冷，也别急着进补。</p>`,
          },
          {
            title: '三诊不效之后，老师写下的检讨',
            type: 'article',
            duration: 230,
            content: `
              <p>退休的图书管理员，胃胀一年。第一诊疏肝，第二诊消食，第三诊健脾，方子都讲得通，胃照样胀。</p>
              <p>第四次，老师没有开方，只请她把一天从早说到晚。说到傍晚，她顿了顿：老伴走后，晚饭总是站在灶台边吃，五分钟吃完，怕看见对面的空椅子。</p>
              <h3>病历上的两行字</h3>
              <blockquote>我问了她吃什么，没有问她和谁吃。</blockquote>
              <p>那次的医嘱是去做胃镜，排除别的问题；再约楼下的老同事，每周一起吃三顿晚饭。药还是要用的，只是这一回，药不再独自赶路。</p>`,
          },
        ],
        homework: '写一段你自己的就诊经历，标出最关键的那句追问',
      },
    ],
  },
  {
    id: 12,
    type: 1,
    tag: '温病',
    title: '温病八讲：叶天士和吴鞠通的两张地图',
    subtitle: '一张画卫气营血，一张画上中下三焦',
    teacher: '周文海',
    price: 189,
    originalPrice: 259,
    memberPrice: 149,
    learners: 8960,
    chapters: [
      {
        title: '从口鼻到肺',
        lessons: [
          { title: '温邪上受，首先犯肺', type: 'video', duration: 1196, isFree: true },
          { title: '银翘散与桑菊饮，差在哪里', type: 'video', duration: 1074 },
        ],
      },
      {
        title: '越走越深',
        lessons: [
          { title: '卫之后方言气，营之后方言血', type: 'video', duration: 1248 },
          { title: '清营汤：热进了屋，还能请它出门', type: 'audio', duration: 963 },
          { title: '犀角退出以后，凉血的方怎么用', type: 'audio', duration: 917 },
        ],
      },
      {
        title: '湿与燥',
        lessons: [
          { title: '三仁汤：湿热像油和进了面', type: 'video', duration: 1135 },
          { title: '增液汤：给搁浅的船添水', type: 'audio', duration: 842 },
          { title: '三甲复脉汤：热退以后的虚风', type: 'audio', duration: 895 },
        ],
      },
    ],
  },
  {
    id: 13,
    type: 2,
    tag: '食养',
    title: '冰箱里的本草课',
    subtitle: '五样寻常食材，做饭时顺便听完',
    teacher: '林素芬',
    price: 19.9,
    originalPrice: 29.9,
    memberPrice: 0,
    learners: 38940,
    chapters: [
      {
        title: '打开冰箱',
        lessons: [
          { title: '葱白：切下来的那一段，别急着扔', type: 'audio', duration: 486, isFree: true },
          { title: '绿豆：汤色还绿的时候最解暑', type: 'audio', duration: 452 },
          { title: '山楂：红烧肉的老搭档', type: 'audio', duration: 517 },
          { title: '花椒：麻在舌尖，暖在肚里', type: 'audio', duration: 473 },
          { title: '豆豉：从一颗黑豆到栀子豉汤', type: 'audio', duration: 538 },
        ],
      },
    ],
  },
  {
    id: 14,
    type: 3,
    tag: '腧穴',
    title: '歌赋里的取穴心法',
    subtitle: '古人把临床经验押了韵，我们把韵脚还原成手法',
    teacher: '何志诚',
    price: 299,
    originalPrice: 399,
    memberPrice: 239,
    learners: 5270,
    chapters: [
      {
        title: '读与练',
        lessons: [
          { title: '四总穴歌：二十个字够用多久', type: 'video', duration: 1082, isFree: true },
          { title: '马丹阳十二穴：为什么多在四肢上找', type: 'video', duration: 1394 },
          { title: '标幽赋：像鱼咬住了钩', type: 'video', duration: 1467 },
          { title: '玉龙歌：一个穴透向另一个穴', type: 'video', duration: 1328 },
          { title: '行针指要歌：或针风，先向风府百会中', type: 'audio', duration: 876 },
        ],
        homework: '背诵《四总穴歌》，录音上传',
      },
    ],
  },
]

/**
 * Runs once, when the module loads. Each course is copied before `photo` is added, so the entries
 * of `list` stay without it, but the copies share their chapters with the originals. The courses
 * from `moreCourses` come last and so count as newer than those written here. The tags and the
 * texts to read are derived from this array when their own modules load, so a course pushed into
 * it later would appear in the lists but bring no new tag and no texts.
 */
export const courses = [...list, ...moreCourses].map(course => ({ ...course, photo: picture(course.title, 360, 256) }))

/**
 * Only the four types are served from here; the courses themselves go out through the modules that
 * import `courses`. The answer ignores the parameters of the call and is the same array each time,
 * so whoever receives it should not change it.
 */
export default {
  '/api/course/v3/getCourseByType': () => courseTypes,
} satisfies Endpoints
