// Amounts are floating-point numbers, so they are never compared exactly. Every tolerance stands here.

export const onePaisa = 0.01
export const halfPaisa = 0.005
/** Screens and receipts show whole rupees: less than this reads as 0. */
export const halfRupee = 0.5
/** Cash is rounded up to whole notes: what is paid beyond a bill means nothing below this. */
const smallestNote = 10
/** The most that floating-point error is taken to add to a sum of money. */
export const floatError = 0.001
/** Below the three decimals of a quantity; also guards a division. */
export const nearZero = 0.0001

/** Just under a paisa: what rounding can leave of an amount. */
export const roundingRest = 0.009
const rateTolerance = 0.004

/** Whether an amount is above a limit by more than rounding can explain. */
export const exceeds = (amount: number, limit: number): boolean => amount > limit + roundingRest

/** Whether more is paid than there is to pay, and not only rounded up. */
export const isOverpaid = (paid: number, toPay: number): boolean => paid - toPay >= smallestNote

/** Whether an amount is really above 0: something is owed, left or saved. */
export const isPositive = (amount: number): boolean => exceeds(amount, 0)

/** Whether nothing is left to pay of a balance. An advance counts as settled. */
export const isSettled = (balance: number): boolean => balance <= roundingRest

/** Whether an amount reads as 0 in whole rupees. */
export const showsAsZero = (amount: number): boolean => Math.abs(amount) < halfRupee

/** Whether an amount is less than what is needed, floating-point error aside. */
export const fallsShort = (amount: number, needed: number): boolean => amount + floatError < needed

export const isSameRate = (a: number, b: number): boolean => Math.abs(a - b) <= rateTolerance

/** Whether something is still owed, in kinds that keep their khata in whole rupees. */
export const isDue = (balance: number): boolean => balance > halfRupee
