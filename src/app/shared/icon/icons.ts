// Material Symbols, only those in use. A new one takes an import and its name in the list.
import acUnit from '@material-symbols/svg-400/outlined/ac_unit.svg';
import accountCircle from '@material-symbols/svg-400/outlined/account_circle.svg';
import add from '@material-symbols/svg-400/outlined/add.svg';
import addAPhoto from '@material-symbols/svg-400/outlined/add_a_photo.svg';
import apps from '@material-symbols/svg-400/outlined/apps.svg';
import arrowBack from '@material-symbols/svg-400/outlined/arrow_back.svg';
import arrowDownward from '@material-symbols/svg-400/outlined/arrow_downward.svg';
import arrowForward from '@material-symbols/svg-400/outlined/arrow_forward.svg';
import arrowLeft from '@material-symbols/svg-400/outlined/arrow_left.svg';
import arrowUpward from '@material-symbols/svg-400/outlined/arrow_upward.svg';
import asterisk from '@material-symbols/svg-400/outlined/asterisk.svg';
import barChart from '@material-symbols/svg-400/outlined/bar_chart.svg';
import barcodeScanner from '@material-symbols/svg-400/outlined/barcode_scanner.svg';
import bluetooth from '@material-symbols/svg-400/outlined/bluetooth.svg';
import bluetoothSearching from '@material-symbols/svg-400/outlined/bluetooth_searching.svg';
import bugReport from '@material-symbols/svg-400/outlined/bug_report.svg';
import build from '@material-symbols/svg-400/outlined/build.svg';
import calendarMonth from '@material-symbols/svg-400/outlined/calendar_month.svg';
import call from '@material-symbols/svg-400/outlined/call.svg';
import callSplit from '@material-symbols/svg-400/outlined/call_split.svg';
import campaign from '@material-symbols/svg-400/outlined/campaign.svg';
import cancel from '@material-symbols/svg-400/outlined/cancel.svg';
import carRepair from '@material-symbols/svg-400/outlined/car_repair.svg';
import chat from '@material-symbols/svg-400/outlined/chat.svg';
import chatBubble from '@material-symbols/svg-400/outlined/chat_bubble.svg';
import check from '@material-symbols/svg-400/outlined/check.svg';
import checkCircle from '@material-symbols/svg-400/outlined/check_circle.svg';
import checklist from '@material-symbols/svg-400/outlined/checklist.svg';
import chevronLeft from '@material-symbols/svg-400/outlined/chevron_left.svg';
import chevronRight from '@material-symbols/svg-400/outlined/chevron_right.svg';
import close from '@material-symbols/svg-400/outlined/close.svg';
import cloudDownload from '@material-symbols/svg-400/outlined/cloud_download.svg';
import cloudUpload from '@material-symbols/svg-400/outlined/cloud_upload.svg';
import contactless from '@material-symbols/svg-400/outlined/contactless.svg';
import contentCopy from '@material-symbols/svg-400/outlined/content_copy.svg';
import contentCut from '@material-symbols/svg-400/outlined/content_cut.svg';
import creditCard from '@material-symbols/svg-400/outlined/credit_card.svg';
import creditScore from '@material-symbols/svg-400/outlined/credit_score.svg';
import deleteIcon from '@material-symbols/svg-400/outlined/delete.svg';
import description from '@material-symbols/svg-400/outlined/description.svg';
import devices from '@material-symbols/svg-400/outlined/devices.svg';
import directions from '@material-symbols/svg-400/outlined/directions.svg';
import directionsCar from '@material-symbols/svg-400/outlined/directions_car.svg';
import download from '@material-symbols/svg-400/outlined/download.svg';
import dragIndicator from '@material-symbols/svg-400/outlined/drag_indicator.svg';
import eco from '@material-symbols/svg-400/outlined/eco.svg';
import edit from '@material-symbols/svg-400/outlined/edit.svg';
import error from '@material-symbols/svg-400/outlined/error.svg';
import eventNote from '@material-symbols/svg-400/outlined/event_note.svg';
import eventRepeat from '@material-symbols/svg-400/outlined/event_repeat.svg';
import factCheck from '@material-symbols/svg-400/outlined/fact_check.svg';
import filterAlt from '@material-symbols/svg-400/outlined/filter_alt.svg';
import forum from '@material-symbols/svg-400/outlined/forum.svg';
import forwardToInbox from '@material-symbols/svg-400/outlined/forward_to_inbox.svg';
import group from '@material-symbols/svg-400/outlined/group.svg';
import handyman from '@material-symbols/svg-400/outlined/handyman.svg';
import help from '@material-symbols/svg-400/outlined/help.svg';
import hideImage from '@material-symbols/svg-400/outlined/hide_image.svg';
import history from '@material-symbols/svg-400/outlined/history.svg';
import home from '@material-symbols/svg-400/outlined/home.svg';
import image from '@material-symbols/svg-400/outlined/image.svg';
import info from '@material-symbols/svg-400/outlined/info.svg';
import inkEraser from '@material-symbols/svg-400/outlined/ink_eraser.svg';
import inventory2 from '@material-symbols/svg-400/outlined/inventory_2.svg';
import keyboardArrowDown from '@material-symbols/svg-400/outlined/keyboard_arrow_down.svg';
import keyboardArrowUp from '@material-symbols/svg-400/outlined/keyboard_arrow_up.svg';
import language from '@material-symbols/svg-400/outlined/language.svg';
import lightbulb from '@material-symbols/svg-400/outlined/lightbulb.svg';
import link from '@material-symbols/svg-400/outlined/link.svg';
import list from '@material-symbols/svg-400/outlined/list.svg';
import localShipping from '@material-symbols/svg-400/outlined/local_shipping.svg';
import locationOn from '@material-symbols/svg-400/outlined/location_on.svg';
import logout from '@material-symbols/svg-400/outlined/logout.svg';
import loyalty from '@material-symbols/svg-400/outlined/loyalty.svg';
import mail from '@material-symbols/svg-400/outlined/mail.svg';
import menuBook from '@material-symbols/svg-400/outlined/menu_book.svg';
import mic from '@material-symbols/svg-400/outlined/mic.svg';
import money from '@material-symbols/svg-400/outlined/money.svg';
import monitoring from '@material-symbols/svg-400/outlined/monitoring.svg';
import moreHoriz from '@material-symbols/svg-400/outlined/more_horiz.svg';
import movie from '@material-symbols/svg-400/outlined/movie.svg';
import oilBarrel from '@material-symbols/svg-400/outlined/oil_barrel.svg';
import openInNew from '@material-symbols/svg-400/outlined/open_in_new.svg';
import package2 from '@material-symbols/svg-400/outlined/package_2.svg';
import pause from '@material-symbols/svg-400/outlined/pause.svg';
import payments from '@material-symbols/svg-400/outlined/payments.svg';
import percent from '@material-symbols/svg-400/outlined/percent.svg';
import person from '@material-symbols/svg-400/outlined/person.svg';
import personAdd from '@material-symbols/svg-400/outlined/person_add.svg';
import personSearch from '@material-symbols/svg-400/outlined/person_search.svg';
import photoCamera from '@material-symbols/svg-400/outlined/photo_camera.svg';
import pictureAsPdf from '@material-symbols/svg-400/outlined/picture_as_pdf.svg';
import playArrow from '@material-symbols/svg-400/outlined/play_arrow.svg';
import postAdd from '@material-symbols/svg-400/outlined/post_add.svg';
import powerSettingsNew from '@material-symbols/svg-400/outlined/power_settings_new.svg';
import print from '@material-symbols/svg-400/outlined/print.svg';
import priorityHigh from '@material-symbols/svg-400/outlined/priority_high.svg';
import progressActivity from '@material-symbols/svg-400/outlined/progress_activity.svg';
import quickreply from '@material-symbols/svg-400/outlined/quickreply.svg';
import quiz from '@material-symbols/svg-400/outlined/quiz.svg';
import radioButtonUnchecked from '@material-symbols/svg-400/outlined/radio_button_unchecked.svg';
import receiptLong from '@material-symbols/svg-400/outlined/receipt_long.svg';
import refresh from '@material-symbols/svg-400/outlined/refresh.svg';
import remove from '@material-symbols/svg-400/outlined/remove.svg';
import repeat from '@material-symbols/svg-400/outlined/repeat.svg';
import restoreFromTrash from '@material-symbols/svg-400/outlined/restore_from_trash.svg';
import save from '@material-symbols/svg-400/outlined/save.svg';
import schedule from '@material-symbols/svg-400/outlined/schedule.svg';
import schema from '@material-symbols/svg-400/outlined/schema.svg';
import search from '@material-symbols/svg-400/outlined/search.svg';
import sell from '@material-symbols/svg-400/outlined/sell.svg';
import send from '@material-symbols/svg-400/outlined/send.svg';
import settings from '@material-symbols/svg-400/outlined/settings.svg';
import shoppingCart from '@material-symbols/svg-400/outlined/shopping_cart.svg';
import showChart from '@material-symbols/svg-400/outlined/show_chart.svg';
import slideshow from '@material-symbols/svg-400/outlined/slideshow.svg';
import sms from '@material-symbols/svg-400/outlined/sms.svg';
import speed from '@material-symbols/svg-400/outlined/speed.svg';
import star from '@material-symbols/svg-400/outlined/star.svg';
import starFill from '@material-symbols/svg-400/outlined/star-fill.svg';
import storefront from '@material-symbols/svg-400/outlined/storefront.svg';
import straighten from '@material-symbols/svg-400/outlined/straighten.svg';
import swapHoriz from '@material-symbols/svg-400/outlined/swap_horiz.svg';
import swapVert from '@material-symbols/svg-400/outlined/swap_vert.svg';
import sync from '@material-symbols/svg-400/outlined/sync.svg';
import tableRows from '@material-symbols/svg-400/outlined/table_rows.svg';
import thumbUp from '@material-symbols/svg-400/outlined/thumb_up.svg';
import timer from '@material-symbols/svg-400/outlined/timer.svg';
import tireRepair from '@material-symbols/svg-400/outlined/tire_repair.svg';
import title from '@material-symbols/svg-400/outlined/title.svg';
import touchApp from '@material-symbols/svg-400/outlined/touch_app.svg';
import translate from '@material-symbols/svg-400/outlined/translate.svg';
import troubleshoot from '@material-symbols/svg-400/outlined/troubleshoot.svg';
import tune from '@material-symbols/svg-400/outlined/tune.svg';
import uploadFile from '@material-symbols/svg-400/outlined/upload_file.svg';
import videoCall from '@material-symbols/svg-400/outlined/video_call.svg';
import visibility from '@material-symbols/svg-400/outlined/visibility.svg';
import visibilityOff from '@material-symbols/svg-400/outlined/visibility_off.svg';
import vitalSigns from '@material-symbols/svg-400/outlined/vital_signs.svg';
import warning from '@material-symbols/svg-400/outlined/warning.svg';
import waterDrop from '@material-symbols/svg-400/outlined/water_drop.svg';

const icons = {
  ac_unit: acUnit,
  account_circle: accountCircle,
  add,
  add_a_photo: addAPhoto,
  apps,
  arrow_back: arrowBack,
  arrow_downward: arrowDownward,
  arrow_forward: arrowForward,
  arrow_left: arrowLeft,
  arrow_upward: arrowUpward,
  asterisk,
  bar_chart: barChart,
  barcode_scanner: barcodeScanner,
  bluetooth,
  bluetooth_searching: bluetoothSearching,
  bug_report: bugReport,
  build,
  calendar_month: calendarMonth,
  call,
  call_split: callSplit,
  campaign,
  cancel,
  car_repair: carRepair,
  chat,
  chat_bubble: chatBubble,
  check,
  check_circle: checkCircle,
  checklist,
  chevron_left: chevronLeft,
  chevron_right: chevronRight,
  close,
  cloud_download: cloudDownload,
  cloud_upload: cloudUpload,
  contactless,
  content_copy: contentCopy,
  content_cut: contentCut,
  credit_card: creditCard,
  credit_score: creditScore,
  delete: deleteIcon,
  description,
  devices,
  directions,
  directions_car: directionsCar,
  download,
  drag_indicator: dragIndicator,
  eco,
  edit,
  error,
  event_note: eventNote,
  event_repeat: eventRepeat,
  fact_check: factCheck,
  filter_alt: filterAlt,
  forum,
  forward_to_inbox: forwardToInbox,
  group,
  handyman,
  help,
  hide_image: hideImage,
  history,
  home,
  image,
  info,
  ink_eraser: inkEraser,
  inventory_2: inventory2,
  keyboard_arrow_down: keyboardArrowDown,
  keyboard_arrow_up: keyboardArrowUp,
  language,
  lightbulb,
  link,
  list,
  local_shipping: localShipping,
  location_on: locationOn,
  logout,
  loyalty,
  mail,
  menu_book: menuBook,
  mic,
  money,
  monitoring,
  more_horiz: moreHoriz,
  movie,
  oil_barrel: oilBarrel,
  open_in_new: openInNew,
  package_2: package2,
  pause,
  payments,
  percent,
  person,
  person_add: personAdd,
  person_search: personSearch,
  photo_camera: photoCamera,
  picture_as_pdf: pictureAsPdf,
  play_arrow: playArrow,
  post_add: postAdd,
  power_settings_new: powerSettingsNew,
  print,
  priority_high: priorityHigh,
  progress_activity: progressActivity,
  quickreply,
  quiz,
  radio_button_unchecked: radioButtonUnchecked,
  receipt_long: receiptLong,
  refresh,
  remove,
  repeat,
  restore_from_trash: restoreFromTrash,
  save,
  schedule,
  schema,
  search,
  sell,
  send,
  settings,
  shopping_cart: shoppingCart,
  show_chart: showChart,
  slideshow,
  sms,
  speed,
  star,
  star_filled: starFill,
  storefront,
  straighten,
  swap_horiz: swapHoriz,
  swap_vert: swapVert,
  sync,
  table_rows: tableRows,
  thumb_up: thumbUp,
  timer,
  tire_repair: tireRepair,
  title,
  touch_app: touchApp,
  translate,
  troubleshoot,
  tune,
  upload_file: uploadFile,
  video_call: videoCall,
  visibility,
  visibility_off: visibilityOff,
  vital_signs: vitalSigns,
  warning,
  water_drop: waterDrop,
};

export type IconName = keyof typeof icons;

/** Icon style classes that records and dictionaries still carry. */
const formerNames: Record<string, IconName> = {
  'faq-help': 'quiz',
  'fa fa-bullhorn': 'campaign',
  'fa fa-sign-out': 'logout',
  'glyphicon glyphicon-align-justify': 'apps',
  'glyphicon glyphicon-arrow-right': 'directions',
  'glyphicon glyphicon-calendar': 'calendar_month',
  'glyphicon glyphicon-cog': 'settings',
  'glyphicon glyphicon-film': 'movie',
  'glyphicon glyphicon-signal': 'bar_chart',
  'glyphicon-sort-by-alphabet': 'arrow_downward',
  'glyphicon-sort-by-alphabet-alt': 'arrow_upward',
  'glyphicon-time': 'schedule',
};

/** The picture of an icon by its present or former name. */
export function iconOf(name: string): string {
  return icons[name in icons ? (name as IconName) : (formerNames[name] ?? 'help')];
}
