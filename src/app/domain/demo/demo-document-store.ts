import { inject, Injector } from '@angular/core';

import { Connection, DocumentStore } from '../../core/data/document-store';

/** Without a backend, the documents are in memory: those of the demo leagues, and what is written while the app runs. */
export class DemoDocumentStore extends DocumentStore {
  override readonly visitorId = 'visitor';
  private readonly injector = inject(Injector);
  private connection: Promise<Connection> | undefined;

  override prepare(): void {
    void this.connected();
  }

  protected override connected(): Promise<Connection> {
    this.connection ??= import('./demo-documents').then(
      ({ openDemoDocuments }) =>
        new Connection(undefined, Promise.resolve(openDemoDocuments(this.injector, this.visitorId))),
    );
    return this.connection;
  }
}
