import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { setTimeout } from 'node:timers/promises'

/** Debian's packages: the engine of iPhones in a small browser that can be driven, what it needs for films, and a screen where there is none. */
export const webKitPackages = ['webkit2gtk-driver', 'gstreamer1.0-libav', 'xvfb']

export const hasWebKit = () => spawnSync('dpkg', ['-s', ...webKitPackages]).status === 0

/** Runs a command until `stdin` ends, which it does also when this process is killed. */
const run = command => spawn('sh', ['-c', `${command} & cat; kill $!`], { stdio: ['pipe', 'ignore', 'ignore', 'pipe'] })

async function findPort() {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address()
  server.close()
  return port
}

/** Opens the browser on a screen of its own, with a page of this size. */
export async function openWebKit(size) {
  const screen = run('Xvfb -displayfd 3')
  const [display] = await once(screen.stdio[3], 'data')
  const port = await findPort()
  const driver = run(`DISPLAY=:${Number(display)} WebKitWebDriver --port=${port}`)
  const address = `http://127.0.0.1:${port}`
  while (!await fetch(`${address}/status`).catch(() => {}))
    await setTimeout(50)

  /** Gives a command of the W3C's WebDriver, or asks for something. */
  async function send(path, body) {
    const reply = await fetch(`${address}/session${path}`, { method: body ? 'POST' : 'GET', body: JSON.stringify(body) })
    const { value } = await reply.json()
    if (!reply.ok)
      throw new Error(`${value.error}: ${value.message}`)
    return value
  }

  // with its own bars, the window would be wider; on iPhones, no page fills the screen
  const options = { args: ['--automation', '--full-screen', '--enable-fullscreen=false', '--autoplay-policy=allow'] }
  const { sessionId } = await send('', { capabilities: { alwaysMatch: { 'webkitgtk:browserOptions': options } } })
  await send(`/${sessionId}/window/rect`, size)
  return {
    send: (command, body) => send(`/${sessionId}/${command}`, body),
    // the browser goes with its screen
    close: () => [driver, screen].forEach(({ stdin }) => stdin.end()),
  }
}
