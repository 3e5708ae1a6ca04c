/*
 * Lets the user turn a payment receipt into form fields through a dialog. A picked or pasted
 * picture passes through text recognition into the same text field that a copied message or plain
 * typing fills. That text is the one source: the findings are parsed from it afresh on every
 * render, so a correction by hand shows at once. Confirming closes the layer with the parsed
 * fields, while dismissing closes it with none. A separate helper words a message that names the
 * fields that were found.
 */
import { useEffect, useRef, useState } from 'react'
import { errorText } from '#core/formats/texts.ts'
import { filledRows } from '#core/receipts/receipt.ts'
import { onPastedPicture } from '#documents/files/clipboard.ts'
import { labelWalletTxType } from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { pickFile } from '#kit/files/pickFile.ts'
import { scalePhoto } from '#kit/files/pickPhoto.ts'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Dialog } from '#kit/overlays/Dialog.tsx'
import { openLayer } from '#kit/overlays/layers.ts'
import { notice } from '#kit/overlays/notice.ts'
import { Photo } from '#kit/pictures/Photo.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { bankNameFor } from '../accounts/bankCatalogue.ts'
import { hasFindings, parseWalletReceipt, type ReceiptAccount, type WalletReceiptFields } from './parseWalletReceipt.ts'
import { readScreenshot } from './readScreenshot.ts'

/** Reads a screenshot or a message, shows what it says, and gives that back once the user confirms it. */
export const openReceiptFill = (accounts: readonly ReceiptAccount[]): Promise<WalletReceiptFields | undefined> =>
  openLayer<WalletReceiptFields>((close) => <WalletReceiptFillScreen accounts={accounts} close={close} />)

/**
 * Values that say nothing new are blanked: an amount of 0 becomes an empty text, and so does an
 * account number that equals the mobile. A load to 03337788990 fills both fields, yet the number
 * appears under Mobile alone.
 */
const foundRows = (read: WalletReceiptFields) =>
  filledRows([
    ['Qisam', labelWalletTxType(read.type)],
    ['Raqam', read.amount > 0 ? money(read.amount) : ''],
    ['TID', read.tid],
    ['Mobile', read.mobile],
    ['Account no.', read.accountNo === read.mobile ? '' : read.accountNo],
    ['Naam', read.name],
    ['Bank / Wallet', bankNameFor(read.bankCode)],
    ['Dukaan account', bankNameFor(read.shopAccountCode)],
    ['Bill ref', read.billRef],
  ])

/** Tells the user which fields of the form to check. */
export function filledText(read: WalletReceiptFields): string {
  const found = foundRows(read).map(([label]) => label)
  // This list fixes the order of the message and must spell the labels exactly as foundRows does,
  // or a field silently drops out. "Dukaan account" is shown in the dialog but is not named here.
  const labels = ['Raqam', 'TID', 'Mobile', 'Account no.', 'Naam', 'Bank / Wallet', 'Qisam', 'Bill ref']
  return `Bhar diya: ${labels.filter((label) => found.includes(label)).join(', ')}. Ek nazar check kar lein.`
}

function progressText(status: string): string {
  // The compared texts are status names that the recognition reports. Any other status, including
  // the empty one that readPicture sets before the first report, gets the general photo text.
  if (status === 'recognizing text') return 'Text parh rahe hain...'
  const isStarting = ['loading language traineddata', 'loading tesseract core', 'initializing tesseract'].includes(
    status,
  )
  return isStarting ? 'Pehli dafa tayyari (sirf ek baar)...' : 'Photo parh rahe hain...'
}

interface Props {
  accounts: readonly ReceiptAccount[]
  close: (fields?: WalletReceiptFields) => void
}

function WalletReceiptFillScreen({ accounts, close }: Props) {
  const [text, setText] = useState('')
  const [preview, setPreview] = useState('')
  // Undefined means that no picture is being read; otherwise it drives the progress bar and
  // disables the buttons.
  const [reading, setReading] = useState<{ status: string; part: number }>()
  const [problem, setProblem] = useState('')
  // A ref changes at once, whereas the reading state is seen after the next render. Two pictures
  // pasted in quick succession would otherwise both pass the check in readPicture.
  const isBusy = useRef(false)
  const read = parseWalletReceipt(text, accounts)
  const isFound = hasFindings(read)
  // Editing or pasting text withdraws the last problem, which spoke of an earlier picture.
  const type = (text: string) => {
    setText(text)
    setProblem('')
  }

  async function readPicture(picture: Blob | undefined) {
    if (!picture || isBusy.current) return
    isBusy.current = true
    setProblem('')
    setReading({ status: '', part: 0 })
    try {
      // This small copy is for the preview. If it cannot be made, the notice tells the user and
      // the function leaves before any recognition starts.
      const shown = await scalePhoto(picture, { side: 480, quality: 80 }).catch((error) =>
        notice(`Photo nahi khuli: ${errorText(error)}`, true),
      )
      if (!shown) return
      setPreview(shown.url)
      // Recognition gets the original picture, because small print would suffer in the 480
      // preview.
      const recognised = await readScreenshot(picture, (status, part) => setReading({ status, part }))
      setText(recognised)
      // The recognised text is parsed here again since `read` in this closure still belongs to the
      // text of an earlier render.
      if (!hasFindings(parseWalletReceipt(recognised, accounts)))
        setProblem('Is photo mein kaam ki cheez nahi mili. Saaf screenshot dein.')
    } catch (error) {
      setProblem(`Photo nahi parhi gayi: ${errorText(error).replaceAll('Exception: ', '')}`)
    } finally {
      // Runs after the early return and after a failure too; without it no further picture would
      // be accepted.
      isBusy.current = false
      setReading(undefined)
    }
  }
  // Without a dependency list the effect runs after each render, so the handler always works with
  // the current accounts.
  useEffect(() => onPastedPicture(readPicture))

  async function pasteMessage() {
    // A refused clipboard read counts as empty text and ends in the same notice as a blank
    // clipboard.
    const message = await navigator.clipboard.readText().catch(() => '')
    if (message.trim()) type(message)
    else notice('Clipboard mein text nahi. SMS copy kar ke dobara dabayein, ya photo chunein.', true)
  }

  return (
    <Dialog
      sheet
      width={620}
      title="Receipt / SMS se bharein"
      onDismiss={() => close()}
      foot={
        <Button
          kind="primary"
          icon="check"
          label="Form mein bharein"
          enter="save"
          disabled={!isFound || !!reading}
          onPress={() => close(read)}
        />
      }
    >
      <Stack>
        <Text size="label">
          EasyPaisa / JazzCash / bank ki receipt ka screenshot chunein (PC par Ctrl+V bhi chalta hai), ya SMS paste
          karein.
        </Text>
        <Grid columns={[2, 2]} gap={8}>
          <Button
            icon="photo"
            label="Screenshot"
            disabled={!!reading}
            onPress={() => void pickFile('image/*').then(readPicture)}
          />
          <Button icon="message" label="SMS paste" disabled={!!reading} onPress={pasteMessage} />
        </Grid>
        {reading && <ProgressBar part={reading.part} label="Photo parh rahe hain" />}
        <div role="status">
          <Text size="small" tone={reading ? 'muted' : 'danger'}>
            {reading ? progressText(reading.status) : problem}
          </Text>
        </div>
        <Stack row align="start">
          {preview && <Photo source={preview} label="Screenshot" size={130} fit="contain" />}
          <Stack grow>
            <TextField
              label="Receipt / SMS ka text"
              lines={4}
              isPrivate
              maxLength={5000}
              value={text}
              onChange={type}
            />
          </Stack>
        </Stack>
        {isFound && (
          <SectionCard title="Ye mila">
            {foundRows(read).map(([label, value]) => (
              <KeyValueRow key={label} label={label} value={value} />
            ))}
          </SectionCard>
        )}
      </Stack>
    </Dialog>
  )
}
