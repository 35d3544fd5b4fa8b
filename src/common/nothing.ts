import { isRecord } from './format/records'

/** The fields in which the server's records hold lists, in its own words. */
const LISTS = new Set(`
  acceptance_category_id acceptance_ids Acceptance_pic acceptance_specification accountant agent agent_name
  agent_phone all_childs app_menu apply approval approval_nodes approval_record approval_user approve_leader
  attach_img attr attr_values body build_numbers building_body buy buyapply calendar_days cancel_leave_date
  cate child children childs class_options construction_units content_blocks content_file
  contract_units covenant_img covenants dayoff default_part default_targets deptGroups depts detail deviceinout
  deviceproject devicerun devicestuff devicestuff_num direct_nodes duplicate_user engineer_specialty examine
  examinemake excel_data expense extend failed_signed_ids feedback_content_file file Finish_pic firm_a
  firm_supervision floor floor_numbers groundassign groups heads history idle inspection_part invoice items jobs
  kept_dept_ids LayerNumber legals list location majortype manager materialmain materials missing nature nav navs
  node_list node_options nodes offline onchange_field online open option options org_nodes org_template_ids part
  part_category_name part_category_value part_cur_parent part_tag_id party_a_fields person person_category
  photographer place_numbers plan platform position_options Pre_shift_audio Pre_shift_pic production Progress_pic
  project project_category project_ids project_list project_photographer_id project_process projects province
  Question_pic questions record records results rows sample_number_range scene_arr selectUsers send_list serviceorders
  settlement sheet_name signed specialties specialty subcontractor_units Substance_pic suppliers support_table
  surveyor_units teams template tree tworker u_list unitnumber units use user_company user_data user_loan userids
  userids_name users uses wage_config warnings work_content work_finished work_question work_type_list workcontent
  worktime xfile xfiles yield_arr
`.split(/\s+/))

const FLAG = /^(is|has|can|need)(_|[A-Z])/
const ID = /id$/i
const NAME = /name$/i
const NO_TIME = /^0000-00-00( 00:00(:00)?)?$/

/** A list that lacks some of its entries may come as a record of the others by their numbers, an empty one as an empty record. */
export const isNumbered = (value: unknown): value is Record<string, unknown> =>
  isRecord(value) && Object.keys(value).every(key => /^\d+$/.test(key))

/**
 * Some operations write nothing otherwise than most: an empty list as `null` or as a text, no id and an unset flag as "0",
 * no time as the year 0, and `null` for the name of somebody who was deleted. From here on it's always the same: such a list
 * is missing, which every reader expects, and such a name is an empty text. A list is a list, too, however it was written.
 */
export function settleNothing(data: unknown) {
  if (Array.isArray(data)) return data.forEach(settleNothing)
  if (typeof data !== 'object' || !data) return
  const record = data as Record<string, unknown>
  for (const field of Object.keys(record)) {
    const value = record[field]
    if (typeof value === 'object' && value) {
      if (LISTS.has(field) && isNumbered(value)) record[field] = Object.values(value)
      settleNothing(record[field])
    } else if (value === null || value === '') {
      if (LISTS.has(field)) delete record[field]
      else if (value === null && NAME.test(field)) record[field] = ''
    } else if (value === '0' || value === '1') {
      if (FLAG.test(field) || (value === '0' && ID.test(field))) record[field] = Number(value)
    } else if (typeof value === 'string' && value.startsWith('0000') && NO_TIME.test(value)) {
      record[field] = ''
    }
  }
}
