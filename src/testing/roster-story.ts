import { inNumber } from '../app/core/language/plural.rules';

/** The place of a player, reduced to the fields that differ between orders of steps. */
interface Standing {
  readonly place: string;
  readonly status: string;
  /** The admin who last moved the player, and the one who removed them. */
  readonly by?: string;
  readonly leftBy?: string;
}

interface Played {
  readonly players: readonly string[];
  readonly hasStarted: boolean;
  readonly asksFor: readonly string[];
}

/** A small season. Players are keyed by name, matches by id. */
export interface Roster {
  readonly lockedBy?: string;
  /** Whether an admin who is confirming the roster has seen that no match has started. */
  readonly wasOpen?: boolean;
  readonly people: Readonly<Record<string, Standing>>;
  readonly matches: Readonly<Record<string, Played>>;
}

/** A step as a pure function. It returns the next roster, or the message with which the step is refused. */
export type Telling = (roster: Roster) => Roster | string;

/** What an admin saw after a step: undefined on success, otherwise the refusal. */
export type Told = undefined | string;
/** The request timed out, so the outcome is unknown. */
export const late = 'late';
/** The transaction lost every retry to other admins and changed nothing. */
export const overtaken = 'overtaken';

const all = <T>(records: Readonly<Record<string, T>>, change: (record: T) => T): Record<string, T> =>
  Object.fromEntries(Object.entries(records).map(([name, record]) => [name, change(record)]));
const put = (roster: Roster, people: Roster['people']): Roster => ({
  ...roster,
  people: { ...roster.people, ...people },
});
const hasBegun = ({ matches }: Roster): boolean => Object.values(matches).some(({ hasStarted }) => hasStarted);

/**
 * Checks that no match has started, before an admin confirms the roster. The first result may arrive between this check
 * and the confirmation. The lock then names that admin, which is correct: the season had not started at the check.
 */
export const looksForPlay: Telling = (roster) => ({ ...roster, wasOpen: !hasBegun(roster) });

export const confirms =
  (by: string): Telling =>
  (roster) => {
    if (roster.lockedBy) return roster;
    const playing = (division: string) =>
      Object.values(roster.people).filter(({ place, status }) => place === division && status === 'active').length;
    const free = ['Divisão 1', 'Divisão 2'].map((division) => 4 - playing(division));
    const count = (sign: number) => free.reduce((sum, places) => sum + Math.max(0, sign * places), 0);
    const problems = [
      count(1) > 0 && `${count(1)} vaga(s) por preencher`,
      count(-1) > 0 && `${count(-1)} jogador(es) acima do limite`,
    ].filter(Boolean);
    if (problems.length > 0)
      return inNumber(`Completa todas as divisões antes de continuares: ${problems.join(' e ')}.`);
    return { ...roster, lockedBy: hasBegun(roster) && !roster.wasOpen ? 'Sistema' : by };
  };

export const moves =
  (by: string, name: string, place: string): Telling =>
  (roster) => {
    const { lockedBy } = roster;
    if (lockedBy === 'Sistema' || (!lockedBy && hasBegun(roster))) {
      return 'Os plantéis desta época estão bloqueados: os jogos já começaram.';
    }
    if (lockedBy) {
      return `Os plantéis desta época estão bloqueados. Foram confirmados por ${lockedBy}: já não é possível mover jogadores.`;
    }
    return put(roster, { [name]: { place, status: 'active', by } });
  };

const leftSentence = (name: string, { leftBy }: Standing) => `Entretanto, ${leftBy} retirou ${name} do plantel.`;

export const withdraws =
  (by: string, name: string, status: string): Telling =>
  (roster) => {
    const leaving = roster.people[name]!;
    if (leaving.leftBy) return leftSentence(name, leaving);
    const matches = all(roster.matches, (match) =>
      match.players.includes(name) && !match.hasStarted
        ? { ...match, asksFor: [...match.asksFor, name].sort() }
        : match,
    );
    return put({ ...roster, matches }, { [name]: { ...leaving, status, by, leftBy: by } });
  };

export const replaces =
  (by: string, name: string, replacement: string): Telling =>
  (roster) => {
    const [leaving, arriving] = [roster.people[name]!, roster.people[replacement]!];
    if (leaving.leftBy) return leftSentence(name, leaving);
    if (arriving.place !== 'pool') {
      return `Entretanto, ${arriving.by} passou ${replacement} para ${arriving.place}.`;
    }
    const own = Object.values(roster.matches).filter(({ players }) => players.includes(name));
    if (own.some(({ hasStarted }) => hasStarted)) {
      return 'A substituição direta só é permitida enquanto o jogador não tiver participado em nenhum jogo.';
    }
    const matches = all(roster.matches, (match) => ({
      ...match,
      players: match.players.map((player) => (player === name ? replacement : player)),
    }));
    return put(
      { ...roster, matches },
      {
        [name]: { place: 'pool', status: 'substitute', by, leftBy: by },
        [replacement]: { place: leaving.place, status: 'active', by },
      },
    );
  };

export const changesMatch =
  (id: string, change: (match: Played) => Partial<Played>): Telling =>
  (roster) => ({
    ...roster,
    matches: { ...roster.matches, [id]: { ...roster.matches[id]!, ...change(roster.matches[id]!) } },
  });

const keyOf = ({ lockedBy, people, matches }: Roster): string => {
  const parts = [
    lockedBy ?? '',
    ...Object.entries(people).map(([name, { place, status, by, leftBy }]) => [name, place, status, by, leftBy].join()),
    ...Object.entries(matches).map(([id, { players, hasStarted, asksFor }]) =>
      [id, players, hasStarted, asksFor].join(),
    ),
  ];
  return parts.sort().join('\n');
};

/**
 * Checks that the concurrent steps are linearizable: returns a sequential order that produces the same messages and the
 * same final roster, or undefined if there is none.
 */
export function storyOfRoster(
  begin: Roster,
  end: Roster,
  steps: Readonly<Record<string, readonly [apply: Telling, outcome: Told]>>,
): readonly string[] | undefined {
  const wanted = keyOf(end);
  const search = (roster: Roster, left: readonly string[], story: readonly string[]): readonly string[] | undefined => {
    // A step that timed out may not have happened.
    if (left.every((name) => steps[name]![1] === late) && keyOf(roster) === wanted) return story;
    for (const name of left) {
      const [apply, outcome] = steps[name]!;
      const next = apply(roster);
      const isPossible = typeof next === 'string' ? next === outcome : outcome === undefined || outcome === late;
      const others = left.filter((other) => other !== name);
      const found = isPossible && search(typeof next === 'string' ? roster : next, others, [...story, name]);
      if (found) return found;
    }
    return undefined;
  };
  const certain = Object.keys(steps).filter((name) => steps[name]![1] !== overtaken);
  return search(begin, certain, []);
}
