/** Whether a field may take the focus unasked: a phone would open its keyboard over the screen. */
export const hasKeyboard = (): boolean => matchMedia('(pointer: fine)').matches
