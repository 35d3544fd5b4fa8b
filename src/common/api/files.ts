import { get, url } from './operation'

export const files = {
  workprocesslistUpload: url('workprocesslist/upload'), // expenses, invoices, archives and construction data
  uploadfirmlogo: url('xfile/upload'),
  uploadvoucher: url('xfile/upload'), // receipts of the older material flow
  xfile_upload: url('xfile/upload'),
  xfileVcfContactParser: url('xfile/vcfContactParser'), // reads the contacts out of a vCard
  v1AppUpload: url('v1/upload'), // attachments

  // Spreadsheets
  excelExaminedocuments: get('excel/examinedocuments'), // whether the document can be exported, before it is downloaded
  exportdevicesrun: url('excel/exportdevicesrun'), // a device's runs
  exporttevicestuff: url('excel/exporttevicestuff'), // what a device received
  exportyieldlist: url('excel/yieldlist'), // a project's output
}
