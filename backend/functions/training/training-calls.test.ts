import { describe, expect, it } from 'vitest';

import { openWorld } from '../calls.fixture';

const clubId = 'clube-marlume';
const coachId = `${clubId}-rui-lobo`;
const seeded = `${coachId}-segunda-1800`;
const group = (fields: object = {}) => ({
  clubId,
  coachId,
  description: '',
  level: 'all',
  durationMinutes: 60,
  capacity: 2,
  weeklySlots: [{ id: 'a', weekday: 1, startTime: '19:30' }],
  startDate: '2026-01-05',
  status: 'open',
  ...fields,
});

interface Person {
  readonly displayName: string;
}

describe('training', () => {
  it('can only be changed by admins of the club', () => {
    const { refuses } = openWorld();
    const people = ['ana', 'sofia', 'nuno'];
    const availability = [{ id: 'a', weekday: 1, startTime: '18:00', endTime: '21:00' }];
    refuses('permission-denied', people, 'saveTrainingCoach', { clubId, name: 'Rui', availability, status: 'active' });
    refuses('permission-denied', people, 'archiveTrainingCoach', { clubId, coachId });
    refuses('permission-denied', people, 'saveTrainingCoachUnavailability', { clubId, coachId, unavailability: [] });
    refuses('permission-denied', people, 'saveTrainingGroup', group());
    refuses('permission-denied', people, 'generateTrainingGroups', group());
    refuses('permission-denied', people, 'archiveTrainingGroup', { clubId, groupId: seeded });
    refuses('permission-denied', people, 'addTrainingGroupParticipant', { clubId, groupId: seeded, userId: 'ana' });
    refuses('permission-denied', people, 'removeTrainingGroupParticipant', {
      clubId,
      groupId: seeded,
      userId: 'bruno',
    });
    const decision = { clubId, requestId: 'r', decision: 'accepted' };
    refuses('permission-denied', people, 'resolveTrainingJoinRequest', decision);
    // Admins can't change the records of another club.
    refuses('not-found', ['sofia'], 'archiveTrainingCoach', { clubId: 'clube-selvane', coachId });
    refuses('not-found', ['sofia'], 'saveTrainingGroup', group({ clubId: 'clube-selvane' }));
  });

  it('keeps the days off that two admins add at the same time', () => {
    const { call, fields } = openWorld();
    const mark = (date: string, kind: string, known: readonly object[] = []) =>
      call('olga', 'saveTrainingCoachUnavailability', {
        clubId,
        coachId,
        unavailability: [...known, { date, kind }],
        dates: [date],
      });
    const daysOff = () => fields(`trainingCoaches/${coachId}`)['unavailability'];
    mark('2026-03-02', 'vacation');
    mark('2026-03-01', 'unavailable');
    mark('2026-03-02', 'unavailable', [{ date: '2026-03-09', kind: 'vacation' }]);
    const both = ['2026-03-01', '2026-03-02'].map((date) => ({ date, kind: 'unavailable' }));
    expect(daysOff()).toEqual(both);

    const [first, second] = both;
    call('olga', 'saveTrainingCoachUnavailability', {
      clubId,
      coachId,
      unavailability: [first],
      dates: [second!.date],
    });
    expect(daysOff()).toEqual([first]);
  });

  it('keeps what another admin has changed in a coach or a class since the form was loaded', () => {
    const { call, fields } = openWorld();
    const availability = [{ id: 'a', weekday: 1, startTime: '18:00', endTime: '21:00' }];
    const coach = { clubId, coachId, name: 'Rui Lobo', description: '', availability, status: 'active' };
    const longer = [{ ...availability[0]!, endTime: '22:00' }];
    call('olga', 'saveTrainingCoach', { ...coach, name: 'Rui Sá', edited: ['name'] });
    call('rita', 'saveTrainingCoach', { ...coach, availability: longer, edited: ['availability'] });
    expect(fields(`trainingCoaches/${coachId}`)).toMatchObject({ name: 'Rui Sá', availability: longer });
    expect(fields(`trainingGroups/${seeded}`)).toMatchObject({ coachName: 'Rui Sá' });

    const opened = group({ groupId: seeded, capacity: 4, endDate: '2026-06-30' });
    call('olga', 'saveTrainingGroup', opened);
    call('olga', 'saveTrainingGroup', { ...opened, capacity: 1, endDate: undefined, edited: ['capacity', 'endDate'] });
    call('rita', 'saveTrainingGroup', { ...opened, description: 'Traz bolas', edited: ['description'] });
    const stored = fields(`trainingGroups/${seeded}`);
    expect(stored).toMatchObject({ capacity: 1, description: 'Traz bolas', status: 'full' });
    expect(stored).not.toHaveProperty('endDate');
  });

  it('names a class after its time, which must be within the coach’s availability', () => {
    const { world, call, fields, refuses } = openWorld();
    call('olga', 'saveTrainingGroup', group());
    const stored = world.documents.list('trainingGroups').find(({ id }) => id !== seeded);
    expect(stored?.fields).toMatchObject({ name: 'Segunda-feira · 19:30', coachName: 'Rui Lobo', acceptedCount: 0 });

    const late = group({ weeklySlots: [{ id: 'a', weekday: 1, startTime: '20:30' }] });
    expect(() => call('olga', 'saveTrainingGroup', late)).toThrow(/horário.*treinador/);
    refuses('invalid-argument', ['olga'], 'saveTrainingGroup', group({ endDate: '2026-01-04' }));
    refuses('invalid-argument', ['olga'], 'saveTrainingGroup', group({ startDate: '2025-02-30' }));

    call('olga', 'saveTrainingCoach', { ...fields(`trainingCoaches/${coachId}`), coachId, name: 'Rui Lobo Dias' });
    expect(fields(`trainingGroups/${seeded}`)).toMatchObject({ coachName: 'Rui Lobo Dias' });
  });

  it('can be closed, but not extended, after the coach’s hours no longer include it', () => {
    const { call, fields, refuses } = openWorld();
    const path = `trainingGroups/${seeded}`;
    const availability = [{ id: 'a', weekday: 3, startTime: '10:00', endTime: '12:00' }];
    call('olga', 'saveTrainingCoach', { ...fields(`trainingCoaches/${coachId}`), coachId, availability });
    const change = { ...fields(path), groupId: seeded };
    refuses('invalid-argument', ['olga'], 'saveTrainingGroup', { ...change, durationMinutes: 90 });
    call('olga', 'saveTrainingGroup', { ...change, status: 'closed' });
    expect(fields(path)).toMatchObject({ status: 'closed', participantUserIds: ['bruno'] });
  });

  it('is changed only once when a request is retried', () => {
    const { world, call, fields, refuses } = openWorld();
    const classes = () => world.documents.list('trainingGroups').length;
    const twice = (name: string, data: Record<string, unknown>, again = data) => {
      const answer = call('olga', name, data);
      expect(call('olga', name, again), name).toEqual(answer);
      return answer;
    };
    const rita = { clubId, name: 'Rita', availability: [{ weekday: 2, startTime: '18:00', endTime: '21:00' }] };
    const coach = { ...rita, status: 'active', requestId: 'r1' };
    const id: string = twice('saveTrainingCoach', coach, { ...coach, name: 'Rita Paz' }).coachId;
    expect(world.documents.list('trainingCoaches')).toHaveLength(2);
    expect(fields(`trainingCoaches/${id}`)).toMatchObject({ name: 'Rita Paz', createdByUserId: 'olga' });

    twice('saveTrainingGroup', group({ requestId: 'r2' }));
    expect(classes()).toBe(2);
    const plan = group({ coachId: id, requestId: 'r3' });
    expect(twice('generateTrainingGroups', plan)).toEqual({ createdCount: 3 });
    expect(classes()).toBe(5);
    twice('addTrainingGroupParticipant', { clubId, groupId: seeded, userId: 'carla' });
    expect(fields(`trainingGroups/${seeded}`)['participantUserIds']).toEqual(['bruno', 'carla']);
    twice('archiveTrainingGroup', { clubId, groupId: seeded });
    twice('archiveTrainingCoach', { clubId, coachId: id });

    // An archived coach keeps existing classes, but can't get new ones.
    call('olga', 'archiveTrainingCoach', { clubId, coachId });
    const [ruis] = world.documents.find('trainingGroups', { coachId, status: 'open' });
    call('olga', 'saveTrainingGroup', group({ groupId: ruis!.id, status: 'closed' }));
    expect(fields(ruis!.path)).toMatchObject({ status: 'closed', coachName: 'Rui Lobo' });
    refuses('not-found', ['olga'], 'saveTrainingGroup', group());
  });

  it('generates classes only in the coach’s free time', () => {
    const { world, call, refuses } = openWorld();
    // The coach is free on Monday from 18:00 to 21:00, but 18:00 to 19:00 is taken.
    expect(call('olga', 'generateTrainingGroups', group({ durationMinutes: 45 }))).toEqual({ createdCount: 2 });
    const names = world.documents.list('trainingGroups').map(({ fields }) => fields['name']);
    expect(names.sort()).toEqual(['Segunda-feira · 18:00', 'Segunda-feira · 19:00', 'Segunda-feira · 19:45']);
    refuses('failed-precondition', ['olga'], 'generateTrainingGroups', group({ durationMinutes: 45 }));
  });

  it.each([
    [-1, true],
    [1, true],
    [-9, false],
  ])('begins generated classes on the date of the admin, %i days from the server’s: %s', (days, isPossible) => {
    const { world, call } = openWorld();
    const today = new Date(Date.now() + days * 24 * 3_600_000).toISOString().slice(0, 10);
    call('olga', 'generateTrainingGroups', group({ today }));
    expect(world.documents.find('trainingGroups', { startDate: today }).length > 0).toBe(isPossible);
  });

  it('accepts players until the class is full', () => {
    const { world, call, fields, put, refuses } = openWorld();
    put(`trainingGroups/${seeded}`, { capacity: 3 });
    const join = { clubId, groupId: seeded };
    refuses('permission-denied', ['nuno', 'sofia'], 'requestTrainingGroupJoin', join);
    call('bruno', 'requestTrainingGroupJoin', join);
    expect(fields(`clubAccounts/${clubId}/trainingJoinRequests/${seeded}__bruno`)).toBeUndefined();
    for (const uid of ['ana', 'carla', 'eva']) call(uid, 'requestTrainingGroupJoin', join);
    const requestOf = (uid: string) => ({ clubId, requestId: `${seeded}__${uid}` });

    refuses('permission-denied', ['ana'], 'withdrawTrainingJoinRequest', requestOf('eva'));
    call('eva', 'withdrawTrainingJoinRequest', requestOf('eva'));
    refuses('failed-precondition', ['olga'], 'resolveTrainingJoinRequest', {
      ...requestOf('eva'),
      decision: 'accepted',
    });
    call('eva', 'requestTrainingGroupJoin', join);
    expect(fields(`clubAccounts/${clubId}/trainingJoinRequests/${seeded}__eva`)).toMatchObject({ requestCount: 2 });

    call('olga', 'resolveTrainingJoinRequest', { ...requestOf('ana'), decision: 'accepted' });
    call('olga', 'addTrainingGroupParticipant', { ...join, userId: 'carla' });
    expect(fields(`trainingGroups/${seeded}`)).toMatchObject({
      status: 'full',
      acceptedCount: 3,
      participantUserIds: ['bruno', 'ana', 'carla'],
    });
    expect(fields(`trainingEnrollments/${seeded}__ana`)).toMatchObject({ status: 'active' });
    expect(fields(`clubAccounts/${clubId}/trainingJoinRequests/${seeded}__carla`)).toMatchObject({
      status: 'accepted',
    });
    refuses('failed-precondition', ['olga'], 'resolveTrainingJoinRequest', {
      ...requestOf('eva'),
      decision: 'accepted',
    });

    const toldTo = (uid: string) => world.documents.list(`userNotifications/${uid}/items`).map((item) => item.fields);
    expect(toldTo('ana')).toMatchObject([{ kind: 'training_join_request_accepted' }]);
    for (const _ of ['now', 'again']) call('olga', 'removeTrainingGroupParticipant', { ...join, userId: 'ana' });
    expect(toldTo('ana')).toMatchObject([{ kind: 'training_join_request_rejected', hadPlace: true }]);
    expect(fields(`trainingGroups/${seeded}`)).toMatchObject({
      status: 'open',
      acceptedCount: 2,
      participantUserIds: ['bruno', 'carla'],
      participants: [{ userId: 'bruno' }, { userId: 'carla' }],
    });
    expect(fields(`trainingEnrollments/${seeded}__ana`)).toMatchObject({ status: 'cancelled' });
    call('ana', 'requestTrainingGroupJoin', join);
    call('olga', 'resolveTrainingJoinRequest', { ...requestOf('ana'), decision: 'accepted' });
    expect(fields(`trainingEnrollments/${seeded}__ana`)).toMatchObject({ status: 'active' });
    expect(toldTo('ana')).toMatchObject([{ kind: 'training_join_request_accepted' }]);

    call('olga', 'archiveTrainingGroup', join);
    // Bruno is notified too, although an admin had added him without a request.
    for (const uid of ['ana', 'bruno']) expect(toldTo(uid)).toMatchObject([{ hadPlace: true, groupId: seeded }]);
    expect(fields(`trainingEnrollments/${seeded}__ana`)).toMatchObject({ status: 'cancelled' });
    expect(fields(`clubAccounts/${clubId}/trainingJoinRequests/${seeded}__eva`)).toMatchObject({ status: 'rejected' });
  });

  it('tells the players who share an account apart', () => {
    const { world, call, fields, put, refuses } = openWorld();
    put(`trainingGroups/${seeded}`, { capacity: 5 });
    const [tom, ines] = ['tom', 'ines'].map((name) => `${clubId}__player__${name}`) as [string, string];
    const child = { clubId, userId: 'ana', accountStatus: 'active' };
    put(`clubPlayers/${tom}`, { ...child, displayName: 'Tomás Reis' });
    put(`clubPlayers/${ines}`, { ...child, displayName: 'Inês Reis' });
    const join = { clubId, groupId: seeded };
    const names = () =>
      fields(`trainingGroups/${seeded}`)['participants'].map(({ displayName }: Person) => displayName);

    for (const _ of ['now', 'again'])
      call('olga', 'addTrainingGroupParticipant', { ...join, userId: 'ana', playerId: tom });
    call('ana', 'requestTrainingGroupJoin', { ...join, playerId: ines });
    // An earlier release names no card: this is the holder of the account.
    call('ana', 'requestTrainingGroupJoin', join);
    refuses('failed-precondition', ['bruno'], 'requestTrainingGroupJoin', { ...join, playerId: ines });
    const asked = world.documents.find(`clubAccounts/${clubId}/trainingJoinRequests`, { status: 'pending' });
    expect(asked.map(({ fields }) => fields['displayName']).sort()).toEqual(['Ana Reis', 'Inês Reis']);
    for (const { id: requestId } of asked)
      call('olga', 'resolveTrainingJoinRequest', { clubId, requestId, decision: 'accepted' });
    expect(names()).toEqual(['Bruno Sá', 'Tomás Reis', 'Inês Reis', 'Ana Reis']);
    const told = () =>
      world.documents
        .list('userNotifications/ana/items')
        .map(({ fields }) => `${fields['playerName']}: ${fields['hadPlace'] ? 'lost' : fields['kind']}`)
        .sort();
    const accepted = 'training_join_request_accepted';
    expect(told()).toEqual([`Ana Reis: ${accepted}`, `Inês Reis: ${accepted}`]);
    expect(fields(`trainingGroups/${seeded}`)).toMatchObject({
      acceptedCount: 4,
      participantUserIds: ['bruno', 'ana'],
    });

    for (const _ of ['now', 'again'])
      call('olga', 'removeTrainingGroupParticipant', { ...join, userId: 'ana', playerId: tom });
    expect(names()).toEqual(['Bruno Sá', 'Inês Reis', 'Ana Reis']);
    expect(told()).toEqual([`Ana Reis: ${accepted}`, `Inês Reis: ${accepted}`, 'Tomás Reis: lost']);
    expect(fields(`trainingEnrollments/${seeded}__ana`)).toMatchObject({ playerId: tom, status: 'cancelled' });
    expect(fields(`trainingEnrollments/${seeded}__${ines}`)).toMatchObject({ status: 'active' });

    // An earlier release shows one row for the account.
    call('olga', 'removeTrainingGroupParticipant', { ...join, userId: 'ana' });
    expect(fields(`trainingGroups/${seeded}`)).toMatchObject({ acceptedCount: 1, participantUserIds: ['bruno'] });
    expect(fields(`trainingEnrollments/${seeded}__${ines}`)).toMatchObject({ status: 'cancelled' });
  });

  it('keeps a parent in an older class, which stores only accounts, when a child joins and leaves', () => {
    const { call, fields, put } = openWorld();
    put(`trainingGroups/${seeded}`, { capacity: 4, participantUserIds: ['ana', 'bruno'], participants: [] });
    const playerId = `${clubId}__player__tom`;
    put(`clubPlayers/${playerId}`, { clubId, userId: 'ana', accountStatus: 'active', displayName: 'Tomás Reis' });
    const place = { clubId, groupId: seeded, userId: 'ana', playerId };
    const players = () => {
      const { participants, acceptedCount } = fields(`trainingGroups/${seeded}`);
      return [acceptedCount, ...participants.map(({ displayName }: Person) => displayName)];
    };
    call('olga', 'addTrainingGroupParticipant', place);
    expect(players()).toEqual([3, 'Ana Reis', 'Bruno Sá', 'Tomás Reis']);
    call('olga', 'removeTrainingGroupParticipant', place);
    expect(players()).toEqual([2, 'Ana Reis', 'Bruno Sá']);
    expect(fields(`trainingGroups/${seeded}`)).toMatchObject({ participantUserIds: ['ana', 'bruno'] });
  });

  it('enrols a child under the name on the card, although a parent has the account', () => {
    const { call, fields, put } = openWorld();
    put(`clubPlayers/${clubId}__player__ana`, { displayName: 'Tomás Reis' });
    call('olga', 'addTrainingGroupParticipant', { clubId, groupId: seeded, userId: 'ana' });
    expect(fields(`trainingGroups/${seeded}`)['participants'].at(-1)).toMatchObject({ displayName: 'Tomás Reis' });
  });
});
