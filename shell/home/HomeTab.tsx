import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { WalletDesktopDashboard } from '../../editions/wallet/home/WalletDesktopDashboard.tsx'
import { WalletHome } from '../../editions/wallet/home/WalletHome.tsx'
import { DesktopDashboard } from '../desktop/DesktopDashboard.tsx'
import { HomeDashboard } from './HomeDashboard.tsx'

/** The shop's day at a glance, in the form of its kind and of the window. */
export function HomeTab({ desktop }: { desktop: boolean }) {
  const isWallet = useShop(kindOf) === 'easypaisa'
  if (isWallet) return desktop ? <WalletDesktopDashboard /> : <WalletHome />
  return desktop ? <DesktopDashboard /> : <HomeDashboard />
}
