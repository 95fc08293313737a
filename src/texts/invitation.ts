/** What friends read who are invited to the app. */
export const invitation = {
  title: '致力于中医成长，推荐你也来用青穹中医',
  summary: '名师课程、中医经典、药材方剂、学习营，都在这里',
}
