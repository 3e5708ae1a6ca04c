/** The rows of a phone shop's own cash, by their labels. */
export const cashRows = {
  load: 'Load / SIM',
  installment: 'Qist aayi',
  purchase: 'Mobile khareed (cash)',
  exchange: 'Exchange mein liye phone',
  balance: 'Balance khareeda',
  parts: 'Repair ke parts (bahar se)',
}
