import type { ShopController } from '#core/shop/ShopController.ts'
import { type Module, mayOpenRoute, navigateTo } from '../../access/routes.ts'
import { documentKindOf } from './documentFamilies.ts'
import type { LineDocument } from './lineDocument.ts'

/** Goes to a document's form, or for a user who may not edit it, its list. */
export function openDocument(shop: ShopController, { uid }: LineDocument): void {
  const module = documentKindOf(uid)?.module as Module
  if (mayOpenRoute(shop, module, 'edit')) navigateTo(module, 'edit', uid)
  else navigateTo(module)
}
