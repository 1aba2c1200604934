import { computed, inject, Injectable, signal, untracked, type Signal } from '@angular/core';

import { waitingFiles } from '../files/waiting-files';
import { unsentInput } from '../tools/unsent-input';
import { CurrentUserService } from './current-user.service';

/** Holds the input in a form. Undefined if there is none. */
export interface InputPlace<T> {
  (): T | undefined;
  set(value: T | undefined): void;
}

type Forms = Readonly<Record<string, unknown>>;

const stored = unsentInput<Forms>('tovalo-forms', {});

/** What the user has typed into long forms and not saved yet. It survives a restart of the app, but not a sign-out. */
@Injectable({ providedIn: 'root' })
export class KeptInputService {
  private readonly users = inject(CurrentUserService);
  private readonly userId = computed(() => this.users.currentUser()?.id);
  /** The forms of this run, so that they also work without storage. */
  private readonly places = new Map<string, InputPlace<unknown>>();

  /** The input of the current user in the form of this name. Stored input is dropped unless it fits the form. */
  placeOf(name: string, fits: (input: unknown) => boolean = () => true): InputPlace<unknown> {
    const userId = this.userId();
    const key = `${userId} ${name}`;
    const known = this.places.get(key);
    if (known) return known;
    const found = stored.of(userId)[name];
    const isUsable = found === undefined || fits(found);
    if (userId && !isUsable) store(userId, name, undefined);
    const input = signal(isUsable ? found : undefined);
    const place = Object.assign(() => input(), {
      set(value: unknown): void {
        input.set(value);
        if (userId) store(userId, name, value);
      },
    });
    this.places.set(key, place);
    return place;
  }

  has = (): boolean => Object.keys(stored.of(untracked(this.userId))).length > 0;

  /** Deletes the input of the current user: all of it, or only what belongs to a deleted record. */
  forget(recordId = ''): void {
    const userId = untracked(this.userId);
    const start = `${userId} `;
    const names = [...this.places.keys()].flatMap((key) => (key.startsWith(start) ? [key.slice(start.length)] : []));
    for (const name of new Set([...names, ...Object.keys(stored.of(userId))]))
      if (!recordId || name.split(' ').includes(recordId)) untracked(() => this.placeOf(name)).set(undefined);
    void this.removeUnusedFiles();
  }

  readFile = (id: string): Promise<File | undefined> => waitingFiles.read(ownerOfFiles(untracked(this.userId)), id);
  writeFile = (id: string, file: File): Promise<unknown> =>
    waitingFiles.write(ownerOfFiles(untracked(this.userId)), id, file);

  async removeUnusedFiles(): Promise<void> {
    const userId = untracked(this.userId);
    const owner = ownerOfFiles(userId);
    const ids = await waitingFiles.idsOf(owner);
    const input = JSON.stringify(stored.of(userId));
    for (const id of ids) if (!input.includes(id)) await waitingFiles.remove(owner, id);
  }
}

/** The chat deletes all files of a user that it doesn't know, so those of forms have an owner of their own. */
const ownerOfFiles = (userId = ''): string => `${userId} forms`;

/** Stores only this form: another tab may have changed the others. */
function store(userId: string, name: string, value: unknown): void {
  const { [name]: _, ...others } = stored.of(userId);
  const next = value === undefined ? others : { ...others, [name]: value };
  stored.write(userId, Object.keys(next).length > 0 ? next : undefined);
}

/**
 * Keeps what the user types into a long form until it is saved or discarded, also if the phone ends the app. The name
 * contains the id of the record, between spaces. Another release may have stored the input, so `fits` checks it:
 *
 *     const kept = keptInput(() => `player-list ${leagueId()}`, (input) => typeof input === 'string');
 *     kept().set('Ana Reis');
 */
export function keptInput<T>(name: () => string, fits: (input: T) => boolean): Signal<InputPlace<T>> {
  const inputs = inject(KeptInputService);
  return computed(() => inputs.placeOf(name(), (input) => untracked(() => fits(input as T))) as InputPlace<T>);
}

/** Whether all fields are in `form`, too, with values of the same type. An empty field can have any type. */
export function fitsForm(input: unknown, form: object): boolean {
  const known: Readonly<Record<string, unknown>> = { ...form };
  return Object.entries(input ?? {}).every(([name, value]) => name in known && isAlike(value, known[name]));
}
const isAlike = (a: unknown, b: unknown): boolean =>
  a === null || b === null || a === undefined || b === undefined || Object(a).constructor === Object(b).constructor;
