interface SlipPaper {
  /** millimetres */
  width: number
  textWidth: number
  /** letters in a line of text */
  columns: number
}

/** The paper of the printer settings: a text that begins with "80" is the wide roll, any other the narrow one. */
export const slipPaper = (paper: string): SlipPaper =>
  paper.startsWith('80') ? { width: 80, textWidth: 72, columns: 48 } : { width: 58, textWidth: 48, columns: 32 }
