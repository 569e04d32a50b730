import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Tells that a message dialog was closed with its Close button. */
@Injectable({ providedIn: 'root' })
export class MessageModalEventsService {
  readonly onClose = new Subject<void>();

  onCancel(): void {
    this.onClose.next();
  }
}
