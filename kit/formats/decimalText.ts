const zeros = ['٠', '۰'].map((zero) => zero.charCodeAt(0))

/**
 * What may stand in a field for numbers: digits, one point and, where allowed, a minus before them.
 * Commas between thousands fall away, so a pasted "1,500.50" is read right; Urdu digits become plain ones.
 */
export function decimalText(text: string, allowNegative = false): string {
  const plain = text.replace(/[٠-٩۰-۹]/g, (digit) => {
    const code = digit.charCodeAt(0)
    return String(code - zeros.findLast((zero) => code >= zero)!)
  })
  const minus = allowNegative && /^\s*[-−]/.test(plain) ? '-' : ''
  const [whole, ...rest] = plain.replace(/[^\d.]/g, '').split('.')
  return minus + whole + (rest.length > 0 ? `.${rest.join('')}` : '')
}
