/** What is the same of a number however it was written: 0300-1234567, +92 300 1234567, 923001234567. */
export const phoneKey = (phone: string): string => phone.replace(/\D/g, '').slice(-10)
