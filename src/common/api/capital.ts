import { get, post } from './operation'

export const capital = {
  projectsettlementadd: post('projectsettlement/add'), // settled amounts of a contract
  projectsettlementaddcontract: post('projectsettlement/addcontract'),
  addfirm: post('projectsettlement/addfirm'),
  projectsettlementaddinvoice: post('projectsettlement/addinvoice'),
  seecapital: get('projectsettlement/capital'),
  projectsettlementcontractone: get('projectsettlement/contractone'),
  projectsettlementcost: get('projectsettlement/cost'),
  projectsettlementdelcontract: post('projectsettlement/delcontract'),
  delfirm: post('projectsettlement/delfirm'),
  projectsettlementdelinvoice: post('projectsettlement/delinvoice'),
  projectsettlementdelreceivable: post('projectsettlement/delreceivable'),
  projectsettlementdelsettlement: post('projectsettlement/delsettlement'),
  getcompany: get('projectsettlement/getfirm'), // contractors to pick from
  projectsettlementgetinvoiceimg: get('projectsettlement/getinvoiceimg'), // reads an invoice photo
  projectsettlementgetproject: get('projectsettlement/getproject'), // by page
  projectsettlementgetprojectall: get('projectsettlement/getprojectall'), // for acceptance archives, by state
  projectsettlementinvoicelist: get('projectsettlement/invoicelist'),
  projectsettlementmodifyinvoice: post('projectsettlement/modifyinvoice'),
  projectsettlementsavefirm: post('projectsettlement/savefirm'), // a new name or logo
  projectsettlementsavemoney: post('projectsettlement/savemoney'), // a bond's amount
  projectsettlementsavename: post('projectsettlement/savename'), // the contract's name
  projectsettlementsavestatus: post('projectsettlement/savestatus'), // whether a bond was returned
  projectsettlementsettlementlist: get('projectsettlement/settlementlist'),
  v2projectsettlementaddReceivable: post('v2/projectsettlement/addReceivable'),
  v2projectsettlementgetfirm: post('v2/projectsettlement/getfirm'), // firms of the project form
  v2projectsettlementreceivableList: post('v2/projectsettlement/receivableList'),
  v2projectsettlementsaveReceivable: post('v2/projectsettlement/saveReceivable'),

  // Labour cost
  userworkmonthcost: get('userworkmonth/cost'),
  userworkmonthdetail: get('userworkmonth/detail'),
}
