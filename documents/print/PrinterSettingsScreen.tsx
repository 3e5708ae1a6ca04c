import { say } from '#core/formats/say.ts'
import { buildSaleReceipt } from '#core/receipts/saleReceipt.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { ReceiptPreviewFrame } from '../receipt/ReceiptPreviewFrame.tsx'
import { slipStyle } from '../receipt/receiptStyles.ts'
import { isPrinting } from './printing.ts'
import { printTestPage } from './printTestPage.ts'

const papers = ['58mm', '80mm'] as const

/** Paper, automatic printing and the form of the slip. */
export function PrinterSettingsScreen() {
  const shop = useShopController()
  const paper = useShop((shop) => shop.prefs.paperSize)
  const { ownShell } = useShop(traitsOf)
  const autoPrint = useShop((shop) => shop.prefs.autoPrint)
  const designReceipt = useShop((shop) => shop.prefs.designReceipt)
  const language = useShop((shop) => shop.prefs.language)
  const printing = useShop(isPrinting)
  const newest = useShop((shop) => shop.sales).rows[0]
  return (
    <Page title="Printer">
      <Grid columns={[1, 2]} gap={20}>
        <Stack>
          <Card>
            <Stack>
              <Stack row justify="space-between">
                <TwoLineText
                  title={uiText('printer_paper', language)}
                  sub={say("The roll's width", 'Roll ki chaurai')}
                />
                <Segmented
                  label={uiText('printer_paper', language)}
                  choices={textChoices(papers)}
                  value={paper === '80mm' ? '80mm' : '58mm'}
                  onChange={(size) => shop.prefs.set({ printer_paper_size: size })}
                />
              </Stack>
              {/* only the main shell's counter prints by itself */}
              {!ownShell && (
                <Switch
                  label="Bill khud print ho"
                  detail="Har sale ke baad print dialog khulega"
                  on={autoPrint}
                  onChange={(on) => shop.prefs.set({ bt_auto_print: on })}
                />
              )}
              <Switch
                label={say('Designed receipt', 'Design wali receipt')}
                detail={say(
                  'With logo, Urdu and QR. When off, plain text is printed',
                  'Logo, Urdu aur QR ke saath. Band ho to sada text chhapta hai',
                )}
                on={designReceipt}
                onChange={(on) => shop.prefs.set({ bt_design_receipt: on })}
              />
            </Stack>
          </Card>
          <SectionTitle>Browser printing</SectionTitle>
          <InfoBox icon="printer">
            {say(
              'Everything is printed through the computer\'s print dialog. Choose your slip printer there and leave the scale at "Default"; it is remembered.',
              'Har print computer ke print dialog se jata hai. Wahan apna slip printer chunein aur scale "Default" rakhein; agli dafa yahi yaad rahega.',
            )}
          </InfoBox>
          <Button
            kind="primary"
            size="main"
            wide
            icon="printer"
            label={say('Print a test page', 'Test page print karein')}
            busy={printing}
            disabled={printing}
            onPress={() => printTestPage(shop)}
          />
          <Text size="small" tone="muted" align="center">
            {say('If the test page is clear, bills will be, too.', 'Test page saaf aaye to bill bhi saaf aayega.')}
          </Text>
        </Stack>
        {designReceipt && newest && (
          <ReceiptPreviewFrame receipt={buildSaleReceipt(shop, newest)} style={slipStyle(paper)} />
        )}
      </Grid>
    </Page>
  )
}
