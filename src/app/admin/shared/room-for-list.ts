import { recipientsIn } from '../pasted-list/pasted-list';

/**
 * Makes room for a pasted list on lines of its own, so that no name joins another one. The recipients of an email get a
 * line each, so that one of them can be corrected alone.
 */
export function makeRoomForList(event: ClipboardEvent, replacesAll = false): void {
  const field = event.target as HTMLTextAreaElement;
  const text = event.clipboardData?.getData('text') ?? '';
  const list = text.split('\n').flatMap(recipientsIn).join('\n');
  if (!list.trim().includes('\n')) return;
  if (replacesAll) field.select();
  else selectRoom(field);
  if (list === text) return;
  event.preventDefault();
  document.execCommand('insertText', false, list);
}

/** The list replaces selected lines, but not a single word, because a long press before "Paste" selects one. */
function selectRoom(field: HTMLTextAreaElement): void {
  const { value, selectionStart: start, selectionEnd: end } = field;
  const endOfLine = `${value}\n`.indexOf('\n', end);
  const isLineStart = (place: number) => `\n${value}`[place] === '\n';
  const areWholeLines = isLineStart(start) && (isLineStart(end) || end === endOfLine);
  // Setting `value` would clear the undo history.
  const breakLine = () => document.execCommand('insertText', false, '\n');
  if (!areWholeLines || /^\S+$/.test(value.slice(start, end))) {
    field.setSelectionRange(endOfLine, endOfLine);
    breakLine();
  } else if (end < endOfLine) {
    breakLine();
    field.setSelectionRange(start, start);
  }
}
