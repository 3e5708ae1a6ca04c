/*
 * What a device remembers of each server and Main device it works with, as preferences. A sync user is the account at
 * one of them. All marks begin alike, so that a restored backup forgets them together.
 */
export const markPrefix = 'srv_mark_'
export const markKey = (syncUser: string, name: string) => `${markPrefix}${syncUser}_${name}`
/** how far an upload of everything has come */
export const uploadProgressKey = (syncUser: string) => markKey(syncUser, '__upload')
export const isUploadProgress = (key: string) => key.startsWith(markPrefix) && key.endsWith('__upload')
/** pulled records that were passed over because a change of this device was waiting */
export const passedOverKey = (syncUser: string) => markKey(syncUser, '__passed')
/** the name of the store that the marks belong to */
export const storeKey = (syncUser: string) => markKey(syncUser, '__store')
/** this device and that target have met: each has what the other had */
export const metKey = (syncUser: string) => `srv_boot_${syncUser}`
/** the user has asked to upload everything */
export const uploadAskedKey = 'upload_all_asked'
/** the shop's data was restored from a backup, which has to reach the other devices */
export const restoredKey = 'needs_restore_reconcile'
/** this device exchanged changes elsewhere, so the server on its own computer has not heard of them */
export const ownServerBehindKey = 'own_server_behind'
