/*
 * Supplies the receipts and shop accounts that the parser test and the screenshot test share. The
 * one feeds the texts straight to the parser, the other draws them first and recognises them, so a
 * new sample has to pass both ways. Fields that a sample leaves out are not checked.
 */
import type { WalletReceiptFields } from './parseWalletReceipt.ts'

/**
 * The two accounts are found in different ways. The first matches by its number, which normalises
 * from 0345-0000001 to 03450000001. The second has no number, so it can be recognised just by a
 * wallet name in the text, and its lower-case code checks that codes are compared regardless of
 * case.
 */
export const sampleAccounts = [
  { uid: 'ep', code: 'EP', number: '0345-0000001' },
  { uid: 'jc', code: 'jc', number: '' },
]

/** For tests: one made-up receipt of each layout, and what it says. A tab parts a label from its value at the right edge. */
export const sampleReceipts: [layout: string, text: string, fields: Partial<WalletReceiptFields>][] = [
  [
    'values under their labels',
    'easypaisa\nMoney has been sent\nSent to\nAli Raza\n0300 1112223\nSent by\n03450000001\nAmount\nRs. 1,500.00\nFee\nRs. 20\nTransaction ID\n48213957604',
    {
      amount: 1500,
      fee: 20,
      tid: '48213957604',
      mobile: '03001112223',
      name: 'Ali Raza',
      type: 'sale',
      shopAccountId: 'ep',
      bankCode: 'EP',
    },
  ],
  [
    'values beside their labels',
    'JazzCash\nTransfer successful\nTID:\t072619384512\nAccount Title:\tSana Malik\nBank:\tMeezan Bank\nAccount No:\t02140105839271\nAmount:\tPKR 25,000\nAvailable balance:\tPKR 81,230',
    {
      amount: 25000,
      tid: '072619384512',
      accountNo: '02140105839271',
      name: 'Sana Malik',
      type: 'transfer',
      shopAccountId: 'jc',
      bankCode: 'MZN',
    },
  ],
  [
    'a message',
    'You have received Rs 3,250 from\nBilal Khan +92 321 7654321 in your\nJazzCash account. Trx ID 5530918274.\nYour new balance is Rs 15,230',
    { amount: 3250, tid: '5530918274', mobile: '03217654321', name: 'Bilal Khan', type: 'buy', shopAccountId: 'jc' },
  ],
  [
    'a bill',
    'Electricity bill paid\nConsumer No: 0412345678901\nAmount Rs 7,840\nRRN 604417529381',
    { amount: 7840, tid: '604417529381', billRef: '0412345678901', type: 'bill' },
  ],
  [
    'a load',
    'Recharge successful\nMobile Number\n03337788990\nRs. 500\nRef# 918273645',
    { amount: 500, tid: '918273645', mobile: '03337788990', accountNo: '03337788990', type: 'load' },
  ],
]
