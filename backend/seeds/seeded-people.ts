import { secretOf } from '../accounts/accounts';
import type { Draft } from '../documents/documents';
import { Timestamp } from '../documents/values';
import type { World } from '../world';

export interface Person {
  readonly uid: string;
  readonly name: string;
  readonly gender: 'female' | 'male' | 'unspecified';
}

const person = (uid: string, name: string, gender: Person['gender']): Person => ({ uid, name, gender });

export const people = {
  olga: person('olga', 'Olga Dias', 'female'),
  rita: person('rita', 'Rita Melo', 'female'),
  ana: person('ana', 'Ana Reis', 'female'),
  bruno: person('bruno', 'Bruno Sá', 'male'),
  carla: person('carla', 'Carla Pinto', 'female'),
  duarte: person('duarte', 'Duarte Luz', 'male'),
  eva: person('eva', 'Eva Couto', 'female'),
  filipe: person('filipe', 'Filipe Mota', 'male'),
  gil: person('gil', 'Gil Nunes', 'male'),
  helena: person('helena', 'Helena Vaz', 'female'),
  sofia: person('sofia', 'Sofia Pires', 'female'),
  nuno: person('nuno', 'Nuno Lima', 'male'),
  plataforma: person('plataforma', 'Plataforma', 'unspecified'),
} as const;

export const emailOf = ({ uid }: Person): string => `${uid}@clube.test`;

/** Adds accounts with profiles, which normally exist only after the first sign-in. */
export function addPeople(world: World, draft: Draft, newPeople: readonly Person[], joined: Date): void {
  // One hash for all accounts: hashing three hundred passwords would take a second.
  const secret = secretOf(process.env['TOVALO_SEED_PASSWORD'] ?? 'Padel2026');
  for (const one of newPeople) addPerson(world, draft, one, joined, secret);
}

function addPerson(world: World, draft: Draft, added: Person, joined: Date, secret: string): void {
  const { uid, name, gender } = added;
  const email = emailOf(added);
  world.accounts.create({
    uid,
    email,
    displayName: name,
    emailVerified: true,
    secret,
    claims: added === people.plataforma ? { platformRole: 'platform_super_admin' } : {},
  });
  draft.set(`users/${uid}`, {
    id: uid,
    name,
    email,
    nickname: '',
    avatarUrl: '',
    gender,
    language: 'pt-PT',
    notificationSettings: { pushEnabled: true, chatEnabled: true, matchEnabled: true, adminEnabled: true },
    emailVerificationRequired: false,
    emailVerifiedAt: joined.toISOString(),
    createdAt: joined.toISOString(),
    updatedAt: joined.toISOString(),
  });
}

export interface Club {
  readonly id: string;
  readonly name: string;
  readonly owner: Person;
}

export function addClub(draft: Draft, { id, name, owner }: Club, created: Date): void {
  draft.set(`clubAccounts/${id}`, {
    id,
    name,
    slug: id,
    ownerUserId: owner.uid,
    status: 'active',
    active: true,
    joinRequestsEnabled: true,
    createdAt: created.toISOString(),
    createdByPlatformUserId: people.plataforma.uid,
    updatedAt: Timestamp.at(created),
  });
  addClubMember(draft, id, owner, 'club_owner', created);
}

export function addClubMember(draft: Draft, clubId: string, { uid }: Person, role: string, joined: Date): void {
  draft.set(`clubAccounts/${clubId}/members/${uid}`, {
    clubId,
    userId: uid,
    role,
    status: 'active',
    joinedAt: joined.toISOString(),
    updatedAt: Timestamp.at(joined),
  });
}
