import { HttpErrorResponse } from '@angular/common/http';
import type { ApiError } from '#model/api-error';
import { TimeoutError } from 'rxjs';

function systemError(code: string): ApiError {
  return { status: 'ERROR', type: 'SYSTEM.ERROR', code, message: '' };
}

function isApiError(value: unknown): value is ApiError {
  return typeof value === 'object' && value !== null && 'status' in value && typeof value.status === 'string';
}

/** The record of a failure as callers know it, whatever came back from the server. */
export function toApiError(failure: unknown): ApiError {
  if (isApiError(failure)) return failure;
  if (failure instanceof TimeoutError) return systemError('NO_CONNECTION');
  if (!(failure instanceof HttpErrorResponse)) {
    console.error(failure);
    return systemError('UNEXPECTED_ANSWER');
  }
  const body: unknown = typeof failure.error === 'string' ? parse(failure.error) : failure.error;
  if (isApiError(body)) return body;
  // A proxy in front of a stopped server answers with these.
  if ([0, 502, 503, 504].includes(failure.status)) return systemError('NO_CONNECTION');
  return systemError('UNEXPECTED_ANSWER');
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
