import { say } from '#core/formats/say.ts'
import { FieldButton } from './FieldButton.tsx'
import { FieldFrame, type FieldProps } from './FieldFrame.tsx'

interface Props extends FieldProps {
  /** minutes after midnight, below 0 for none */
  value: number
  onChange: (minutes: number) => void
}

/** A time of day, in the browser's native time input. */
export function TimeField(props: Props) {
  const { value, onChange, disabled } = props
  return (
    <FieldFrame
      {...props}
      after={
        value >= 0 &&
        !disabled && (
          <FieldButton icon="close" label={say('Clear', 'Saaf karein')} mouseOnly onPress={() => onChange(-1)} />
        )
      }
    >
      {(control) => (
        <input
          {...control}
          type="time"
          disabled={disabled}
          value={value < 0 ? '' : `${two(Math.floor(value / 60))}:${two(value % 60)}`}
          onChange={(event) => {
            const [hours, minutes] = event.target.value.split(':').map(Number)
            onChange(event.target.value ? hours * 60 + minutes : -1)
          }}
        />
      )}
    </FieldFrame>
  )
}

const two = (value: number) => String(value).padStart(2, '0')
