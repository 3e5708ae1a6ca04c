import type { DocFamily } from '#core/database/documents/docFamily.ts'
import type { DataMap } from '#core/database/field.ts'
import { accepted, type Refused } from '#core/database/refusal.ts'
import { formatDate } from '#core/formats/dates.ts'
import { present } from '#core/formats/present.ts'
import { errorText, sameName } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withProgress } from '#documents/background/withProgress.tsx'
import { saveFile } from '#documents/files/saveFile.ts'
import { saveWorkbook } from '#documents/workbook/saveWorkbook.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { pickFile } from '#kit/files/pickFile.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { otherShopWarning } from '#shell/settings/backupFile.ts'
import type { sharedData } from '../data.ts'
import { type BackupDoc, type BackupFile, readBackupFile, withoutLogins } from './backupDocs.ts'

/** How a kind's documents go into a JSON file and come back from it. */
export interface EditionBackup {
  /** "Auto Parts" gives the file's marker "Tallivo Auto Parts" and the title "Auto Parts backup" */
  name: string
  /** "autoparts" gives autoparts_backup_20260105.json */
  stem: string
  /** the date in that name, where it is not `yyyyMMdd` */
  datePattern?: string
  collections: readonly string[]
  /** The staff's logins. Those of the file, and the owner's password in it, are only for a shop that has none. */
  users?: Pick<DocFamily, 'prefix' | 'has'>
  /** the shop's name in the file, where it is not the one on its bills */
  business?: (shop: ShopController) => string
  /** further keys of the file */
  more?: (shop: ShopController) => DataMap | Promise<DataMap>
  /** asks whether to restore, in place of the dialog that wants RESTORE typed; `warning` says what that does */
  confirm?: (file: BackupFile, warning: string) => Promise<boolean>
  /** Stores a batch and answers how many it wrote: a kind's own operation that checks a right, or skips some, before it calls `restoreDocs`. */
  store?: (shop: ShopController, docs: BackupDoc[], file: BackupFile) => Promise<number | Refused>
  /** after the last batch: restores `more`, logs. May answer the closing notice */
  finish?: (shop: ShopController, written: number, file: BackupFile) => Promise<string | undefined>
  texts?: Partial<ReturnType<typeof usualTexts>>
}

const usualTexts = (name: string) => ({
  backupFailed: 'Backup nahi bana',
  wrongFile: `Ye ${name} backup file nahi hai`,
  question: 'Backup restore karein?',
  records: (file: BackupFile) => `${file.count} records`,
  otherShop: (shopName: string) => otherShopWarning(shopName),
  warning: 'Backup ke records wapas aa jayenge (same records update honge, naya data delete nahi hoga).',
  typeWord: 'Confirm ke liye RESTORE likhein',
  restored: 'Restore mukammal',
  newer: (count: number) => `${count} records backup ke baad badle ya delete hue the: woh waise hi rahe.`,
  keptLogins: 'Users, passwords aur PIN wohi rahe jo abhi hain.',
  unfinished: (written: number, all: number) =>
    `Restore adhoora raha: ${written} / ${all} records. Wohi file dobara restore karein.`,
})

const textsOf = (backup: EditionBackup) => ({ ...usualTexts(backup.name), ...backup.texts })
const markerOf = ({ name }: EditionBackup) => `Tallivo ${name}`
const calls = (shop: ShopController) => shop.calls<typeof sharedData>('shared')

/** Saves all documents of the kind in one file. Answers the file's name, nothing when none was saved. */
export async function saveBackupFile(shop: ShopController, backup: EditionBackup): Promise<string | undefined> {
  const at = Date.now()
  const name = `${backup.stem}_backup_${formatDate(at, backup.datePattern ?? 'yyyyMMdd')}.json`
  try {
    const file = await withProgress(`${backup.name} backup`, ({ report }) => backupContent(shop, backup, at, report))
    if (!file) return undefined
    if (!saveFile(file, 'application/json', name)) throw new Error('file save nahi hui')
    inform(`${backup.name} backup\nDownloads: ${name}`)
    return name
  } catch (error) {
    notice(`${textsOf(backup).backupFailed}: ${errorText(error)}`, true)
    return undefined
  }
}

/** Put together from pieces: the documents of five years are too much for one text. */
async function backupContent(
  shop: ShopController,
  backup: EditionBackup,
  at: number,
  report?: (part: number) => void,
): Promise<Blob> {
  const members = (values: DataMap) => JSON.stringify(values).slice(1, -1)
  const head = members({
    app: markerOf(backup),
    v: 1,
    at,
    business: backup.business?.(shop) ?? shop.prefs.businessName,
    account: shop.profile?.email,
  })
  const parts: BlobPart[] = [`{${head},"docs":{`]
  for (const [place, collection] of backup.collections.entries()) {
    parts.push(`${place > 0 ? ',' : ''}${JSON.stringify(collection)}:[`)
    for (let after = ''; ; ) {
      const { json, last } = await calls(shop).backupPiece(collection, after)
      if (last === undefined) break
      parts.push(new Blob([after ? ',' : '', json]))
      after = last
    }
    parts.push(']')
    report?.((place + 1) / backup.collections.length)
  }
  const more = members((await backup.more?.(shop)) ?? {})
  return new Blob([...parts, more ? `},${more}}` : '}}'])
}

const docsPerBatch = 200

/** Lets the user pick a backup file, asks, and merges its documents into the shop. */
export async function restoreBackupFile(shop: ShopController, backup: EditionBackup): Promise<void> {
  const texts = textsOf(backup)
  const picked = await pickFile('.json,application/json')
  if (!picked) return
  const read = readBackupFile(await picked.text().catch(() => ''), markerOf(backup), backup.collections)
  if (!read) return notice(texts.wrongFile, true)
  const warning = isOfOtherShop(shop, read) ? `${texts.otherShop(read.business)} ${texts.warning}` : texts.warning
  if (!(await (backup.confirm?.(read, warning) ?? confirmRestore(read, texts, warning)))) return
  const keepsLogins = await calls(shop).hasLogins(backup.collections[0], backup.users?.prefix)
  const file = keepsLogins ? { ...read, docs: withoutLogins(read.docs, backup.users) } : read

  const store = backup.store ?? ((_, docs) => calls(shop).restoreDocs(docs))
  let written = 0
  try {
    const isDone = await withProgress('Restore', async ({ report, signal }) => {
      for (let at = 0; at < file.docs.length && !signal.aborted; at += docsPerBatch) {
        written += accepted(await store(shop, file.docs.slice(at, at + docsPerBatch), file))
        report(at / file.docs.length)
      }
      return true
    })
    if (!isDone) return notice(texts.unfinished(written, file.docs.length), true)
    const done = (await backup.finish?.(shop, written, file)) ?? `${texts.restored}: ${written} records`
    const newer = file.docs.length - written
    inform(present(done, newer > 0 && texts.newer(newer), keepsLogins && texts.keptLogins).join('\n'))
  } catch (error) {
    notice(`${errorText(error)}\n${texts.unfinished(written, file.docs.length)}`, true)
  }
}

/** Older files name no account. */
const isOfOtherShop = ({ profile }: ShopController, { account }: BackupFile): boolean =>
  account !== '' && profile !== undefined && !sameName(account, profile.email)

async function confirmRestore(
  file: BackupFile,
  texts: ReturnType<typeof usualTexts>,
  warning: string,
): Promise<boolean> {
  const answer = await openForm({
    title: texts.question,
    icon: 'restore',
    width: 440,
    danger: true,
    saveLabel: 'Restore',
    values: { word: '' },
    fields: ({ values, set }) => (
      <>
        <TwoLineText title={file.business} sub={`${texts.records(file)} • ${dateTimeText(file.at)}`} wrapsSub />
        <InfoBox tone="warning" icon="warning">
          {warning}
        </InfoBox>
        <TextField label={texts.typeWord} isPrivate value={values.word} onChange={(word) => set({ word })} />
      </>
    ),
    canSave: ({ word }) => word.trim() === 'RESTORE',
    save: () => undefined,
  })
  return answer !== undefined
}

/** Every record of a kind as one workbook. */
export interface FullWorkbook {
  /** "AutoParts_Poora_Data" gives AutoParts_Poora_Data_20260105.xlsx */
  stem: string
  title: string
  /** the export waits until these are read */
  families: readonly DocFamily[]
  sheets: (shop: ShopController) => readonly WorksheetSpec[]
  failed?: string
}

/** True when the workbook was saved. */
export async function fullDataExport(shop: ShopController, workbook: FullWorkbook): Promise<boolean> {
  try {
    await shop.until(() => shop.docs.loaded(...workbook.families))
    const name = `${workbook.stem}_${formatDate(Date.now(), 'yyyyMMdd')}.xlsx`
    return await saveWorkbook(shop, workbook.sheets(shop), name, workbook.title)
  } catch (error) {
    notice(`${workbook.failed ?? 'Excel nahi bani'}: ${errorText(error)}`, true)
    return false
  }
}

/** The usual buttons of the settings' `DataSection`. */
export const backupActions = (shop: ShopController, backup: EditionBackup, workbook: FullWorkbook): PageAction[] => [
  { label: 'Backup file', icon: 'download', kind: 'primary', run: () => saveBackupFile(shop, backup) },
  { label: 'Restore', icon: 'restore', run: () => restoreBackupFile(shop, backup) },
  { label: 'Poora data Excel', icon: 'excel', run: () => fullDataExport(shop, workbook) },
]
