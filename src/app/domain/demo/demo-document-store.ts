import { inject, Injector } from '@angular/core';

import { type Connection, DocumentStore } from '../../core/data/document-store';

/** The database of the demo mode: keeps the demo leagues and all changes in memory until the app is closed. */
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
