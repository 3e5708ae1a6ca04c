import { useShop, useShopController } from '#core/shop/useShop.ts'
import { apiBaseUrl, isOnThisComputer } from '#core/sync/client/apiBaseUrl.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { editServerAddress } from './editServerAddress.tsx'
import css from './ServerLink.module.css'

/** Shows which server is used and lets the user change it, so that a wrong address locks nobody out. */
export function ServerLink() {
  const shop = useShopController()
  const typed = useShop(({ prefs }) => prefs.serverUrl)
  const base = apiBaseUrl(typed)
  const place = !typed && isOnThisComputer(base) ? 'isi computer par' : (URL.parse(base)?.host ?? base)
  return (
    <div className={css.line}>
      <Button
        kind="link"
        size="small"
        icon="main_device"
        enter="skip"
        label={`Server: ${place}`}
        onPress={() => editServerAddress(shop)}
      />
    </div>
  )
}
