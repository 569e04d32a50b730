/*
 * Decides how a document kept at an outside source gets opened: through the extension, as a web
 * page, or not here at all. The choice rests on the document's source, type, link and extension
 * data, and on the shop's integration, which hasCard() weighs for bulletins. The answer of open()
 * tells the caller whether the document was dealt with here.
 */
import { inject, Injectable } from '@angular/core';
import { IntegrationService } from '#core/clients/integration.service';
import { injectRead } from '#core/read';
import type { Integration } from '#model/integration';
import type { TechDocResult } from '#model/techdoc';
import { MessageModalService } from '#shared/message/message-modal.service';
import { OutsidePages } from '#shared/outside-window/outside-pages.service';
import { DocumentationExtension } from './documentation-extension';

/**
 * Null counts as no card, so the link can be passed in before it has loaded.
 */
export function hasCard(link: Integration | null): boolean {
  return !!link?.username && !!link.accountId && link.status === 'ACTIVE';
}

/** Documents that are read where they come from, with the shop's library card where they need one. */
@Injectable()
export class OutsideDocuments {
  private readonly integrations = inject(IntegrationService);
  private readonly extension = inject(DocumentationExtension);
  private readonly pages = inject(OutsidePages);
  private readonly messages = inject(MessageModalService);

  /** The shop's Chilton link. */
  readonly integration = injectRead<Integration | null, boolean>({
    params: () => true,
    load: () => this.integrations.getIntegrationByShopAndServices('TECHDOC', 'CHILTON'),
    initial: null,
  });

  /** Whether the document is such a one. */
  open(document: TechDocResult): boolean {
    const { source = '', type, sourceLink, sourceExtensionData } = document;
    const link = this.integration.value();
    // Extension data goes before the plain link, except for HN, which is opened by its sourceLink
    // even when it has such data.
    if (sourceExtensionData?.length && source !== 'HN') {
      this.extension.openByExtension(document, link);
      return true;
    }
    // Neither usable extension data nor an address: the document is handed back to the caller.
    if (!sourceLink) return false;
    const isOpen = ['CMD', 'HN'].includes(source);
    // CMD and HN pages open without a card. A bulletin of another source needs one, and without it
    // the user gets a message in place of the page.
    if (isOpen || (type === 'bulletin' && hasCard(link))) this.pages.openWebPage(sourceLink);
    else if (type === 'bulletin') this.messages.info('LBL.MAIN.INFO', 'LBL.DOCS.ADD_CHILTON');
    return true;
  }
}
