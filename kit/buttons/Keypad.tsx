import { Grid } from '../layout/Grid.tsx'
import { Button } from './Button.tsx'

interface Props {
  text: string
  /** gets the text with the pressed key added, or with its last character taken back */
  onChange: (text: string) => void
  /** has a key for the decimal point */
  withPoint?: boolean
  disabled?: boolean
}

/** Digits to press with a finger or the mouse. The focus stays where it was, or the next Enter would type one more. */
export const Keypad = ({ text, onChange, withPoint, disabled }: Props) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: what is pressed are the buttons in it
  <div onMouseDown={(event) => event.preventDefault()}>
    <Grid columns={[3, 3]} gap={8}>
      {[...'123456789.0<'].map((key) =>
        key === '.' && !withPoint ? (
          <span key={key} />
        ) : (
          <Button
            key={key}
            label={key}
            size="main"
            wide
            enter="skip"
            disabled={disabled}
            onPress={() => onChange(key === '<' ? text.slice(0, -1) : text + key)}
          />
        ),
      )}
    </Grid>
  </div>
)
