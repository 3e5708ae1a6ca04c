import { useEffect, useReducer } from 'react'
import { useShopController } from '#core/shop/useShop.ts'
import { WifiClient } from '../WifiClient.ts'

/** The Wi-Fi client. The component draws again whenever the shop or the client changes. */
export function useWifi(): WifiClient {
  const shop = useShopController()
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEffect(() => shop.changes.listen(redraw), [shop])
  const { lan } = shop.ports
  if (!(lan instanceof WifiClient)) throw new Error('This shop has no Wi-Fi client.')
  return lan
}
