import { get, post } from './operation'

/** The companies that use the service, as those see them who run it. */
export const operator = {
  checkList: get('company/checklist'), // applications to use the system
  serviveAduit: post('company/checkserverpost'), // starts or stops a company's service
  checkstatus: post('company/checkstatus'), // agrees or refuses
  checkDetail: get('company/one'),
  groupoadateone: get('groupoadate/one'),
  groupoadateUser: post('groupoadate/user'),
  groupoadateVisitRecord: post('groupoadate/visitRecord'),
}
