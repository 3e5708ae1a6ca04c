// What `write.ts` keeps of a release beside its shops: the devices of a restaurant and the server, for `devices.test.ts`.

export { coreData } from '#core/data.ts'
export { nodeFiles } from '#core/database/files/nodeFiles.ts'
export { localLink } from '#core/database/localLink.ts'
export { ShopStore } from '#core/database/ShopStore.ts'
export { ShopController } from '#core/shop/ShopController.ts'
export { syncNow } from '#core/sync/runs/sync.ts'
export { restaurantData } from '#editions/restaurant/data.ts'
export { restaurantOrders } from '#editions/restaurant/orders/order.ts'
export { answerFromStore } from '#hub/api/answerFromStore.ts'
export { HubStore } from '#hub/store/HubStore.ts'
