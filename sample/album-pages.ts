import type { Endpoints } from './server.ts'
import { albums } from './albums.ts'
import { countText, dayText } from './articles.ts'
import { reactionsTo } from './reactions.ts'
import { paged, Refusal } from './server.ts'
import { sounds, soundUrl, timeText } from './study.ts'

/** The signs of the 24 terms, after 《月令七十二候集解》. */
const signs = `
  立春 东风解冻 蛰虫始振 鱼陟负冰
  雨水 獭祭鱼 候雁北 草木萌动
  惊蛰 桃始华 仓庚鸣 鹰化为鸠
  春分 玄鸟至 雷乃发声 始电
  清明 桐始华 田鼠化为鴽 虹始见
  谷雨 萍始生 鸣鸠拂其羽 戴胜降于桑
  立夏 蝼蝈鸣 蚯蚓出 王瓜生
  小满 苦菜秀 靡草死 麦秋至
  芒种 螳螂生 鵙始鸣 反舌无声
  夏至 鹿角解 蜩始鸣 半夏生
  小暑 温风至 蟋蟀居壁 鹰始击
  大暑 腐草为萤 土润溽暑 大雨时行
  立秋 凉风至 白露降 寒蝉鸣
  处暑 鹰乃祭鸟 天地始肃 禾乃登
  白露 鸿雁来 玄鸟归 群鸟养羞
  秋分 雷始收声 蛰虫坯户 水始涸
  寒露 鸿雁来宾 雀入大水为蛤 菊有黄华
  霜降 豺乃祭兽 草木黄落 蛰虫咸俯
  立冬 水始冰 地始冻 雉入大水为蜃
  小雪 虹藏不见 天气上升地气下降 闭塞而成冬
  大雪 鹖鴠不鸣 虎始交 荔挺出
  冬至 蚯蚓结 麋角解 水泉动
  小寒 雁北乡 鹊始巢 雉始雊
  大寒 鸡乳 征鸟厉疾 水泽腹坚`.trim().split('\n').map(line => line.trim().split(' '))

const signsOf = (title: string) => signs.filter(([term]) => title.includes(term!)).map(([term, ...lines]) => `<h3>${term}</h3><p>${lines.join('<br>')}</p>`).join('')

/** What the readers wrote beside a recording, by the episode. An episode without a note has the words of its album. */
const notes: Record<number, string> = {
  101: `
    <p>全书从一个问题开始：听说从前的人活过一百岁，动作还利落，现在的人五十岁就不行了，是世道变了，还是人自己弄的？</p>
    <p>岐伯的回答里有十二个字，我每次念到都想慢下来：</p>
    <blockquote>食饮有节，起居有常，不妄作劳</blockquote>
    <p>后半篇讲女子以七年为一段、男子以八年为一段，从换牙讲到白头。数字听听就好，那是古人归纳的一条大致的曲线，不是谁的期限。</p>
    <p>跟读的空当留得比较长。第一遍只听，第二遍再出声。</p>`,
  102: `
    <p>四季各一段，写的是几点睡、几点起、心里该是什么样子。春天的那句我最喜欢，“夜卧早起，广步于庭”，头发散开，衣带松着，在院子里慢慢走。</p>
    <p>冬天那一段反过来，“早卧晚起，必待日光”。录这一句的时候是腊月早上六点，录音间没有暖气，我自己没有做到。</p>`,
  103: '<p>“阳气者，若天与日。”整篇就站在这一句上。中间讲出汗吹风、发怒、吃得太咸太甜各会怎样，像家里的老人在旁边念叨。</p>',
  104: '<p>东南西北配上肝心肺肾，再配味道、颜色、牲口、谷物。一口气排下来，背它比懂它容易。第一次听，可以只记每一方的颜色。</p>',
  105: `
    <p>这一篇最长。开头“阴阳者，天地之道也”大家都会背，背到“清阳出上窍，浊阴出下窍”就开始乱了，因为“清阳”“浊阴”一连有三组，差一个字就跳了行。</p>
    <p>我录了四遍。第三遍也跳了，剪的时候才听出来。</p>`,
  106: '<p>把身体说成一个朝廷：心是君主，肺是宰相，肝是将军，胆管决断。十二个脏腑，十一个官职，每个只有一句话。适合在等电梯的时候背。</p>',
  109: '<p>东方的人吃鱼吃盐，用砭石；西方多用药；北方冷，用灸；南方用细针；中央的人用导引按摩。为什么同一种病有好几种治法，这一篇说是因为人住的地方不一样。</p>',
  111: '<p>“诊法常以平旦”，天刚亮，还没走动、没吃东西的时候摸脉。后面讲脉随四季：春天像鱼浮在水波里，冬天像虫子藏好了不动。</p>',
  112: `
    <p>怎么知道一个人的脉快不快？医生用自己的呼吸去数。</p>
    <blockquote>人一呼脉再动，一吸脉亦再动，呼吸定息脉五动，闰以太息，命曰平人。</blockquote>
    <p>前提是数的人自己没病，所以后面紧跟着一句：医不病。</p>`,
  701: '<p>两百多口人的家族，不到十年死了三分之二，其中七成死于伤寒。张仲景没有写自己怎么难过，他写的是“感往昔之沦丧，伤横夭之莫救，乃勤求古训，博采众方”。</p><p>后半篇骂当时的医生，骂得很具体：按了手不按脚，对坐一会儿就开方。今天听着也脸红。</p>',
  901: '<blockquote>肚腹三里留，腰背委中求，<br>头项寻列缺，面口合谷收。</blockquote><p>二十个字，四个穴位，各管一片地方。歌是帮人记住去哪里找，哪种肚子疼能用、哪种该马上去急诊，歌里没有写。孕妇不要按合谷。</p>',
}

type Album = typeof albums[number]

const every = albums.flatMap(album => album.episodes.map((episode, index) => ({ album, episode, index })))

/** The last episode is as new as its album, the others came one a day. */
export const episodeDaysAgo = ({ daysAgo, episodes }: Album, index: number) => daysAgo + episodes.length - 1 - index

function toEpisode({ album, episode: { id, title }, index }: typeof every[number]) {
  const [sound, seconds] = sounds[id % sounds.length]!
  return {
    audioId: id,
    title,
    anchor: album.anchor,
    photo: album.photo,
    logo: album.photo,
    duration: timeText(seconds),
    aliUrl: soundUrl(sound),
    formatCountView: countText(Math.round(album.countView / (index + 2))),
    formatPublishTime: dayText(episodeDaysAgo(album, index)),
  }
}

function find(audioId: unknown) {
  const found = every.find(({ episode }) => episode.id === Number(audioId))
  if (!found)
    throw new Refusal(1001, '这段音频已经不在了')
  return found
}

export const episodesOf = (albumId: unknown) => every.filter(({ album }) => album.id === Number(albumId)).map(toEpisode)

/** An episode as lists know it. */
export const episodeOf = (audioId: unknown) => toEpisode(find(audioId))

function toAlbum({ id: albumId, title, photo, anchor, author, description, episodes }: Album) {
  return { albumId, title, photo, anchor, author, description, countChapter: episodes.length }
}

export default {
  '/api/audio/getAudioUnionDetail': ({ audioId }, learner) => {
    const album = albums.find(({ id }) => id === Number(audioId))
    if (!album)
      throw new Refusal(1001, '这个专辑已经不在了')
    return { ...toAlbum(album), ...reactionsTo(6, album.id, learner) }
  },
  // an audio that is asked for by itself is its whole list
  '/api/audio/getSoloAudioList': ({ audioId, ...page }) =>
    paged(every.filter(({ album, episode }) => [album.id, episode.id].includes(Number(audioId))).map(toEpisode), page),
  '/api/audio/getSoloAudioDetail': ({ audioId }, learner) => {
    const found = find(audioId)
    const { id, description } = found.album
    const text = notes[Number(audioId)] ?? (signsOf(found.episode.title) || `<p>${description}</p>`)
    return { ...toEpisode(found), albumId: id, description: text, ...reactionsTo(5, audioId, learner) }
  },
} satisfies Endpoints
