import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { workerLink } from '../core/database/workerLink.ts'
import type { Doors } from '../core/shop/doors.ts'
import { keepInSync } from '../core/shop/keepInSync.ts'
import { lanOff } from '../core/shop/lanClient.ts'
import { ShopController } from '../core/shop/ShopController.ts'
import { useShop } from '../core/shop/useShop.ts'
import { showFeedback } from '../kit/feedback/showFeedback.ts'
import { AppFrame } from '../kit/frame/AppFrame.tsx'
import { notice } from '../kit/overlays/notice.ts'
import { KitProvider } from '../kit/theme/KitProvider.tsx'
import { AppRoot } from '../shell/start/AppRoot.tsx'
import { CustomersScreen } from '../store/khata/CustomersScreen.tsx'

const link = workerLink(new Worker(new URL('./database.worker.ts', import.meta.url), { type: 'module' }))

const doors = { notice, feedback: showFeedback, lan: lanOff } as Doors

async function openShop(): Promise<ShopController> {
  const shop = new ShopController(link, doors)
  await shop.readPreferences()
  return shop
}

async function startShop(shop: ShopController): Promise<void> {
  await shop.readLists().counter
  keepInSync(shop)
}

function Program() {
  const kind = useShop((shop) => shop.businessKind)
  const dark = useShop((shop) => shop.prefs.darkMode)
  const animations = useShop((shop) => shop.prefs.animations)
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  return (
    <KitProvider kind={kind} dark={dark} animations={animations} currency={currency}>
      <AppFrame>
        <CustomersScreen />
      </AppFrame>
    </KitProvider>
  )
}

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <AppRoot open={openShop} start={startShop} onSplash={() => {}}>
      <Program />
    </AppRoot>
  </StrictMode>,
)
