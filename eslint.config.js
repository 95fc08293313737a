import antfu from '@antfu/eslint-config'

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
}, ...importRules, {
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
