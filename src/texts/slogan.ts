/** Said of the app wherever something is shared from it. */
export const slogan = '致力于中医成长'
