import { dateIn, expect, test, typeInto } from './club';

const layer = 'dialog.app-dialog:visible';

test.beforeEach(({ club }) => club.delayRows());

test('lets an admin use a new coach and new classes at once', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin?section=training' });
  const section = olga.locator('app-admin-training-section');
  const dialog = olga.locator(layer);
  await section.getByRole('button', { name: 'Adicionar treinador' }).click();
  await dialog.getByLabel('Nome').fill('Marta Sol');
  await dialog.getByRole('button', { name: 'Guardar treinador' }).click();
  await expect(section.getByText('Treinador guardado com sucesso.')).toBeVisible();

  await section.getByRole('tab', { name: /^Turmas/ }).click();
  await section.getByRole('button', { name: 'Criar manualmente' }).click();
  await dialog.getByLabel('Treinador').selectOption('Marta Sol');
  await dialog.getByLabel('Lotação').fill('2');
  await dialog.getByRole('button', { name: 'Guardar turma' }).click();
  // Today is Wednesday, and the first lesson is on Monday.
  const lessons = section.locator('app-week-calendar').getByRole('button', { name: /Marta Sol/ });
  await expect(lessons).toHaveCount(1);
  await expect(lessons).toBeInViewport();
  await section.getByRole('button', { name: 'Hoje' }).click();
  await expect(lessons).toHaveCount(0);
  await section.getByRole('button', { name: 'Criar turmas automaticamente' }).click();
  await dialog.getByLabel('Treinador').selectOption('Marta Sol');
  await dialog.getByRole('button', { name: 'Criar turmas' }).click();
  await expect(lessons).toHaveCount(3);

  await lessons.first().click();
  await dialog.getByRole('button', { name: 'Adicionar jogador à turma' }).click();
  await typeInto(olga.getByLabel('Pesquisar jogador'), 'ana@clube');
  await olga.getByRole('button', { name: /Ana Reis/ }).click();
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Inscrever' }).click();
  await expect(olga.getByRole('dialog', { name: 'Segunda-feira · 18:00' }).getByText('1/2 jogadores')).toBeVisible();
});

test('lets a player use a new open game at once', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await ana.getByRole('button', { name: 'Criar jogo' }).click();
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  await form.getByLabel('Hora').fill('08:00');
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  const card = ana.locator('app-friendly-match-card');
  await expect(card).toContainText('1/4');
  const question = ana.getByRole('alertdialog');
  await card.getByRole('button', { name: 'Desisto' }).click();
  await question.getByRole('button', { name: 'Desisto' }).click();
  await expect(card).toContainText('0/4');
  await card.getByRole('button', { name: 'Jogo', exact: true }).click();
  await question.getByRole('button', { name: 'Jogo' }).click();
  await expect(card).toContainText('1/4');
  await card.getByRole('button', { name: 'Apagar jogo' }).click();
  await ana.locator(layer).getByRole('button', { name: 'Cancelar jogo' }).click();
  await expect(card).toContainText('Cancelado');
});

test('lets an admin publish the videos of a new channel at once, and watch them', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin' });
  await olga.getByRole('button', { name: 'Navegação' }).click();
  await olga.getByRole('button', { name: /^Transmissões e Vídeos/ }).click();
  const section = olga.locator('app-admin-broadcasts-section');
  await section.getByLabel('URL, @handle ou ID do canal').fill('@clube-marlume');
  await section.getByRole('button', { name: 'Ligar canal' }).click();
  await expect(section.getByText('Vídeos importados')).toBeVisible();
  await section.getByRole('tab', { name: /^Biblioteca/ }).click();
  await section.getByRole('button', { name: /^Publicar todos os rascunhos/ }).click();
  await olga.locator(layer).getByRole('button', { name: 'Confirmar publicação' }).click();
  await expect(section.getByText(/vídeos publicados com sucesso\.$/)).toBeVisible();
  await olga.getByRole('tab', { name: 'Home' }).click();
  await olga.locator('app-feature-tiles').getByRole('button', { name: 'Em direto' }).click();
  await olga.getByRole('button', { name: /Final da Liga de Verão/ }).click();
  await expect(olga.locator('iframe')).toHaveCount(1);
});
