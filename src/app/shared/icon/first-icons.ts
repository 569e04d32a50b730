import appsIcon from '@material-symbols/svg-400/outlined/apps.svg';
import arrowBack from '@material-symbols/svg-400/outlined/arrow_back.svg';
import carRepair from '@material-symbols/svg-400/outlined/car_repair.svg';
import chatBubble from '@material-symbols/svg-400/outlined/chat_bubble.svg';
import error from '@material-symbols/svg-400/outlined/error.svg';
import help from '@material-symbols/svg-400/outlined/help.svg';
import info from '@material-symbols/svg-400/outlined/info.svg';
import keyboardArrowDown from '@material-symbols/svg-400/outlined/keyboard_arrow_down.svg';
import progressActivity from '@material-symbols/svg-400/outlined/progress_activity.svg';

/** The icons of the sign-in screen and of every screen's frame: they come with the first bundle. */
export const firstIcons: Record<string, string> = {
  apps: appsIcon,
  arrow_back: arrowBack,
  car_repair: carRepair,
  chat_bubble: chatBubble,
  error,
  help,
  info,
  keyboard_arrow_down: keyboardArrowDown,
  progress_activity: progressActivity,
};
