import type { PageRecord } from './platform/pages'
// part of the first script, because nearly every start shows the home tab
import Listening from './pages/listening/listening.vue'

// Shown for pages that are not built yet. Once a page's file exists, give its line a `load`.
const notBuilt = () => import('./pages/not-built.vue')

/** Every screen of the app. The first one opens at launch. */
export const pages = [
  // app core and shared components
  { path: 'pages/index/index', title: '启动页', isQuit: true, load: () => import('./pages/index/index.vue') },
  { path: 'pages/webView/webView', load: () => import('./pages/webView/webView.vue') },
  { path: 'pages/paySuccess/pay-success', isWeb: true, load: () => import('./pages/paySuccess/pay-success.vue') },
  { path: 'components/update-app/update-app', bounce: true, load: () => import('./components/sheet/update-app.vue') },
  { path: 'components/share-web/share-web', bounce: true, load: () => import('./components/share/share-web.vue') },
  { path: 'components/open-app/open-app', bounce: true, load: () => import('./components/share/open-app.vue') },
  { path: 'pages/down-app/down-app', isWeb: true, load: () => import('./pages/down-app/down-app.vue') },
  { path: 'pages/down-app/down-app-original', isWeb: true, load: () => import('./pages/down-app/down-app-original.vue') },
  { path: 'pages/webView/questionnaire', title: '答题结果', load: () => import('./pages/webView/webView.vue') },
  { path: 'pages/webView/homework', title: '课后自测', scrollIndicator: false, load: () => import('./pages/webView/webView.vue') },

  // account and sign-in
  { path: 'pages/my/personal-information/personal-information', title: '个人信息', load: () => import('./pages/my/personal-information/personal-information.vue') },
  { path: 'pages/my/personal-information/update-name', title: '昵称', load: () => import('./pages/my/personal-information/update-name.vue') },
  { path: 'pages/my/personal-information/update-real-name', title: '姓名', load: () => import('./pages/my/personal-information/update-real-name.vue') },
  { path: 'pages/my/personal-information/update-mobile', title: '手机号', load: () => import('./pages/my/personal-information/update-mobile.vue') },
  { path: 'pages/login/login', keyboard: 'resize', load: () => import('./pages/login/login.vue') },
  { path: 'pages/my/setup/setup', title: '设置', load: () => import('./pages/my/setup/setup.vue') },
  { path: 'pages/login/login-phone', title: '绑定手机号', keyboard: 'resize', load: () => import('./pages/login/login-phone.vue') },
  { path: 'pages/login/login-abroad', title: '海外用户', keyboard: 'resize', load: () => import('./pages/login/login-abroad.vue') },
  { path: 'pages/login/wxLogin', isWeb: true, load: () => import('./pages/login/wxLogin.vue') },
  { path: 'pages/my/setup/about', title: '关于我们', load: () => import('./pages/my/setup/about.vue') },
  { path: 'pages/login/login-phone-apple', title: '绑定手机号', keyboard: 'resize', load: () => import('./pages/login/login-phone-apple.vue') },
  { path: 'pages/my/setup/privacyPolicy', title: '隐私政策', load: () => import('./pages/my/setup/privacyPolicy.vue') },
  { path: 'pages/my/physician-certification/physician-certification', title: '医师认证', load: () => import('./pages/my/physician-certification/physician-certification.vue') },
  { path: 'pages/my/integral/error', load: () => import('./pages/my/integral/error.vue') },
  { path: 'pages/my/setup/cancellation', title: '注销账户', scrollIndicator: false, load: () => import('./pages/my/setup/cancellation.vue') },
  { path: 'pages/my/setup/cancellation-code', scrollIndicator: false, load: () => import('./pages/my/setup/cancellation-code.vue') },
  { path: 'pages/my/setup/cancellation-detail', title: '注销账户', scrollIndicator: false, load: () => import('./pages/my/setup/cancellation-detail.vue') },

  // media playback
  { path: 'pages/play/video/video', load: () => import('./pages/play/video/video.vue') },
  { path: 'pages/videoDemo/videoDemo', load: () => import('./pages/videoDemo/videoDemo.vue') },
  { path: 'pages/play/audio/audio', load: () => import('./pages/play/audio/audio.vue') },
  { path: 'pages/play/audio/audio-detail/audio-detail', load: () => import('./pages/play/audio/audio-detail/audio-detail.vue') },
  { path: 'pages/play/video/audition-video', isNative: true, load: () => import('./pages/play/video/audition-video.vue') },
  { path: 'pages/play-mask/play-mask', load: () => import('./pages/play-mask/play-mask.vue') },

  // course discovery
  { path: 'pages/listening/listening', isTabBar: true, isQuit: true, scrollIndicator: false, load: async () => ({ default: Listening }) },
  { path: 'pages/classic-reading/classic-reading', title: '经典诵读', load: () => import('./pages/classic-reading/classic-reading.vue') },
  { path: 'pages/listening/courses', title: '选课中心', scrollIndicator: false, load: () => import('./pages/listening/courses.vue') },
  { path: 'pages/teacher/teacher', title: 'rera', load: () => import('./pages/teacher/teacher.vue') },
  { path: 'pages/teacher/details', load: () => import('./pages/teacher/details.vue') },
  { path: 'pages/listening/courses-list', scrollIndicator: false, load: () => import('./pages/listening/courses-list.vue') },
  { path: 'pages/teacher/experience', title: '名医经验', scrollIndicator: false, load: () => import('./pages/teacher/experience.vue') },
  { path: 'pages/learning/index', scrollIndicator: false, load: () => import('./pages/learning/index.vue') },
  { path: 'pages/learning/detail', scrollIndicator: false, load: () => import('./pages/learning/detail.vue') },
  { path: 'pages/learning/center', title: '学习中心', scrollIndicator: false, load: () => import('./pages/learning/center.vue') },

  // course study and live lessons
  { path: 'pages/homework/homework', title: '写作业', load: () => import('./pages/homework/homework.vue') },
  { path: 'pages/listening/curriculum/audition', load: () => import('./pages/listening/curriculum/audition.vue') },
  { path: 'pages/listening/curriculum/curriulum-detail', load: () => import('./pages/listening/curriculum/curriulum-detail.vue') },
  { path: 'pages/listening/curriculum/curriulum-article', load: () => import('./pages/listening/curriculum/curriulum-article.vue') },
  { path: 'pages/listening/curriculum/curriculum-article-list', load: () => import('./pages/listening/curriculum/curriculum-article-list.vue') },
  { path: 'pages/listening/curriculum/curriulum-detail-video', isNative: true, load: () => import('./pages/listening/curriculum/curriulum-detail-video.vue') },
  { path: 'pages/live/courseLive', title: 'doro ·专题直播', scrollIndicator: false, keyboard: 'resize', orientation: 'auto', load: () => import('./pages/live/courseLive.vue') },

  // course sales and checkout
  { path: 'pages/my/account-balance/account-balance', title: '我的荷包', load: () => import('./pages/my/account-balance/account-balance.vue') },
  { path: 'pages/my/account-balance/curriculum', isNative: true, load: () => import('./pages/my/account-balance/curriculum.vue') },
  { path: 'pages/listening/coupon/coupon', title: '选择优惠券', load: () => import('./pages/listening/coupon/coupon.vue') },
  { path: 'pages/my/account-balance/recruit', title: '会员权益', load: () => import('./pages/my/account-balance/recruit.vue') },
  { path: 'pages/my/account-balance/curriculum-pay', title: '确认订单', load: () => import('./pages/my/account-balance/curriculum-pay.vue') },
  { path: 'pages/my/account-balance/private-school-pay', title: '立即报名', scrollIndicator: false, load: () => import('./pages/my/account-balance/private-school-pay.vue') },
  { path: 'pages/my/account-balance/success', title: '支付成功', scrollIndicator: false, load: () => import('./pages/my/account-balance/success.vue') },

  // offline downloads
  { path: 'pages/my/download/download', title: '我的下载', load: () => import('./pages/my/download/download.vue') },
  { path: 'pages/my/download/deleteBath', title: '批量删除', load: () => import('./pages/my/download/deleteBath.vue') },
  { path: 'pages/download/download', title: '选择要缓存的课程', load: () => import('./pages/download/download.vue') },
  { path: 'pages/listening/download/download', title: '选择要缓存的课程', load: () => import('./pages/listening/download/download.vue') },
  { path: 'pages/listening/download/download-audio', load: () => import('./pages/listening/download/download-audio.vue') },
  { path: 'pages/my/download/curriculum/curriculum', load: () => import('./pages/my/download/curriculum/curriculum.vue') },
  { path: 'pages/my/download/find-downlod', title: '我的下载', load: () => import('./pages/my/download/find-downlod.vue') },
  { path: 'pages/my/download/delete-completed-bath', title: '批量删除', load: () => import('./pages/my/download/delete-completed-bath.vue') },
  { path: 'pages/my/download/curriculum/video', isNative: true, load: () => import('./pages/my/download/curriculum/video.vue') },
  { path: 'pages/my/download/curriculum/audio', load: () => import('./pages/my/download/curriculum/audio.vue') },
  { path: 'pages/my/download/downloaded', load: () => import('./pages/my/download/downloaded.vue') },
  { path: 'pages/my/download/downloaded-delete', load: () => import('./pages/my/download/downloaded-delete.vue') },
  { path: 'pages/my/download/downloading', title: '正在下载', load: () => import('./pages/my/download/downloading.vue') },
  { path: 'pages/my/download/curriculum/play', isNative: true, load: () => import('./pages/my/download/curriculum/play.vue') },
  { path: 'pages/listening/download/download_old', title: '批量下载', load: () => import('./pages/listening/download/download_old.vue') },

  // cohort learning
  { path: 'pages/training-camp/index', scrollIndicator: false, load: () => import('./pages/training-camp/index.vue') },
  { path: 'pages/training-camp/detail', scrollIndicator: false, load: () => import('./pages/training-camp/detail.vue') },
  { path: 'pages/training-camp/rank', scrollIndicator: false, load: () => import('./pages/training-camp/rank.vue') },
  { path: 'pages/training-camp/task', scrollIndicator: false, load: () => import('./pages/training-camp/task.vue') },
  { path: 'pages/training-camp/propaganda', scrollIndicator: false, load: () => import('./pages/training-camp/propaganda.vue') },
  { path: 'pages/training-camp/homework-detail', scrollIndicator: false, load: () => import('./pages/training-camp/homework-detail.vue') },
  { path: 'pages/training-camp/week-task', scrollIndicator: false, load: () => import('./pages/training-camp/week-task.vue') },
  { path: 'pages/training-camp/add-homework', title: '本周作业', scrollIndicator: false, keyboard: 'resize', load: () => import('./pages/training-camp/add-homework.vue') },
  { path: 'pages/training-camp/week-homework-detail', scrollIndicator: false, load: () => import('./pages/training-camp/week-homework-detail.vue') },
  { path: 'pages/training-camp/week-homework-list', title: '作业合辑', scrollIndicator: false, load: () => import('./pages/training-camp/week-homework-list.vue') },
  { path: 'pages/private-school/index', isTabBar: true, isQuit: true, scrollIndicator: false, load: () => import('./pages/private-school/index.vue') },
  { path: 'pages/private-school/propaganda', scrollIndicator: false, load: () => import('./pages/private-school/propaganda.vue') },
  { path: 'pages/private-school/coursePreview', scrollIndicator: false, load: () => import('./pages/private-school/coursePreview.vue') },
  { path: 'pages/private-school/detail', scrollIndicator: false, load: () => import('./pages/private-school/detail.vue') },
  { path: 'pages/private-school/add-homework', scrollIndicator: false, keyboard: 'resize', load: () => import('./pages/private-school/add-homework.vue') },
  { path: 'pages/private-school/week-homework-detail', scrollIndicator: false, load: () => import('./pages/private-school/week-homework-detail.vue') },
  { path: 'pages/private-school/play', isNative: true, scrollIndicator: false, load: () => import('./pages/private-school/play.vue') },
  { path: 'pages/private-school/rank', title: '学习积分排行榜', scrollIndicator: false, load: () => import('./pages/private-school/rank.vue') },
  { path: 'pages/private-school/rank-rule', title: '学习积分规则', scrollIndicator: false, load: () => import('./pages/private-school/rank-rule.vue') },
  { path: 'pages/private-school/homework-list', title: '作业合辑', scrollIndicator: false, load: () => import('./pages/private-school/homework-list.vue') },
  { path: 'pages/private-school/graduation', scrollIndicator: false, load: () => import('./pages/private-school/graduation.vue') },
  { path: 'pages/private-school/curriulum-detail-video', isNative: true, scrollIndicator: false, load: () => import('./pages/private-school/curriulum-detail-video.vue') },

  // knowledge base
  { path: 'pages/knowledge/chinese-patent', scrollIndicator: false, load: () => import('./pages/knowledge/chinese-patent.vue') },
  { path: 'pages/knowledge/dictionary', scrollIndicator: false, load: () => import('./pages/knowledge/dictionary.vue') },
  { path: 'pages/knowledge/prescription', scrollIndicator: false, load: () => import('./pages/knowledge/prescription.vue') },
  { path: 'pages/knowledge/chinese-traditional', scrollIndicator: false, load: () => import('./pages/knowledge/chinese-traditional.vue') },
  { path: 'pages/knowledge/disease', scrollIndicator: false, load: () => import('./pages/knowledge/disease.vue') },
  { path: 'pages/knowledge/meridian-point', isNative: true, scrollIndicator: false, load: () => import('./pages/knowledge/meridian-point.vue') },
  { path: 'pages/famous-doctor/index', scrollIndicator: false, load: () => import('./pages/famous-doctor/index.vue') },
  { path: 'pages/famous-doctor/medical-records', title: '名医医案', scrollIndicator: false, load: () => import('./pages/famous-doctor/medical-records.vue') },
  { path: 'pages/famous-doctor/detail', scrollIndicator: false, load: () => import('./pages/famous-doctor/detail.vue') },
  { path: 'pages/famous-doctor/doctor-experience-academic', scrollIndicator: false, load: () => import('./pages/famous-doctor/doctor-experience-academic.vue') },
  { path: 'pages/medical-code/index', title: '医典', scrollIndicator: false, load: () => import('./pages/medical-code/index.vue') },
  { path: 'pages/medical-code/chinese-traditional-list', title: '中药', scrollIndicator: false, load: () => import('./pages/medical-code/chinese-traditional-list.vue') },
  { path: 'pages/medical-code/prescription-list', title: '方剂', scrollIndicator: false, load: () => import('./pages/medical-code/prescription-list.vue') },
  { path: 'pages/medical-code/meridian-poin-list', title: '经穴', scrollIndicator: false, load: () => import('./pages/medical-code/meridian-poin-list.vue') },

  // discover and comments
  { path: 'pages/find/find', load: () => import('./pages/find/find.vue') },
  { path: 'pages/comment/comment', title: '全部留言', load: () => import('./pages/comment/comment.vue') },
  { path: 'pages/comment/write-review', title: '写留言', load: () => import('./pages/comment/write-review.vue') },
  { path: 'pages/find/find-detail-tab', load: () => import('./pages/find/find-detail-tab.vue') },
  { path: 'pages/find/article', keyboard: 'resize', load: () => import('./pages/find/article.vue') },
  { path: 'pages/find/search/search', load: () => import('./pages/find/search/search.vue') },
  { path: 'pages/find/audio-album-detail', load: () => import('./pages/find/audio-album-detail.vue') },
  { path: 'pages/find/audio-detail', load: () => import('./pages/find/audio-detail.vue') },
  { path: 'pages/find/sou-detail', title: '中医搜搜', load: () => import('./pages/find/sou-detail.vue') },
  { path: 'pages/find/search/search-all', title: '精品内容', load: () => import('./pages/find/search/search-all.vue') },
  { path: 'pages/find/search/search-sousou', load: () => import('./pages/find/search/search-sousou.vue') },
  { path: 'pages/comment/comment-app', title: '我的留言', load: () => import('./pages/comment/comment-app.vue') },
  { path: 'pages/comment/comment-reply', title: '我的留言', load: () => import('./pages/comment/comment-reply.vue') },
  { path: 'pages/find/article-list', title: '文章列表', load: () => import('./pages/find/article-list.vue') },

  // search
  { path: 'pages/search/search', load: () => import('./pages/search/search.vue') },
  { path: 'pages/search/search-type', load: () => import('./pages/search/search-type.vue') },
  { path: 'pages/search/search-course', title: '课程', load: () => import('./pages/search/search-course.vue') },
  { path: 'pages/search/search-course-content', title: '课程内容', load: () => import('./pages/search/search-course-content.vue') },
  { path: 'pages/search/search-item', load: () => import('./pages/search/search-item.vue') },
  { path: 'pages/search/search-secret', title: '秘典', scrollIndicator: false, load: () => import('./pages/search/search-secret.vue') },
  { path: 'pages/search/search-artcle', title: '文章', scrollIndicator: false, load: () => import('./pages/search/search-artcle.vue') },
  { path: 'pages/search/search-medicine', title: '医典', scrollIndicator: false, load: () => import('./pages/search/search-medicine.vue') },
  { path: 'pages/search/search-book', title: '电子书', scrollIndicator: false, load: () => import('./pages/search/search-book.vue') },
  { path: 'pages/search/search-famous-doctor', scrollIndicator: false, load: () => import('./pages/search/search-famous-doctor.vue') },

  // e-books
  { path: 'pages/book/index', scrollIndicator: false, load: () => import('./pages/book/index.vue') },
  { path: 'pages/book/read-finish', title: '我已读完', load: () => import('./pages/book/read-finish.vue') },
  { path: 'pages/book/browse', title: '我浏览过', load: () => import('./pages/book/browse.vue') },
  { path: 'pages/book/my-book', title: '我的书架', load: () => import('./pages/book/my-book.vue') },
  { path: 'pages/book/book-list', load: () => import('./pages/book/book-list.vue') },
  { path: 'pages/book/rank', title: '排行榜', load: () => import('./pages/book/rank.vue') },
  { path: 'pages/book/detail', load: () => import('./pages/book/detail.vue') },
  { path: 'pages/book/list', scrollIndicator: false, load: () => import('./pages/book/list.vue') },
  { path: 'pages/book/read', load: () => import('./pages/book/read.vue') },
  { path: 'pages/book/search', load: () => import('./pages/book/search.vue') },
  { path: 'pages/book/components/search-item', load: () => import('./pages/book/search.vue') },
  { path: 'pages/book/components/catalogue', load: () => import('./pages/book/book-list.vue') },
  { path: 'pages/book/search-content', load: () => import('./pages/book/search-content.vue') },
  { path: 'pages/book/cumulative-reading', title: '累计阅读', scrollIndicator: false, load: () => import('./pages/book/cumulative-reading.vue') },

  // membership and members' zone
  { path: 'pages/my/membership-rules/membership-rules', title: '会员权益说明', load: () => import('./pages/my/membership-rules/membership-rules.vue') },
  { path: 'pages/my/membership-rules/agreement', title: '用户协议', load: () => import('./pages/my/membership-rules/agreement.vue') },
  { path: 'pages/secret-code/index', title: '秘典会员专区', scrollIndicator: false, load: () => import('./pages/secret-code/index.vue') },
  { path: 'pages/secret-code/explain', title: '秘典推荐', scrollIndicator: false, load: () => import('./pages/secret-code/explain.vue') },
  { path: 'pages/secret-code/my-question', title: '我的提问', scrollIndicator: false, load: () => import('./pages/secret-code/my-question.vue') },
  { path: 'pages/secret-code/question', title: '提问', scrollIndicator: false, load: () => import('./pages/secret-code/question.vue') },
  { path: 'pages/my/membership-rules/success', title: '支付成功', scrollIndicator: false, load: () => import('./pages/my/membership-rules/success.vue') },
  { path: 'pages/my/membership-rules/error', scrollIndicator: false, load: () => import('./pages/my/membership-rules/error.vue') },
  { path: 'pages/secret-code/type', title: '分类', scrollIndicator: false, load: () => import('./pages/secret-code/type.vue') },
  { path: 'pages/my/account-balance/secret-code-details', scrollIndicator: false, load: () => import('./pages/my/account-balance/secret-code-details.vue') },
  { path: 'pages/secret-code/teacher', scrollIndicator: false, load: () => import('./pages/secret-code/teacher.vue') },
  { path: 'pages/turntable/index', title: '通宝抽奖', scrollIndicator: false, load: () => import('./pages/turntable/index.vue') },
  { path: 'pages/turntable/record', scrollIndicator: false, load: () => import('./pages/turntable/record.vue') },
  { path: 'pages/activity/activity', scrollIndicator: false, load: () => import('./pages/activity/activity.vue') },
  { path: 'pages/secret-code/secret-code-list', title: '秘典', scrollIndicator: false, load: () => import('./pages/secret-code/secret-code-list.vue') },
  { path: 'pages/activity/activity-center', title: '活动中心', scrollIndicator: false, load: () => import('./pages/activity/activity-center.vue') },
  { path: 'pages/annual-pass/index', isTabBar: true, isQuit: true, scrollIndicator: false, load: () => import('./pages/annual-pass/index.vue') },
  { path: 'pages/annual-pass/share', title: '赠送好友', scrollIndicator: false, load: () => import('./pages/annual-pass/share.vue') },
  { path: 'pages/annual-pass/introduce-web', title: '青穹中医', scrollIndicator: false, load: () => import('./pages/webView/webView.vue') },

  // mall, gifts and coupons
  { path: 'pages/my/give-friends/give-friends', title: '赠送给好友', load: () => import('./pages/my/give-friends/give-friends.vue') },
  { path: 'pages/shop/shop', title: '青穹豆商城', load: () => import('./pages/shop/shop.vue') },
  { path: 'pages/shop/shop-detail', title: '青穹通宝商城', load: () => import('./pages/shop/shop-detail.vue') },
  { path: 'pages/my/account-balance/place-order', title: '青穹通宝商城', load: () => import('./pages/my/account-balance/place-order.vue') },
  { path: 'pages/shop/address/address', title: '收货地址', load: () => import('./pages/shop/address/address.vue') },
  { path: 'pages/shop/address/update-address', load: () => import('./pages/shop/address/update-address.vue') },
  { path: 'pages/shop/order', title: '我的订单', load: () => import('./pages/shop/order.vue') },
  { path: 'pages/my/purchase/purchase', title: '我的订购', load: () => import('./pages/my/purchase/purchase.vue') },
  { path: 'pages/my/coupon/coupon', title: '我的优惠券', load: () => import('./pages/my/coupon/coupon.vue') },
  { path: 'pages/share/curriculum/curriculum', load: () => import('./pages/share/curriculum/curriculum.vue') },
  { path: 'pages/share/curriculum/curriculum-share', isWeb: true, load: () => import('./pages/share/curriculum/curriculum-share.vue') },
  { path: 'pages/share/curriculum/curriculum-success', isWeb: true, load: () => import('./pages/share/curriculum/curriculum-success.vue') },
  { path: 'pages/share/invite/down', title: '邀请下载青穹中医APP', isWeb: true, load: () => import('./pages/share/invite/down.vue') },
  { path: 'pages/share/coupon-share/coupon-share', title: '送你青穹课程优惠券', isWeb: true, load: () => import('./pages/share/coupon-share/coupon-share.vue') },
  { path: 'pages/my/give-friends/give-details', title: '赠送订单详情', isPersonal: true, load: () => import('./pages/my/give-friends/give-details.vue') },
  { path: 'pages/my/purchase/purchase-app', title: '我的课程', load: () => import('./pages/my/purchase/purchase-app.vue') },
  { path: 'pages/shop/success', title: '支付成功', load: () => import('./pages/shop/success.vue') },
  { path: 'pages/shop/error', title: '支付失败', load: () => import('./pages/shop/error.vue') },

  // personal centre
  { path: 'pages/my/my', title: '我的', isTabBar: true, isQuit: true, load: () => import('./pages/my/my.vue') },
  { path: 'pages/my/collection/collection', title: '我的收藏', disableScroll: true, load: () => import('./pages/my/collection/collection.vue') },
  { path: 'pages/my/consulting/consulting', title: '咨询建议', load: () => import('./pages/my/consulting/consulting.vue') },
  { path: 'pages/my/integral/integral', title: '我的青穹通宝', load: notBuilt },
  { path: 'pages/my/integral/rule', title: '青穹通宝规则', load: notBuilt },
  { path: 'pages/my/recommend/recommend', title: '推荐给朋友', load: () => import('./pages/my/recommend/recommend.vue') },
  { path: 'pages/my/illnesscase/illnesscase', title: '临证', load: () => import('./pages/my/illnesscase/illnesscase.vue') },
  { path: 'pages/my/collection/collection-course', title: '课程列表', load: () => import('./pages/my/collection/collection-course.vue') },
  { path: 'pages/my/consulting/problem', title: '常见问题', load: () => import('./pages/my/consulting/problem.vue') },
  { path: 'pages/my/news/news', title: '我的消息', load: () => import('./pages/my/news/news.vue') },
  { path: 'pages/my/news/details', title: '消息详情', load: () => import('./pages/my/news/details.vue') },
  { path: 'pages/my/integral/detailed', title: '明细', load: notBuilt },
  { path: 'pages/my/browsing-history/index', title: '浏览记录', scrollIndicator: false, load: () => import('./pages/my/browsing-history/index.vue') },
  // what `load` gives is checked where the table is registered
] as const satisfies readonly (Omit<PageRecord, 'load'> & { load: unknown })[]

declare module './platform/pages' {
  interface PageTable { path: (typeof pages)[number]['path'] }
}

export const homePage = '/pages/listening/listening'

/** The four tabs, in the order of the tab bar. */
export const tabBar = [
  { path: 'pages/listening/listening', text: '首页', icon: 'listening1', selectedIcon: 'listening-selected1' },
  { path: 'pages/annual-pass/index', text: '会员', icon: 'nianka', selectedIcon: 'nianka-selected' },
  { path: 'pages/private-school/index', text: '医塾', icon: 'sishu', selectedIcon: 'sishu1' },
  { path: 'pages/my/my', text: '我的', icon: 'my1', selectedIcon: 'my-selected1' },
] as const
