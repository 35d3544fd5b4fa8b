import { get, post } from './operation'

export const wages = {
  batchsalary: post('batch/salary'),
  salaryaddadjust: post('salary/addadjust'), // changes a wage
  salaryaddpay: post('salary/addpay'), // works out the sheets of a group
  salaryaddpost: post('salary/addpost'), // sets the first wage
  salaryadjustlist: get('salary/adjustlist'), // a member's wage history
  salaryadjustone: get('salary/adjustone'),
  salaryexamine: get('salary/examine'),
  salaryexaminecheck: post('salary/examinecheck'),
  salarygetsalaryuserlist: get('salary/getsalaryuserlist'),
  salaryGetuserlist: get('salary/getuserlist'),
  salaryone: get('salary/one'),
  salarypaycheck: post('salary/paycheck'), // confirms a sheet
  salarypaylist: get('salary/paylist'), // worked-out sheets
  salarypayone: get('salary/payone'),
  salarypayuserlist: get('salary/payuserlist'), // the user's pay slips
  salarysalarytypeuserlist: get('salary/salarytypeuserlist'),
  salaryuserone: get('salary/userone'), // a member's wage file

  // Bonuses
  awardpayaddpost: post('awardpay/addpost'),
  awardpayaffirm: post('awardpay/affirm'), // confirms that a bonus was paid
  awardpayaffirmlist: get('awardpay/affirmlist'), // those to be paid
  awardpayaffirmtable: get('awardpay/affirmtable'), // report of what was paid
  awardpayawardlist: get('awardpay/awardlist'), // requests that the user made
  awardpayawarduserlist: get('awardpay/awarduserlist'), // bonuses that the user got
  awardpayexamine: get('awardpay/examine'),
  awardpayexaminecheck: post('awardpay/examinecheck'),
  awardpaygetuserlist: get('awardpay/getuserlist'),
  awardpayone: get('awardpay/one'),
  awardpaysavemoney: post('awardpay/savemoney'),
  awardpaytable: get('awardpay/table'), // report of the requests
  batchawardPay: post('batch/awardPay'),
}
