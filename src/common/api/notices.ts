import { get, post, postById } from './operation'

export const notices = {
  messageClose: post('v5/message/close'),
  messagegetnum: get('v5/message/getnum'), // unread counts
  messagehorse: get('v5/message/horse'), // the home page's scrolling line
  messagelist: get('v5/message/list'),
  messageMarkAllRead: post('v5/message/mark-all-read'),
  noticeAddPost: post('v5/notice/addPost'),
  noticecheck: post('v5/notice/check'),
  noticeexaminelist: get('v5/notice/examineList'), // those that the user decides
  noticeexamineone: get('v5/notice/examineOne'),
  noticelist: get('v5/notice/list'),
  noticeOne: get('v5/notice/one'),
  noticereaderList: get('v5/notice/readerList'),
  noticeRevoke: post('v5/notice/revoke'),

  // Business communication records
  v2ProjectConstructBuildFloorUnitNumber: post('v2/projectConstruct/buildFloorUnitNumber'), // options of the form
  v2ProjectConstructDestroy: postById('v2/projectConstruct/destroy'), // one entry of a record
  v2ProjectConstructList: post('v2/projectConstruct/list'),
  v2ProjectConstructShow: postById('v2/projectConstruct/show'),
  v2ProjectConstructStore: post('v2/projectConstruct/store'),
  v2ProjectConstructUpdate: postById('v2/projectConstruct/update'),
}
