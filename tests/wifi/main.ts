// `npm run wifi`: the day on the Wi-Fi with real windows, ports and broadcasts. Needs Linux, root, iproute2, nftables
// and Xvfb. It runs in new network, mount and process namespaces, so nothing gets out and nothing is left behind.
import { execFileSync, spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { preparePage } from '#tools/preparePage.ts'
import type { ComputerName, TestNetwork } from './Computer.ts'
import { dayOnWifi } from './dayOnWifi.ts'

/**
 * Splits at single spaces and uses no shell, so an argument cannot contain a space. Throws when
 * the command fails. The input goes to the command's stdin.
 */
const run = (line: string, input?: string) => execFileSync(line.split(' ')[0], line.split(' ').slice(1), { input })

/** A bridge for the Wi-Fi. The test itself stands at the router's address and plays the internet server there. */
function buildNetwork(display: string): TestNetwork {
  // reach() and setAddress() look addresses up here when called, so changing an entry is enough
  // for both.
  const addresses: Record<ComputerName, string> = {
    main: '192.168.77.200',
    second: '192.168.77.11',
    third: '192.168.77.12',
  }
  const router = '192.168.77.1'
  // Flushing the address takes the default route with it, so the route is added again each time.
  const setAddress = (name: ComputerName) => {
    run(`ip -n ${name} address flush dev wlan0`)
    run(`ip -n ${name} address add ${addresses[name]}/24 broadcast + dev wlan0`)
    run(`ip -n ${name} route add default via ${router}`)
  }
  run('ip link set lo up')
  run('ip link add wifi up type bridge')
  run(`ip address add ${router}/24 dev wifi`)
  for (const name of Object.keys(addresses) as ComputerName[]) {
    run(`ip netns add ${name}`)
    // A veth pair acts as a cable: one end is plugged into the bridge, the other is wlan0 inside
    // the computer's namespace.
    run(`ip link add to-${name} up master wifi type veth peer name wlan0 netns ${name}`)
    for (const link of ['lo', 'wlan0']) run(`ip -n ${name} link set ${link} up`)
    setAddress(name)
  }
  // Empty values replace whatever the surrounding environment may set under these names.
  const defaults = ['LISTEN', 'SEARCH', 'PORT', 'SEARCH_PORT'].map((setting) => [`TALLIVO_WIFI_${setting}`, ''])
  return {
    serverHost: router,
    launch: (name, command) => ({
      command: ['ip', 'netns', 'exec', name, ...command],
      env: { ...Object.fromEntries(defaults), DISPLAY: display },
    }),
    // The port listens on the loopback of the computer's namespace, which the test cannot reach
    // from its own. A small Node process inside passes connections on from a free port, and the
    // number it prints also says that it is listening.
    async reach(name, port) {
      const relay = `net.createServer((outer) => stream.pipeline(outer, net.connect(${port}, '127.0.0.1'), outer, () => {}))
        .listen(0, function () { console.log(String(this.address().port)) })`
      const [relayPort] = await once(spawn('ip', ['netns', 'exec', name, 'node', '-e', relay]).stdout, 'data')
      return `${addresses[name]}:${Number(relayPort)}`
    },
    blockDatagrams(isBlocked) {
      // Loaded in main's namespace, the rule drops arriving search datagrams and leaves TCP alone.
      const rules = 'table ip wifi {\nchain input {\ntype filter hook input priority 0\nudp dport 47301 drop\n}\n}\n'
      run('ip netns exec main nft -f -', isBlocked ? rules : 'flush ruleset\n')
    },
    moveMainDevice() {
      addresses.main = '192.168.77.201'
      setAddress('main')
    },
  }
}

async function runInside(): Promise<void> {
  // Looks for an interface other than lo that has received bytes. A new network namespace has
  // none, and in a new process namespace this is process 1.
  const links = readFileSync('/proc/self/net/dev', 'utf8').match(/^ *(?!lo:)\S+: *[1-9]/m)
  if (process.pid !== 1 || links) throw new Error('This must not run on a real network.')
  run('mount -t tmpfs none /run')
  // dayOnWifi makes its folder under this path, so its files go away with the mount.
  process.env.TMPDIR = '/run'
  const screen = spawn('Xvfb', ['-displayfd', '1', '-screen', '0', '1366x800x24', '-nolock'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  // Xvfb chooses a display and writes its number to descriptor 1.
  const [display] = await once(screen.stdout, 'data')
  try {
    await dayOnWifi(buildNetwork(`:${Number(display)}`), {
      saleShowsWithin: 2000,
      isImpatient: false,
      report: console.log,
    })
  } finally {
    screen.kill()
    await once(screen, 'exit')
  }
  // The relays started by reach() still run and would keep the process alive.
  process.exit()
}

// The script starts itself again: the outer run prepares the page, the "inside" run does the test.
if (process.argv[2] === 'inside') await runInside()
else if (process.env.TALLIVO_PAGE || preparePage()) {
  // --fork is needed because a new process namespace begins with the next child, and --mount-proc
  // gives that child a matching /proc.
  const namespaces = ['--net', '--mount', '--pid', '--fork', '--kill-child', '--mount-proc']
  const { status, error } = spawnSync('unshare', [...namespaces, 'node', import.meta.filename, 'inside'], {
    stdio: 'inherit',
  })
  if (error) console.error(error.message)
  // The status is null when unshare could not start or died by a signal; that counts as a failure.
  process.exitCode = status ?? 1
} else process.exitCode = 1
