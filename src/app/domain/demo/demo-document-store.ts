import { inject, Injector } from '@angular/core';

import { type Connection, DocumentStore } from '../../core/data/document-store';

/** The database of the demo mode, in memory. After a restart of the app, only changes of the players are left. */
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
