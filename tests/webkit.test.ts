import { password } from './club';
import { expect, test, type Iphone } from './iphone';
import { coming, division, matchPath, played, season } from './match-page';
import { typedPoints } from './typed-points';

test('signs in', async ({ iphone }) => {
  await iphone.open('/');
  await iphone.tap('input[type=email]');
  await iphone.type('ana@clube.test');
  await iphone.tap('input[type=password]');
  await iphone.type(password);
  await iphone.tap('button[type=submit]');
  await iphone.expectText('Próximos jogos');
});

test('sends a typed result', async ({ club, iphone }) => {
  await iphone.open(matchPath(played), 'ana');
  await iphone.tap('button', 'Ações');
  await iphone.tap('[role=menuitem]', 'Submeter resultado');
  const games = { 'Set 1 · Ana': '6', 'Set 1 · Bruno': '4', 'Set 2 · Ana': '6', 'Set 2 · Bruno': '3' };
  for (const [field, typed] of Object.entries(games)) {
    await iphone.tap('input', field);
    await iphone.type(typed);
  }
  const shown = () => [...document.querySelectorAll<HTMLInputElement>('dialog[open] input')].map(({ value }) => value);
  expect(await iphone.evaluate(shown)).toEqual(['6', '4', '6', '3', '', '']);
  await iphone.tap('dialog button', 'Submeter resultado');
  await iphone.expectText('Submetido');
  expect((await club.document(`matches/${played}`))['score']).toEqual([
    { teamA: 6, teamB: 4 },
    { teamA: 6, teamB: 3 },
  ]);
});

test('writes in a chat and shows the answer of another player', async ({ iphone, visitAs }) => {
  const path = '/app/chats';
  await iphone.open(path, 'ana');
  await iphone.tap('app-channel-list button', 'Divisão 1');
  await iphone.tap('textarea');
  await iphone.type('Levo bolas novas');
  await iphone.tap('button', 'Enviar');
  const bruno = await visitAs('bruno', { path });
  await bruno.locator('app-channel-list').getByRole('button', { name: 'Divisão 1' }).click();
  await expect(bruno.getByRole('log')).toContainText('Levo bolas novas');
  await bruno.getByRole('textbox', { name: 'Escreve mensagem' }).fill('Boa, obrigado');
  await bruno.keyboard.press('Enter');
  await iphone.expectText('Boa, obrigado');
});

test('keeps a chosen file when the phone ends the app', async ({ iphone }) => {
  const path = `/app/chats?channelId=liga-de-verao__division__${division}`;
  await iphone.open(path, 'ana');
  await iphone.tap('button', 'Adicionar anexo');
  await iphone.evaluate(() => {
    const chosen = new DataTransfer();
    chosen.items.add(new File(['Regras'], 'regras.pdf', { type: 'application/pdf' }));
    const input = [...document.querySelectorAll<HTMLInputElement>('input[type=file]')].at(-1)!;
    input.files = chosen.files;
    input.dispatchEvent(new Event('change', { bubbles: true }));
  });
  await iphone.expectText('Anexo pronto para enviar');
  // The app stores the file in the background.
  await new Promise((resolve) => setTimeout(resolve, 2000));
  await iphone.open(path, 'ana');
  await iphone.expectText('Anexo pronto para enviar');
});

test('lets an admin confirm a result', async ({ club, iphone }) => {
  const division = `${season}-division-2`;
  const match = `${division}-round-2-match-1`;
  await iphone.open(`/app/league/division/${division}/match/${match}`, 'rita');
  await iphone.tap('button', 'Ações');
  await iphone.tap('[role=menuitem]', 'Validar resultado');
  await iphone.tap('dialog button', 'Validar');
  await expect.poll(async () => (await club.document(`matches/${match}`))['status']).toBe('final');
});

test('keeps a dialog in place, and its date field in shape', async ({ iphone }) => {
  await iphone.open(matchPath(coming), 'rita');
  await iphone.tap('button', 'Ações');
  await iphone.tap('[role=menuitem]', 'Alterar data');
  await iphone.expectText('Nota manual');
  const scrollSideways = () =>
    [...document.querySelectorAll('dialog[open] *')]
      .filter((box) => box.scrollWidth > box.clientWidth && /auto|scroll/.test(getComputedStyle(box).overflowX))
      .map(({ className }) => className);
  expect(await iphone.evaluate(scrollSideways)).toEqual([]);
  // An iPhone changes the size of a date field that has an appearance. WebKit on other systems doesn't.
  const appearance = () => getComputedStyle(document.querySelector('input[type=date]')!).appearance;
  expect(await iphone.evaluate(appearance)).toBe('none');
});

test('lists the leagues to switch to right below the heading', async ({ iphone }) => {
  await iphone.open('/app/home', 'ana');
  await iphone.tap('app-league-topbar button', 'Liga de Verão');
  await iphone.expectText('Liga Noturna');
  const height = () => document.querySelector('#league-picker-title')!.clientHeight;
  expect(await iphone.evaluate(height)).toBeLessThan(40);
});

async function openRules(iphone: Iphone): Promise<void> {
  await iphone.open('/app/admin', 'olga');
  await iphone.expectText('Liga de Verão');
  await iphone.evaluate(() => {
    const sections = [...document.querySelectorAll<HTMLElement>('app-admin-navigation li button')];
    sections.find(({ innerText }) => /Regras|Rules/.test(innerText))!.click();
  });
}

for (const language of ['pt-PT', 'en-GB']) {
  test(`stores points with a decimal comma or point in ${language}`, async ({ club, iphone }) => {
    await club.write('users/olga', { ...(await club.document('users/olga')), language });
    await openRules(iphone);
    await iphone.expectText(language === 'pt-PT' ? 'Pontos por set' : 'Points per set');
    const points = 'app-rule-field:nth-of-type(5) input';
    const found: (readonly [string, number | undefined])[] = [];
    for (const [keys, stored] of typedPoints) {
      await iphone.evaluate((field) => document.querySelector(field)?.scrollIntoView({ block: 'center' }), points);
      // Every other time, a second tap hits the selected number.
      for (let taps = 0; taps <= found.length % 2; taps++) await iphone.tap(points);
      for (const key of keys) await iphone.type(key === '<' ? '\uE003' : key);
      await iphone.tap('.card-foot .button:not(.quiet)');
      if (stored !== found.at(-1)?.[1]) {
        await iphone.tap('dialog[open] .app-dialog-foot .button:not(.quiet)');
        const hasSaved = () =>
          document.querySelector('app-feedback-lines .good') && !document.querySelector('dialog[open]');
        await expect.poll(() => iphone.evaluate(hasSaved)).toBe(true);
      }
      const { nextSeasonStructureSettings: rules } = await club.document('leagues/liga-de-verao');
      const { pointsPerSet } = (rules ?? {}) as { readonly pointsPerSet?: number };
      found.push([keys, pointsPerSet]);
    }
    expect(found).toEqual(typedPoints);
  });
}

test('makes a floating message as high as its text', async ({ iphone }) => {
  await iphone.open('/auth/login');
  await iphone.expectText('Entrar');
  const height = () => {
    const lines = document.querySelector<HTMLElement>('.outcomes')!;
    lines.innerHTML = '<p class="notice bad">O email ou a palavra-passe não está certo.</p>';
    lines.popover = 'manual';
    lines.classList.add('afloat');
    lines.showPopover();
    return lines.offsetHeight;
  };
  expect(await iphone.evaluate(height)).toBeLessThan(100);
});

test.describe('in a club without a league', () => {
  test.use({ seed: 'vazio' });

  test('types over a suggested number, and pastes players below the admin', async ({ iphone }) => {
    await iphone.open('/app/admin', 'olga');
    await iphone.tap('button', 'Criar Liga');
    await iphone.tap('dialog button', 'Continuar');
    await iphone.tap('dialog input:not([readonly])');
    await iphone.type('Liga da Foz');
    await iphone.tap('dialog button', 'Continuar');
    await iphone.tap('#setup-divisionsCount');
    await iphone.type('2');
    expect(await iphone.evaluate(() => document.querySelector<HTMLInputElement>('#setup-divisionsCount')!.value)).toBe(
      '2',
    );
    await iphone.tap('dialog button', 'Continuar');
    await iphone.tap('dialog button', 'Continuar');
    await iphone.tap('dialog textarea');
    await iphone.evaluate(() => document.execCommand('insertText', false, 'Ana Reis\nRui Mar'));
    await iphone.expectText('3 válidas');
  });
});
