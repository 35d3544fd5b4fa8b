import { post } from './operation'

/** Where a construction data form may read its sheets; the address that opens it names one. */
export const sheetReads = {
  v2AppAcceptanceOriginalRecordReadSheetData: post('v2/app/acceptanceOriginalRecord/readSheetData'),
  v3AppAcceptanceDocumentGetExcelDataLat: post('v3/app/acceptanceDocument/getExcelDataLat'),
  acceptanceDocumentSupportLibraryExcelDataLat: post('v3/app/acceptanceDocument/supportLibraryExcelDataLat'),
  v3AppAcceptanceDocumentWitnessRecordExcelData: post('v3/app/acceptanceDocument/witnessRecordExcelData'),
}

/** Where it may submit them. */
export const sheetSubmits = {
  v3AppAcceptanceDocumentStoreExcelData: post('v3/app/acceptanceDocument/storeExcelData'),
  v3AppAcceptanceDocumentStoreOriginalRecordExcelData: post('v3/app/acceptanceDocument/storeOriginalRecordExcelData'),
  acceptanceDocumentStoreSupportLibraryExcelData: post('v3/app/acceptanceDocument/storeSupportLibraryExcelData'),
  v3AppAcceptanceDocumentStoreWitnessRecordExcelData: post('v3/app/acceptanceDocument/storeWitnessRecordExcelData'),
}

/** Choices of a cell; the cell's own definition names the operation. */
export const cellChoices = {
  acceptanceStandard: post('v2/app/acceptanceCategoryConstructionAcceptanceCriteria/acceptanceStandard'),
  inspectionBatchCapacity: post('v2/app/acceptanceCategoryInspectionBatchCapacity/content'),
  acceptanceDocument: post('v2/app/acceptanceDocumentConcealedAcceptanceRecord/content'),
}
