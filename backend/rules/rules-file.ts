import { readFileSync } from 'node:fs';

import type { Caller } from '../accounts/account-world';
import type { StoredDocument } from '../documents/documents';
import { parseRules } from './language/parse';
import type { Block } from './language/syntax';
import type { RuleMap } from './language/rule-values';

export const readRules = (name: string): Block => parseRules(rulesText(name));

export const rulesText = (name: string): string => readFileSync(new URL(`../../${name}`, import.meta.url), 'utf8');

/** The value of `request.auth`. */
export const authOf = (caller: Caller | undefined): RuleMap | null =>
  caller
    ? {
        uid: caller.uid,
        token: { ...caller.claims, email: caller.email, email_verified: caller.emailVerified },
      }
    : null;

export const resourceOf = (document: StoredDocument | undefined): RuleMap | null =>
  document ? { data: document.fields, id: document.id } : null;
