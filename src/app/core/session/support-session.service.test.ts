import { TestBed } from '@angular/core/testing';

import { SupportSessionService, type PlatformSupportSession } from './support-session.service';

const key = 'tovalo-platform-support-session';
const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();
const aSession = (fields: Partial<PlatformSupportSession> = {}): PlatformSupportSession => ({
  id: 's1',
  clubId: 'clube-marlume',
  clubName: 'Clube Marlume',
  actorUserId: 'plataforma',
  reason: 'Calendário em falta',
  status: 'active',
  expiresAt: inAnHour(),
  ...fields,
});

describe('support session', () => {
  afterEach(() => sessionStorage.clear());

  it('survives a reload of its tab until it is cleared', () => {
    TestBed.inject(SupportSessionService).activate(aSession());
    TestBed.resetTestingModule();
    const reloaded = TestBed.inject(SupportSessionService);
    expect(reloaded.isActiveForClub('clube-marlume')).toBe(true);
    expect(reloaded.isActiveForClub('clube-selvane')).toBe(false);
    reloaded.clear();
    expect(reloaded.active()).toBe(false);
    expect(sessionStorage.getItem(key)).toBeNull();
  });

  it.each([
    ['expired', JSON.stringify(aSession({ expiresAt: '2026-01-01T00:00:00.000Z' }))],
    ['ended', JSON.stringify(aSession({ status: 'ended' }))],
    ['without a club', JSON.stringify(aSession({ clubId: '' }))],
  ])('is dropped at start when %s', (_why, stored) => {
    sessionStorage.setItem(key, stored);
    expect(TestBed.inject(SupportSessionService).session()).toBeNull();
    expect(sessionStorage.getItem(key)).toBeNull();
  });

  it('ignores invalid JSON', () => {
    sessionStorage.setItem(key, '{"id"');
    expect(TestBed.inject(SupportSessionService).session()).toBeNull();
  });
});
