/**
 * Draws all picture files of the page: `node tools/assets/pictures.ts`. They are kept in the repository; run it again
 * after a change of an icon, a kind's colour or a bank. The drawings are the kit's own components, photographed in the
 * installed browser, so the files always match the screens.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import react from '@vitejs/plugin-react'
import { chromium } from 'playwright-core'
import { createElement, type FunctionComponent } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { createServer } from 'vite'
import { findBrowser } from '#app/findBrowser.ts'
import { type BusinessType, businessTypes, kinds } from '#core/kinds.ts'
import { banks } from '#kit/icons/banks.ts'
import { featureIcons } from '#kit/icons/featureIcons.ts'
import { themeFor } from '#kit/theme/KindTheme.ts'

/**
 * The path is relative, so the script has to be started from the top folder of the repository.
 */
const root = 'web/public'

/** One file: what it shows, as HTML that fills a square. */
interface Picture {
  /**
   * Where the file goes, with the root in front. The ending also picks the format: .jpg gives a
   * JPEG, anything else a PNG.
   */
  path: string
  /**
   * Side of the square in CSS pixels. It becomes the browser's viewport, so tiles measured in vw
   * and vh fill it exactly.
   */
  size: number
  html: string
}

/**
 * Node can't run the kit's TSX by itself, so Vite compiles it on request. In middleware mode it
 * opens no port of its own, and the project's Vite config is left out.
 */
const compiler = await createServer({
  configFile: false,
  plugins: [react()],
  server: { middlewareMode: true, ws: false },
  appType: 'custom',
  logLevel: 'error',
})
const { FeatureIcon } = await compiler.ssrLoadModule('/kit/icons/FeatureIcon.tsx')
const { Glyph } = await compiler.ssrLoadModule('/kit/icons/Glyph.tsx')
const { Mark } = await compiler.ssrLoadModule('/kit/icons/Mark.tsx')

const draw = (component: FunctionComponent<never>, props: object): string =>
  renderToStaticMarkup(createElement(component as FunctionComponent<object>, props))

/**
 * The rounding is a share of the side: 0.22 becomes a radius of 22%, and 0 keeps square corners.
 * The tile has no size of its own but takes that of the viewport.
 */
const tile = (background: string, rounding: number, content: string): string =>
  `<div class="tile" style="background:${background};border-radius:${rounding * 100}%">${content}</div>`

function markPictures(): Picture[] {
  const mark = (path: string, size: number, rounding: number) => ({ path, size, html: draw(Mark, { size, rounding }) })
  return [
    mark(`${root}/favicon.png`, 64, 0.22),
    mark(`${root}/icons/Icon-192.png`, 192, 0),
    mark(`${root}/icons/Icon-512.png`, 512, 0),
    mark(`${root}/assets/images/logo.png`, 512, 0),
  ]
}

/**
 * Used for both the icons and the manifests below, so each manifest points to an icon that was
 * drawn.
 */
const kindsWithPageIcon = businessTypes.filter((kind) => !kinds[kind].noPageIcon)

/**
 * The glyph takes 64% of the side, so a 192 px icon holds a drawing of about 123 px.
 */
function kindPicture(kind: BusinessType, path: string, size: number, rounding: number): Picture {
  const glyph = draw(Glyph, { name: themeFor(kind).icon, size: size * 0.64, stroke: 1.7 })
  return { path: `${root}/${path}`, size, html: tile(themeFor(kind).main, rounding, glyph) }
}

const kindPictures = (): Picture[] => [
  ...kindsWithPageIcon.flatMap((kind) => [
    kindPicture(kind, `icons/biz/${kind}-64.png`, 64, 0.22),
    kindPicture(kind, `icons/biz/${kind}-192.png`, 192, 0),
  ]),
  ...businessTypes
    .filter((kind) => !kinds[kind].noPicture)
    .map((kind) => kindPicture(kind, `assets/images/flavor/${kind}.png`, 256, 0.22)),
]

const featurePictures = (): Picture[] =>
  Object.keys(featureIcons).map((name) => ({
    path: `${root}/assets/icons/${name}.png`,
    size: 192,
    html: draw(FeatureIcon, { name, size: 192 }),
  }))

const bankPictures = (): Picture[] =>
  Object.entries(banks).map(([code, { colour }]) => {
    // Codes of three or more characters get smaller letters, to leave room at the sides of the 128
    // px tile.
    const letters = `<b style="font-size:${code.length > 2 ? 44 : 52}px">${code}</b>`
    return { path: `${root}/assets/banks/${code}.png`, size: 128, html: tile(colour, 0.3, letters) }
  })

// a dish: its drawing and the two colours behind it
const dishes: Record<string, [string, string, string]> = {
  deal: ['Basket', '#b8451f', '#e08a2c'],
  zinger: ['Burger', '#a83a1c', '#dd7a2a'],
  pizza: ['Pizza', '#b02a22', '#e2762f'],
  biryani: ['BowlSpoon', '#a85a10', '#dfa02f'],
  karahi: ['Soup', '#9c2f1b', '#d2622a'],
  seekh: ['Meat', '#8f2f24', '#c9603a'],
  naan: ['Bread', '#9a5a1e', '#d69a4a'],
  fries: ['PaperBag', '#b8561a', '#e6a534'],
  shawarma: ['Baguette', '#94501f', '#cf8a3c'],
  margarita: ['GlassFull', '#a84632', '#e58f5a'],
  drink: ['Bottle', '#8d3440', '#cc6a52'],
}

const dishPictures = (): Promise<Picture[]> =>
  Promise.all(
    Object.entries(dishes).map(async ([name, [drawing, from, to]]) => {
      // The name in the table completes the module's name: Basket loads IconBasket. A name the
      // icon package lacks rejects the whole list before anything is photographed.
      const { default: Icon } = await import(`@tabler/icons-react/icons/Icon${drawing}`)
      const plate = `<div class="plate">${draw(Icon, { size: 250, stroke: 1.3 })}</div>`
      // The third colour of the table comes first in the gradient, at the upper left, and the
      // second ends it at the lower right.
      const html = tile(`linear-gradient(145deg, ${to}, ${from})`, 0, plate)
      return { path: `${root}/assets/food/${name}.jpg`, size: 480, html }
    }),
  )

/**
 * The font is embedded as data, so the page has nothing to fetch. Poppins-Bold.ttf is read as soon
 * as the script reaches this line, so fonts.ts must have written it before.
 */
const style = `
  @font-face { font-family: Poppins; font-weight: 700; src: url(data:font/ttf;base64,${readFileSync(`${root}/assets/fonts/Poppins-Bold.ttf`, 'base64')}) }
  ${readFileSync('kit/icons/tileColours.css', 'utf8')}
  body { margin: 0; font-family: Poppins; color: #fff }
  svg { display: block }
  .tile { width: 100vw; height: 100vh; display: grid; place-items: center; line-height: 1 }
  .plate { width: 370px; height: 370px; display: grid; place-items: center; border-radius: 50%;
    background: #ffffff24; box-shadow: 0 0 0 26px #ffffff14 }
`

/**
 * One page serves all pictures in turn: each resizes the viewport and replaces the content of
 * main, so they can't run in parallel.
 */
async function photograph(pictures: Picture[]): Promise<void> {
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] })
  const page = await browser.newPage()
  await page.setContent(`<style>${style}</style><main></main>`)
  // A browser loads a font only once some text needs it. Loading it up front keeps the first bank
  // codes from being photographed in a fallback font.
  await page.evaluate(() => document.fonts.load('700 20px Poppins', 'ABC'))
  for (const { path, size, html } of pictures) {
    await page.setViewportSize({ width: size, height: size })
    await page.locator('main').evaluate((main, content) => {
      main.innerHTML = content
    }, html)
    mkdirSync(dirname(path), { recursive: true })
    // Without the page's white background, the corners outside a rounded PNG tile stay
    // transparent. JPEG has no transparency, which suits the dishes, whose tiles fill the square.
    await page.screenshot(path.endsWith('.jpg') ? { path, type: 'jpeg', quality: 86 } : { path, omitBackground: true })
  }
  await browser.close()
}

/** Lets a browser install the page as an application. */
function writeManifest(path: string, name: string, colour: string, icons: [string, number][]): void {
  const manifest = {
    name,
    short_name: name,
    start_url: '/',
    display: 'standalone',
    theme_color: colour,
    background_color: '#F5F7FB',
    icons: icons.map(([src, size]) => ({ src, sizes: `${size}x${size}`, type: 'image/png' })),
  }
  writeFileSync(`${root}/${path}`, `${JSON.stringify(manifest, null, 2)}\n`)
}

await photograph([
  ...markPictures(),
  ...kindPictures(),
  ...featurePictures(),
  ...bankPictures(),
  ...(await dishPictures()),
])
// By now every component is rendered and photographed. Left open, the server could keep the
// process from ending.
await compiler.close()

writeManifest('manifest.json', 'Tallivo', '#0F62FE', [
  ['icons/Icon-192.png', 192],
  ['icons/Icon-512.png', 512],
])
for (const kind of kindsWithPageIcon) {
  // paths in a manifest count from its own folder
  writeManifest(`icons/biz/${kind}.webmanifest`, kinds[kind].title, themeFor(kind).main, [[`${kind}-192.png`, 192]])
}
