import { useShop } from '#core/shop/useShop.ts'
import { isAgencyFeatureOn } from './features.ts'

/** Whether a feature is on, for a screen that draws again when it is switched. */
export const useFeature = (key: string): boolean => useShop((shop) => isAgencyFeatureOn(shop, key))
