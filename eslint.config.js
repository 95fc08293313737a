import { readdirSync } from 'node:fs'
import antfu from '@antfu/eslint-config'
import compat from 'eslint-plugin-compat'

/** The folders of `src/`. Each uses those to its right, never one to its left. */
const folders = ['pages', 'components', 'store', 'common', 'platform']

const soundIsQueued = {
  selector: 'AssignmentExpression[left.object.name="store"][left.property.name=/^(audio|audioOrigin|audioPlayHref|audioSort|auditionItem|courseAudioList|paused|playinfo|playObj|vuex_audioList|vuex_auditionList)$/]',
  message: 'Pages play through src/store/playback/queue.ts; nobody else writes what sounds.',
}

const importRules = folders.map((folder, index) => {
  const above = `^@.(${['main', 'app', 'pages$', ...folders.slice(0, index)].join('|')})\\b`
  const message = `src/${folder} is used by what this imports. Have it handed in from there, or move the shared part down.`
  return {
    files: [`src/${folder}/**/*.{ts,vue}`],
    rules: {
      'no-restricted-imports': ['error', { patterns: [
        { regex: above, message },
        { regex: '^\\.\\./(?!config\\.ts|\\.\\./package\\.json)', message: 'Outside its own folder a file says "@/…".' },
      ] }],
      'no-restricted-syntax': ['error', { selector: `ImportExpression[source.value=/${above}/]`, message }, ...folder === 'pages' || folder === 'components' ? [soundIsQueued] : []],
    },
  }
})

/** A page takes what lies beside it, within its folder or in those around it. Folders side by side stand apart. */
const pageRules = readdirSync('src/pages', { recursive: true, withFileTypes: true }).filter(entry => entry.isDirectory()).map(({ parentPath, name }) => {
  const folders = `${parentPath}/${name}`.split(/[\\/]/).slice(2)
  const around = folders.map((_, index) => folders.slice(0, index + 1).join('/'))
  return {
    files: [`src/pages/${folders.join('/')}/*.{ts,vue}`],
    rules: {
      'ts/no-restricted-imports': ['error', { patterns: [
        { regex: `^@/pages/(?!(${around.join('|')})/[^/]+$)`, message: 'That belongs to other pages. Move what both need down: to src/components, src/store or src/common.' },
      ] }],
    },
  }
})

export default antfu({
  type: 'app',
  vue: true,
  typescript: true,
  markdown: false,
  ignores: ['android', 'ios', 'public'],
}, {
  rules: {
    // a style rule on one line reads like a table
    'vue/max-attributes-per-line': 'off',
    'vue/no-v-html': 'error',
    'no-console': ['error', { allow: ['warn', 'error', 'info'] }],
    'antfu/no-top-level-await': 'off',
    // a link may stand in the middle of a sentence
    'vue/singleline-html-element-content-newline': ['error', { externalIgnores: ['PageLink'] }],
    'node/prefer-global/buffer': 'off',
    'node/prefer-global/process': 'off',
    // `session` in src/common is set once, at start-up
    'import/no-mutable-exports': 'off',
  },
}, {
  // the oldest browsers, which package.json names, have to know what the app uses
  files: ['src/**/*.{ts,vue}'],
  ignores: ['src/**/*.test.ts'],
  plugins: { compat },
  // older-browsers.ts adds these
  settings: { polyfills: ['Crypto.randomUUID', 'AbortSignal.timeout'] },
  rules: { 'compat/compat': 'error' },
}, ...importRules, ...pageRules, {
  // tests put the store into any state
  files: ['src/**/*.test.ts'],
  rules: { 'no-restricted-syntax': 'off' },
}, {
  files: ['sample/**/*.ts'],
  rules: {
    'ts/no-restricted-imports': ['error', { patterns: [
      { regex: '/src/(?!config|common/)', allowTypeImports: true, message: 'The servers share settings and plain logic with the app, and otherwise only types.' },
    ] }],
  },
}, {
  // the one place that shows HTML, and cleans it first
  files: ['src/components/text/rich-text.vue'],
  rules: { 'vue/no-v-html': 'off' },
})
