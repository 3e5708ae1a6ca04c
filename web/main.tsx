import { StrictMode, useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import type { DatabaseLink } from '#core/database/DatabaseLink.ts'
import { say } from '#core/formats/say.ts'
import { errorText } from '#core/formats/texts.ts'
import { type BusinessType, kinds } from '#core/kinds.ts'
import { keepCopies } from '#core/shop/backup/keepCopies.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { warnOfWrongClock } from '#core/shop/warnOfWrongClock.ts'
import type { ProgramOperations } from '#core/sync/HostOperations.ts'
import { keepInSync } from '#core/sync/runs/keepInSync.ts'
import { playBeep, playFeedbackSound } from '#kit/feedback/playSound.ts'
import { showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import { AppFrame } from '#kit/frame/AppFrame.tsx'
import { configureKit } from '#kit/kitServices.ts'
import { askYesNo } from '#kit/overlays/confirm.tsx'
import { notice, warn } from '#kit/overlays/notice.ts'
import { KitProvider } from '#kit/theme/KitProvider.tsx'
import { LanBridge } from '#lan/LanBridge.ts'
import { WifiClient } from '#lan/WifiClient.ts'
import { EditionsContext, editionWithAddOns } from '#shell/Edition.ts'
import { preloadScreen } from '#shell/menu/LoadedScreen.tsx'
import { AppRoot } from '#shell/start/AppRoot.tsx'
import { HomeGate } from '#shell/start/HomeGate.tsx'
import { shopSuggestions } from '#shell/start/shopSuggestions.ts'
import { editions } from './editions.ts'
import { hostCopies } from './hostCopies.ts'
import { keepAnimations, lastAnimations, lastKind } from './lastStart.ts'

const editionOf = (shop: ShopController) => editionWithAddOns(editions, kindOf(shop), shop.features.modules)

const wasCopied =
  'Ye data doosre computer se aaya hai, is liye ye device ab Main device nahi. Purana Main device ab na chalta ho to Settings > WiFi Sync mein is ko Main device banayein.'

/**
 * Where the first computer goes on selling, what changes here waits until the two are joined, as after a removal from the Main
 * device. Once it had gone to this computer's own server, it would be in no stock and khata of the other.
 */
async function askAboutFirstComputer({ account, ports }: ShopController): Promise<void> {
  if (!account.isOnOwnServer || ports.lan.role === 'client') return
  const isAlone = await askYesNo({
    title: 'Ye data doosre computer se aaya hai',
    text: 'Kya ab sirf is computer par kaam hoga? Agar dono par hoga to pehle computer ko Settings > WiFi Sync mein Main device banayein, phir is ko us se jorein.',
    yes: 'Sirf is par',
    no: 'Dono par',
  })
  if (isAlone === false) await ports.lan.leaveMainDevice()
}

async function openShop(link: DatabaseLink): Promise<ShopController> {
  const lan: WifiClient = new WifiClient(() => shop, new LanBridge())
  const ports: Ports = {
    notice,
    warn,
    feedback: showFeedbackAnimation,
    playBeep,
    printBill: async (saleId) => {
      const { printBill } = await import('#documents/print/printBill.ts')
      await printBill(shop, saleId, editionOf(shop).shopCopy)
    },
    lan,
    backups: hostCopies(() => shop),
  }
  const shop = new ShopController(link, ports)
  shop.alive.addEventListener('abort', () => lan.dispose())
  await shop.readPreferences()
  const program = (globalThis as { posLan?: ProgramOperations }).posLan
  const marks = await program?.computer().catch(() => '')
  const wasMainDevice = lan.role === 'hub'
  // on a full disk the shop still opens
  if (marks && (await shop.db.settleOn(marks).catch(console.warn))) {
    if (wasMainDevice) warn(wasCopied)
    void askAboutFirstComputer(shop)
  }
  configureKit({
    preferences: {
      get: (key) => shop.prefs.get(key),
      set: (key, value) => shop.prefs.set({ [key]: value }),
      subscribe: shop.changes.listen,
    },
    suggestions: [(...asked) => (editionOf(shop).suggestions ?? shopSuggestions)(shop)(...asked)],
    suggestionScope: () => `${shop.account.currentUid}.${shop.businessKind}`,
  })
  return shop
}

/** Resolves when the kind's home is there; its counter follows. */
async function preloadFirstScreens(kind: BusinessType): Promise<void> {
  const edition = editions[kind]
  const home = preloadScreen(edition.home)
  const counter = edition.menus?.tabs.find(({ id }) => id === 'counter')?.screen
  if (counter) void preloadScreen(counter)
  await home
}

/** Resolves when the page has drawn what it had to. A hidden page is hardly ever called, hence the limit. */
const untilQuiet = () => new Promise<void>((resolve) => void requestIdleCallback(() => resolve(), { timeout: 3000 }))

async function startShop(shop: ShopController): Promise<void> {
  const preload = () => preloadFirstScreens(kindOf(shop))
  const { counter, all } = shop.readLists(() => preload().then(untilQuiet))
  await counter
  await preload()
  all.catch((error) =>
    notice(`${say('Older records could not be read', 'Purane bills nahi parhay ja sake')}: ${errorText(error)}`, true),
  )
  keepInSync(shop)
  keepCopies(shop)
}

function Program() {
  const controller = useShopController()
  const kind = useShop((shop) => (shop.account.currentUid ? shop.businessKind : undefined))
  const dark = useShop((shop) => shop.prefs.darkMode)
  const animations = useShop((shop) => shop.prefs.animations)
  // a kind with its own shell uses its theme's currency until the shop sets one
  const currency = useShop(({ prefs }) =>
    kind && kinds[kind].ownShell ? prefs.text('currency_symbol') : prefs.currencySymbol,
  )
  useEffect(() => window.vemoSetBiz?.(kind ?? ''), [kind])
  useEffect(() => keepAnimations(animations), [animations])
  // once the kind's shell has been drawn, and with it the page's language is known
  useEffect(() => {
    if (kind) warnOfWrongClock(controller).catch(console.warn)
  }, [controller, kind])
  return (
    <KitProvider kind={kind} dark={dark} animations={animations} currency={currency}>
      <EditionsContext value={editions}>
        <AppFrame>
          <HomeGate />
        </AppFrame>
      </EditionsContext>
    </KitProvider>
  )
}

declare global {
  interface Window {
    /** shows the icons of a business kind; the start page has it from the first moment on */
    vemoSetBiz?: (kind: string) => void
  }
}

/** `onFailure` hears of an error after which nothing is shown any more. */
export function startProgram(link: DatabaseLink, onFailure: (error: unknown) => void): void {
  // The kind is known only when the database has been read, and its screens can load meanwhile.
  void preloadFirstScreens(lastKind())
  const open = () => openShop(link)
  createRoot(document.getElementById('root')!, { onUncaughtError: onFailure }).render(
    <StrictMode>
      <AppRoot
        open={open}
        start={startShop}
        lastAnimations={lastAnimations()}
        restore={link.restoreFile}
        beginEmpty={link.beginEmpty}
        damaged={link.damaged}
        onSplash={() => playFeedbackSound('splash', 0.8)}
      >
        <Program />
      </AppRoot>
    </StrictMode>,
  )
}
