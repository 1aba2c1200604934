import type { ApplicationConfig } from '@angular/core';

import { DocumentStore } from '../../core/data/document-store';
import { builtInLeagues } from '../../core/selection/built-in-leagues';
import { demoLeagues } from '../../core/selection/demo-leagues';
import { DemoDocumentStore } from './demo-document-store';

/** Demo mode: a database in memory, and built-in leagues. */
export const demoProviders: ApplicationConfig['providers'] = [
  { provide: DocumentStore, useFactory: () => new DemoDocumentStore() },
  { provide: builtInLeagues, useValue: demoLeagues },
];
