import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openLeague } from '../../../testing/opened-league';
import { openWorld } from '../../../testing/open-world';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { permissionsTopic } from './permissions.topic';
import { rolesTexts } from './roles.texts';

openWorld();

const settingsPath = 'documents/clubAccounts/clube-marlume/settings/adminDashboard';
const stored = async () => (await hook<{ data: Record<string, unknown> }>('GET', settingsPath)).data;

it('never overwrites permissions that it could not read with the defaults', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await hook('PUT', settingsPath, { sections: { matches: false }, actions: {}, updatedAt: '2026-03-10T18:00:00.000Z' });
  await openLeague('liga-de-verao', 'olga', false);
  const read = TestBed.inject(FirebaseReadService);
  const [club] = await read.getAccessibleClubAccounts('olga');
  const reading = vi.spyOn(read, 'getClubAdminDashboardSettings').mockRejectedValue(new Error('offline'));
  TestBed.inject(ClubContextService).setAvailableClubs([club!]);
  const texts = rolesTexts['pt-PT'];
  const permissions = TestBed.runInInjectionContext(() => permissionsTopic(signal(texts)));
  TestBed.tick();
  await vi.waitFor(() => expect(permissions.error()).not.toBeNull());
  expect(permissions.isRead()).toBe(false);
  permissions.toggleLeagueAdminPermission('audit');
  await permissions.saveLeagueAdminPermissions();
  expect((await stored())['sections']).toEqual({ matches: false });

  reading.mockRestore();
  await permissions.readLeagueAdminPermissions();
  expect(permissions.isRead()).toBe(true);
  expect(permissions.error()).toBeNull();
  expect(permissions.draft().sections).toMatchObject({ matches: false, audit: false });

  permissions.toggleLeagueAdminPermission('audit');
  expect(permissions.hasEdits()).toBe(true);
  await permissions.saveLeagueAdminPermissions();
  expect(permissions.error()).toBeNull();
  expect(permissions.hasEdits()).toBe(false);
  expect((await stored())['sections']).toMatchObject({ matches: false, audit: true, overview: true });
  const [entry] = await hook<{ data: Record<string, unknown> }[]>('GET', 'collections/adminAuditLogs');
  expect(entry?.data).toMatchObject({ action: 'admin_permissions.updated', actorUserId: 'olga' });
});
