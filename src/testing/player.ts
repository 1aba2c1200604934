import type { Injector } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { getApp, initializeApp } from 'firebase/app';
import { connectAuthEmulator, initializeAuth, signInWithEmailAndPassword } from 'firebase/auth';
import { connectFirestoreEmulator, getFirestore } from 'firebase/firestore';
import { inject } from 'vitest';

import { CurrentUserService } from '../app/core/session/current-user.service';
import { openDocumentGateway } from '../app/core/data/document-gateway';
import { Connection, DocumentStore } from '../app/core/data/document-store';
import { FirebaseAuthService } from '../app/core/session/firebase-auth.service';

class PlayerDocuments extends DocumentStore {
  constructor(private readonly connection: Connection) {
    super();
  }
  protected override connected() {
    return Promise.resolve(this.connection);
  }
}

/**
 * Opens a second device: a separate Angular app with its own database connection, signed in as a seeded account. Name the
 * device if the account has several.
 */
export async function openPlayer(userId: string, device = userId): Promise<Injector> {
  const port = inject('backendPort');
  const app = initializeApp(getApp().options, device);
  const auth = initializeAuth(app);
  connectAuthEmulator(auth, `http://127.0.0.1:${port}`, { disableWarnings: true });
  const { user } = await signInWithEmailAndPassword(auth, `${userId}@clube.test`, 'Padel2026');
  const database = getFirestore(app);
  // A browser allows six connections per host, and each player keeps two of them open.
  connectFirestoreEmulator(database, `${device}.localhost`, port);

  const documents = new PlayerDocuments(new Connection(userId, Promise.resolve(openDocumentGateway(database))));
  const accounts = Object.assign(new FirebaseAuthService(), { getCurrentFirebaseUser: () => auth.currentUser });
  const { injector } = await createApplication({
    providers: [
      { provide: DocumentStore, useValue: documents },
      { provide: FirebaseAuthService, useValue: accounts },
    ],
  });
  const users = injector.get(CurrentUserService);
  users.setCurrentUser(users.profileFromFirebaseUser(user));
  await users.refreshCurrentUserProfileFromFirestore();
  return injector;
}
