import { useShop } from '#core/shop/useShop.ts'
import type { UiTextKey } from '#kit/texts/texts.ts'
import { uiText } from '#kit/texts/uiText.ts'

/** The general screens' texts in the user's language. */
export function useUiText(): (key: UiTextKey) => string {
  const language = useShop((shop) => shop.prefs.language)
  return (key) => uiText(key, language)
}
