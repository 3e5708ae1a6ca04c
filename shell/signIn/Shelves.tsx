import { type BusinessType, businessTypes } from '#core/kinds.ts'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { themeFor } from '#kit/theme/KindTheme.ts'
import css from './Shelves.module.css'

/** Seven kinds on three shelves. */
const onShelves = (all: readonly BusinessType[]) => [all.slice(0, 2), all.slice(2, 5), all.slice(5, 7)]
const sides = [onShelves(businessTypes), onShelves(businessTypes.slice(7))]

/** Decoration for wide windows: shelves with the kinds' icons on both sides of the form. */
export function Shelves() {
  return (
    <div aria-hidden="true">
      {sides.map((shelves, side) => (
        <div key={side} className={css.side}>
          {shelves.map((kinds) => (
            <div key={kinds[0]} className={css.shelf}>
              {kinds.map((kind) => (
                <FeatureIcon key={kind} name={themeFor(kind).icon} size={62} colour={themeFor(kind).main} />
              ))}
            </div>
          ))}
        </div>
      ))}
    </div>
  )
}
