/*
 * Decides which buttons a head or an account row of the chart offers, and ties them to a form, a
 * deletion or a page. Rights are looked at first: a missing one turns an action into false inside
 * the list, so the remaining actions keep their order. Rows that stand for a group, supplier or
 * party lead to that record's own module, and plain accounts are handled by the chart's forms.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { type RowAction, RowActions } from '../../access/listParts.tsx'
import { isCostVisible } from '../../access/Profit.tsx'
import { type Module, mayOpenRoute, navigateTo } from '../../access/routes.ts'
import { useAccess } from '../../access/useAccess.ts'
import { type AccountRow, type Head, type HeadGroup, isBuiltInHead, unassignedHead } from './accountTree.ts'
import {
  confirmDeleteAccount,
  confirmDeleteHead,
  showAccountForm,
  showHeadForm,
  showRenameForm,
} from './chartForms.tsx'

/**
 * The level decides what can be added beneath: a sub head under level 1, an account under level 2.
 * Built-in heads get no delete button.
 */
export function HeadButtons({ section, head, level }: { section: HeadGroup; head: Head; level: number }) {
  const shop = useShopController()
  const { can } = useAccess()
  // This return has to stay below the hooks, because React needs the same hooks to run on each
  // render.
  if (head.id === unassignedHead || !can('ledger:c')) return null
  return (
    <Stack row gap={4} justify="end" align="center">
      {level === 1 && (
        <Button size="small" kind="link" label="+ ADD LEVEL 2" onPress={() => showHeadForm(shop, section, head)} />
      )}
      {level === 2 && (
        <Button size="small" kind="link" label="+ CREATE ACCOUNT" onPress={() => showAccountForm(shop, head)} />
      )}
      {!isBuiltInHead(head) && (
        <RowActions actions={[{ label: 'Delete head', icon: 'delete', run: () => confirmDeleteHead(shop, head) }]} />
      )}
    </Stack>
  )
}

/** A record's own page and form, for a user who may open them in their module. */
function recordActions(shop: ShopController, module: Module, id: string, hasKhata = true): RowAction[] {
  // Gives false when the user may not open the page, so label and permission are settled in one
  // place.
  const route = (sub: string, label: string, icon: string) =>
    mayOpenRoute(shop, module, sub) && { label, icon, run: () => navigateTo(module, sub, id) }
  return [hasKhata && route('view', 'Khata / Statement', 'ledger'), route('edit', 'Edit', 'edit')]
}

/**
 * The kind of row is told by which key it has. Plain accounts come last, once the other three
 * kinds are ruled out.
 */
function actionsOf(shop: ShopController, row: AccountRow): RowAction[] {
  if ('groupId' in row) return recordActions(shop, 'groups', row.groupId, false)
  if ('supplier' in row) return recordActions(shop, 'suppliers', row.supplier.uid)
  if ('party' in row) {
    const list = row.party.party_type === 'Agent' ? 'agents' : 'customers'
    // Falls back to clients when the user may not open the more specific list. For an Agent that
    // means agents first, then clients, where recordActions checks each page again.
    return recordActions(shop, mayOpenRoute(shop, list) ? list : 'clients', row.party.uid)
  }
  const { account, costs } = row
  // An account row flagged with costs needs the right to see costs as well as the ledger page.
  const mayRead = mayOpenRoute(shop, 'ledger') && (!costs || isCostVisible(shop))
  // Default accounts have an empty id, and the operations refuse to rename or delete them, so
  // neither button is offered.
  const mayEdit = account.id !== '' && hasAgencyRight(shop, 'ledger:c')
  return [
    mayRead && { label: 'Statement', icon: 'ledger', run: () => navigateTo('ledger', 'statement', account.code) },
    mayEdit && { label: 'Edit account', icon: 'edit', run: () => showRenameForm(shop, account) },
    mayEdit && { label: 'Delete account', icon: 'delete', run: () => confirmDeleteAccount(shop, account) },
  ]
}

export const AccountButtons = ({ row }: { row: AccountRow }) => (
  <RowActions actions={actionsOf(useShopController(), row)} />
)
