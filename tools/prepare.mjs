// Installs what a fresh clone lacks, so that one command is enough. `--browser` sees to the browser that tests and pictures need, and `--oldest` to the oldest one that runs the app.
import { execSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import process from 'node:process'
import { findChromium, headlessShell } from './chromium.mjs'
import { fetchOldestChromium } from './oldest-chromium.mjs'

const run = command => execSync(command, { stdio: 'inherit' })

const installed = 'node_modules/.package-lock.json'
if (!existsSync(installed) || statSync(installed).mtime < statSync('package-lock.json').mtime)
  run('npm ci --no-fund --no-audit --loglevel=error')

if (process.argv.includes('--browser')) {
  if (!findChromium([headlessShell]) && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get'))
    installBrowser()
  if (!findChromium()) {
    console.error('The browser tests and phone icons need Chrome or Chromium: install one, or put its path into the setting CHROMIUM.')
    process.exit(1)
  }
}

if (process.argv.includes('--oldest'))
  fetchOldestChromium()

function installBrowser() {
  const options = '-qq -o Acquire::http::Timeout=20'
  try {
    run(`apt-get update ${options} && apt-get install ${options} -y ${headlessShell} fonts-noto-cjk > /dev/null`)
  }
  catch {
    console.warn(`No ${headlessShell} to be had here: any other Chromium will do.`)
  }
}
