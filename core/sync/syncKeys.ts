/*
 * What a device remembers of each server and Main device it works with, as preferences. A sync user is the account at
 * one of them. Most keys share a prefix, so that a restored backup forgets them together.
 */
export const targetStatePrefix = 'srv_mark_'
export const cursorKey = (syncUser: string, name: string) => `${targetStatePrefix}${syncUser}_${name}`
/** how far an upload of everything has come */
export const uploadProgressKey = (syncUser: string) => cursorKey(syncUser, '__upload')
export const isUploadProgress = (key: string) => key.startsWith(targetStatePrefix) && key.endsWith('__upload')
/** pulled records that were skipped because a change of this device was waiting */
export const skippedKey = (syncUser: string) => cursorKey(syncUser, '__passed')
/** pulled lines whose bill has not come yet */
export const earlyLinesKey = (syncUser: string) => cursorKey(syncUser, '__early')
/** the name of the store that the cursors belong to */
export const storeKey = (syncUser: string) => cursorKey(syncUser, '__store')
/** the `Position` in that target's last answer, as JSON */
export const positionKey = (syncUser: string) => cursorKey(syncUser, '__position')
/** to which series the changes in figures belong that go to that target, see `Totals` */
export const seriesKey = (syncUser: string) => cursorKey(syncUser, '__series')
/** in place of a target, for the series of what waits while a backup is made */
export const ofBackups = 'backups'
/** the Main device that this device works with, see `mainDevice.ts` */
export const mainDeviceKey = 'main_device'
/** it has worked with more than one, or with a store that has lost something: each may have what another one lacks */
export const joinsStoresKey = 'joins_stores'
/** the first exchange with that target is complete: it has everything this device had */
export const seededKey = (syncUser: string) => `srv_boot_${syncUser}`
/** the account of a device that joined a Main device without a login of its own */
export const wifiLoginKey = 'lan_session_uid'
/** the device has signed in to an account and has not yet received all of its data once */
export const firstPullDueKey = 'first_pull_due'
/** the user has asked to upload everything */
export const uploadAskedKey = 'upload_all_asked'
/** the shop's data was restored from a backup, which has to reach the other devices */
export const restoredKey = 'needs_restore_reconcile'
/** this device exchanged changes elsewhere, so the server on its own computer has not heard of them */
export const ownServerStaleKey = 'own_server_behind'
