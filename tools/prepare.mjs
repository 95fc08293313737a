// Installs what a fresh clone lacks, so that one command is enough. `--browser` sees to the browser that tests and pictures need.
import { execSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import process from 'node:process'
import { findChromium } from './chromium.mjs'

const run = command => execSync(command, { stdio: 'inherit' })

const installed = 'node_modules/.package-lock.json'
if (!existsSync(installed) || statSync(installed).mtime < statSync('package-lock.json').mtime)
  run('npm ci --no-fund --no-audit --loglevel=error')

if (process.argv.includes('--browser') && !findChromium()) {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) {
    console.error('The browser tests and phone icons need Chromium: put it on PATH, or its path into the setting CHROMIUM.')
    process.exit(1)
  }
  run('apt-get update -qq && apt-get install -qq -y chromium fonts-noto-cjk > /dev/null')
}
