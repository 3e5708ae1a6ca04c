import type { BrowserContext, Page } from 'playwright-core'
import type { KindBench, Press } from './KindBench.ts'

const median = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1]

/** Runs in the page: notes the time of each press, and goes to the main job as soon as there is a way to it. */
function watchPage(mainJob: KindBench['mainJob'] | undefined): void {
  const presses: number[] = []
  Object.assign(window, { presses })
  // Before the program's own listeners, which keep some keys to themselves.
  for (const type of ['keydown', 'click']) addEventListener(type, (event) => presses.push(event.timeStamp), true)
  if (!mainJob) return
  const { button = [], ready } = mainJob
  // A second click would open the page anew, which may be typed into by then.
  const clicked = new Set<Element>()
  const look = () => {
    if (document.querySelector(ready)) return void performance.mark('main job ready')
    const buttons = [...document.querySelectorAll('button')]
    const steps = [button]
      .flat()
      .map((label) => buttons.find(({ textContent }) => textContent.trim().startsWith(label)))
    const next = steps.findLast(Boolean)
    if (next && !clicked.has(next)) next.click()
    if (next) clicked.add(next)
    requestAnimationFrame(look)
  }
  requestAnimationFrame(look)
}

async function timeOfMark(page: Page, name: string): Promise<number> {
  const mark = await page.waitForFunction((name) => performance.getEntriesByName(name)[0]?.startTime, name)
  return mark.jsonValue()
}

/** From the press, or the first of several, until the text stands in the place. */
async function timeOfPress(page: Page, press: Press['press'], text: string, place: string): Promise<number> {
  await page.evaluate(
    ([text, place]) => {
      const presses: number[] = Object(window).presses
      const before = presses.length
      const giveUp = performance.now() + 20_000
      Object(window).took = new Promise((resolve, reject) => {
        const look = () => {
          const isPressed = presses.length > before
          const isThere = isPressed && document.querySelector(place)?.textContent.toLowerCase().includes(text)
          if (isThere) resolve(performance.now() - presses[before])
          else if (performance.now() > giveUp) reject(new Error(`"${text}" did not appear.`))
          else setTimeout(look)
        }
        look()
      })
    },
    [text.toLowerCase(), place],
  )
  if (typeof press !== 'string') await press(page).click()
  else await (press.endsWith('\n') ? page.keyboard.type(press) : page.keyboard.press(press))
  return page.evaluate(() => Object(window).took)
}

async function measurePress(page: Page, { prepare, press, shows, after, leave }: Press, round = 0): Promise<number> {
  await prepare?.(page, round)
  // A text that is there already would make any press look instant.
  await page
    .waitForFunction((text) => !document.body.textContent.toLowerCase().includes(text), shows.toLowerCase())
    .catch(() => Promise.reject(new Error(`"${shows}" is on the page before the press.`)))
  const took = await timeOfPress(page, press, shows, 'body')
  await after?.(page)
  await leave?.(page)
  return took
}

/** 0 when there was none of the 50 ms or more that the browser reports. */
const longestTaskSincePress = (page: Page): Promise<number> =>
  page.evaluate(() => {
    const observer = new PerformanceObserver(() => {})
    observer.observe({ type: 'longtask', buffered: true })
    const pressed = Object(window).presses.at(-1)
    const tasks = observer.takeRecords().filter((task) => task.startTime + task.duration >= pressed)
    observer.disconnect()
    return Math.max(0, ...tasks.map((task) => task.duration))
  })

/** Measures the filled shop in this browser. Each function opens the program anew. */
export function measureKind(browser: BrowserContext, address: string, bench: KindBench) {
  /** Begins when everything is loaded, but for 'first moment': at the main job, as soon as it can be done. */
  async function inProgram<T>(at: 'home' | 'main job' | 'first moment', work: (page: Page) => Promise<T>): Promise<T> {
    const page = await browser.newPage()
    // On a busy machine a slow start is a figure to print, not a failure.
    page.setDefaultTimeout(120_000)
    await page.addInitScript(watchPage, at === 'home' ? undefined : bench.mainJob)
    await page.goto(address)
    if (at !== 'first moment') await timeOfMark(page, 'all lists read')
    if (at !== 'home') await timeOfMark(page, 'main job ready')
    return work(page).finally(() => page.close())
  }

  async function startOnce(page: Page) {
    const devtools = await browser.newCDPSession(page)
    await devtools.send('HeapProfiler.collectGarbage')
    const heap = (await devtools.send('Runtime.getHeapUsage')).usedSize / 1e6
    return { ready: await timeOfMark(page, 'main job ready'), loaded: await timeOfMark(page, 'all lists read'), heap }
  }

  return {
    async start() {
      const rounds: Awaited<ReturnType<typeof startOnce>>[] = []
      for (let round = 0; round < 5; round++) rounds.push(await inProgram('main job', startOnce))
      const of = (name: keyof (typeof rounds)[number]) => median(rounds.map((round) => round[name]))
      return { ready: of('ready'), loaded: of('loaded'), heap: of('heap') }
    },
    save: () =>
      inProgram('main job', async (page) => {
        const times: number[] = []
        for (let round = 0; round < 7; round++) times.push(await measurePress(page, bench.save, round))
        return median(times)
      }),
    /** The first thing that is done after the start, while older bills are still being read. */
    async firstSave() {
      const times: number[] = []
      for (let round = 0; round < 3; round++)
        times.push(await inProgram('first moment', (page) => measurePress(page, bench.save, round)))
      return median(times)
    },
    /** From the first digit of a scanner until the goods are on the bill. */
    scan: ({ code, shows }: NonNullable<KindBench['scan']>) =>
      inProgram('main job', async (page) => {
        const times: number[] = []
        for (let scan = 1; scan <= 9; scan++)
          times.push(await timeOfPress(page, `${code(scan)}\n`, shows(scan), 'body'))
        return median(times)
      }),
    letter: () =>
      inProgram('main job', async (page) => {
        const { prepare, words, results } = bench.search
        await prepare?.(page)
        const times: number[] = []
        for (const word of words) {
          for (const [at, letter] of [...word].entries())
            times.push(await timeOfPress(page, letter, word.slice(0, at + 1), results))
          for (const _ of word) await page.keyboard.press('Backspace')
        }
        return median(times)
      }),
    /** in the order of the presses */
    fromHome: (presses: readonly Press[]) =>
      inProgram('home', async (page) => {
        const times: number[] = []
        for (const press of presses) times.push(await measurePress(page, press))
        return times
      }),
    reports: (presses: readonly Press[]) =>
      inProgram('home', async (page) => {
        const waits: { took: number; blocked: number }[] = []
        for (const { leave, ...press } of presses) {
          waits.push({ took: await measurePress(page, press), blocked: await longestTaskSincePress(page) })
          await leave?.(page)
        }
        return waits
      }),
  }
}
