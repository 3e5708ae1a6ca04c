import { openPage } from '#kit/frame/openPage.ts'
import { LoadedScreen, preloadScreen } from '#shell/menu/LoadedScreen.tsx'

// Orders and customers lead to each other, so their pages are loaded when they are opened.

const loadOrder = async () => (await import('./orders/OrderDetailScreen.tsx')).OrderDetailScreen
const loadCustomer = async () => (await import('./khata/PrintCustomerScreen.tsx')).PrintCustomerScreen

export const preloadOrderPage = () => void preloadScreen(loadOrder)

export const orderPage = (uid: string) => <LoadedScreen load={loadOrder} props={{ recordId: uid }} />

export const openOrder = ({ uid }: { uid: string }) => void openPage(orderPage(uid))

export const openCustomer = ({ uid }: { uid: string }) =>
  void openPage(<LoadedScreen load={loadCustomer} props={{ recordId: uid }} />)
