import { AppConstants } from '#core/settings/app-constants';

/** Tells shops what their customers can do on the web site and in the app. */
export const FEATURES_PAGE = `${AppConstants.SITE_URL}/features.html`;
