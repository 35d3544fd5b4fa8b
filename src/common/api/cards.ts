import { post } from './operation'

export const cards = {
  v2AppDeviceAddReceiptMaterialBalance: post('v2/app/device/addReceiptMaterialBalance'), // corrects the balance
  v2AppDeviceBaseShipment: post('v2/app/device/baseShipment'), // options of the filter
  v2AppDeviceCardInfo: post('v2/app/device/cardInfo'),
  v2AppDeviceCardUseRecord: post('v2/app/device/cardUseRecord'),
  v2AppDeviceMaterialCard: post('v2/app/device/materialCard'), // projects with their users
  v2AppDeviceMaterialCardList: post('v2/app/device/materialCardList'),
  v2AppDeviceMaterialDetailBaseData: post('v2/app/device/materialDetailBaseData'), // options of the filter
  v2AppDeviceMaterialDetailList: post('v2/app/device/materialDetailList'),
  v2AppDeviceMaterialRecordList: post('v2/app/device/materialRecordList'),
  v2AppDeviceMaterialSummary: post('v2/app/device/materialSummary'),
  v2AppDeviceMaterialSummaryBaseData: post('v2/app/device/materialSummaryBaseData'), // options of the filter
  v2AppDeviceMaterialSummaryList: post('v2/app/device/materialSummaryList'),
  v2AppDeviceMergeByIds: post('v2/app/device/mergeByIds'), // merges receipts
  v2AppDevicePickMaterialList: post('v2/app/device/pickMaterialList'), // shipments of a card
  v2AppDeviceProjectDeviceAll: post('v2/app/device/projectDeviceAll'),
  v2AppDeviceReceiptMaterial: post('v2/app/device/receiptMaterial'),
  v2AppDeviceReceiptMaterialBaseData: post('v2/app/device/receiptMaterialBaseData'), // options of the filter
  v2AppDeviceReceiveStatList: post('v2/app/device/receiveStat'),
  v2AppDeviceReceiveStatFilterOptions: post('v2/app/device/receiveStatFilterOptions'),
  v2AppDeviceRestoreMerge: post('v2/app/device/restoreMerge'),
  v2AppDeviceShipmentCardUsed: post('v2/app/device/shipmentCardUsed'),
  v2AppDeviceShipmentDetail: post('v2/app/device/shipmentDetail'),
  v2AppDeviceShipmentList: post('v2/app/device/shipmentList'),

  // Statistics by supplier and by user
  v2AppSupportList: post('v2/app/support/list'),
  v2AppSupportQueryBaseData: post('v2/app/support/queryBaseData'), // options of the filter
  v2AppSupportQuerySupportBaseData: post('v2/app/support/supportBaseData'), // options of the filter
  v2AppSupportSupportList: post('v2/app/support/supportList'),
  v2AppSupportQueryUserBaseData: post('v2/app/support/userBaseData'), // options of the filter
  v2AppSupportUserList: post('v2/app/support/userList'),
}
