/** Waits until `find` returns a value. */
export async function shown<T>(find: () => T | undefined | null): Promise<T> {
  await expect.poll(find).toBeTruthy();
  return find()!;
}

const nameOf = (element: Element): string | undefined =>
  (element.ariaLabel ?? element.closest('label')?.querySelector('.label')?.textContent ?? element.textContent)?.trim();

/** Clicks the enabled button named `name`, or else the first one whose name contains it. */
export async function press(place: ParentNode, name: string): Promise<void> {
  const buttons = () => [...place.querySelectorAll<HTMLButtonElement>('button:enabled')];
  const named = () =>
    buttons().find((button) => nameOf(button) === name) ?? buttons().find((button) => nameOf(button)?.includes(name));
  (await shown(named)).click();
}

export const fieldNamed = (place: ParentNode, name: string): HTMLInputElement | undefined =>
  [...place.querySelectorAll<HTMLInputElement>('input, textarea')].find((field) => nameOf(field) === name);

export async function typeInto(place: ParentNode, name: string, value: string): Promise<void> {
  const field = await shown(() => fieldNamed(place, name));
  field.value = value;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/** Waits for the open modal dialog. */
export const openDialog = (): Promise<Element> => shown(() => document.querySelector('dialog.app-dialog:modal'));
