import { idOf, type DocumentChange, type Draft } from '../documents/documents';
import { isFields, text, withField, type Fields } from '../documents/values';
import { kindOf } from './changes';

export const exitReasons = 'seasonExitReasons';

const addresses = ['email', 'normalizedEmail'];
const reasonIn = ({ seasonRosterExit: exit }: Fields): string => (isFields(exit) ? text(exit['reason']).trim() : '');

/**
 * Everybody in a league reads who plays there. Addresses stand on the cards, and why somebody has left is for admins:
 * older apps write both into the places.
 */
export function keepPlacesOpen(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changes) {
    if (kindOf(path) !== 'divisionMembers') continue;
    const reasonPath = `${exitReasons}/${idOf(path)}`;
    const isBack = isFields(before?.fields['seasonRosterExit']) && !isFields(after?.fields['seasonRosterExit']);
    if (isBack && draft.get(reasonPath)) draft.remove(reasonPath);
    if (!after || !(reasonIn(after.fields) || addresses.some((name) => after.fields[name]))) continue;
    const fields = draft.get(path)?.fields;
    if (!fields) continue;
    const { seasonRosterExit: exit, divisionId = '' } = fields;
    const reason = reasonIn(fields);
    if (reason) draft.set(reasonPath, { divisionId, reason });
    const open = addresses.reduce((rest, name) => withField(rest, [name], undefined), fields);
    draft.set(path, isFields(exit) ? withField(open, ['seasonRosterExit', 'reason'], undefined) : open);
  }
}
