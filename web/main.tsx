import { StrictMode, useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import type { DatabaseLink } from '../core/database/DatabaseLink.ts'
import { errorText } from '../core/formats/texts.ts'
import type { Ports } from '../core/shop/ports.ts'
import { ShopController } from '../core/shop/ShopController.ts'
import { useShop } from '../core/shop/useShop.ts'
import { lanOff } from '../core/sync/lanClient.ts'
import { keepInSync } from '../core/sync/runs/keepInSync.ts'
import { playBeep, playFeedbackSound } from '../kit/feedback/playSound.ts'
import { showFeedbackAnimation } from '../kit/feedback/showFeedbackAnimation.ts'
import { AppFrame } from '../kit/frame/AppFrame.tsx'
import { hasOwnShell } from '../kit/keyboard/menusOfKind.ts'
import { configureKit } from '../kit/kitServices.ts'
import { notice } from '../kit/overlays/notice.ts'
import { KitProvider } from '../kit/theme/KitProvider.tsx'
import { type ShellParts, ShellPartsContext } from '../shell/menu/ShellParts.ts'
import { shellMenu } from '../shell/menu/shellMenu.ts'
import { AppRoot } from '../shell/start/AppRoot.tsx'
import { HomeGate } from '../shell/start/HomeGate.tsx'
import { shopSuggestions } from '../shell/start/shopSuggestions.ts'
import { closingMenu } from '../store/closing/menu.ts'
import { counterMenu } from '../store/counter/menu.ts'
import { khataMenu } from '../store/khata/menu.ts'
import { productsMenu } from '../store/products/menu.ts'

/** What each area brings into the menus. An edition's code is loaded when its kind of business signs in. */
const parts: ShellParts = {
  entries: [...shellMenu, ...counterMenu, ...productsMenu, ...khataMenu, ...closingMenu],
  records: {
    sale: async () => (await import('../store/bills/BillViewScreen.tsx')).BillViewScreen,
    product: async () => (await import('../store/products/ProductScreen.tsx')).ProductScreen,
    customer: async () => (await import('../store/khata/CustomerDetailScreen.tsx')).CustomerDetailScreen,
  },
  editions: {},
  homeCards: {},
}

async function openShop(link: DatabaseLink): Promise<ShopController> {
  const ports: Ports = {
    notice,
    feedback: showFeedbackAnimation,
    playBeep,
    printBill: async (saleId) => (await import('../documents/print/printBill.ts')).printBill(shop, saleId),
    lan: lanOff,
  }
  const shop = new ShopController(link, ports)
  await shop.readPreferences()
  configureKit({
    preferences: {
      get: (key) => shop.prefs.get(key),
      set: (key, value) => shop.prefs.set({ [key]: value }),
      subscribe: shop.changes.listen,
    },
    suggestions: [shopSuggestions(shop)],
    suggestionScope: () => `${shop.account.currentUid}.${shop.businessKind}`,
  })
  return shop
}

async function startShop(shop: ShopController): Promise<void> {
  // While the database reads, the page has time to get what will be opened first.
  void import('../store/counter/CounterScreen.tsx')
  const { counter, all } = shop.readLists()
  await counter
  all.catch((error) => notice(`Purane bills nahi parhay ja sake: ${errorText(error)}`, true))
  keepInSync(shop)
}

function Program() {
  const kind = useShop((shop) => (shop.account.currentUid ? shop.businessKind : undefined))
  const dark = useShop((shop) => shop.prefs.darkMode)
  const animations = useShop((shop) => shop.prefs.animations)
  // an edition has its own way to write amounts until the shop chooses another
  const currency = useShop(({ prefs }) => (hasOwnShell(kind) ? prefs.text('currency_symbol') : prefs.currencySymbol))
  useEffect(() => window.vemoSetBiz?.(kind ?? ''), [kind])
  return (
    <KitProvider kind={kind} dark={dark} animations={animations} currency={currency}>
      <ShellPartsContext value={parts}>
        <AppFrame>
          <HomeGate />
        </AppFrame>
      </ShellPartsContext>
    </KitProvider>
  )
}

declare global {
  interface Window {
    /** shows the icons of a business kind; the start page has it from the first moment on */
    vemoSetBiz?: (kind: string) => void
  }
}

export function startProgram(link: DatabaseLink): void {
  const open = () => openShop(link)
  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <AppRoot
        open={open}
        start={startShop}
        restore={link.restoreFile}
        onSplash={() => playFeedbackSound('splash', 0.8)}
      >
        <Program />
      </AppRoot>
    </StrictMode>,
  )
}
