/*
 * Holds the library's books and answers the request for the ten with the highest count of readers.
 * Records written here are joined with those of theory and remedies, sorted, and given a rank and
 * a cover once, when the module loads. That finished list is exported, and article pages search it
 * by title.
 */
import type { Endpoints } from './server.ts'
import { countText } from './articles.ts'
import { remedies } from './classics/library/remedies.ts'
import { theory } from './classics/library/theory.ts'
import { picture } from './server.ts'

/**
 * What has to be written down for a book. Rank and photo are left out because they are derived
 * when the lists are joined.
 */
export interface LibraryBook {
  /**
   * Says nothing about order: the list below goes from 9 to 11, and rank comes from pointNum
   * alone.
   */
  id: number
  bookName: string
  /**
   * Free text, not a fixed set that the compiler would check, so a misspelt category goes
   * unnoticed here.
   */
  category: string
  author: string
  /**
   * Also free text, which leaves room for a span such as 战国至汉.
   */
  dynasty: string
  /** How many have read it. */
  pointNum: number
  wordCount: number
  /** Of the printed book: the app may have fewer. */
  chapterCount: number
  /**
   * Optional, so code that shows a book has to do without it.
   */
  publishingAgency?: string
  /** 1 is for members, 2 for those of the 秘典 library. */
  vipType?: number
  /**
   * Plain text in the records below, unlike the HTML of articles and camps.
   */
  description: string
}

/**
 * Already stands by falling pointNum, but nothing relies on that, as the joined list is sorted
 * again. Books with equal counts keep their joined order, which puts these before theory and
 * remedies.
 */
const mostRead: LibraryBook[] = [
  {
    id: 1,
    bookName: '伤寒论',
    category: '伤寒金匮',
    wordCount: 32_000,
    chapterCount: 10,
    author: '张仲景',
    dynasty: '东汉',
    publishingAgency: '青穹古籍室',
    pointNum: 68_420,
    description: '建安年间不到十年，张仲景两百多口的族人死了三分之二，他在自序里说，这就是他写书的缘由。通行的本子由北宋校正医书局校定，明代赵开美翻刻，近四百条，一百一十多张方。条文很短，方后的煎服法别跳过去。',
  },
  {
    id: 2,
    bookName: '黄帝内经素问',
    category: '医经',
    wordCount: 19_000,
    chapterCount: 81,
    author: '佚名',
    dynasty: '战国至汉',
    publishingAgency: '青穹古籍室',
    pointNum: 61_250,
    description: '多半是黄帝问、岐伯答，后面几篇轮到雷公来请教黄帝。原有八十一篇，其中两篇早已亡佚。今天读的是唐代王冰编次、北宋林亿等人校正的本子。这里先收了二十一篇，不必从头硬啃，读完第一篇和第二篇再往下挑。',
  },
  {
    id: 3,
    bookName: '汤头歌诀',
    category: '方书',
    wordCount: 12_000,
    chapterCount: 21,
    author: '汪昂',
    dynasty: '清',
    publishingAgency: '杏坞书社',
    pointNum: 54_380,
    description: '二十类，两百首七言歌，一首记住一张方，有的还带上它的亲戚。汪昂在康熙三十三年写成，自序署名“八十老人”。歌里只有药名和主治，没有用量和禁忌，背熟了也不能拿来抓药。这里收了一百七十二首，催吐、安胎、毒性太大和底本缺字的没有放进来。',
  },
  {
    id: 4,
    bookName: '本草纲目',
    category: '本草',
    wordCount: 1_900_000,
    chapterCount: 52,
    author: '李时珍',
    dynasty: '明',
    publishingAgency: '青穹古籍室',
    pointNum: 49_760,
    description: '一千八百九十二种药，前后写了二十七年，在南京刻成的时候作者已经去世。书里有考证，有传闻，有渔夫和猎户告诉他的事，前人弄错的地方，他一条条地辨。当博物书读最好。不少药后来才知道有毒，照方吃不得。',
  },
  {
    id: 5,
    bookName: '金匮要略',
    category: '伤寒金匮',
    wordCount: 31_000,
    chapterCount: 25,
    author: '张仲景',
    dynasty: '东汉',
    publishingAgency: '青穹古籍室',
    pointNum: 42_190,
    description: '和《伤寒论》本是一部书，讲的是杂病：咳喘、胸痹、水肿、黄疸，另有三篇专写妇人病。它失传了很久，北宋王洙在馆阁的虫蛀旧简里翻到一个节本，才又有人读到。',
  },
  {
    id: 6,
    bookName: '濒湖脉学',
    category: '诊法',
    wordCount: 11_000,
    chapterCount: 3,
    author: '李时珍',
    dynasty: '明',
    publishingAgency: '杏坞书社',
    pointNum: 37_640,
    description: '二十七种脉，每种几首七言诗。浮脉像摸榆钱，涩脉像轻刀刮竹。书很薄，一个下午能翻完，手指要跟上来得好几年。书后的《四言举要》只收了讲脉的前半篇。',
  },
  {
    id: 7,
    bookName: '神农本草经',
    category: '本草',
    wordCount: 13_000,
    chapterCount: 4,
    author: '佚名',
    dynasty: '东汉',
    publishingAgency: '青穹古籍室',
    pointNum: 33_870,
    description: '现存最早的药物学著作，收药三百六十五种，分上、中、下三品。原书早已不在，现在的本子是后人从历代本草里辑出来的。读到“久服轻身”请当历史看：排在上品头一位的丹砂，含的是汞。',
  },
  {
    id: 8,
    bookName: '温病条辨',
    category: '温病',
    wordCount: 98_000,
    chapterCount: 7,
    author: '吴鞠通',
    dynasty: '清',
    publishingAgency: '竹简斋',
    pointNum: 29_350,
    description: '十九岁那年父亲病逝，吴鞠通觉得自己不懂医没有脸见人，这才去买医书。几年后侄子又死于温病。书按上、中、下三焦来写，银翘散和桑菊饮都在上焦篇里。',
  },
  {
    id: 9,
    bookName: '黄帝内经灵枢',
    category: '医经',
    wordCount: 81_000,
    chapterCount: 81,
    author: '佚名',
    dynasty: '战国至汉',
    publishingAgency: '青穹古籍室',
    pointNum: 26_480,
    description: '九种针的长短，十二条经脉的走向，下针时眼睛看哪里，学针灸的人绕不过它。今本出自南宋史崧献出的家藏旧本，八十一篇。',
  },
  {
    id: 11,
    bookName: '医学三字经',
    category: '入门',
    wordCount: 26_000,
    chapterCount: 4,
    author: '陈修园',
    dynasty: '清',
    publishingAgency: '杏坞书社',
    pointNum: 19_840,
    description: '“医之始，本岐黄。”三个字一句，先讲医学的来历，再讲二十多种病。陈修园写给初学的人，他自己是坚定的尊古派，骂起后世的医书毫不客气，读的时候可以打个折扣。',
  },
]

/** Most read first. */
export const books = [...mostRead, ...theory, ...remedies].sort((one, other) => other.pointNum - one.pointNum).map((book, index) => ({ ...book, rank: index + 1, photo: picture(`《${book.bookName}》`, 210, 280) }))

/**
 * The list is sorted and ranked by now, so the slice holds ranks 1 to 10. Counts become text only
 * at this point, because sorting needs them as numbers.
 */
export default {
  '/api/book/editorRecommend': () => books.slice(0, 10).map(({ id, bookName, author, photo, rank, pointNum }) => ({
    bookId: id,
    bookName,
    author,
    photo,
    rank,
    pointNum: countText(pointNum),
  })),
} satisfies Endpoints
