/*
 * Lays out cards, rows, pills and hint tiles in their main variants, in three grid columns' worth
 * of content. It is pure markup without state, and the buttons have no handlers. The first card
 * shows a day's cash figures and reminders, the second a customer with figures and small parts,
 * and the last stack holds a band card, info boxes and an empty state. The same component appears
 * several times with different props, so a change to its styling can be compared in one view.
 */
import { Button } from '../../buttons/Button.tsx'
import { ProgressBar } from '../../charts/ProgressBar.tsx'
import { SplitBar } from '../../charts/SplitBar.tsx'
import { Grid } from '../../layout/Grid.tsx'
import { Stack } from '../../layout/Stack.tsx'
import { UserButton } from '../../menus/UserButton.tsx'
import { Avatar } from '../../pictures/Avatar.tsx'
import { IconBadge } from '../../pictures/IconBadge.tsx'
import { Card } from '../../surfaces/Card.tsx'
import { EmptyState } from '../../surfaces/EmptyState.tsx'
import { HintTile } from '../../surfaces/HintTile.tsx'
import { InfoBox } from '../../surfaces/InfoBox.tsx'
import { SectionCard } from '../../surfaces/SectionCard.tsx'
import { KeyValueRow } from '../../typography/KeyValueRow.tsx'
import { Money } from '../../typography/Money.tsx'
import { Pill } from '../../typography/Pill.tsx'
import { SectionTitle } from '../../typography/SectionTitle.tsx'
import { TwoLineText } from '../../typography/TwoLineText.tsx'

export const title = 'Cards, rows, hints'
export const group = 'Surfaces'

export function Sample() {
  // The amounts are separate literals and nothing here adds them up, so changing one row leaves
  // the closing figure as it is. The expense row passes its minus as a sign beside a positive
  // amount, while the other rows give the amount alone. The hint tiles differ on purpose in their
  // props: one has an onOpen, one is plain text, and one is framed with a button label. The pills
  // run through the tones, with one that names none and so shows the default. The progress bar
  // takes a fraction, 0.7, whereas the split bar takes plain amounts, 12,000 and 4,500. The
  // discount asks for two decimals.
  return (
    <Grid columns={[1, 3]}>
      <SectionCard title="Galla hisaab • 34 bill" trailing={<Button kind="link" label="Sab bills" />}>
        <KeyValueRow icon="sale" label="Sale" value={<Money amount={48630} />} />
        <KeyValueRow icon="profit" label="Munafa" tone="success" value={<Money amount={7215} />} />
        <KeyValueRow icon="due_list" label="Udhaar diya" tone="danger" value={<Money amount={6450} />} />
        <KeyValueRow icon="expense" label="Kharcha" value={<Money sign="−" amount={12300} />} />
        <KeyValueRow total icon="closing" label="Galla (aaj)" tone="primary" value={<Money amount={39700} />} />
        <SectionTitle caption>Yaad dehani</SectionTitle>
        <Stack gap={8}>
          <HintTile icon="expiry" tone="danger" title="Expiry qareeb" text="3 items 30 din mein" onOpen={() => {}} />
          <HintTile icon="stocks" tone="warning" title="Stock khatam" text="Cheeni, Anday, Surf 1 kg" />
          <HintTile
            framed
            icon="stocks"
            tone="danger"
            title="4 items kam reh gaye"
            text="Cement Grey 50 kg • Sariya 4 soot"
            button="Order list"
          />
        </Stack>
      </SectionCard>
      <SectionCard
        head="tile"
        icon="customers"
        title="Haji Saleem"
        subtitle="0300-0001234"
        trailing={<Pill tone="warning">Udhaar</Pill>}
        figures={[
          { label: 'Sale', value: <Money amount={15090} /> },
          { label: 'Wasool', value: <Money amount={9740} /> },
        ]}
        actions={<Button kind="primary" icon="payments" label="Udhaar wasool" />}
      >
        <Stack>
          <Stack row wrap gap={8}>
            <Pill tone="success">Paid</Pill>
            <Pill tone="warning">Udhaar</Pill>
            <Pill tone="danger">Wapas</Pill>
            <Pill tone="info">Info</Pill>
            <Pill>Tayyar</Pill>
            <Pill tone="kind" capitals>
              Naya
            </Pill>
          </Stack>
          <Stack row>
            <Avatar name="Haji Saleem" tone="danger" size={46} />
            <TwoLineText title="Haji Saleem" sub="Udhaar lena hai • Gali 4, Gulshan Market" />
            <IconBadge icon="purchase" tone="orange" />
          </Stack>
          <UserButton name="Yousaf Butt" detail="Owner" onOpen={() => {}} />
          <ProgressBar label="Cement" part={0.7} />
          <SplitBar
            parts={[
              { label: 'Abhi waqt hai', amount: 12000, tone: 'success' },
              { label: 'Der ho gayi', amount: 4500, tone: 'danger' },
            ]}
          />
        </Stack>
      </SectionCard>
      <Stack>
        <SectionCard head="band" icon="ticket" title="Ticket" trailing={<Pill>PNR</Pill>}>
          Band ke neeche ka matn.
        </SectionCard>
        <InfoBox tone="warning" icon="wifi_off">
          Internet nahi. Bills mehfooz hain, baad mein sync honge.
        </InfoBox>
        <InfoBox tone="success" icon="percent" action={<Button size="small" label="Lagayein" />}>
          Ramzan Sale: <Money amount={120} decimals={2} /> discount
        </InfoBox>
        <Card grow>
          <EmptyState
            icon="sales_list"
            title="Aaj abhi koi bill nahi"
            text="Pehla bill banate hi yahan nazar aayega."
            action={<Button kind="primary" icon="add" label="Naya Bill" />}
          />
        </Card>
      </Stack>
    </Grid>
  )
}
