// Material Symbols, only those in use. A new one takes an import and its name in the list.
import add from '@material-symbols/svg-400/outlined/add.svg';
import apps from '@material-symbols/svg-400/outlined/apps.svg';
import arrowBack from '@material-symbols/svg-400/outlined/arrow_back.svg';
import arrowDownward from '@material-symbols/svg-400/outlined/arrow_downward.svg';
import arrowUpward from '@material-symbols/svg-400/outlined/arrow_upward.svg';
import arrowForward from '@material-symbols/svg-400/outlined/arrow_forward.svg';
import barChart from '@material-symbols/svg-400/outlined/bar_chart.svg';
import barcodeScanner from '@material-symbols/svg-400/outlined/barcode_scanner.svg';
import bugReport from '@material-symbols/svg-400/outlined/bug_report.svg';
import build from '@material-symbols/svg-400/outlined/build.svg';
import calendarMonth from '@material-symbols/svg-400/outlined/calendar_month.svg';
import campaign from '@material-symbols/svg-400/outlined/campaign.svg';
import cancel from '@material-symbols/svg-400/outlined/cancel.svg';
import carRepair from '@material-symbols/svg-400/outlined/car_repair.svg';
import chatBubble from '@material-symbols/svg-400/outlined/chat_bubble.svg';
import check from '@material-symbols/svg-400/outlined/check.svg';
import checkCircle from '@material-symbols/svg-400/outlined/check_circle.svg';
import chevronRight from '@material-symbols/svg-400/outlined/chevron_right.svg';
import close from '@material-symbols/svg-400/outlined/close.svg';
import contactSupport from '@material-symbols/svg-400/outlined/contact_support.svg';
import deleteIcon from '@material-symbols/svg-400/outlined/delete.svg';
import directions from '@material-symbols/svg-400/outlined/directions.svg';
import directionsCar from '@material-symbols/svg-400/outlined/directions_car.svg';
import edit from '@material-symbols/svg-400/outlined/edit.svg';
import error from '@material-symbols/svg-400/outlined/error.svg';
import filterAlt from '@material-symbols/svg-400/outlined/filter_alt.svg';
import group from '@material-symbols/svg-400/outlined/group.svg';
import help from '@material-symbols/svg-400/outlined/help.svg';
import info from '@material-symbols/svg-400/outlined/info.svg';
import inventory2 from '@material-symbols/svg-400/outlined/inventory_2.svg';
import keyboardArrowDown from '@material-symbols/svg-400/outlined/keyboard_arrow_down.svg';
import keyboardArrowUp from '@material-symbols/svg-400/outlined/keyboard_arrow_up.svg';
import lightbulb from '@material-symbols/svg-400/outlined/lightbulb.svg';
import logout from '@material-symbols/svg-400/outlined/logout.svg';
import menuBook from '@material-symbols/svg-400/outlined/menu_book.svg';
import movie from '@material-symbols/svg-400/outlined/movie.svg';
import personSearch from '@material-symbols/svg-400/outlined/person_search.svg';
import photoCamera from '@material-symbols/svg-400/outlined/photo_camera.svg';
import progressActivity from '@material-symbols/svg-400/outlined/progress_activity.svg';
import quiz from '@material-symbols/svg-400/outlined/quiz.svg';
import refresh from '@material-symbols/svg-400/outlined/refresh.svg';
import schedule from '@material-symbols/svg-400/outlined/schedule.svg';
import search from '@material-symbols/svg-400/outlined/search.svg';
import settings from '@material-symbols/svg-400/outlined/settings.svg';
import warning from '@material-symbols/svg-400/outlined/warning.svg';

const icons = {
  add,
  apps,
  arrow_back: arrowBack,
  arrow_downward: arrowDownward,
  arrow_upward: arrowUpward,
  arrow_forward: arrowForward,
  bar_chart: barChart,
  barcode_scanner: barcodeScanner,
  bug_report: bugReport,
  build,
  calendar_month: calendarMonth,
  campaign,
  cancel,
  car_repair: carRepair,
  chat_bubble: chatBubble,
  check,
  check_circle: checkCircle,
  chevron_right: chevronRight,
  close,
  contact_support: contactSupport,
  delete: deleteIcon,
  directions,
  directions_car: directionsCar,
  edit,
  error,
  filter_alt: filterAlt,
  group,
  help,
  info,
  inventory_2: inventory2,
  keyboard_arrow_down: keyboardArrowDown,
  keyboard_arrow_up: keyboardArrowUp,
  lightbulb,
  logout,
  menu_book: menuBook,
  movie,
  person_search: personSearch,
  photo_camera: photoCamera,
  progress_activity: progressActivity,
  quiz,
  refresh,
  schedule,
  search,
  settings,
  warning,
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
