import { dropResponse, expect, expectAccessible, test, typeInto } from './club';
import { chatPath, choose, chooseAndConfirm, matchPath, played, submit, typeSets } from './match-page';

const patient = { timeout: 40_000 };
const other = 'liga-de-verao-season-1-division-2-round-2-match-1';

test('quotes what a player has written about a result before an admin makes it final', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '4-6', '3-6');
  await submit(ana);
  await expect(ana.getByRole('dialog')).toBeHidden();
  const bruno = await visitAs('bruno', { path: chatPath(played) });
  for (const text of ['Está trocado: ganharam a Ana e a Carla.', 'Até domingo!']) {
    await typeInto(bruno.getByRole('textbox', { name: 'Escreve mensagem' }), text);
    await bruno.getByRole('button', { name: 'Enviar' }).click();
  }
  const status = async (id: string) => (await club.document(`matches/${id}`))['status'];

  const rita = await visitAs('rita', { path: '/app/admin', width: 1280 });
  const rows = rita.locator('app-review-panel app-match-row');
  const validate = (name: string) => rows.filter({ hasText: name }).getByRole('button', { name: 'Validar' });
  const question = rita.getByRole('alertdialog');
  await validate('Ana').click(patient);
  await expect(question).toContainText('Bruno Sá escreveu no chat do jogo: “Está trocado: ganharam a Ana e a Carla.”');
  await expectAccessible(rita);
  await question.getByRole('button', { name: 'Cancelar' }).click();
  // Only a result that another player has accepted takes a single tap.
  await validate('Eva').click();
  await expect(question).toContainText('Ainda nenhum dos outros jogadores aceitou este resultado.');
  await question.getByRole('button', { name: 'Cancelar' }).click();
  expect(await status(other)).toBe('submitted');
  const match = await club.document(`matches/${other}`);
  const workflowMeta = { ...(match['workflowMeta'] as object), approvedByUserIds: ['helena'] };
  await club.write(`matches/${other}`, { ...match, workflowMeta });
  await expect(rows.filter({ hasText: 'Eva' })).toContainText('1/3 jogadores aceitaram');
  await validate('Eva').click();
  await expect.poll(() => status(other)).toBe('final');
  expect(await status(played)).toBe('submitted');

  await rita.goto(matchPath(played));
  await choose(rita, 'Validar resultado');
  await expect(rita.getByRole('dialog')).toContainText('Ainda nenhum dos outros jogadores aceitou este resultado.');
  await rita.getByRole('dialog').getByRole('button', { name: 'Validar' }).click();
  await expect(question).toContainText('Está trocado');
  await question.getByRole('button', { name: 'Cancelar' }).click();

  await rita.goto(chatPath(played));
  await chooseAndConfirm(rita, 'Validar resultado', 'Está trocado');
  await expect.poll(() => status(played)).toBe('final');
});

test('asks before it closes a confirmed match, and has a button that only closes the window', async ({
  club,
  visitAs,
}) => {
  await club.write(`matches/${other}`, { ...(await club.document(`matches/${other}`)), status: 'confirmed' });
  const rita = await visitAs('rita', { path: '/app/admin' });
  await rita.getByRole('button', { name: 'Navegação' }).click(patient);
  await rita
    .locator('dialog app-admin-navigation')
    .getByRole('button', { name: /^Jogos/ })
    .click();
  await rita.locator('app-result-card', { hasText: 'Eva' }).getByRole('button', { name: 'Detalhes' }).click(patient);
  const details = rita.getByRole('dialog');
  const question = rita.getByRole('alertdialog');
  await details.getByRole('button', { name: 'Fechar já' }).click();
  await expect(question).toContainText('O resultado fica oficial e já não pode ser corrigido.');
  await expectAccessible(rita);
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await details.getByText('Fechar', { exact: true }).click();
  await expect(details).toBeHidden();
  expect(await club.document(`matches/${other}`)).toMatchObject({ status: 'confirmed' });

  await rita.locator('app-result-card', { hasText: 'Eva' }).getByRole('button', { name: 'Detalhes' }).click();
  await details.getByRole('button', { name: 'Fechar já' }).click();
  await dropResponse(rita, '**/documents:commit*');
  await question.getByRole('button', { name: 'Fechar jogo' }).click();
  await expect.poll(async () => (await club.document(`matches/${other}`))['status']).toBe('final');
  await expect(rita.getByText('Jogo fechado: Eva')).toBeVisible(patient);
  await expect(details).toBeHidden();
});
