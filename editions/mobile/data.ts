import { defineData } from '#core/database/operations.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { mobileClosings } from './closing/mobileDay.ts'
import { deleteInstallment, movePlanToNewBill, receiveInstallment } from './installments/installments.ts'
import { loadOperations } from './loads/loads.ts'
import { repairJobs } from './repairs/repairJob.ts'
import {
  deleteRepairJob,
  deliverRepairJob,
  saveRepairJob,
  takeBackAdvance,
  takeBackDelivery,
} from './repairs/repairs.ts'
import { keepSaleCnic, saleCnics, sellImeiUnits } from './sale/phoneSale.ts'
import { deleteService, moveServiceToNewBill, saveService, serviceRecords } from './services/services.ts'
import { loadSettings, mobileSettings } from './settings/mobileSettings.ts'
import { imeiTagsOf } from './stock/imeiTags.ts'
import {
  deleteImeiUnit,
  editImeiUnit,
  returnUnitToSupplier,
  stockImeiUnits,
  writeOffImeiUnit,
} from './stock/phoneStock.ts'

/** What the database worker gets from the mobile shop. */
export const mobileData = defineData({
  name: 'mobile',
  operations: [
    loadOperations,
    {
      writes: {
        deleteInstallment,
        receiveInstallment,
        deliverRepairJob,
        saveRepairJob,
        sellImeiUnits,
        deleteRepairJob,
        saveService,
        deleteService,
        deleteImeiUnit,
        editImeiUnit,
        returnUnitToSupplier,
        stockImeiUnits,
        writeOffImeiUnit,
      },
      reads: { imeiTagsOf },
    },
  ],
  families: [mobileSettings, loadSettings, mobileClosings, repairJobs, serviceRecords, saleCnics, walletTxs],
  afterReturn: [movePlanToNewBill, moveServiceToNewBill, keepSaleCnic, takeBackAdvance, takeBackDelivery],
})
