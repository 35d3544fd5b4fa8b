import { get, post } from './operation'

export const materials = {
  // Requisitions and on-site purchases
  applyadd: post('apply/add'),
  applyaddbuy: post('apply/addbuy'),
  applyaddbuyapply: post('apply/addbuyapply'), // the purchase made for a requisition
  applyaddfile: post('apply/addfile'), // what was bought on site
  applyaddgoods: post('apply/addgoods'), // hands out stock
  applyaddsurplus: post('apply/addsurplus'), // puts what is left back into store
  applycheck: post('apply/check'),
  applydetailist: get('apply/detailist'), // what was put back into store
  applyexaminelist: get('apply/examinelist'),
  applyharvest: get('apply/harvest'), // receipts
  applyinfo: get('apply/info'),
  applyinfobuy: get('apply/infobuy'),
  applymylist: get('apply/mylist'),
  applymylistbuy: get('apply/mylistbuy'),
  applyover: post('apply/over'), // finishes a requisition or purchase
  applyreceiving: get('apply/receiving'), // those that the user receives on site
  applyreceivingadd: post('apply/receivingadd'),
  applyreceivingover: post('apply/receivingover'),
  applyrepertorylist: get('apply/repertorylist'), // stock that can fill a requisition
  applysavenum: post('apply/savenum'),

  // Purchase requests
  buyapplyadd: post('buyapply/add'),
  buyapplyaddbuy: post('buyapply/addbuy'),
  buyapplyaddrepertory: post('buyapply/addrepertory'), // puts into store
  buyapplybuy: get('buyapply/buy'),
  buyapplybuylist: get('buyapply/buylist'), // those to be bought
  buyapplycheck: post('buyapply/check'),
  buyapplyexaminelist: get('buyapply/examinelist'),
  buyapplyinfo: get('buyapply/info'),
  buyapplylistrepertory: get('buyapply/listrepertory'), // what the user put into store
  buyapplymylist: get('buyapply/mylist'),
  buyapplyover: post('buyapply/over'),
  buyapplysavebuy: post('buyapply/savebuy'), // buyer, supplier and price
  buyapplysavenum: post('buyapply/savenum'),

  // Stock
  repertorylist: get('repertory/list'),
  repertoryuselist: get('repertory/uselist'), // what went out
  repertorywarehouse: get('repertory/warehouse'), // what came in

  // Suppliers and material types
  postaddtypeclass: post('materialsupport/addmaterialusertype'), // a material type
  postaddypeclass: post('materialsupport/addpost'), // a supplier
  getalltypeclass: get('materialsupport/getalltype'), // material types
  materialsupportgetalltype: get('materialsupport/getalltype'),
  getsupport: get('materialsupport/getsupport'),
  materialsupportgetsupport: get('materialsupport/getsupport'),
  materialsupportgetusersupport: get('materialsupport/getusersupport'),
  materialsupportmodifypost: post('materialsupport/modifypost'),
  postdeletetypeclass: post('materialsupport/remove'), // a material type

  // The older flow
  postaddmaterialdealout: post('materialdealapply/addmaterialdealout'),
  postReceiving: post('materialdealapply/addmaterialdealreceive'),
  getmaterialdealapply: get('materialdealapply/apply'),
  materialdealapplycost: get('materialdealapply/cost'),
  getAllprojectList: get('materialdealapply/getall'), // projects to choose from
  materialdealapplygetall: get('materialdealapply/getall'),
  getmaterialapplyone: get('materialdealapply/one'),
  postaddbuy: post('materiallib/addbuy'),
  pstaddpost: post('materiallib/addpost'), // a material application
  getallpeople: get('materiallib/getall'), // who can buy, receive or ship
  materiallibgetall: get('materiallib/getall'),
  getmateriallibbuy: get('materiallib/materiallibbuy'),
  postmodifyapplytwo: post('materiallib/modifyapply'), // finishes a purchase order
  getaddbuydetail: get('materiallib/one'),
  getseeimage: get('materialreceivephoto/one'),
}
