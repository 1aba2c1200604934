import { inject, Injector } from '@angular/core';

import { type Connection, DocumentStore } from '../../core/data/document-store';

/** Without a backend, the documents are in memory: those of the demo leagues, and what is written while the app runs. */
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
