// Runs a command with the project's own Node and tools in front: node tools/run.mjs <command> [arguments]
// Plain JavaScript, because here the machine's own Node is still at work, and it may be older. No shell ever sees the
// arguments: it would cut a password at its space, and run what follows an "&".
import { spawn } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { installPackages, nodeOfPackages, packagesAreThere } from './installPackages.mjs'

const root = dirname(dirname(fileURLToPath(import.meta.url)))
/** the oldest Node that runs the program from its sources */
const oldestNode = 24

/** The packages' own Node. One that is new enough serves as well. */
function findNode() {
  const own = nodeOfPackages(root)
  if (own || Number.parseInt(process.versions.node, 10) >= oldestNode) return own ?? process.execPath
  console.error(`Please install Node ${oldestNode} or newer: this computer has ${process.versions.node}.`)
  process.exit(1)
}

/** The script behind a command of the packages, such as `vite`. */
function scriptOf(command) {
  const { packages } = JSON.parse(readFileSync(join(root, 'package-lock.json'), 'utf8'))
  const [path, { bin }] = Object.entries(packages).find(([, { bin }]) => bin?.[command]) ?? [command, {}]
  return join(root, path, bin?.[command] ?? '')
}

const [command, ...args] = process.argv.slice(2)
const isProgram = ['tools/start.ts', 'tools/server.ts'].includes(args[0])
if (!packagesAreThere(root)) {
  // what a program starts with the packages from before does not try to fetch the new ones again
  const isWhole = !process.env.TALLIVO_OLD_PACKAGES && (await installPackages(root))
  if (!isWhole && !(isProgram && existsSync(join(root, 'node_modules')))) process.exit(1)
  if (!isWhole) process.env.TALLIVO_OLD_PACKAGES = '1'
}

const node = findNode()
const path = [dirname(node), join(root, 'node_modules', '.bin'), process.env.PATH].join(delimiter)
const child = spawn(node, command === 'node' ? args : [scriptOf(command), ...args], {
  cwd: root,
  env: { ...process.env, PATH: path },
  stdio: 'inherit',
})
// Ctrl+C reaches the command by itself; it then ends in its own way, and this process after it. So does the end of the
// black window on Windows, where a signal sent from here would kill the command before it has closed the shop.
process.on('SIGINT', () => {})
for (const signal of ['SIGTERM', 'SIGHUP']) process.on(signal, () => process.platform === 'win32' || child.kill(signal))
// Whoever stops `npm run server` by its process reaches npm and its shell, which die without a word to what they started.
const { ppid } = process
const hasParent = () => {
  try {
    return process.kill(ppid, 0)
  } catch {
    return false
  }
}
if (process.env.npm_lifecycle_event) setInterval(() => hasParent() || child.kill(), 1000).unref()
child.on('error', (error) => {
  console.error(`${command}: ${error.message}`)
  process.exitCode = 1
})
child.on('exit', (code) => {
  process.exitCode = code ?? 1
})
