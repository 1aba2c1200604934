import { failureText } from '../../core/connection/failure-text';
import { judgeFailure } from '../../core/connection/failure.rules';

/** Explanations of a refusal, worded for the current action. */
export interface RefusalTexts {
  readonly files: string;
  readonly records: string;
  readonly connection?: string;
  /** The text for an unknown failure. */
  readonly other: string;
}

/** Explains to the user why something was not stored. */
export function refusalText(failure: unknown, texts: RefusalTexts): string {
  const { kind, sentence } = judgeFailure(failure);
  const text = failureText(failure, texts.other);
  if (sentence) return text;
  if (kind === 'rights') return isAboutFiles(failure) ? texts.files : texts.records;
  return (kind === 'connection' && texts.connection) || text;
}

const isAboutFiles = (failure: unknown): boolean =>
  String((Object(failure) as { code?: unknown }).code).startsWith('storage/');
