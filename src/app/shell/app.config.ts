import { provideHttpClient, withInterceptors, withXsrfConfiguration } from '@angular/common/http';
import { type ApplicationConfig, ErrorHandler, inject, provideAppInitializer } from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  withHashLocation,
  withNavigationErrorHandler,
  withRouterConfig,
} from '@angular/router';
import { ApiInterceptor } from '#core/http/api.interceptor';
import { takeEarly } from '#core/http/early';
import { beginAtTop } from './begin-at-top';
import { GlobalErrorHandler } from './global-error-handler';
import { LeafReuse } from './leaf-reuse';
import { tellNavigationError } from './navigation-error';
import { watchPresses } from './presses';
import { routes } from './routes';
import { followTypedAddress } from './typed-address';

export const appConfig: ApplicationConfig = {
  providers: [
    provideAppInitializer(followTypedAddress),
    provideAppInitializer(watchPresses),
    provideAppInitializer(beginAtTop),
    provideRouter(
      routes,
      withHashLocation(),
      withNavigationErrorHandler(tellNavigationError),
      // A way back that was refused leaves the browser's history as it was.
      withRouterConfig({ resolveNavigationPromiseOnError: true, canceledNavigationResolution: 'computed' }),
    ),
    // The protection against cross-site requests only knows paths of the page's own origin, so it comes first.
    provideHttpClient(
      withXsrfConfiguration({ cookieName: 'XSRF-TOKEN', headerName: 'X-XSRF-TOKEN' }),
      withInterceptors([(request, next) => inject(ApiInterceptor).intercept(request, next), takeEarly]),
    ),
    { provide: ErrorHandler, useClass: GlobalErrorHandler },
    { provide: RouteReuseStrategy, useClass: LeafReuse },
  ],
};
