import type { ReactNode } from 'react'
import { booksEntries } from '#editions/shopTemplate/menu.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { openTabAs } from '#kit/shells/openTab.ts'
import { LoadedScreen } from '#shell/menu/LoadedScreen.tsx'
import type { PurchaseOpening } from './purchaseDraft.ts'

// These pages open over the one in use, under the switch of the menu's entry "Purchase".

const form = async () => (await import('./PurchaseForm.tsx')).PurchasePage
const list = async () => (await import('./PurchaseBillsScreen.tsx')).PurchaseBillsScreen
const detail = async () => (await import('./PurchaseBillDetail.tsx')).PurchaseBillDetail

const open = (page: ReactNode) => openTabAs(booksEntries.pur.id, () => openPage(page))

export const openPurchaseForm = (opening: PurchaseOpening = {}): void =>
  open(<LoadedScreen load={form} props={{ opening }} />)

export const openPurchaseBills = (): void => open(<LoadedScreen load={list} props={{}} />)

export const openPurchaseBill = (id: string): void => open(<LoadedScreen load={detail} props={{ id }} />)
