import antfu from '@antfu/eslint-config'

export default antfu({
  type: 'app',
  vue: true,
  typescript: true,
  markdown: false,
  ignores: ['src/vant.d.ts', 'android', 'ios', 'public'],
}, {
  rules: {
    // a style rule on one line reads like a table
    'vue/max-attributes-per-line': 'off',
    'no-console': ['error', { allow: ['warn', 'error', 'info'] }],
    'antfu/no-top-level-await': 'off',
    'node/prefer-global/buffer': 'off',
    'node/prefer-global/process': 'off',
    // start-up hands the store to the rooms below through one
    'import/no-mutable-exports': 'off',
  },
})
