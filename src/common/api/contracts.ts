import { post, postById } from './operation'

export const contracts = {
  v2covenant: post('v2/covenant'), // the archive
  v2CovenantContractInfo: postById('v2/covenant/contractInfo'),
  v2covenantdestroy: postById('v2/covenant/destroy'),
  v2covenantedit: postById('v2/covenant/edit'),
  v2CovenantLeaderAuditContract: postById('v2/covenant/leaderAuditContract'), // decides a contract
  v2covenantlist: post('v2/covenant/list'), // the contracts themselves
  v2CovenantMyContract: post('v2/covenant/myContract'),
  v2CovenantMySignature: postById('v2/covenant/mySignature'),
  v2covenantparameter: post('v2/covenant/parameter'), // options of the form
  v2CovenantSaveSeal: postById('v2/covenant/saveSeal'), // the stamped contract
  v2covenantshow: postById('v2/covenant/show'),
  v2covenantstore: post('v2/covenant/store'),
}
