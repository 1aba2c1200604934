import { failureText } from '../../core/connection/failure-text';
import { judgeFailure } from '../../core/connection/failure.rules';

/** What the user was about to do says what a refusal means. */
export interface RefusalTexts {
  readonly files: string;
  readonly records: string;
  readonly connection?: string;
  /** For a failure of which nothing else is known. */
  readonly other: string;
}

/** Says in the user's terms why something was not stored. */
export function refusalText(failure: unknown, texts: RefusalTexts): string {
  const { kind, sentence } = judgeFailure(failure);
  const told = failureText(failure, texts.other);
  if (sentence) return told;
  if (kind === 'rights') return isAboutFiles(failure) ? texts.files : texts.records;
  return (kind === 'connection' && texts.connection) || told;
}

const isAboutFiles = (failure: unknown): boolean =>
  String((Object(failure) as { code?: unknown }).code).startsWith('storage/');
