import { expect, signIn, test } from './club';

for (const refusal of ['each call', 'the storage itself']) {
  test(`signs in and sends a message while the browser refuses ${refusal}`, async ({ club, visit }) => {
    const page = await visit();
    await page.addInitScript((isItself) => {
      const refuse = () => {
        throw new DOMException('The browser blocks site data.', 'SecurityError');
      };
      for (const name of ['localStorage', 'sessionStorage', 'indexedDB']) {
        if (isItself) Object.defineProperty(globalThis, name, { get: refuse, configurable: true });
      }
      for (const name of ['getItem', 'setItem', 'removeItem', 'key', 'clear'] as const)
        Storage.prototype[name] = refuse;
      for (const name of ['open', 'databases', 'deleteDatabase'] as const) IDBFactory.prototype[name] = refuse;
      LockManager.prototype.request = async () => refuse();
    }, refusal !== 'each call');
    await page.goto('/auth/login');
    await signIn(page, 'ana@clube.test');
    await page.waitForURL('**/app/home');
    await page.locator('ion-tab-button[tab=chats]').click();
    await page
      .locator('app-channel-list')
      .getByRole('button', { name: /Divisão 1/ })
      .click();
    const field = page.getByRole('textbox', { name: 'Escreve mensagem' });
    await field.fill('Sem armazenamento');
    await field.press('Enter');
    const texts = async () => (await club.collection('messages')).map(({ data }) => data['text']);
    await expect.poll(texts).toContain('Sem armazenamento');
  });
}
