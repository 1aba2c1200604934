import { groupedBy, inParts } from '../tools/lists';
import { documentId, type DocumentQuery, type StoredDocument } from './document';
import { mostFieldValues } from './record-reader';

type Answer = readonly StoredDocument[];
type Find = (query: DocumentQuery) => Promise<Answer>;

interface Question {
  readonly value: string;
  readonly settle: (answer: Promise<Answer>) => void;
}

/**
 * However little a query finds, it costs the device some tens of milliseconds. Questions that differ in one value alone,
 * as those for each division of a season, go to the database as one when they are asked in the same moment. Each still
 * gets its own answer.
 */
export function askedJointly(find: Find): Find {
  const waiting = new Map<string, Question[]>();

  function ask(wanted: DocumentQuery, field: string, questions: readonly Question[]): void {
    const askFor = (value: string) => find({ ...wanted, where: [[field, '==', value]] });
    const ofValue = groupedBy(questions, ({ value }) => value);
    // In one order, whoever asks first: the device then knows the question of the last time again.
    for (const values of inParts([...ofValue.keys()].sort(), mostFieldValues)) {
      const joint = values.length > 1 ? find({ ...wanted, where: [[field, 'in', values]] }) : undefined;
      for (const value of values) {
        const answer = joint
          ? joint.then(
              (found) => found.filter(({ fields }) => fields[field] === value),
              // One value that is closed to the user closes them all.
              (error) => (error.code === 'permission-denied' ? askFor(value) : Promise.reject(error)),
            )
          : askFor(value);
        for (const { settle } of ofValue.get(value) ?? []) settle(answer);
      }
    }
  }

  return (query) => {
    const [field, value] = onlyValueOf(query) ?? [];
    if (field === undefined || value === undefined) return find(query);
    const key = `${query.collection} ${field} ${query.uncached ?? ''}`;
    return new Promise((settle) => {
      const questions = waiting.get(key) ?? [];
      questions.push({ value, settle });
      if (waiting.has(key)) return;
      waiting.set(key, questions);
      void Promise.resolve().then(() => {
        waiting.delete(key);
        ask(query, field, questions);
      });
    });
  };
}

/** Field and text of a question for everything that has this text in this field. */
function onlyValueOf({
  collection: _,
  uncached: __,
  where = [],
  ...more
}: DocumentQuery): readonly [string, string] | undefined {
  const [filter, ...others] = where;
  if (!filter || others.length > 0 || Object.keys(more).length > 0) return undefined;
  const [field, operator, value] = filter;
  const isPlain = operator === '==' && field !== documentId && !field.includes('.');
  return isPlain && typeof value === 'string' ? [field, value] : undefined;
}
