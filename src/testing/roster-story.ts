/** Where somebody stands, as little of it as tells one story from another. */
interface Standing {
  readonly place: string;
  readonly status: string;
  /** Who moved them last, and who took them out. */
  readonly by?: string;
  readonly leftBy?: string;
}

interface Played {
  readonly players: readonly string[];
  readonly hasStarted: boolean;
  readonly asksFor: readonly string[];
}

/** A small season, by the names of its players and matches. */
export interface Roster {
  readonly lockedBy?: string;
  /** Somebody confirms it and has found no match begun. */
  readonly wasOpen?: boolean;
  readonly people: Readonly<Record<string, Standing>>;
  readonly matches: Readonly<Record<string, Played>>;
}

/** What becomes of a roster, or the sentence with which the step is refused. */
export type Telling = (roster: Roster) => Roster | string;

/** What somebody was told: nothing when it worked, else the refusal. */
export type Told = undefined | string;
/** Nobody could say in time whether it worked. */
export const late = 'late';
/** Others were faster again and again: nothing has changed. */
export const overtaken = 'overtaken';

const all = <T>(records: Readonly<Record<string, T>>, change: (record: T) => T): Record<string, T> =>
  Object.fromEntries(Object.entries(records).map(([name, record]) => [name, change(record)]));
const put = (roster: Roster, people: Roster['people']): Roster => ({
  ...roster,
  people: { ...roster.people, ...people },
});
const hasBegun = ({ matches }: Roster): boolean => Object.values(matches).some(({ hasStarted }) => hasStarted);

/**
 * The first result may come in between this look and the confirmation that follows. The lock then rightly names who has
 * confirmed: the season had not begun for them.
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
    if (problems.length > 0) return `Completa todas as divisões antes de continuares: ${problems.join(' e ')}.`;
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
  const told = [
    lockedBy ?? '',
    ...Object.entries(people).map(([name, { place, status, by, leftBy }]) => [name, place, status, by, leftBy].join()),
    ...Object.entries(matches).map(([id, { players, hasStarted, asksFor }]) =>
      [id, players, hasStarted, asksFor].join(),
    ),
  ];
  return told.sort().join('\n');
};

/**
 * An order in which the steps, one after the other, would have told everybody what they were told and left the roster as it
 * is; undefined when there is none.
 */
export function storyOfRoster(
  begin: Roster,
  end: Roster,
  steps: Readonly<Record<string, readonly [tells: Telling, told: Told]>>,
): readonly string[] | undefined {
  const wanted = keyOf(end);
  const tell = (roster: Roster, left: readonly string[], story: readonly string[]): readonly string[] | undefined => {
    // What nobody heard of may never have happened.
    if (left.every((name) => steps[name]![1] === late) && keyOf(roster) === wanted) return story;
    for (const name of left) {
      const [tells, told] = steps[name]!;
      const next = tells(roster);
      const isTrue = typeof next === 'string' ? next === told : told === undefined || told === late;
      const others = left.filter((other) => other !== name);
      const found = isTrue && tell(typeof next === 'string' ? roster : next, others, [...story, name]);
      if (found) return found;
    }
    return undefined;
  };
  const heard = Object.keys(steps).filter((name) => steps[name]![1] !== overtaken);
  return tell(begin, heard, []);
}
