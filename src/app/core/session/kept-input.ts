import { computed, inject, Injectable, untracked, type Signal } from '@angular/core';

import { CurrentUserService } from './current-user.service';
import { removeUnusedFiles } from './kept-files';
import { keptRecords } from './kept-records';

/** Holds the input in a form. Undefined if there is none. */
export interface KeptInput<T> {
  (): T | undefined;
  set(value: T | undefined): void;
}

/**
 * What the user has typed and neither saved nor sent yet: long forms, messages and results. It survives a restart of the
 * app, but not a sign-out.
 */
@Injectable({ providedIn: 'root' })
export class KeptInputService {
  private readonly users = inject(CurrentUserService);
  private readonly userId = computed(() => this.users.currentUser()?.id ?? '');
  readonly typed = keptRecords<unknown>('tovalo-typed', this.userId);

  /** The input of the current user in the form of this name. Stored input is dropped unless it fits the form. */
  inputNamed(name: string, fits: (input: unknown) => boolean = () => true): KeptInput<unknown> {
    const { all, put } = this.typed;
    const owner = this.userId();
    const found = untracked(all).get(name);
    if (found !== undefined && !fits(found)) untracked(() => put(name, undefined));
    return Object.assign(() => all().get(name), {
      set: (value: unknown): void => {
        if (owner === untracked(this.userId)) put(name, value);
      },
    });
  }

  /** The names of the forms, messages and results with input of the current user. */
  names = (): readonly string[] => this.typed.ids();

  /** Deletes the input of the current user: all of it, or only what belongs to a record that has ended. */
  forget(recordId = ''): void {
    const all = new Set([...untracked(this.typed.all).keys(), ...this.typed.ids()]);
    const names = [...all].filter((name) => !recordId || name.split(' ').includes(recordId));
    for (const name of names) this.typed.put(name, undefined);
    if (names.length > 0) void removeUnusedFiles(untracked(this.userId), 0);
  }
}

/**
 * Keeps what the user types into a long form until it is saved or discarded, also if the phone ends the app. The name
 * contains the id of the record, between spaces. Another release may have stored the input, so `fits` checks it:
 *
 *     const kept = keptInput(() => `player-list ${leagueId()}`, (input) => typeof input === 'string');
 *     kept().set('Ana Reis');
 */
export function keptInput<T>(name: () => string, fits: (input: T) => boolean): Signal<KeptInput<T>> {
  const inputs = inject(KeptInputService);
  return computed(() => inputs.inputNamed(name(), (input) => untracked(() => fits(input as T))) as KeptInput<T>);
}

/** The typed messages or results, by the id of their channel or match. */
export function keptDrafts<T>(kind: 'message' | 'result') {
  const { typed } = inject(KeptInputService);
  const start = `${kind} `;
  const draftsIn = (all: ReadonlyMap<string, unknown>) =>
    [...all].flatMap(([name, input]) =>
      name.startsWith(start) ? [[name.slice(start.length), input as T] as const] : [],
    );
  return {
    all: computed((): ReadonlyMap<string, T> => new Map(draftsIn(typed.all())), {
      equal: (a, b) => a.size === b.size && [...a].every(([id, draft]) => b.get(id) === draft),
    }),
    put: (id: string, draft: T | undefined): boolean => typed.put(start + id, draft),
    show: (id: string, draft: T | undefined): void => typed.show(start + id, draft),
    forgetOnDevice: (id: string): void => typed.forgetOnDevice(start + id),
  };
}

/** Whether all fields are in `form`, too, with values of the same type. An empty field can have any type. */
export function fitsForm(input: unknown, form: object): boolean {
  const known: Readonly<Record<string, unknown>> = { ...form };
  return Object.entries(input ?? {}).every(([name, value]) => name in known && isAlike(value, known[name]));
}
const isAlike = (a: unknown, b: unknown): boolean =>
  a === null || b === null || a === undefined || b === undefined || Object(a).constructor === Object(b).constructor;
