import { FieldButton } from './FieldButton.tsx'
import { TextField, type TextFieldProps } from './TextField.tsx'

interface Props extends Omit<TextFieldProps, 'suffix' | 'onSubmit'> {
  onAdd: () => void
}

/** A field whose text joins a list, by its button or by Enter. In the empty field Enter goes on to the next one. */
export function AddField({ onAdd, ...field }: Props) {
  return (
    <TextField
      isPrivate
      {...field}
      onSubmit={field.value.trim() ? onAdd : undefined}
      suffix={<FieldButton icon="add" label="Add" onPress={onAdd} />}
    />
  )
}
