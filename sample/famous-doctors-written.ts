// Three physicians of earlier centuries. Their cases are retold from the books named with each.

/** What a piece of experience is about: a formula, a herb, an acupoint or a pattern. */
export type PointType = 1 | 2 | 3 | 4

interface Case {
  title: string
  summary: string
  content: string
  note: string
  provenance: string
}

interface Experience {
  pointType: PointType
  /** The name of its entry in the knowledge base, as that of the disease. */
  point: string
  disease: string
  /** The doctor advises against it. */
  isRejected?: true
  /** Nobody wrote of it before. */
  isFirst?: true
  /** The formula, or the wording, in the doctor's own book. */
  original: string
  subtype?: string
  syndromes?: string
  text: string
  /** In how many of the doctor's formulas it is, in percent, as the text says. */
  use?: number
  references?: string
  /** Places in the list of the doctor's cases. */
  cases?: number[]
  year: string
}

export interface Doctor {
  name: string
  dynasty: string
  life: string
  nation: string
  post?: string
  speciality?: string
  school?: string
  area: string
  titles: string[]
  introduction: string
  /** Names of e-books. */
  books: string[]
  experiences: Experience[]
  cases: Case[]
}

export const doctors: Doctor[] = [
  {
    name: '许叔微',
    dynasty: '南宋',
    life: '1079—约1154年',
    nation: '汉族',
    post: '集贤院学士',
    speciality: '伤寒',
    school: '伤寒学派',
    area: '江苏',
    titles: ['南宋名医', '许学士'],
    introduction: `
      <p>字知可，真州白沙人，今属江苏仪征。十一岁那年，父母在百日之内相继病故，家里请不到好医生。他后来说，自己学医就是因为这件事。</p>
      <p>考中进士以后做过官，人称许学士。他照着《伤寒论》看病，也把看不好的写下来。《伤寒九十论》是现存最早的医案专书，一则病案后面跟着一段议论。晚年又写《普济本事方》，“本事”的意思是，每张方都有一件真事。</p>
      <p>他编过《伤寒百证歌》，为的是让学生记得住。想从头读条文，可以从<a id="1">《伤寒论十二讲》</a>开始。</p>`,
    books: ['伤寒论', '金匮要略'],
    experiences: [
      {
        pointType: 1,
        point: '桂枝汤',
        disease: '普通感冒',
        original: '桂枝汤',
        subtype: '风寒感冒',
        syndromes: '太阳中风',
        text: '<p>发热，头疼，自己出汗，怕风，他就用桂枝汤。乱兵破城的第三天，药铺空了，他让人去园子里挖芍药，还为该用赤芍还是白芍和同行争了一场。</p><p>故事见<a id="3_1_0_0">《城破第三天，园子里的芍药》</a>；药怎么喝，见<a id="4_1_0_0">《桂枝汤后面，还跟着一碗热粥》</a>。</p>',
        references: '《伤寒九十论》',
        cases: [0],
        year: '南宋',
      },
      {
        pointType: 1,
        point: '麻黄汤',
        disease: '普通感冒',
        original: '麻黄汤',
        subtype: '风寒感冒',
        syndromes: '太阳伤寒，尺脉迟弱',
        text: '<p>该发汗的病，遇到尺部的脉又慢又弱，他先不发汗。《伤寒论》说过，这样的人血气少。他先用建中汤一类的方养几天，等脉起来了，再用麻黄汤。</p><p>条文在<a id="100307_2_1_1003">《伤寒论》</a>里。</p>',
        references: '《普济本事方》卷八；《伤寒论·辨太阳病脉证并治中》',
        cases: [1],
        year: '南宋',
      },
      {
        pointType: 2,
        point: '附子',
        disease: '普通感冒',
        original: '桂枝加附子汤',
        subtype: '风寒感冒',
        syndromes: '发汗太过，汗出不止',
        text: '<p>发汗过了头，汗止不住，怕风，小便少，腿脚抽紧伸不直，他在桂枝汤里加一味附子。</p><p>他提醒读者，书里还有一条和它很像：小便多而不是少，微微怕冷，那一条用桂枝汤就错了。附子有毒，读到这里为止，不要照用。</p>',
        references: '《普济本事方》卷八',
        cases: [2],
        year: '南宋',
      },
      {
        pointType: 1,
        point: '小柴胡汤',
        disease: '流行性感冒',
        original: '小柴胡加地黄汤',
        subtype: '经期发热',
        syndromes: '热入血室',
        text: '<p>女子发热的时候正好来月经，白天清楚，晚上说胡话，书里叫热入血室。他问诊先问一句：得病那天，月经来了没有？</p>',
        references: '《普济本事方》卷八',
        cases: [3],
        year: '南宋',
      },
      {
        pointType: 3,
        point: '期门',
        disease: '流行性感冒',
        original: '期门',
        subtype: '经期发热',
        syndromes: '热入血室，血结胸',
        text: '<p>同样是热入血室，拖得久了，小柴胡汤已经来不及，他主张刺期门。他自己不会扎针，就照直说不会，另请了会的人来。</p>',
        references: '《普济本事方》卷八',
        year: '南宋',
      },
    ],
    cases: [
      {
        title: '城破之后的桂枝汤',
        summary: '马亨道，发热，头疼，鼻鸣，恶心，自汗，恶风。',
        content: '<p>庚戌年春天，仪真被乱兵攻破，已经三天。马亨道病了，许叔微说，这很像桂枝汤证。</p><p>市面上买不到芍药。许叔微指着园子，叫人挖来配药。另一位医生说，这是赤芍药，怎么能用？许叔微答，正该用。</p><p>病人喝了两次，微微出汗，好了。</p><p>延伸阅读：<a id="3_1_0_0">《城破第三天，园子里的芍药》</a>。</p>',
        note: '<p>案后有一大段论赤芍、白芍。今天开桂枝汤，多数医生用白芍。</p>',
        provenance: '《伤寒九十论》',
      },
      {
        title: '家属天天催，他等到第五天',
        summary: '丘生，发热，头疼，烦渴，脉浮数而无力，尺部迟弱。',
        content: '<p>证是麻黄汤证，可是尺部的脉又慢又弱。许叔微没有发汗，先用建中汤加当归、黄芪。</p><p>第二天脉还是那样。病人家里日夜催他用发汗药，话说得很难听。他忍着，仍旧只用建中汤调养。</p><p>到第五天，尺脉起来了，才用麻黄汤。喝到第二服，病人狂躁了一阵，过一会儿安静下来，睡着，出汗，病解。</p>',
        note: '<p>许叔微在案后感叹，医生不能为了顺家属的意，把次序弄乱。今天遇到高热、狂躁、意识不清，先打120，这不是等脉象的时候。</p>',
        provenance: '《普济本事方》卷八',
      },
      {
        title: '小便少，还是小便多',
        summary: '一位读书人，发汗以后汗出不止，恶风，小便涩，足挛曲而不伸。',
        content: '<p>脉浮而大。许叔微说，张仲景书里有两条，看起来差不多：一条小便难，一条小便数。用药差一点，结果差千里。</p><p>这位病人是小便难的那一条，用桂枝加附子汤。喝了三次，汗止住了。再用芍药甘草汤，脚伸开了。</p>',
        note: '<p>大汗、尿少、抽筋，今天要先想到脱水和电解质紊乱，马上去医院补液、验血。附子有毒，只能由医生开。</p>',
        provenance: '《普济本事方》卷八',
      },
      {
        title: '他先问月经来了没有',
        summary: '学官王仲礼的妹妹，发寒热，夜里如见鬼神，六七天后昏迷，喉中痰响。',
        content: '<p>许叔微到的时候，病人牙关紧闭，不省人事。他问，刚得病时，月经来了没有？家里人说，刚来，一病就停了。</p><p>他说，这是热入血室，又被前面的医生用错了药，痰涌上来。先化痰，再退热。用过化痰的药，病人睡着，醒来认得人了。接着用小柴胡加地黄汤，三服以后热退。</p>',
        note: '<p>高热、说胡话、昏迷，可能是脑炎、脑膜炎或脓毒症。<b>马上打120</b>，几个小时都耽误不得。</p>',
        provenance: '《普济本事方》卷八',
      },
    ],
  },
  {
    name: '李东垣',
    dynasty: '金',
    life: '1180—1251年',
    nation: '汉族',
    speciality: '脾胃',
    school: '易水学派',
    area: '河北',
    titles: ['金元四大家'],
    introduction: `
      <p>名杲，字明之，晚号东垣老人，真定人，今河北正定。家里有钱。母亲病重，请来许多医生，说法各不相同，到去世也没有弄清是什么病。他于是拜易州的张元素为师。</p>
      <p>1232年，汴京被围，解围以后满城的人病倒。别的医生当作伤寒来发汗、攻下，他认为是饥饿、劳累、惊恐先伤了脾胃。那究竟是什么病，今天还在争论，《内外伤辨惑论》就是从这里写起的。</p>
      <p>他晚年又写了《脾胃论》，后人因此把他叫作补土派的开山人。</p>`,
    books: ['黄帝内经素问', '黄帝内经灵枢'],
    experiences: [
      {
        pointType: 1,
        point: '补中益气汤',
        disease: '功能性消化不良',
        isFirst: true,
        original: '补中益气汤',
        subtype: '脾胃虚弱',
        syndromes: '气虚，内伤发热',
        text: '<p>吃得少，累，说话没力气，还一阵阵发热，他认为病在脾胃的气不够，不能当作外感去发散，也不能用苦寒的药去压。他引《内经》“劳者温之”，用甘温的药补中、升阳。</p><p>怎样分内伤和外感，他一条一条列出来。其中一条是摸手：手心热，多是内伤；手背热，多是外感。</p><p>这是八百年前的经验。发热超过三天，先去查原因。</p>',
        references: '《内外伤辨惑论》',
        year: '1247年',
      },
      {
        pointType: 2,
        point: '黄芪',
        disease: '功能性消化不良',
        original: '黄芪',
        subtype: '脾胃虚弱',
        syndromes: '气虚自汗',
        text: '<p>脾胃虚的人，他用黄芪最多，人参、甘草其次。理由是脾胃一虚，肺气跟着不足，毛孔关不严，汗会不停地出，气就更少。</p><p>翻一翻《脾胃论》的上卷和中卷，列了药味的方子一共十一张，八张里有它。</p>',
        use: 73,
        references: '《脾胃论》；《内外伤辨惑论》',
        year: '1249年',
      },
      {
        pointType: 3,
        point: '足三里',
        disease: '功能性消化不良',
        original: '三里',
        subtype: '脾胃虚弱',
        text: '<p>他在《脾胃论》里抄下《灵枢》的话：气乱在肠胃的，取足太阴、足阳明；不下去的，取三里。</p><p>怎样找这个穴，见<a id="6_1_0_0">《足三里，您可能一直按在骨头上》</a>。</p>',
        references: '《脾胃论》；《灵枢·五乱》',
        year: '1249年',
      },
      {
        pointType: 4,
        point: '脾气虚',
        disease: '功能性消化不良',
        original: '脾胃内伤',
        subtype: '脾胃虚弱',
        text: '<p>三件事伤脾胃：吃得没有节制，累过了头，心里长久不痛快。他治病，总先问这三件。</p><p>想听今天的医生怎样讲“脾”，可以试听<a id="7">《孩子的小肚子》</a>。</p>',
        year: '1249年',
      },
    ],
    cases: [
      {
        title: '小便不通，利尿药越用越重',
        summary: '京兆酒官王善甫，小便不利，眼睛突出，肚子胀得像鼓，膝盖以上硬得要裂开。',
        content: '<p>许多医生用了甘淡利水的药，没有用。李东垣说，病很深了。</p><p>他回去想《内经》的话：膀胱存着津液，要靠气化才能出来。利水的药越用越重，是气没有化。王冰注过，没有阳，阴就不能生；没有阴，阳就不能化。淡渗的药都属阳，只有阳，没有阴，怎么化得动？</p><p>第二天他改用一组属阴的药，没有喝到第二服就好了。</p>',
        note: '<p>这是急性尿潴留。今天插一根导尿管，几分钟就能缓解，再查前列腺、结石或神经的问题。<b>尿不出来、肚子胀痛，马上去急诊</b>，不要在家煎药。</p>',
        provenance: '《元史·方技传》',
      },
      {
        title: '济源的“大头天行”',
        summary: '泰和二年，疫病流行。先怕冷身重，然后头面肿胀，眼睛睁不开，气喘，咽喉不利。',
        content: '<p>李东垣那时在济源管税。当地人说这种病不能去探望，染上的多半会死。张县丞的侄子也病了，医生用泻药，稍微轻一点，第二天又回来，反复几次，人快不行了。</p><p>有人请来李东垣。他说，热在头面，泻的是肠胃，所以没有用。他配了一张清热、疏散的方，让病人慢慢地喝，病好了。</p><p>他把方子写给有病的人家，后来刻在石头上。就是普济消毒饮。</p>',
        note: '<p>头面红肿发热，可能是丹毒、蜂窝织炎或腮腺炎，细菌感染要用抗生素。眼睛周围肿得睁不开，<b>马上去急诊</b>；喘不上气，打120。</p>',
        provenance: '《东垣试效方》',
      },
    ],
  },
  {
    name: '徐灵胎',
    dynasty: '清',
    life: '1693—1771年',
    nation: '汉族',
    speciality: '内科、外科',
    area: '江苏',
    titles: ['清代名医'],
    introduction: `
      <p>原名大业，后名大椿，字灵胎，晚年住在洄溪，自号洄溪老人，江苏吴江人。懂水利，会写道情，也练武。几个弟弟接连病故，他把家里的医书翻出来读，就此成了医生。</p>
      <p>他说话不留情面，骂滥用补药骂得最凶。《慎疾刍言》写得浅白，病人也能读；《医学源流论》写给同行。乾隆皇帝两次召他进京，第二次他已经七十九岁，到北京以后去世。</p>
      <p>他读《伤寒论》，不按六经，按方子重新排过一遍，十二类，叫《伤寒论类方》。</p>`,
    books: ['伤寒论', '神农本草经', '金匮要略'],
    experiences: [
      {
        pointType: 2,
        point: '人参',
        disease: '功能性消化不良',
        isRejected: true,
        original: '人参',
        subtype: '伤食',
        syndromes: '外感停食',
        text: '<p>吃撑了，食物停在里面，他反对用人参。老人也一样。他写过一篇《人参论》，开头就是：“天下之害人者，杀其身，未必破其家；破其家，未必杀其身。先破人之家，而后杀其身者，人参也。”</p><p>他并不是不用人参。该用的时候照用，不该用的时候，病人拿着钱来也不开。</p>',
        references: '《医学源流论·人参论》；《洄溪医案》',
        cases: [0],
        year: '1757年',
      },
      {
        pointType: 2,
        point: '附子',
        disease: '脑卒中',
        isRejected: true,
        original: '附子',
        syndromes: '面赤气粗，脉大',
        text: '<p>那时的医生见到中风，常常就上人参、肉桂、附子。他见到满脸通红、呼吸粗重、脉大的病人，认为方向反了，改用祛风、化痰、清火的药。</p><p><b>今天怀疑脑卒中，唯一要做的是打120。</b></p>',
        references: '《洄溪医案》',
        cases: [1],
        year: '清',
      },
      {
        pointType: 1,
        point: '桂枝汤',
        disease: '普通感冒',
        original: '桂枝汤',
        subtype: '风寒感冒',
        syndromes: '太阳中风',
        text: '<p>他把《伤寒论》的方分成十二类，桂枝汤排在头一类，凡是从它加减出来的，都跟在后面。他说自己花了三十年，才想到“不类经而类方”。</p><p>这样读，看得见一味药进出，病就换了样子。<a id="8">《二十张方，学会配伍》</a>也是这个读法。</p>',
        references: '《伤寒论类方》',
        year: '1759年',
      },
    ],
    cases: [
      {
        title: '闻到饭就恶心的老人',
        summary: '淮安商人杨秀伦，七十四岁，外感停食，一个月不吃不睡，靠参汤撑着。',
        content: '<p>医生们见他年纪大，家里又富，都用补药。他后来闻到饭味就呕，看见别人吃东西就骂。</p><p>徐灵胎说，这个病能治，但是我开的方你们一定不敢用。要用生大黄。</p><p>满屋子的人吓了一跳。药煎好了，他亲自端到床前，看着病人喝，也只喝下一半。当夜气平了，睡着了，并没有泻。第二天喝完一剂，排出少许宿便，人舒服了。</p><p>第三天一早，外面嚷嚷，老太爷在堂里扫地。</p>',
        note: '<p>老人很久不吃不睡、闻到饭就吐，今天要查肠梗阻、胆道、胃癌和电解质。肠梗阻吃泻药会穿孔，<b>大黄不要自己用</b>。</p>',
        provenance: '《洄溪医案》',
      },
      {
        title: '给多少钱也不留下',
        summary: '葑门金姓，清早站在门口，忽然口眼歪斜，说不出话。',
        content: '<p>别的医生用了人参、肉桂、附子。徐灵胎看见病人满脸通红，呼吸粗重，眼睛瞪着，脉大，开了祛风、消痰、清火的药。</p><p>家里人许下重金，请他多留几天。他说，我不是走方卖药的人，不能拿钱留我。与其吃错药送命，不如喝完这三剂；醒过来能吃东西，就不用再吃药了。</p><p>一个多月后，病人自己上门道谢，只是腿脚还没有力气，手臂还麻。</p>',
        note: '<p>这是脑卒中。今天在发病几小时以内有溶栓和取栓的机会，<b>马上打120，不要喂药</b>。</p>',
        provenance: '《洄溪医案》',
      },
    ],
  },
]
