import { defineData } from '../../core/database/operations.ts'
import { walletTxs } from '../shared/wallet/walletTx.ts'
import { receiveInstallment } from './installments/installments.ts'
import { repairJobs } from './repairs/repairJob.ts'
import { billRepairAdvance, deliverRepairJob, saveRepairJob } from './repairs/repairs.ts'
import { sellImeiUnits } from './sale/phoneSale.ts'
import { imeiTagsOf, saveImeiTags } from './stock/imeiTags.ts'
import { deleteImeiUnit, editImeiUnit, returnUnitToSupplier, stockImeiUnits } from './stock/phoneStock.ts'

/** What the database worker gets from the mobile shop. */
export const mobileData = defineData({
  name: 'mobile',
  operations: [
    {
      writes: {
        receiveInstallment,
        billRepairAdvance,
        deliverRepairJob,
        saveRepairJob,
        sellImeiUnits,
        saveImeiTags,
        deleteImeiUnit,
        editImeiUnit,
        returnUnitToSupplier,
        stockImeiUnits,
      },
      reads: { imeiTagsOf },
    },
  ],
  families: [repairJobs, walletTxs],
})
