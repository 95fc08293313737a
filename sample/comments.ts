/*
 * Keeps the comments under articles, courses, lessons, audio and secrets, and answers the calls
 * that list, write, like and delete them. Each comment belongs to a place, a key such as
 * `article-2` or `course-1`, which the handlers build from the numbers in a call. What others
 * wrote lies in one fixed table, while a learner's own comments hang on the learner and are mixed
 * in only when that learner asks. An own comment's identifier carries the learner's token before a
 * `~`, and `commentsBeside` relies on that to find the right list again. Both kinds pass through
 * `postsFor` and then `toComment`, which gives them the shape that is sent.
 */
import type { Post } from './posts.ts'
import type { Endpoints, Learner } from './server.ts'
import { dayText } from './articles.ts'
import { deletePost, likePost, postsFor } from './posts.ts'
import { findLearner, paged, Refusal } from './server.ts'

/**
 * One shape serves both sources. Entries in the tables below carry `daysAgo` and no `order`; those
 * that `write` adds carry `order` and no `daysAgo`. `ownComments` depends on each entry having one
 * of the two, so a new source of comments has to fill in one of them as well.
 */
interface Remark extends Post {
  /**
   * Age in days, not a date. `toComment` turns it into text through `dayText`, and `ownComments`
   * negates it to sort. When it is left out, `toComment` takes it as 0, which is what dates a
   * comment that was just written.
   */
  daysAgo?: number
  /** Of the lesson that it is about. */
  courseId?: number | string
  /** Tells which of a learner's own came later. */
  order?: number
  /** The editor's answer. */
  reply?: string
  /**
   * Nothing here sorts by this flag. Entries with 1 come first because the table puts them first,
   * even when they are older: in `course-9` the one from 5 days ago stands before the one from 2
   * days ago. To mark another entry, move it to the top of its list too. `toComment` sends 0 where
   * it is left out.
   */
  istop?: 0 | 1
}

/** What others wrote, newest first, by the article or course that they speak of. */
const remarks: Record<string, Remark[]> = {
  // 别什么都怪“湿气”
  'article-24': [
    { alias: '芡实糕', daysAgo: 0, content: '看完默默把购物车里的祛湿茶删了，三盒。', likes: 76, isVIP: 1 },
    { alias: '两站地铁', daysAgo: 0, content: '打鼾那条说的就是我爸。他不肯去，说打呼噜是睡得香', likes: 41, reply: '可以先录一段他夜里的呼吸，停住不出声的那几秒，放给他自己听。' },
    { alias: '岭南老黄', daysAgo: 0, content: '医生是北方人吧？来我们这边过个回南天再说。', likes: 58 },
  ],

  // 陈皮真的越陈越好吗
  'article-2': [
    { alias: '新会人在北方', daysAgo: 0, content: '新会人不服，但是发霉要扔这一条我服。我外婆每年晒两次，那才叫会存。', likes: 512, istop: 1, isVIP: 1, isShow: 1 },
    { alias: '南方的梅雨', daysAgo: 0, content: '表面长了点白的，擦掉还能用吗？', likes: 34, reply: '分不清是霜还是霉，就别用了。文章里写了，这种毒素煮不掉。' },
    { alias: '老赵学针', daysAgo: 0, content: '二〇〇九年的罐子能不能留着，罐子是好罐子', likes: 87 },
    { alias: '药柜第三排', daysAgo: 1, content: '补一句，橘红也有两种，二陈汤里的是橘的外层皮，化橘红是柚子，抓药别弄混。', likes: 96, isSecretVIP: 1 },
    { alias: '阿芬不吃辣', daysAgo: 1, content: '三到十克是几片啊，家里没有秤', likes: 12, reply: '每片大小差得多，还是称一次吧，厨房秤就够用。' },
    { alias: '茶馆跑堂', daysAgo: 1, content: '干这行十几年，能从皮上认出年份的人我见过两个，其中一个后来承认是猜的。', likes: 263 },
    { alias: '早起煮粥的小陈同学今天也在认真背汤头歌诀', daysAgo: 1, content: '姓陈，路过。', likes: 142 },
    { alias: '枇杷黄', daysAgo: 1, content: '嗓子干咳的时候我婆婆天天给我泡陈皮，越喝越干，原来不是我娇气！！', likes: 65 },
    { alias: '查字典的人', daysAgo: 2, content: '陶弘景那六味，有的本子写“枳实”，有的歌诀里是“枳壳”，编辑用的是哪个？', likes: 19, reply: '用的是《本草经集注》序录，写作“枳实”。“枳壳”见于后来的六陈歌。' },
    { alias: '林深见鹿', daysAgo: 2, content: '那我屯的怎么办', likes: 8 },
    { alias: '小满煮茶', daysAgo: 2, content: '闻起来有股哈喇味的，是不是也别喝了', likes: 15, reply: '是，别喝了。' },
    { alias: '一味甘草', daysAgo: 2, content: '第一次看到讲陈皮不是为了卖陈皮的。', likes: 97 },
  ],

  // 孩子咳嗽，先数一分钟呼吸
  'article-11': [
    { alias: '青囊未满', daysAgo: 1, content: '儿科护士。数的时候手轻轻放在孩子肚子上，比光用眼睛看准。哭着的时候数出来的不算。', likes: 468, istop: 1, isVIP: 1, isShow: 1 },
    { alias: '山药炒木耳', daysAgo: 1, content: '昨晚数了，四十四，三岁。去了医院真的是肺炎，现在在输液。谢谢。', likes: 731, reply: '谢谢您回来说一声。祝孩子早点好。' },
    { alias: '豆豆爸', daysAgo: 2, content: '我家五岁整，按四十还是三十算？', likes: 22, reply: '拿不准就按低的那个数，到了就去看。' },
    { alias: '花椒不麻', daysAgo: 3, content: '奶奶非说蜂蜜润肺。把这段念给她听，她说她就是这么喂大我的', likes: 118 },
  ],

  // 桂枝汤后面，还跟着一碗热粥
  'article-4': [
    { alias: '老方子新读', daysAgo: 2, content: '背了十年桂枝汤，没背过“不必尽剂”。惭愧。', likes: 264 },
    { alias: '规培第二年', daysAgo: 5, content: '问题是现在病房里上哪弄粥去，食堂六点就关了', likes: 156 },
    { alias: '不爱喝粥', daysAgo: 6, content: '喝面汤行吗', likes: 33, reply: '周老师说：方后忌的东西里就有“面”，还是喝粥。食堂关了，热米汤也行。' },
  ],

  // 吃着华法林，先别喝枸杞茶
  'article-13': [
    { alias: '换瓣第六年', daysAgo: 4, content: '本人吃华法林六年。刚开始医生只说少吃菠菜，没人提过枸杞。上个月INR到了3.9，查不出原因，现在有点明白了。', likes: 389, reply: '下次复查，请把喝过多少、喝了多久都告诉医生。' },
    { alias: '保温杯中年', daysAgo: 7, content: '我不吃华法林，吃的是利伐沙班，能喝吗？', likes: 47, reply: '林老师说：这一对的资料很少，少不等于安全。先别喝，问过开药的医生或药师再说。' },
    { alias: '药柜第三排', daysAgo: 9, content: '同行握手。我们窗口贴了一张“您的杯子里有什么”，真有人停下来看。', likes: 94, isSecretVIP: 1 },
  ],

  // 读方三年，治病三年
  'article-17': [
    { alias: '规培第二年', daysAgo: 6, content: '我在第二个三年的第二年，确实无方可用。', likes: 187, isVIP: 1 },
    { alias: '竹叶青青', daysAgo: 11, content: '无欲无求还怎么交房租啊老师', likes: 205 },
    { alias: '退休语文老师', daysAgo: 12, content: '“乃知天下无方可用”，我教作文也是这个体会。', likes: 74 },
  ],

  // 足三里，您可能一直按在骨头上
  'article-6': [
    { alias: '工位上的人', daysAgo: 3, content: '量了，以前按的那个地方离了两指远。难怪没感觉，我还以为自己经络不通', likes: 143 },
    { alias: '老赵学针', daysAgo: 9, content: '我手指粗，四指宽比老伴的多出一截，同一条腿我俩量出来不一样。按谁的？', likes: 57, reply: '谁的腿，用谁的手。' },
    { alias: '跑步的阿力', daysAgo: 15, content: '血栓那段救急。去年骑行回来小腿肿，队友要给我揉，幸亏没让。', likes: 211 },
  ],

  // 六味地黄丸，本来是开给孩子的
  'article-18': [
    { alias: '匿名的中年人', daysAgo: 5, content: '第一段有被冒犯到。', likes: 326 },
    { alias: '刷牙冠军', daysAgo: 16, content: '浓缩丸和大蜜丸差别大吗，药店说浓缩的劲大', likes: 28, reply: '每一丸含的药量不同，所以说明书上的吃法也不同，照手里那盒的说明书吃。' },
    { alias: '数学课代表', daysAgo: 20, content: '16:9，宽屏。记住了。', likes: 274 },
  ],

  // “但见一证便是”：小柴胡汤给初学者的一道难题
  'article-12': [
    { alias: '伤寒抄书人', daysAgo: 8, content: '不同意周老师。“有柴胡证”三个字本来就是说后面这一证，不是先有个判断。不然仲景何必多写一句？', likes: 88, reply: '周老师看到了，他说：“写在书边上没有？写上，过五年再看。”' },
    { alias: '县医院急诊', daysAgo: 19, content: '阑尾炎那里手心出汗。右下腹疼的真的先来急诊，别先翻书。', likes: 302 },
    { alias: '南瓜藤', daysAgo: 24, content: '所以到底哪一证？看完更糊涂了', likes: 61 },
  ],

  // 回家煎药，问得最多的七个问题
  'article-9': [
    { alias: '半夏一盏灯', daysAgo: 10, content: '在药房上班，今天打印了一张贴在窗口。第七个问题我们这儿也天天有。', likes: 326, isSecretVIP: 1, isShow: 1 },
    { alias: '租房党', daysAgo: 21, content: '电磁炉不认砂锅，用养生壶煮可以吗', likes: 52, reply: '玻璃的可以。它自己会停，时间要另外拿手机计。' },
    { alias: '糊过两锅的人', daysAgo: 30, content: '第二锅是因为去给第一锅拍照。', likes: 419 },
  ],

  // 逍遥散的说明里，原来没有“心情不好”
  'article-10': [
    { alias: '周一不想起', daysAgo: 12, content: '谢谢把那个电话写在最前面。', likes: 540 },
    { alias: '许老师的老病号', daysAgo: 26, content: '许大夫也是这么跟我说的，先让我去验血，结果是甲减', likes: 103 },
    { alias: '楚狂人', daysAgo: 35, content: '逍遥这个词《诗经》里的意思可不怎么好，是骂人的。', likes: 37 },
  ],

  // 城破第三天，园子里的芍药
  'article-3': [
    { alias: '江边种花', daysAgo: 18, content: '我们扬州现在还到处是芍药。花坛里的打过药，别学许叔微。', likes: 132 },
    { alias: '查字典的人', daysAgo: 40, content: '去翻了原文，“自指圃园，采芍药以利剂”，就这么几个字。', likes: 46 },
  ],

  // 半夏生，夏枯草枯
  'article-19': [
    { alias: '周末去爬山', daysAgo: 22, content: '上山认出三种，下山发现认错了两种。不挖，真的不挖。', likes: 155 },
    { alias: '舅舅也种药', daysAgo: 47, content: '你舅舅说得对。', likes: 68 },
  ],

  // 望闻问切，为什么“问”最费时间
  'article-27': [
    { alias: '早起的鸟', daysAgo: 31, content: '写了纸条去的，医生看完说你这个病人好带。', likes: 219 },
    { alias: '分诊台小吴', daysAgo: 62, content: '求求大家把“正在吃的药”写上，写不出名字就带盒子。', likes: 173, isVIP: 1 },
  ],

  // 中药房见习第九天
  'article-1': [
    { alias: '药柜第三排', daysAgo: 3, content: '第七剂少一块龙骨，太真实了。我当年少的是牡蛎，后来在鞋底找到。', likes: 286, isSecretVIP: 1 },
    { alias: '半夏一盏灯', daysAgo: 4, content: '扔了那颗川贝，我替它疼。扔得对。', likes: 97, isSecretVIP: 1, isShow: 1 },
    { alias: '林深见鹿', daysAgo: 5, content: '第十天呢', likes: 164, reply: '她说第十天全天在洗铜臼，没什么可写的。' },
  ],

  // 我妈把降压药停了，改喝菊花茶
  'article-5': [
    { alias: '夜里两点', daysAgo: 6, content: '我爸是改喝芹菜汁。已经把这篇发到家族群，现在群里很安静。', likes: 518 },
    { alias: '分诊台小吴', daysAgo: 7, content: '“量得勤先夸”这句记下了，我们总是先骂。', likes: 203, isVIP: 1 },
    { alias: '枇杷黄', daysAgo: 8, content: '菊花和枸杞能一起泡不', likes: 14, reply: '多数人可以。吃着华法林的不行，那一篇里写了。' },
  ],

  // 红糖姜水能做什么，不能做什么
  'article-15': [
    { alias: '阿芬不吃辣', daysAgo: 12, content: '疼了十一年，去年查出来是腺肌症。早点看到就好了。', likes: 367, reply: '现在开始治也不晚。下次复查，把每个月疼几天记下来带去。' },
    { alias: '豆豆爸', daysAgo: 20, content: '学会了，重点是“有人替你煮”。', likes: 441 },
  ],

  // “他怎么又不吃饭”
  'article-20': [
    { alias: '两个女儿的妈', daysAgo: 10, content: '“饼干！”笑死，我家那个喊的是“奶奶给的糖”。', likes: 612 },
    { alias: '青囊未满', daysAgo: 13, content: '补一句，追着喂最怕的不是惯坏，是呛到。坐下再吃。', likes: 398, isVIP: 1, isShow: 1 },
    { alias: '花椒不麻', daysAgo: 22, content: '收碗第一天，孩子没哭，我婆婆哭了', likes: 277 },
  ],

  // 邻居送的“三七”，请先不要泡酒
  'article-23': [
    { alias: '县医院急诊', daysAgo: 15, content: '今年收过一个，肚子胀得像六个月，就是泡酒喝的。人救回来了，肝没有全回来。', likes: 820, istop: 1 },
    { alias: '舅舅也种药', daysAgo: 19, content: '我们这儿管它叫“见肿消”，家家门口都有。刚才去拔了。', likes: 156 },
    { alias: '糖友老周', daysAgo: 33, content: '外敷行不行？', likes: 29, reply: '林老师说：也别敷。破了皮的地方会吸收，扭伤了用冷毛巾就好。' },
  ],

  // 怕针的人，扎了十次针
  'article-29': [
    { alias: '老赵学针', daysAgo: 18, content: '“酸得很有内容”，准。', likes: 233 },
    { alias: '工位上的人', daysAgo: 25, content: '显示器垫高以后我脖子好了，没扎针。书是《时间简史》，终于用上了', likes: 475 },
    { alias: '规培第二年', daysAgo: 36, content: '杀猪的大哥才是主角。', likes: 188, isVIP: 1 },
  ],

  // 写给凌晨三点还醒着的你
  'article-30': [
    { alias: '夜里两点', daysAgo: 3, content: '我比题目早一个小时。钟转过去了，晚安。', likes: 934 },
    { alias: '赶夜班的小罗', daysAgo: 11, content: '倒班的人怎么办，我早上八点才睡。', likes: 121, reply: '许老师说：下班路上戴墨镜，卧室遮光，倒班的日子也尽量固定睡觉的钟点。开车犯困就先别开。' },
  ],

  // 我爸的八段锦，只有六段半
  'article-33': [
    { alias: '退休语文老师', daysAgo: 21, content: '我们公园那一队，最后一段踮脚，大家都扶着一棵树。树已经歪了。', likes: 702 },
    { alias: '合唱团的阿澄', daysAgo: 39, content: '“调理脾胃须单举”他做没做？文章里没提。', likes: 45, reply: '作者说：做了，左手举得比右手高。' },
  ],

  // 月经的颜色、血块和一个小时
  'article-40': [
    { alias: '江边种花', daysAgo: 40, content: '返老还童那一条，我妈原话。', likes: 356 },
    { alias: '竹叶青青', daysAgo: 66, content: '男朋友看完问我卫生巾分日用夜用啊。二十六岁的人了', likes: 289 },
  ],

  // 伤寒论十二讲
  'course-1': [
    { alias: '规培第二年', daysAgo: 1, content: '第三讲听了四遍。以前只知道桂枝汤发汗，现在才知道芍药在里面干嘛。', likes: 142, isVIP: 1 },
    { alias: '老赵学针', daysAgo: 2, content: '周老师讲得慢，正好，我记笔记也慢。就是“漐漐”我写了半页才写像。', likes: 57 },
    { alias: '赶夜班的小罗', daysAgo: 4, content: '五苓散那一讲能不能出个视频，光听我脑子里画不出来', likes: 23, reply: '转告周老师了。课件里有这一讲的文字，可以先对着看。' },
    { alias: '伤寒抄书人', daysAgo: 9, content: '厥阴讲得太快了，前面十讲都那么细，到乌梅丸一下子就结课了。不太满意。', likes: 64 },
    { alias: '竹叶青青', daysAgo: 15, content: '给室友讲六经，讲到阳明她睡着了，算不算阳明主合', likes: 118 },
  ],

  // 本草入门
  'course-2': [
    { alias: '药柜第三排', daysAgo: 2, content: '附子那讲建议所有人听两遍，先听规矩，再听功效。', likes: 96, isSecretVIP: 1 },
    { alias: '阳台种薄荷', daysAgo: 6, content: '薄荷那课听完，去阳台掐了一片，长得像，闻着一点不凉，种了两年的可能是留兰香。', likes: 83 },
    { alias: '小满煮茶', daysAgo: 11, content: '五十味背到第二十味，前面的开始忘了，你们都怎么背的？', likes: 45 },
  ],

  // 十四经入门
  'course-3': [
    { alias: '工位上的人', daysAgo: 3, content: '膀胱经那课需要两个人学，自己够不着后背。', likes: 143 },
    { alias: '跑步的阿力', daysAgo: 8, content: '列缺终于摸到了！就一条小缝', likes: 39 },
  ],

  // 看懂舌头
  'course-4': [
    { alias: '刷牙冠军', daysAgo: 1, content: '早上喝完咖啡拍的，苔是黄的，吓得又听了一遍第一课。', likes: 301 },
    { alias: '南瓜藤', daysAgo: 5, content: '每天对着窗户伸舌头，对面楼的邻居已经换窗帘了', likes: 267 },
    { alias: '分诊台小吴', daysAgo: 13, content: '光线那课很有用。病人发来的舌头照片，一半是美颜过的。', likes: 92, isVIP: 1 },
  ],

  // 从初潮到绝经
  'course-5': [
    { alias: '两个女儿的妈', daysAgo: 2, content: '第一课是和大女儿一起听的，她戴着耳机，假装没在听。', likes: 388 },
    { alias: '江边种花', daysAgo: 7, content: '绝经后出血那一课，听完第二天带我妈去查了。是息肉，已经拿掉了。', likes: 452, reply: '谢谢您告诉我们。祝阿姨恢复得顺利。' },
  ],

  // 一篇《四气调神》，听完一年
  'course-6': [
    { alias: '退休语文老师', daysAgo: 4, content: '陶老师断句断得好。“使志若伏若匿”一句，念出来才懂。', likes: 74 },
    { alias: '夜里两点', daysAgo: 10, content: '听着听着睡着了。不知道算夸还是算骂', likes: 126 },
  ],

  // 孩子的小肚子
  'course-7': [
    { alias: '山药炒木耳', daysAgo: 1, content: '大便那课是边吃饭边听的，后悔。', likes: 173 },
    { alias: '豆豆爸', daysAgo: 6, content: '急诊那课建议放第一课，买了课的人不一定能听到最后。', likes: 241, reply: '说得对。那一课是免费的，没买课也能听。' },
  ],

  // 二十张方，学会配伍
  'course-8': [
    { alias: '老方子新读', daysAgo: 3, content: '败毒散里放人参那一讲最值。', likes: 88 },
    { alias: '半夏一盏灯', daysAgo: 12, content: '二陈汤、温胆汤放在一起听，就知道后面这张是从哪儿长出来的。', likes: 71, isSecretVIP: 1 },
  ],

  // 在家艾灸之前，先看完这四课
  'course-9': [
    { alias: '糖友老周', daysAgo: 5, content: '糖尿病人脚麻，感觉不出烫。我就烫过一个泡，两个月才长好。第一课讲到了，希望讲重一点。', likes: 317, reply: '谢谢您。脚上感觉迟钝的人不要自己灸，起了泡或破了，当天去看医生。', istop: 1 },
    { alias: '租房党', daysAgo: 2, content: '艾灸把烟雾报警器灸响了，物业上来三个人。开窗，一定开窗。', likes: 534 },
  ],

  // 指尖上的《濒湖脉学》
  'course-10': [
    { alias: '周末去爬山', daysAgo: 3, content: '摸了一周，只分得清有和没有。', likes: 283 },
    { alias: '查字典的人', daysAgo: 9, content: '涩脉“轻刀刮竹”，老师拿真竹子刮了一下，那个声音忘不掉。', likes: 46 },
  ],

  // 跟着老中医读病案
  'course-11': [
    { alias: '青囊未满', daysAgo: 4, content: '先停下来写自己的答案，再往下看。四则错了三则，比看对的书学得多。', likes: 158, isVIP: 1 },
    { alias: '林深见鹿', daysAgo: 14, content: '就四则？没看够', likes: 31 },
  ],

  // 温病八讲
  'course-12': [
    { alias: '伤寒抄书人', daysAgo: 5, content: '学伤寒的来听温病，心情复杂，但银翘散讲得确实好。', likes: 64 },
  ],

  // 冰箱里的本草课
  'course-13': [
    { alias: '花椒不麻', daysAgo: 2, content: '冲着我的名字买的课。', likes: 58 },
    { alias: '阿芬不吃辣', daysAgo: 3, content: '绿豆汤煮成红的就没用了吗？我每次都是红的', likes: 27, reply: '还能喝，只是颜色变了。水开以后少煮一会儿，盖上盖子，会绿一些。' },
    { alias: '一味甘草', daysAgo: 8, content: '讲得挺实在，就是五课太短。', likes: 19 },
  ],

  // 歌赋里的取穴心法
  'course-14': [
    { alias: '合唱团的阿澄', daysAgo: 6, content: '四总穴歌，坐电梯从一楼背到九楼，刚好一遍。', likes: 194 },
  ],

  // 伤寒论十二讲，第一讲
  'lesson-1001': [
    { alias: '竹叶青青', daysAgo: 1, content: '课前还以为第一讲是开场白，结果笔记写了四页。', likes: 61, isVIP: 1 },
    { alias: '赶夜班的小罗', daysAgo: 3, content: '值夜班听的，听到一半被叫走，回来从头再听，反而听懂了', likes: 38 },
    { alias: '查字典的人', daysAgo: 5, content: '老师说的版本，是宋本还是成无己的注解本？', likes: 14, reply: '课上用的是宋本，也就是明代赵开美翻刻的那一种。' },
    { alias: '米缸与门', daysAgo: 8, content: '周老师说一天一条，我已经背到第三十条了，能退吗', likes: 45 },
  ],

  // 清晨读《素问》：上古天真论
  'audio-101': [
    { alias: '查字典的人', daysAgo: 1, content: '“天癸”的“癸”我念了三十年的“葵”。', likes: 143, reply: '我第一次录也念错了，是剪音频的同事听出来的。', istop: 1 },
    { alias: '早起煮粥的小陈同学今天也在认真背汤头歌诀', daysAgo: 0, content: '跟读空当刚好够我把粥搅一圈。', likes: 88 },
    { alias: '两站地铁', daysAgo: 3, content: '能不能出一版不带空当的？通勤听着老以为断网了', likes: 57 },
    { alias: '豆豆爸', daysAgo: 6, content: '孩子听到“齿更发长”，张嘴给我看他掉的那颗牙。', likes: 206, isVIP: 1 },
  ],

  // 清晨读《素问》：阴阳应象大论
  'audio-105': [
    { alias: '伤寒抄书人', daysAgo: 2, content: '三组清阳浊阴，我用手比划才背下来：上、外、四肢。', likes: 64 },
  ],

  // 针灸歌赋七首：四总穴歌
  'audio-901': [
    { alias: '规培第二年', daysAgo: 8, content: '补充：肚子疼先弄清楚是什么疼。上周一个大哥按了半天足三里，来的时候阑尾已经穿孔了。', likes: 372, isVIP: 1, isShow: 1, istop: 1 },
    { alias: '合唱团的阿澄', daysAgo: 4, content: '二十个字循环了一路，现在停不下来。', likes: 119 },
  ],

  // “正气存内，邪不可干”后面，还有半句
  'secret-6': [
    { alias: '流调小周', daysAgo: 3, content: '在疾控上班，这四个字我要打印出来贴办公室。', likes: 88, isVIP: 1, istop: 1 },
    { alias: '两站地铁', daysAgo: 1, content: '一直以为后面是句号。。', likes: 35 },
    { alias: '伤寒抄书人', daysAgo: 5, content: '刺法论是遗篇，宋人补的，老师最后那句提醒很要紧。不过“天牝从来，复得其往”到底怎么讲？', likes: 21, reply: '陶老师说，注家多把“天牝”解作鼻子，他自己也还在查，查到了另写一则。' },
  ],

  // “胃不和则卧不安”，原来说的不是失眠
  'secret-16': [
    { alias: '芡实糕', daysAgo: 2, content: '我妈就是躺下喘，一直当老慢支。昨天带她去查了，医生留她住院。谢谢宋老师', likes: 264, istop: 1, reply: '祝阿姨早日出院。宋老师看到了，说您带得及时。' },
    { alias: '药柜第三排', daysAgo: 4, content: '半夏秫米汤的粉丝表示，这个出处我背了十年没看过下一行。', likes: 57, isSecretVIP: 1 },
  ],

  // 孩子发烧，奶奶说是在“长个儿”
  'secret-22': [
    { alias: '岭南老黄', daysAgo: 6, content: '我们这边老人也讲“烧一次精一次”。', likes: 43 },
    { alias: '夜里三点的妈妈', daysAgo: 6, content: '已经抄了贴冰箱。最后一句照着说了，奶奶去拿体温计了', likes: 198, isVIP: 1 },
  ],
}

/** What the learner with the number 13800000001 wrote long before the server started. */
const earlier: Record<string, Remark[]> = {
  'article-2': [{ content: '我家那罐是女儿出生那年晒的，她都上大学了。不喝，就放着。', likes: 46, daysAgo: 1 }],
  'lesson-1001': [{ content: '第一讲的课件，宋本目录那一页能不能放大一点？手机上看不清', courseId: 1, likes: 9, daysAgo: 2, reply: '换过了。现在点开图片，可以用两个手指放大。' }],
  'audio-901': [{ content: '“委中求”，我一直念成“尾中求”。', likes: 12, daysAgo: 9 }],
  'secret-2': [{ content: '煎服法比方子还长的，是不是就数桂枝汤了？', likes: 3, daysAgo: 16, reply: '周老师说：您自己翻一遍，翻完就不用我回答了。' }],
  'course-1': [{ content: '听完了。厥阴那一讲打算再听两遍。', courseId: 1, likes: 21, daysAgo: 38 }],
}

/** What a learner wrote, by place, in the order of writing. */
function writtenBy(learner: Learner): Record<string, Remark[]> {
  // Own comments on the learner take precedence. The table `earlier` counts for one token only,
  // and only until that learner's first new comment, when `write` stores a merged record on the
  // learner. The result is the stored object itself and not a copy, so callers must build a new
  // record instead of changing this one. A learner who has written nothing gets a fresh empty
  // record.
  return learner.comments ?? (learner.token === 'token-13800000001' ? earlier : {})
}

/**
 * A place where the learner wrote nothing gives an empty list, which is not stored. That lets
 * `write` spread the result and `ownAt` map over it without a check of their own.
 */
const writtenAt = (place: string, learner: Learner) => writtenBy(learner)[place] ?? []

/**
 * One counter for all learners, raised once for each comment that is accepted. A learner's numbers
 * can therefore have gaps, which does no harm, since `ownComments` compares them only with each
 * other. It starts at 0 and is raised before use, so the first number is 1. That keeps each new
 * comment above the old ones, whose sort keys are negative.
 */
let lastOrder = 0

/** Gives the identifier of the new comment. */
function write(place: string, { content, courseId }: Pick<Remark, 'content' | 'courseId'>, learner: Learner) {
  // This comes before anything is changed, so a refused call neither uses up an order number nor
  // leaves a record behind. A token is needed because it becomes part of the identifier: without
  // one, the identifier would begin with `undefined~` and lead back to nobody.
  if (!learner.token)
    throw new Refusal(527, '请先登录')
  // a question gets an answer
  const reply = /[?？吗呢]$/.test(content) ? '问题收到了，已经转给老师。有了答复，会写在这里。' : undefined
  // The list is copied and the new comment goes last. Appending matters, because the position in
  // this list becomes the number at the end of the identifier; putting it in front would renumber
  // all the earlier ones. The `reply` is settled by the last character alone: a text that ends in
  // `吗` gets the standard answer, but the same text with a full stop or a space after it gets
  // none.
  const written = [...writtenAt(place, learner), { content, courseId, reply, likes: 0, order: ++lastOrder }]
  // A new record replaces the old one, so the shared table `earlier` stays as it is. For the
  // learner who starts from that table, the first write copies its places over: after a comment on
  // `article-5`, the record holds the five old places and the new one. The copy is shallow, and
  // lists of the other places are still the same arrays as in the table.
  learner.comments = { ...writtenBy(learner), [place]: written }
  // The identifier is the prefix that `ownAt` hands to `postsFor`, followed by the position in the
  // list. If `article-2` already holds one comment of the learner, the new list has length 2 and
  // the result is `token-13800000001~article-2-1`. `commentsBeside` takes this form apart again,
  // so the two have to change together.
  return `${learner.token}~${place}-${written.length - 1}`
}

/** How the servers number what is commented on: once in their lists, once when a comment is sent. */
const listKinds: Record<number, string> = { 1: 'article', 2: 'audio' }
/**
 * These numbers differ from those of `listKinds`: audio is 2 when its comments are listed and 5
 * when one is sent. Both must still lead to the same place, or a new comment would not show up in
 * the list it was written for. For audio 105, listing with type 2 and sending with type 5 both
 * give `audio-105`. Lessons are missing here because `addComment` recognises them by their
 * `courseId`.
 */
const writtenKinds: Record<number, string> = { 0: 'article', 5: 'audio', 11: 'secret' }
/**
 * A type that `listKinds` doesn't know, or none at all, means a lesson: `conId` 1001 without a
 * type gives `lesson-1001`. The fallback when a comment is sent is a different one, namely an
 * article, unless a `courseId` other than zero comes along.
 */
const listedPlace = ({ conId, type }: any) => `${listKinds[type] ?? 'lesson'}-${conId}`

/**
 * Changes the names to those that are sent and fills the gaps. The flags default to 0, so they go
 * out as numbers even where an entry leaves them out, and `isOwn` becomes 1 or 0 to match them.
 * `reply` has no default and stays undefined when nobody answered. `order` and `courseId` are not
 * passed on, which is why `ownComments` adds them again.
 */
function toComment({ id, alias, face, content, reply, likes, mark, isOwn, daysAgo = 0, istop = 0, isVIP = 0, isSecretVIP = 0, isShow = 0 }: ReturnType<typeof postsFor<Remark>>[number]) {
  return {
    commentId: id,
    alias,
    face,
    content,
    reply,
    publishTime: dayText(daysAgo),
    isFavour: mark,
    countFavour: likes,
    isOwnComment: isOwn ? 1 : 0,
    istop,
    isVIP,
    isSecretVIP,
    isShow,
  }
}

/** The learner's own come first. They carry the learner in their identifiers, since a call to delete one may name nobody. */
function commentsAt(place: string, learner: Learner) {
  // Puts together two lists that are numbered separately. The shared ones get identifiers such as
  // `article-2-0`, the learner's own get the token and `~` in front, so the two can't clash
  // although both count from 0. The shared list keeps the order of the table. Paging is left to
  // the handlers, which have to apply it to the joined list; otherwise the learner's own comments
  // would be counted apart.
  return [...ownAt(place, learner), ...postsFor(remarks[place] ?? [], place, learner).map(toComment)]
}

/**
 * The stored list runs from oldest to newest, so it is reversed for display. This has to happen
 * after `postsFor` has seen it in the stored order: `write` numbers a comment by its position
 * counted from the oldest, and reversing first would make the numbers count from the newest and
 * shift with each new comment.
 */
function ownAt(place: string, learner: Learner) {
  return postsFor(writtenAt(place, learner), `${learner.token}~${place}`, learner).reverse().map(toComment)
}

/** All that a learner wrote, newest first, with the place where each stands. */
export function ownComments(learner: Learner) {
  // Goes through all places and gives each comment what `toComment` drops. The sort key is `order`
  // for a new comment and the negative age for an old one. With two new comments and old ones from
  // 1, 9 and 38 days ago, the keys are 2, 1, -1, -9 and -38, and sorting them downwards puts the
  // newest first. Equal keys, such as two comments of the same age, stay in the order of their
  // places, since the sort is stable.
  return Object.entries(writtenBy(learner))
    .flatMap(([place, remarks]) => postsFor(remarks, `${learner.token}~${place}`, learner).map(post => ({ ...toComment(post), place, courseId: post.courseId, order: post.order ?? -post.daysAgo! })))
    .sort((one, other) => other.order - one.order)
}

/** All comments of the place where this one stands. */
function commentsBeside(commentId: string) {
  // Cuts off the last number, which is the position in the list, and splits the rest at `~`.
  // Reversing puts the place first whether or not there is a token.
  // `token-13800000001~article-2-0` gives `article-2` and `token-13800000001`; `article-2-0` gives
  // `article-2` and no token. The pattern is tied to the end of the text, so the number that
  // belongs to the place is kept.
  const [place, token] = commentId.replace(/-\d+$/, '').split('~').reverse() as [string, string?]
  // The token in the identifier decides whose list is read, not the learner who makes the call.
  // Without one, the comment is among the shared ones. A place that the table doesn't have gives
  // an empty list, so `likePost` and `deletePost` receive an array in that case too.
  return (token ? writtenAt(place, findLearner(token)) : remarks[place]) ?? []
}

/**
 * The handlers only turn a call into a place and leave the work to the functions above. In
 * `addComment`, `Number(courseId)` treats a missing, empty or zero `courseId` alike, so the place
 * then follows from `type`; with `courseId` 1 and `conId` 1001 the comment goes to `lesson-1001`.
 * Comments on a whole course are kept apart from those on its lessons, under `course-1`. The list
 * for secrets is sent as a plain array without paging, unlike the other lists.
 */
export default {
  '/api/comment/getCommentsList': (params, learner) => paged(commentsAt(listedPlace(params), learner), params),
  '/api/comment/getUserCommentList': (params, learner) => paged(ownAt(listedPlace(params), learner), params),
  '/api/comment/addComment': ({ conId, type, content, courseId }, learner) => write(`${Number(courseId) ? 'lesson' : writtenKinds[type] ?? 'article'}-${conId}`, { content, courseId }, learner),
  '/api/comment/getCourseCommentsList': ({ courseId, ...page }, learner) => paged(commentsAt(`course-${courseId}`, learner), page),
  '/api/comment/addCourseComment': ({ courseId, content }, learner) => write(`course-${courseId}`, { content, courseId }, learner),
  '/api/comment/getSecretCommentsList': ({ conId }, learner) => commentsAt(`secret-${conId}`, learner),
  '/api/comment/getAllowComment': () => 1,
  '/api/comment/dealCommentFavour': ({ commentId, status }, learner) => ({ totalFavour: likePost(commentsBeside(commentId), commentId, status, learner) }),
  '/api/comment/deleteComment': ({ commentId }, learner) =>
    deletePost(commentsBeside(commentId), commentId, learner.token ? learner : findLearner(commentId.split('~')[0])),
} satisfies Endpoints
