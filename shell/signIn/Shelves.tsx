import type { BusinessType } from '../../core/kinds.ts'
import { businessIconKey } from '../../kit/icons/businessIconKey.ts'
import { FeatureIcon } from '../../kit/icons/FeatureIcon.tsx'
import { themeFor } from '../../kit/theme/KindTheme.ts'
import css from './Shelves.module.css'

const left: BusinessType[][] = [
  ['general', 'mobile'],
  ['garments', 'easypaisa', 'dinaro'],
  ['airvane', 'inkvora'],
]
const right: BusinessType[][] = [
  ['medical', 'hardware'],
  ['autoparts', 'caravo', 'computer'],
  ['voltaq', 'distributor'],
]

/** An ornament for wide windows: a shelf of goods on each side of the door. */
export function Shelves() {
  return (
    <div aria-hidden="true">
      {[left, right].map((shelves, side) => (
        <div key={side} className={css.side}>
          {shelves.map((kinds) => (
            <div key={kinds[0]} className={css.shelf}>
              {kinds.map((kind) => (
                <FeatureIcon key={kind} name={businessIconKey(kind)} size={62} colour={themeFor(kind).main} />
              ))}
            </div>
          ))}
        </div>
      ))}
    </div>
  )
}
