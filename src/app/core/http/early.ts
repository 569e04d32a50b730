import { HttpHeaders, type HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { catchError, from } from 'rxjs';

/** What the page has asked for itself while its scripts came, by address. */
type Early = Map<string, Promise<Response | undefined>>;

/** Each answer serves once. One that failed is asked for as usual. */
export const takeEarly: HttpInterceptorFn = (request, next) => {
  const { early } = globalThis as { early?: Early };
  const url = request.urlWithParams;
  const asked = request.method === 'GET' ? early?.get(url) : undefined;
  if (!asked) return next(request);
  early!.delete(url);
  const read = async () => {
    const response = await asked;
    if (!response?.ok) throw new Error('No early answer');
    // The clock goes by answers that were asked for just now.
    const headers = new HttpHeaders(response.headers).delete('date');
    return new HttpResponse({ body: (await response.json()) as unknown, headers, status: response.status, url });
  };
  return from(read()).pipe(catchError(() => next(request)));
};
