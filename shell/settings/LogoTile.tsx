/*
 * Shows the logo of the shop with the buttons that fit its state. Whether `shopLogo` yields a logo
 * decides the rest: with one, the picture is 56 wide and can be changed or removed; without one, a
 * picture of 48 in the icon style stands in and the first button adds a logo. The preview button
 * appears just where the caller passes `onPreview`.
 */
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { logoTexts, pickShopLogo, removeShopLogo } from './changeLogo.ts'
import css from './LogoTile.module.css'

/** The shop's logo, with buttons to change, remove and preview it. */
export function LogoTile({ onPreview }: { onPreview?: () => void }) {
  const shop = useShopController()
  const logo = useShop(shopLogo)
  const kind = useShop(({ businessKind }) => businessKind)
  // The wording comes from the shop too, so the tile holds no texts of its own.
  const texts = useShop(logoTexts)
  return (
    <div className={css.tile}>
      <div className={css.head}>
        <span className={logo ? undefined : css.icon}>
          <ShopLogo logo={logo} kind={kind} size={logo ? 56 : 48} />
        </span>
        <TwoLineText title={texts.title} sub={logo ? texts.set : texts.none} wrapsSub />
      </div>
      <div className={css.buttons}>
        <Button size="small" icon="photo" label={logo ? texts.change : texts.add} onPress={() => pickShopLogo(shop)} />
        {logo && <Button size="small" kind="danger" label={texts.remove} onPress={() => removeShopLogo(shop)} />}
        {onPreview && <Button size="small" icon="eye" label={texts.preview} onPress={onPreview} />}
      </div>
    </div>
  )
}
