/** The description used when the app itself is shared. */
export const slogan = '致力于中医成长'
