import type { Locator, Page } from '@playwright/test';

import { chooseFrom, enterLeague, expect as expectSoon, finishLeague, signIn, test, type Club } from './club';
import { choose, submit, typeSets } from './match-page';

test.use({ seed: 'limpo', actionTimeout: 45_000 });
const expect = expectSoon.configure({ timeout: 45_000 });

const secret = 'Padel2026!';
const dialog = (page: Page): Locator => page.locator('dialog.app-dialog:visible');
const alert = (page: Page): Locator => page.getByRole('alertdialog');
const toast = (page: Page): Locator => page.locator('app-action-toast');

/** Two full divisions and a substitute, as copied from a spreadsheet. */
const players = [
  ['Nome', 'Nickname', 'Email', 'Estado', 'Divisão'],
  ...['Ana Reis', 'Ben Hill', 'Diego Ruiz', 'Teresa Lobo'].map((name) => [name, '-', mailOf(name), 'na liga', '1']),
  ...['Eva Couto', 'Filipe Mota', 'Gil Nunes', 'Lara Sá'].map((name) => [name, '-', mailOf(name), 'na liga', '2']),
  ['Zita Vale', '-', '', 'suplente', ''],
]
  .map((cells) => cells.join('\t'))
  .join('\r\n');

function mailOf(name: string): string {
  return `${name.split(' ')[0]?.toLowerCase()}@foz.test`;
}

/** On a phone, the dashboard's menu is a dialog. */
async function openSection(page: Page, name: string): Promise<void> {
  await page.getByRole('tab', { name: /^Admin\b/ }).click();
  await page.getByRole('button', { name: /Navegação|Navigation/ }).click();
  await page.locator('app-admin-navigation').getByRole('button', { name }).click();
}

async function openHome(page: Page): Promise<void> {
  await page.goto('/app/home');
  await expect(page.getByText('Liga da Foz').first()).toBeVisible();
}

async function signUp(page: Page, name: string, nameLabel: string, button: string): Promise<void> {
  await page.getByLabel(nameLabel, { exact: true }).fill(name);
  await page.locator('input[type=password]').first().fill(secret);
  await page.locator('input[type=password]').last().fill(secret);
  await page.getByRole('button', { name: button }).last().click();
  await page.waitForURL('**/auth/verify-email**');
}

/** Opens the latest mailed link in a new tab, as a mail app does. */
async function openMail(page: Page, club: Club, name: string): Promise<Page> {
  const opened = await page.context().newPage();
  await opened.goto(await club.mailedPath(mailOf(name)));
  return opened;
}

/** Opens the match from home and submits a result in which the team of `winner` wins. */
async function submitResult(page: Page, round: number, winner: string): Promise<void> {
  await openHome(page);
  await page.getByRole('button', { name: new RegExp(`Jornada ${round}\\b`) }).click();
  await dialog(page).getByRole('link', { name: 'Ver jogo' }).click();
  const firstTeam = await page.getByText(/^Equipa A: /).textContent();
  const sets = firstTeam?.includes(winner) ? ['6-3', '6-4'] : ['3-6', '4-6'];
  await choose(page, 'Submeter resultado');
  await typeSets(page, ...sets);
  await submit(page);
  const submitted = page.getByText('Resultado submetido. Aguarda confirmação do admin.');
  const isOfThisMatch = page.getByRole('button', { name: 'Sim, é deste jogo' });
  // The app asks only if the match is in the future. On some weekdays the first round is today.
  await expect(submitted.or(isOfThisMatch)).toBeVisible();
  if (await isOfThisMatch.isVisible()) await isOfThisMatch.click();
  await expect(submitted).toBeVisible();
}

/** Answers the question about a result that none of the other players has accepted. */
const validate = (page: Page) => alert(page).getByRole('button', { name: 'Validate and finalize' }).click();

/** Confirms the rosters, then generates the calendar in the dialog that follows. */
async function beginSeason(
  page: Page,
  words: Readonly<Record<'confirm' | 'agree' | 'start' | 'begun', string>>,
): Promise<void> {
  await page.getByRole('button', { name: words.confirm }).click();
  await alert(page).getByRole('button', { name: words.agree }).click();
  await dialog(page).getByRole('button', { name: words.start }).click();
  await expect(toast(page)).toContainText(words.begun);
}

test('takes a new club through its first season and into the second', async ({ club, visit }) => {
  test.setTimeout(900_000);
  await club.delayRows();

  const teresa =
    await test.step('a platform admin creates the club, and its owner sets a password by the mailed link', async () => {
      const platform = await visit('/platform/login', { width: 1280 });
      await signIn(platform, 'plataforma@clube.test');
      await platform.getByRole('button', { name: '+ Criar clube' }).click();
      await platform.getByLabel('Nome do clube').fill('Padel da Foz');
      await platform.getByLabel('Nome', { exact: true }).fill('Teresa Lobo');
      await platform.getByLabel('Email').fill(mailOf('Teresa'));
      await platform.getByRole('button', { name: 'Criar clube', exact: true }).click();
      await expect(platform.getByText('Clube criado e convite enviado ao Club Owner.')).toBeVisible();
      await platform.close();

      const owner = await visit(await club.mailedPath(mailOf('Teresa')));
      await owner.locator('input[type=password]').first().fill(secret);
      await owner.locator('input[type=password]').last().fill(secret);
      await owner.getByRole('button', { name: 'Guardar password' }).click();
      await owner.getByRole('button', { name: 'Entrar na Tovalo' }).click();
      await signIn(owner, mailOf('Teresa'), secret);
      await expect(owner.getByRole('heading', { name: 'Bem-vindo ao jogo!' })).toBeVisible();
      return owner;
    });

  await test.step('the owner creates the first league', async () => {
    const wizard = await enterLeague(teresa, 'Liga da Foz', players, {
      'Número de divisões': '2',
      'Jogadores por divisão': '4',
      'Jornadas por época': '3',
      Promovidos: '1',
      Despromovidos: '1',
    });
    await expect(wizard.getByText('9 válidas')).toBeVisible();
    await expect(wizard.getByText('0 com aviso')).toBeVisible();
    await finishLeague(wizard);
    await expect(teresa.locator('app-league-row')).toContainText('2 de 4 passos concluídos');
  });

  const codeOfDiego = await test.step('the owner invites players by mail and by code', async () => {
    await openSection(teresa, 'Jogadores & Divisões');
    await teresa.getByRole('tab', { name: 'Contas & Convites' }).click();
    const invited = ['Ana Reis', 'Ben Hill', 'Diego Ruiz', 'Eva Couto'];
    // The list ignores taps for a moment while rows move, and the owner's own row has just changed.
    for (const name of invited) {
      const choice = teresa.getByLabel(`Selecionar ${name} para convite`);
      await expect(() => choice.check({ timeout: 5000 })).toPass();
    }
    await teresa.getByRole('button', { name: 'Gerar convites selecionados (4)' }).click();
    await expect(toast(teresa)).toContainText('4 convites processados · 4 criados · 0 reutilizados.');
    const row = (name: string) => teresa.locator('app-accounts-tab li', { hasText: name });
    for (const name of ['Ana Reis', 'Ben Hill', 'Eva Couto']) {
      await row(name).getByRole('button', { name: 'Enviar email' }).click();
      await expect(toast(teresa)).toContainText(`Email de convite enviado para ${mailOf(name)}.`);
    }
    return /TVO-\w{5}/.exec((await row('Diego Ruiz').textContent()) ?? '')?.[0] ?? '';
  });

  const [ana, ben, diego, eva] = await test.step('the players sign up in three languages', () =>
    Promise.all([byMail('Ana Reis'), byMailInEnglish('Ben Hill'), byCodeInSpanish('Diego Ruiz'), byMail('Eva Couto')]));

  async function byMail(name: string): Promise<Page> {
    const page = await visit(await club.mailedPath(mailOf(name)));
    await page.getByRole('link', { name: 'Continuar no browser' }).click();
    await signUp(page, name, 'Nome', 'Criar conta');
    const mail = await openMail(page, club, name);
    await expect(mail.getByText('Email verificado')).toBeVisible();
    await mail.close();
    // The first tab continues by itself when it is visible again, or by its button.
    const goOn = page.getByRole('button', { name: 'Já confirmei o email' });
    await Promise.race([page.waitForURL('**/app/home'), goOn.click().catch(() => undefined)]);
    await page.waitForURL('**/app/home');
    return page;
  }

  async function byMailInEnglish(name: string): Promise<Page> {
    const page = await visit(await club.mailedPath(mailOf(name)), { language: 'en-GB' });
    await page.getByRole('link', { name: 'Continue in browser' }).click();
    await signUp(page, name, 'Name', 'Create account');
    // Continue in the tab that the mail opened: it must know the invite.
    const mail = await openMail(page, club, name);
    await page.close();
    await mail.getByRole('button', { name: 'Sign in to Tovalo' }).click();
    await mail.waitForURL('**/app/home');
    return mail;
  }

  async function byCodeInSpanish(name: string): Promise<Page> {
    const page = await visit('/auth/login', { language: 'es-ES' });
    await page.getByLabel('Tengo un código de invitación').fill(codeOfDiego.toLowerCase().replace('-', ' '));
    await page.getByRole('button', { name: 'Usar' }).click();
    await expect(page.getByText('Invitación para Diego: Padel da Foz, Liga da Foz.')).toBeVisible();
    await page.getByRole('button', { name: 'Crear cuenta' }).first().click();
    await page.getByLabel('Email').fill(mailOf(name));
    await signUp(page, name, 'Nombre', 'Crear cuenta');
    const mail = await openMail(page, club, name);
    await page.close();
    await mail.getByRole('button', { name: 'Entrar en Tovalo' }).click();
    await mail.waitForURL('**/app/home');
    return mail;
  }

  await test.step('the owner makes Ben an admin and starts the season', async () => {
    await openSection(teresa, 'Roles & Permissões');
    await teresa.getByRole('button', { name: 'Promover a Administrador da Liga' }).click();
    await dialog(teresa).getByRole('radio', { name: 'Ben Hill' }).check();
    await dialog(teresa).getByRole('button', { name: 'Promover' }).click();
    await expect(teresa.locator('app-admin-roles-section')).toContainText('Ben Hill');
    await openSection(teresa, 'Jogadores & Divisões');
    await teresa.getByRole('button', { name: /^Divisões/ }).click();
    await beginSeason(teresa, {
      confirm: 'Confirmar plantéis e continuar',
      agree: 'Confirmar e continuar',
      start: 'Gerar calendário e iniciar época',
      begun: '6 jogos e canais das divisões criados.',
    });
  });

  await test.step('a substitute replaces a player who leaves before the first match', async () => {
    await ben.reload();
    await openSection(ben, 'Players & Divisions');
    await ben.getByRole('button', { name: /^Divisions/ }).click();
    await chooseFrom(ben.getByLabel('Move: Filipe Mota'), 'Move outside league');
    await dialog(ben).getByRole('combobox').selectOption('Zita Vale');
    await dialog(ben).getByRole('button', { name: 'Confirm exit' }).click();
    await expect(toast(ben)).toContainText('Zita Vale');
  });

  await test.step('the players submit their results, and the admin validates them', async () => {
    for (const round of [1, 2, 3]) {
      await Promise.all([submitResult(ana, round, 'Ana Reis'), submitResult(eva, round, 'Eva Couto')]);
      if (round === 1) {
        await openHome(diego);
        await diego.getByRole('link', { name: /Ana Reis/ }).click();
        await diego.getByRole('button', { name: 'Aceptar resultado' }).click();
        await expect(diego.getByText('Resultado aceptado.')).toBeVisible();
      }
      await openSection(ben, 'Matches');
      for (const winner of ['Ana', 'Eva']) {
        const result = ben.locator('app-result-card', { hasText: winner });
        const confirm = result.getByRole('button', { name: /^Confirm/ });
        await confirm.click();
        // Only the first result of Ana was accepted by another player.
        if (round > 1 || winner === 'Eva') await validate(ben);
        await expect(confirm).toBeHidden();
      }
    }
  });

  await test.step('the admin adds a coach, and a player joins a class', async () => {
    await openSection(ben, 'Coaches');
    const section = ben.locator('app-admin-training-section');
    await section.getByRole('button', { name: 'Add coach' }).click();
    await dialog(ben).getByLabel('Name').fill('Marta Sol');
    await dialog(ben).getByLabel('Description').fill('Tactics and net play.');
    await dialog(ben).getByRole('button', { name: 'Save coach' }).click();
    await expect(section.getByText('Coach saved successfully.')).toBeVisible();
    await section.getByRole('tab', { name: /^Classes/ }).click();
    await section.getByRole('button', { name: 'Create classes automatically' }).click();
    await dialog(ben).getByRole('button', { name: 'Create classes' }).click();
    await expect(section.getByText('3 classes created automatically.')).toBeVisible();

    await openHome(diego);
    await diego.getByText('Entrenamientos').click();
    await diego.getByRole('button', { name: /^Lunes/ }).click();
    await diego.getByRole('button', { name: /^18:00/ }).click();
    await diego.getByRole('button', { name: 'Solicitar plaza' }).click();
    await expect(diego.getByText('Solicitud enviada.')).toBeVisible();
    await section.getByRole('tab', { name: 'Requests 1' }).click();
    await section.getByRole('button', { name: 'Accept' }).click();
    await alert(ben).getByRole('button', { name: 'Confirm' }).click();
    await expect(section.getByText('Request accepted.')).toBeVisible();
    await expect(diego.locator('app-my-classes')).toContainText('Inscrito');
  });

  await test.step('the owner closes the season, with a promotion and a relegation', async () => {
    // The owner's dashboard has been open since the start of the season.
    await openSection(teresa, 'Configuração da Liga');
    const league = teresa.locator('app-league-row');
    await league.getByRole('button', { name: 'Fechar Época' }).click();
    const question = dialog(teresa);
    await expect(question).toContainText(/Ana Reis.*Eva Couto/s);
    const close = question.getByRole('button', { name: 'Encerrar Época' });
    const closed = teresa.getByText('Época encerrada. As subidas, descidas e ranking geral');
    await close.click();
    // If the page's rosters are stale, the first attempt is refused and the second one uses the current ones.
    const refused = question.getByText('Os plantéis mudaram entretanto.');
    await expect(closed.or(refused)).toBeVisible();
    if (await refused.isVisible()) await close.click();
    await expect(closed).toBeVisible();
    await league.getByText('Subidas e descidas da última época').click();
    await expect(league).toContainText(/Descem\s*Teresa Lobo.*Sobem\s*Eva Couto/s);
    await league.getByRole('button', { name: 'Iniciar nova Época' }).click();
    await expect(teresa.getByText('Nova época iniciada.')).toBeVisible();
  });

  await test.step('the admin starts the second season, and its first match is played', async () => {
    await ben.reload();
    await openSection(ben, 'Players & Divisions');
    await ben.getByRole('button', { name: /^Divisions/ }).click();
    await expect(ben.locator('app-division-card').first()).toContainText('Eva Couto');
    await beginSeason(ben, {
      confirm: 'Confirm rosters and continue',
      agree: 'Confirm and continue',
      start: 'Generate schedule and start season',
      begun: '6 matches and the chats of the divisions.',
    });

    await submitResult(eva, 1, 'Eva Couto');
    await openSection(ben, 'Matches');
    await ben.locator('app-result-card').getByRole('button', { name: 'Confirm now' }).click();
    await validate(ben);
    await openHome(eva);
    await eva.getByRole('tab', { name: 'Liga' }).click();
    await expect(eva.locator('app-performance-card')).toContainText(/Divisão 1.*Vitórias 1.*Pts 3/s);
  });
});
