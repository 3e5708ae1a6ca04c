/** Puts the user into a field, ready to type over what stands in it. */
export function focusField(field: HTMLInputElement | HTMLTextAreaElement | null): void {
  field?.focus()
  field?.select()
}
