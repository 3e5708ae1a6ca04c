import type { ReactNode } from 'react'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Text } from '#kit/typography/Text.tsx'
import css from './Settings.module.css'

interface Props {
  title?: string
  subtitle?: string
  /** `SettingsRow`s, and controls in a `SettingsControl` */
  children: ReactNode
}

/** Settings that belong together. */
export function SettingsSection({ title, subtitle, children }: Props) {
  return (
    <section className={css.section} aria-label={title}>
      {title && (
        <Text as="h2" size="heading">
          {title}
          {subtitle && <small>{subtitle}</small>}
        </Text>
      )}
      <div className={css.rows}>{children}</div>
    </section>
  )
}

/** A row that holds a switch or a choice. */
export function SettingsControl({ children }: { children: ReactNode }) {
  return <div className={css.control}>{children}</div>
}

interface SwitchProps {
  name: string
  label: string
  detail?: string
  /** the default */
  usual?: boolean
}

/** A setting of this device that is on or off. */
export function PreferenceSwitch({ name, label, detail, usual = false }: SwitchProps) {
  const { prefs } = useShopController()
  const on = useShop((shop) => shop.prefs.flag(name, usual))
  return (
    <SettingsControl>
      <Switch label={label} detail={detail} on={on} onChange={(next) => prefs.set({ [name]: next })} />
    </SettingsControl>
  )
}
