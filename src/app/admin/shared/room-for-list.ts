/**
 * Makes room for a pasted list on lines of its own, so that no name joins another one. The list replaces selected lines,
 * but not a single word, because a long press before "Paste" selects one.
 */
export function makeRoomForList({ clipboardData, target }: ClipboardEvent, replacesAll = false): void {
  const field = target as HTMLTextAreaElement;
  if (!clipboardData?.getData('text').trim().includes('\n')) return;
  if (replacesAll) return field.select();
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
