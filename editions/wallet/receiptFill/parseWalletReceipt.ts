import { digitsOf } from '#core/formats/texts.ts'
import { type BankHit, findBankHits, isWalletCode } from './receiptBanks.ts'

/** What a payment receipt says; a text is empty and a number 0 where nothing was found. */
export interface WalletReceiptFields {
  amount: number
  fee: number
  tid: string
  /** the customer's, as 03… */
  mobile: string
  /** the customer's IBAN, account number or mobile account */
  accountNo: string
  name: string
  shopAccountCode: string
  shopAccountId: string
  /** the customer's bank or wallet */
  bankCode: string
  type: string
  billRef: string
}

export interface ReceiptAccount {
  uid: string
  code: string
  number: string
}

/** Reads the text of a wallet's or bank's receipt, as it was recognised in a screenshot or pasted from a message. */
export function parseWalletReceipt(receipt: string, accounts: readonly ReceiptAccount[]): WalletReceiptFields {
  const text = joinLabels(receipt)
  const lower = text.toLowerCase()
  const ownNumbers = new Map(
    accounts.filter(({ number }) => digitsOf(number).length >= 7).map((own) => [normalizeMobile(own.number), own]),
  )
  const mobiles = [...text.matchAll(mobilePattern)].map(([number]) => normalizeMobile(number))
  const otherMobile = mobiles.find((number) => !ownNumbers.has(number)) ?? ''
  const accountNo = findAccountNo(text, ownNumbers) || otherMobile
  const mobile = otherMobile || (isMobile(accountNo) ? accountNo : '')
  const tid = findTransactionId(text)

  const hits = findBankHits(lower)
  const own =
    mobiles.map((number) => ownNumbers.get(number)).findLast(Boolean) ??
    hits.map((hit) => accounts.findLast(({ code }) => code.toUpperCase() === hit.code)).find(Boolean)
  const shopAccountCode = own?.code.toUpperCase() ?? ''
  const bankCode = findCustomerBank(lower, hits, shopAccountCode) || (mobile && shopAccountCode)
  const type = findKind(lower, bankCode)
  return {
    amount: findAmount(lower),
    fee: numberOf(text.match(feePattern)?.[1] ?? ''),
    tid: tid === accountNo ? '' : tid,
    mobile,
    accountNo,
    name: findName(text, type),
    shopAccountCode,
    shopAccountId: own?.uid ?? '',
    bankCode,
    type,
    billRef: (type === 'bill' && text.match(billRefPattern)?.[1]) || '',
  }
}

/** A kind or a name alone can be read into any text, so only figures count. */
export const hasFindings = ({ amount, tid, accountNo, billRef }: WalletReceiptFields): boolean =>
  amount > 0 || Boolean(tid || accountNo || billRef)

const labelLine =
  /^((?:total |transaction )?amount|amount (?:sent|received)|(?:trx|txn|trans|transaction) id|tid|(?:transaction|reference|ref|account|mobile|consumer) no\.?|rrn|stan|account (?:title|name|number)|a\/c|(?:sent )?to|(?:received )?from|(?:bank|beneficiary)(?: name)?|receiver|sender|name|fee|charges|fee & charges|mobile number|reference) ?[:-]?$/i

/** Tidies the lines, and puts a value that stands under its label behind it. */
function joinLabels(receipt: string): string {
  const lines = receipt
    .split('\n')
    .map((line) => line.replace(/\s+/g, ' ').trim())
    .filter(Boolean)
  const joined: string[] = []
  for (let at = 0; at < lines.length; at++) {
    const label = at + 1 < lines.length && lines[at].match(labelLine)?.[1]
    joined.push(label ? `${label}: ${lines[++at]}` : lines[at])
  }
  return joined.join('\n')
}

const numberOf = (digits: string) => Number(digits.replaceAll(',', '')) || 0

// A keyword must begin a word: "hours 9" is no amount.
const amountPattern = /(?<![a-z])(rs\.?|pkr|amount)\s*[:-]?\s*(?:rs\.?|pkr)?\s*[:-]?\s*(\d[\d,]*(?:\.\d{1,2})?)/g
const feePattern =
  /(?<![a-z])(?:fee|charges?)(?:\s*&\s*charges)?\s*(?:rs\.?|pkr)?\s*[:-]?\s*(?:rs\.?|pkr)?\s*(\d[\d,]*(?:\.\d{1,2})?)/i

const feeWord = /(?<![a-z])(?:fees?|charges?|tax|fed|commission)(?![a-z])/

/** Of all figures the one whose words speak most for the amount, and least for a balance or a fee. */
function findAmount(lower: string): number {
  let best = { score: -6, amount: 0 }
  let ended = 0
  for (const { index, 0: figure, 1: keyword, 2: digits } of lower.matchAll(amountPattern)) {
    // What stands before another figure belongs to that one.
    const words = lower.slice(Math.max(ended, index - 32), index + keyword.length)
    const linePrefix = lower.slice(Math.max(ended, lower.lastIndexOf('\n', index) + 1), index)
    ended = index + figure.length
    let score = /balance|bal\b|avl|available|limit|cashback|reward/.test(words) ? -10 : 0
    if (feeWord.test(linePrefix.trim() || words)) score -= 6
    if (/amount|sent|received|transferred|paid|deposit|payment of|transfer of|got/.test(words)) score += 3
    if (keyword === 'amount') score += 1
    if (numberOf(digits) > 0 && score > best.score) best = { score, amount: numberOf(digits) }
  }
  return best.amount
}

// A marker must begin a word: "Pakistan" does not announce a STAN.
const tidPattern =
  /(?<![a-z])(?:(?:trx|txn|trans|transaction)\.?\s*id|tid|transaction\s*(?:reference|ref|no\.?|number|#)|ref(?:erence)?\.?\s*(?:no\.?|number|#|id)|rrn|stan)\s*[:#.-]?\s*(?:no\.?)?\s*[:#]?\s*([a-z0-9]{6,24})/gi

const findTransactionId = (text: string) =>
  [...text.matchAll(tidPattern)].map((match) => match[1]).find((id) => /\d/.test(id) && !/^0?3\d{9}$/.test(id)) ?? ''

const mobilePattern = /(?:(?<!\d)\+?92[\s-]?|\b0)3\d\d[\s-]?\d{7}\b/g

const isMobile = (number: string) => /^03\d{9}$/.test(number)

/** The same text however a number was written; a mobile number becomes 03…. */
const normalizeMobile = (number: string) => number.replace(/[\s+-]/g, '').replace(/^(?:0092|92|0)?(3\d{9})$/, '0$1')

const accountPattern =
  /(?<![a-z])(?:ac|a\/c|acc|account)\s*(?:no\.?|number|#)?\s*[:#.-]?\s*([\d*x•][\d*x• -]{4,24}\d)/gi

function findAccountNo(text: string, ownNumbers: ReadonlyMap<string, unknown>): string {
  const iban = text.replaceAll(' ', '').match(/PK\d\d[A-Z]{4}\d{16}/i)
  if (iban) return iban[0].toUpperCase()
  const matches = [...text.matchAll(accountPattern)]
  const before = ({ index }: RegExpExecArray) => text.slice(Math.max(0, index - 30), index)
  // "your account", "your HBL A/C"
  const others = matches.filter((match) => !/\byour(?:\s+(?!to\b|for\b)[a-z]+){0,2}\s*$/i.test(before(match)))
  const found = others.find((match) => /\b(?:to|beneficiary|receiver)\b/i.test(before(match))) ?? others[0]
  const candidate = found?.[1].replaceAll(' ', '') ?? ''
  const normal = normalizeMobile(candidate)
  if (ownNumbers.has(normal)) return ''
  return isMobile(normal) ? normal : candidate
}

const nameStopWords = new Set(
  'mr mrs ms miss dr your you the on at via in of for with from to has is and account acc mobile number no rs pkr trx tid successfully'.split(
    ' ',
  ),
)

function cleanReceiptName(text: string): string {
  // A full stop after a whole word ends the sentence, and so the name.
  const words = text
    .replace(/([a-z]{4})\.(?:\s.*)?$/i, '$1')
    .split(/\s+/)
    .filter((word) => /[a-z]/i.test(word))
  const counts = (word: string) => !nameStopWords.has(word.toLowerCase().replaceAll('.', ''))
  const name = words
    .slice(words.findIndex(counts), words.findLastIndex(counts) + 1)
    .slice(0, 4)
    .join(' ')
  return name.length < 3 ? '' : name
}

const labelledName =
  /(?:account\s*(?:title|name)|(?:beneficiary|receiver|recipient|sender)(?:\s*name)?|(?:customer|to|from)\s*name|\bname)\s*[:-]\s*([a-z][a-z .]{2,40})/gi
const directedName = /(?:[Ff]rom|FROM|[Tt]o|TO)\s*:?\s+([A-Z][A-Za-z.]+(?:[ \t]+[A-Z][A-Za-z.]+){0,3})/g
const bracketedName = /\(([A-Z][A-Za-z .]{2,30})\)/g

const namesBank = (name: string) => findBankHits(name.toLowerCase()).length > 0

/** The customer is the one who sent what the shop received, and else the one to whom it went. */
function findName(text: string, type: string): string {
  const shopSide = type === 'buy' ? /^(?:to|beneficiary|receiver|recipient)/i : /^(?:from|sender)/i
  const namesIn = (pattern: RegExp) => {
    const matches = [...text.matchAll(pattern)].map(([whole, name]) => ({ whole, name: cleanReceiptName(name) }))
    const named = matches.filter(({ name }) => name && !namesBank(name))
    return (named.find(({ whole }) => !shopSide.test(whole)) ?? named[0])?.name
  }
  return namesIn(labelledName) ?? namesIn(directedName) ?? namesIn(bracketedName) ?? ''
}

/** The bank that a direction word points at on its own line, else the first that is not the shop's. */
function findCustomerBank(lower: string, hits: readonly BankHit[], shopCode: string): string {
  for (const { index, 0: word } of lower.matchAll(/(?:to|bank|beneficiary|receiver|from|sender)\b/g)) {
    const after = index + word.length
    const hit = hits.find(({ start }) => start >= after)
    const between = hit && lower.slice(after, hit.start)
    if (hit && between !== undefined && between.length <= 25 && !/\n|\byour\b|\bvia\b/.test(between)) return hit.code
  }
  return hits.find(({ code }) => code !== shopCode)?.code ?? ''
}

const billRefPattern = /(?:consumer|reference|ref)\s*(?:no\.?|number|id|#)?\s*[:#]?\s*(\d{8,20})/i

function findKind(lower: string, bankCode: string): string {
  if (/electricity|\bbill\b|consumer|[lipfhqt]esco|[gms]epco|k-?electric|sngpl|ssgc|ptcl|wasa|utility/.test(lower))
    return 'bill'
  if (/\bload\b|recharge|top ?up|easyload|mobile package|bundle/.test(lower)) return 'load'
  if (/received|credited|you got|deposited|has been added|money in|aaye/.test(lower)) return 'buy'
  if (bankCode && !isWalletCode(bankCode)) return 'transfer'
  return /sent|paid|debited|transfer|money out/.test(lower) ? 'sale' : ''
}
