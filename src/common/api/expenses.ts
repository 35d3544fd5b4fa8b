import { get, post } from './operation'

export const expenses = {
  expensebusiness: get('expense/business'), // business costs of a project
  expensedepartmentmanager: get('expense/departmentmanager'), // those that wait for the department's manager
  expenseall: get('expense/expenseall'), // all costs of a project
  expenselist: get('expense/expenselist'), // the user's own requests
  expensefinancemanager: get('expense/financemanager'), // those that wait for the finance manager
  getdepartment: get('expense/getdepartment'), // departments with their members
  expenseinfo: get('expense/info'), // for viewing
  expenseone: get('expense/one'), // for editing
  expenseother: get('expense/other'), // other costs of a project
  v2ApprovalExpense: post('v2/app/approval/expense'), // approvers, for the older form
  v2AppExpenseApprovalInfo: post('v2/app/expense/approvalInfo'),
  v2AppExpenseDelUserLoanCompany: post('v2/app/expense/delUserLoanCompany'),
  expensedepartmentmanagercheck: post('v2/app/expense/departmentManagerCheck'),
  expensefinancemanagercheck: post('v2/app/expense/financeManagerCheck'),
  getCostType: get('v2/app/expense/gettype'), // options of the form
  expensesavecheck: post('v2/app/expense/saveCheck'), // decides what came by another way
  v2AppExpenseSaveUserLoanCompany: post('v2/app/expense/saveUserLoanCompany'),
  expenseUpExpenseGiveOut: post('v2/app/expense/upExpenseGiveOut'), // confirms that the money has arrived
  v2AppExpenseUpUserLoanCompany: post('v2/app/expense/upUserLoanCompany'),
  v2AppExpenseUpdate: post('v2/app/expense/update'),
  v2AppExpenseUserLoanAndCompany: post('v2/app/expense/userLoanAndCompany'), // loans and companies that the user keeps
  billingEntityAdd: post('v5/billing-entity/add'),
  billingEntityDel: post('v5/billing-entity/del'),
  billingEntityList: get('v5/billing-entity/list'),
  expenseAdd: post('v5/expense/add'),
  expenseGrant: post('v5/expense/grant'), // to be paid out
  expenseGrantYearTotalMoneyNew: post('v5/expense/grant-year-total-money'),
  expenseApprovalInfo: post('v5/expense/info'), // in a configurable flow
  expenseRevoke: post('v5/expense/revoke'),
  expenseStatus: post('v5/expense/status'),

  // Approval
  v3ApprovalExpenseInfo: post('v3/app/expense/approvalInfo'),
  v3ApprovalExpenseBatchSave: post('v3/app/expense/batch'),
  v3ApprovalExpenseBatchApprovalUser: post('v3/app/expense/batchApprovalUser'), // who comes next in the flow
  v3ApprovalExpenseModifyExamine: post('v3/app/expense/modifyExamine'),
}
