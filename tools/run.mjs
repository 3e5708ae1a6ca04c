// Runs a command with the project's own Node and tools in front: node tools/run.mjs <command> [arguments]
// Plain JavaScript, because here the machine's own Node is still at work, and it may be older.
import { spawn } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = dirname(dirname(fileURLToPath(import.meta.url)))

function packagesIn(lockFile) {
  return JSON.parse(readFileSync(join(root, lockFile), 'utf8')).packages
}

function packagesAreThere() {
  const installed = 'node_modules/.package-lock.json'
  if (!existsSync(join(root, installed))) return false
  const found = packagesIn(installed)
  return Object.entries(packagesIn('package-lock.json')).every(
    // optional ones are there only on the kind of machine they were made for
    ([path, wanted]) => path === '' || wanted.optional || found[path]?.version === wanted.version,
  )
}

/** Answers the command's exit code. */
function run(command, args, env = process.env) {
  // on Windows these commands are scripts, which only a shell starts
  const child = spawn(command, args, { cwd: root, env, stdio: 'inherit', shell: process.platform === 'win32' })
  // Ctrl+C reaches the command by itself; it then ends in its own way, and this process after it
  process.on('SIGINT', () => {})
  for (const signal of ['SIGTERM', 'SIGHUP']) process.on(signal, () => child.kill(signal))
  return new Promise((resolve) => {
    child.on('error', (error) => {
      console.error(`${command}: ${error.message}`)
      resolve(1)
    })
    child.on('exit', (code) => resolve(code ?? 1))
  })
}

if (!packagesAreThere()) {
  console.log('Installing the packages …')
  const code = await run('npm', ['ci', '--no-audit', '--no-fund'])
  if (code !== 0) process.exit(code)
}

const [command, ...args] = process.argv.slice(2)
const path = [join(root, 'node_modules', 'node', 'bin'), join(root, 'node_modules', '.bin'), process.env.PATH]
process.exitCode = await run(command, args, { ...process.env, PATH: path.join(delimiter) })
