import { TextField, type TextFieldProps } from './TextField.tsx'

/** The field that narrows a list. Its label is only read out, and is its hint unless it is given another. */
export const SearchField = (props: TextFieldProps) => (
  <TextField hint={props.label} hideLabel icon="search" clearable isPrivate isSearch {...props} />
)
