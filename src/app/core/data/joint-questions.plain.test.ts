import { CodedError } from '../connection/failure.rules';
import type { DocumentQuery, StoredDocument } from './document';
import { askedJointly } from './joint-questions';
import { matching } from './record-reader';

const stored: readonly StoredDocument[] = ['b-2', 'a-1', 'b-1', 'c-1'].map((id) => ({
  id,
  fields: { divisionId: id.slice(0, 1), number: 1 },
}));

/** A database that answers from `stored`, and refuses whatever asks for the division `closed`. */
function database() {
  const asked: DocumentQuery[] = [];
  const find = askedJointly(async (query) => {
    asked.push(query);
    const where = query.where ?? [];
    const wanted = where.map(([field, , value]) => [field, [value].flat()] as const);
    if (wanted.some(([, values]) => values.includes('closed'))) throw new CodedError('permission-denied');
    if (wanted.some(([, values]) => values.includes('away'))) throw new CodedError('unavailable');
    return stored.filter(({ fields }) => wanted.every(([field, values]) => values.includes(fields[field])));
  });
  const ofDivision = async (divisionId: string) =>
    (await find(matching('matches', { divisionId }))).map(({ id }) => id).join(' ');
  return { asked, find, ofDivision, valuesAsked: () => asked.map(({ where }) => where?.[0]?.[2]) };
}

it('puts what is asked in one moment as one question, and gives each the answer that it would get alone', async () => {
  const { ofDivision, valuesAsked } = database();
  const answers = Promise.all(['b', 'none', 'a', 'b', ''].map(ofDivision));
  expect(await answers).toEqual(['b-2 b-1', '', 'a-1', 'b-2 b-1', '']);
  expect(await ofDivision('c')).toBe('c-1');
  expect(valuesAsked()).toEqual([['', 'a', 'b', 'none'], 'c']);
});

it('answers the others when one is refused, and asks nobody again without a connection', async () => {
  const { ofDivision, valuesAsked } = database();
  const outcomes = await Promise.allSettled(['a', 'closed', 'b'].map(ofDivision));
  expect(outcomes).toMatchObject([
    { value: 'a-1' },
    { status: 'rejected', reason: { code: 'permission-denied' } },
    { value: 'b-2 b-1' },
  ]);
  expect(valuesAsked()).toEqual([['a', 'b', 'closed'], 'a', 'b', 'closed']);

  const away = await Promise.allSettled(['a', 'away'].map(ofDivision));
  expect(away).toMatchObject([{ reason: { code: 'unavailable' } }, { reason: { code: 'unavailable' } }]);
  expect(valuesAsked()).toHaveLength(5);
});

it('compares with thirty values at most', async () => {
  const { ofDivision, valuesAsked } = database();
  await Promise.all(Array.from({ length: 61 }, (_, number) => ofDivision(`d${number + 10}`)));
  expect(valuesAsked().map((values) => [values].flat().length)).toEqual([30, 30, 1]);
});

it('leaves alone what asks for more than one text in one field', async () => {
  const { asked, find } = database();
  const queries: DocumentQuery[] = [
    matching('matches', { divisionId: 'a', number: 1 }),
    matching('matches', { number: 1 }),
    matching('matches', { 'meta.by': 'ana' }),
    matching('matches', {}, ['__name__', '==', 'a']),
    matching('matches', {}, ['players', 'array-contains', 'ana']),
    { ...matching('matches', { divisionId: 'a' }), limit: 1 },
    { collection: 'matches' },
  ];
  await Promise.all([...queries, ...queries].map(find));
  expect(asked).toEqual([...queries, ...queries]);
});
