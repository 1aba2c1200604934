/** The start of the message that fails a test. */
export const movedButton = 'The next row moved under the last tap';

/**
 * Runs in each page of the app. Reports a list of the dashboard in which the tapped row disappears and the same button of
 * another row takes its place: a second tap would hit the wrong row. `taskList` keeps rows in place.
 */
export function reportMovedButtons(message: string): void {
  let forget: (() => void) | undefined;
  const onTap = (tap: MouseEvent) => {
    const target = tap.target as Element;
    if (tap.detail === 0) return;
    forget?.();
    // After the answer to a question about the row, the finger is no longer there.
    if (target.closest('dialog')) return;
    const button = target.closest('app-section-host button');
    if (!button) return;
    const label = button.textContent.trim();
    const observer = new MutationObserver(() => {
      if (button.isConnected) return;
      const next = document.elementFromPoint(tap.clientX, tap.clientY)?.closest('app-section-host button');
      if (next?.textContent.trim() === label) console.error(`${message}: "${label}"`);
      forget?.();
    });
    observer.observe(document.body, { childList: true, subtree: true });
    forget = () => observer.disconnect();
  };
  addEventListener('click', onTap, { capture: true });
}
