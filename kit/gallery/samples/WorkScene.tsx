/*
 * Shows the animated work scenes with their names, then the empty icon, the splash and the logos.
 * The logo lists mix different kinds of code and method, so more than one way of drawing them is
 * seen. BankLogo looks for a bank picture first, then for cash in any letter case, and otherwise
 * draws the code's own letters.
 */
import { AnimatedEmptyIcon } from '../../icons/AnimatedEmptyIcon.tsx'
import { BankLogo } from '../../icons/BankLogo.tsx'
import { MethodLogo } from '../../icons/MethodLogo.tsx'
import { ShopLogo } from '../../icons/ShopLogo.tsx'
import { Splash } from '../../icons/Splash.tsx'
import { WorkScene, type WorkSceneName } from '../../icons/scenes/WorkScene.tsx'

export const title = 'WorkScene, AnimatedEmptyIcon, Splash, logos'
export const group = 'Icons'

/**
 * The type makes a misspelt scene name a compile error. Each name is also the key and the caption.
 */
const names: WorkSceneName[] = ['printing', 'rider', 'courier', 'onTheWay', 'delivered', 'noDishes']

export function Sample() {
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 24 }}>
      {names.map((name) => (
        <figure key={name} style={{ margin: 0, textAlign: 'center' }}>
          <WorkScene name={name} />
          {name}
        </figure>
      ))}
      <AnimatedEmptyIcon icon="customers" />
      <Splash />
      <ShopLogo kind="medical" />
      <ShopLogo logo="assets/images/logo.png" />
      {['hbl', 'cash', 'XYZ', ''].map((code) => (
        <BankLogo key={code} code={code} />
      ))}
      {['cash', 'udhaar', 'online', 'JazzCash', 'card', 'cheque', 'barter'].map((method) => (
        <MethodLogo key={method} method={method} />
      ))}
    </div>
  )
}
