import { inject, Injector } from '@angular/core';

import { type Connection, DocumentStore } from '../../core/data/document-store';

/** Demo mode: keeps the demo leagues, and all writes while the app runs, in memory. */
export class DemoDocumentStore extends DocumentStore {
  override readonly visitorId = 'visitor';
  private readonly injector = inject(Injector);
  private connection: Promise<Connection> | undefined;

  override prepare(): void {
    void this.connected();
  }

  protected override connected(): Promise<Connection> {
    return (this.connection ??= import('./demo-documents').then((demo) => demo.openDemoDocuments(this.injector)));
  }
}
