import { inject, Injector } from '@angular/core';

import { Connection, DocumentStore } from '../../core/data/document-store';

/** Demo mode: keeps the demo leagues, and all writes while the app runs, in memory. */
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
