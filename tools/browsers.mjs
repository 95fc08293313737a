import { readFileSync } from 'node:fs'

const { browserslist } = JSON.parse(readFileSync('package.json', 'utf8'))

/** The oldest browsers that run the app, by the names that `browserslist` in package.json gives them. */
export const oldest = Object.fromEntries(browserslist.map(browser => browser.split(' >= ')))
