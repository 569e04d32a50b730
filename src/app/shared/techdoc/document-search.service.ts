import { inject, Injectable } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { LocalStorageService } from '#core/storage/local-storage.service';

export type DocumentSearchMode = 'MANUALS' | 'BULLETINS' | 'TROUBLE_CODES' | 'LOCATIONS';

/** The way to the search of documents, which finds there what it is to search for. */
@Injectable({ providedIn: 'root' })
export class DocumentSearch {
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);

  /** What a former search has left behind would win over the new one. Links call this before they are followed. */
  prepare(mode: DocumentSearchMode = 'MANUALS'): void {
    this.storage.removeTechDocSearchKeyword();
    this.storage.setTsbMode(mode === 'BULLETINS');
    this.storage.setDtcMode(mode === 'TROUBLE_CODES');
    this.storage.setLocationsMode(mode === 'LOCATIONS');
  }

  open(mode: DocumentSearchMode, queryParams: Params): Promise<boolean> {
    this.prepare(mode);
    return this.router.navigate(['/main/repairdoc'], { queryParams });
  }
}
