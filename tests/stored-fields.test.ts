/*
 * Checks the forms of the admin dashboard field by field against what is stored. The table of
 * forms says how to open and save each one and which stored fields each label may change; the loop
 * at the end makes one test of each entry. A test changes one field, saves, compares the
 * collections before and after, opens the form again to see the new value, and then writes the
 * seeded documents back. What was found for all labels must equal the table, so a change to a form
 * or to its stored fields needs a change here too.
 */
import type { Locator, Page } from '@playwright/test';

import {
  getDefaultLeagueAdminActionPermissions,
  getDefaultLeagueAdminPermissions,
} from '../src/app/core/rights/admin-permissions.rules';
import { dateIn, expect, expectAccessible, expectAtRest, test, type Club } from './club';
import { division, played, season } from './match-page';

/**
 * The loop calls prepare first, then opens and saves the other record if there is one, and after
 * that works only with the record that open finds without a name.
 */
interface Form {
  readonly section: string;
  /**
   * Runs before the documents are read for the first time, so what it writes belongs to the state
   * that is restored after each field.
   */
  readonly prepare?: (club: Club) => Promise<unknown>;
  /** Another record with the same form. */
  readonly other?: string;
  /** Opens the form of a record in its section, and returns the part of the page with its fields. */
  readonly open: (page: Page, name?: string) => Promise<Locator>;
  /** The buttons that save it. */
  readonly save: readonly (string | RegExp)[];
  /**
   * Only these are compared and restored. A path below a document works too, as with the settings
   * of the club.
   */
  readonly collections: readonly string[];
  /** What is stored if only this field changes, by its label, and the word that is then beside a switch. */
  readonly fields: Readonly<Record<string, string>>;
}

const clubId = 'clube-marlume';
/**
 * Matches only a dialog opened as modal, not one that merely stands in the page.
 */
const dialog = (page: Page): Locator => page.locator('dialog:modal');
/**
 * A string matches any part of a button's name, in capitals or not, and the first match is
 * pressed. 'Guardar' would therefore also find 'Guardar detalhes'.
 */
const press = (place: Page | Locator, name: string | RegExp) => place.getByRole('button', { name }).first().click();

/**
 * The rules of a league share one section and one collection. Its tabs differ in their fields and
 * in the buttons that save them.
 */
const rulesOfLeague = (tab: string, save: Form['save'], fields: Form['fields']): Form => ({
  section: 'structure',
  other: 'Liga de Verão',
  // The league is chosen before the tab, since the fields belong to the league that is selected.
  async open(page, name = 'Liga Noturna') {
    await page.getByRole('group', { name: 'Selecionar liga' }).getByText(name).click();
    await page.getByRole('tab', { name: tab }).click();
    return page.locator('app-admin-structure-section fieldset');
  },
  save,
  collections: ['leagues'],
  fields,
});
/**
 * Keeps the names and turns every value on: { players: false } becomes { players: true }.
 */
const allOn = (rights: object) => Object.fromEntries(Object.keys(rights).map((name) => [name, true]));
/** Saves the rules at once, or for the next season. */
const saveRules = ['Guardar', /^(Aplicar|Guardar para próxima época)/];

/**
 * The keys become part of the test titles. In fields, 'tieBreakEnabled: Desativado' means that
 * tieBreakEnabled alone changes and that the switch then says Desativado; several names stand in
 * alphabetical order with spaces between them.
 */
const forms: Readonly<Record<string, Form>> = {
  'a class': {
    section: 'training',
    async prepare(club) {
      // Provides a second coach, so the choice of Treinador has another value to take, and hours
      // on every weekday.
      await addCoach(club);
      const [group] = await club.collection('trainingGroups');
      const early = { id: 'early', name: 'Iniciados', weekday: 2, startTime: '10:00' };
      // A copy of the first class with its own name, day and hour. The same object is its only
      // weekly slot, so the class and its slot agree.
      await club.write('trainingGroups/early', { ...group!.data, ...early, weeklySlots: [early] });
    },
    other: 'Iniciados',
    // The class is found by its hour, which the field Hora itself changes. The pattern still finds
    // it after 18:00 has become 19:00.
    async open(page, name: string | RegExp = /18:00|19:00/) {
      await page.getByRole('tab', { name: /^Turmas/ }).click();
      await press(page.locator('app-week-calendar'), name);
      await press(page, 'Editar turma');
      return dialog(page);
    },
    save: ['Guardar turma'],
    collections: ['trainingGroups'],
    fields: {
      Treinador: 'coachId coachName',
      Nível: 'level',
      Duração: 'durationMinutes',
      Lotação: 'capacity',
      'Data de início': 'startDate',
      'Data de fim (opcional)': 'endDate',
      Estado: 'status',
      'Descrição (opcional)': 'description',
      Dia: 'name weekday',
      Hora: 'name startTime',
    },
  },
  'a coach': {
    section: 'training',
    prepare: addCoach,
    other: 'Marta Sol',
    async open(page, name = 'Rui Lobo') {
      await press(page.locator('app-coach-cards article', { hasText: name }), 'Editar');
      return dialog(page);
    },
    save: ['Guardar treinador'],
    collections: ['trainingCoaches'],
    fields: { Nome: 'name', Descrição: 'description' },
  },
  'a player': {
    section: 'players',
    other: 'Bruno Sá',
    // Names are matched in part, so the player is still found after the field Nome has made "Ana
    // Reisx" of "Ana Reis". The coach, the club, the channel and the league are found again in the
    // same way.
    async open(page, name = 'Ana Reis') {
      await press(page, `Detalhes: ${name}`);
      await press(dialog(page), 'Editar');
      return dialog(page);
    },
    save: ['Guardar'],
    collections: ['clubPlayers', 'divisionMembers'],
    fields: {
      Nome: 'displayName',
      Nickname: 'nickname',
      Email: 'email normalizedEmail',
      'Participação em Liga Noturna': 'divisionId leagueStatus placedBy',
      'Divisão em Liga Noturna': 'divisionId placedBy',
    },
  },
  'the club': {
    section: 'overview',
    async open(page) {
      await press(page.locator('aside'), /Clube Marlume/);
      return dialog(page);
    },
    save: ['Guardar'],
    collections: ['clubAccounts'],
    fields: { 'Nome do clube': 'name' },
  },
  'a channel for some players': {
    section: 'chat',
    async prepare(club) {
      const { id, data } = await club.generalChannel();
      // Takes over the fields of the general channel and replaces only what makes it a channel of
      // its own.
      const own = { ...data, id: `${id}-own`, type: 'custom', title: 'Comissão', subtitle: 'Torneios' };
      await club.write(`chats/${own.id}`, own);
      await club.write(`chats/${id}-bar`, { ...own, id: `${id}-bar`, sharedGroupId: 'bar', title: 'Bar' });
    },
    other: 'Bar',
    async open(page, name = 'Comissão') {
      await press(page.locator('app-admin-chat-channel-list'), name);
      await press(dialog(page), 'Editar');
      return dialog(page);
    },
    save: ['Guardar'],
    collections: ['chats'],
    fields: {
      'Nome do canal': 'clubAccountId title',
      Descrição: 'clubAccountId subtitle',
      'Permitir aos jogadores criar jogos amigáveis': 'clubAccountId friendlyMatchesEnabled',
      'Permitir publicar jogos e resultados': 'clubAccountId matchPublicationsEnabled',
    },
  },
  'a league': {
    section: 'setup',
    other: 'Liga de Verão',
    async open(page, name = 'Liga Noturna') {
      await press(page.locator('app-league-row', { hasText: name }), 'Editar detalhes');
      return dialog(page);
    },
    save: ['Guardar detalhes'],
    collections: ['leagues'],
    fields: { 'Novo nome da liga': 'name slug' },
  },
  'the format of a league': rulesOfLeague('Formato', saveRules, {
    'Número de divisões': 'divisionsCount',
    'Jogadores por divisão': 'playersPerDivision',
    'Jornadas por época': 'roundsPerSeason',
    'Sets por jogo': 'setsPerMatch',
    'Pontos por set ganho': 'pointsPerSet',
    'Pontos de presença': 'presencePoints',
    'Promovidos por divisão': 'promotedPerDivision',
    'Despromovidos por divisão': 'relegatedPerDivision',
    'Tie-break': 'tieBreakEnabled: Desativado',
    'Jogar todos os sets': 'allowAllSetsAfterWinner: Ativado',
  }),
  'the courts of a league': rulesOfLeague('Campos', saveRules, {
    'Nome do campo': 'name',
    'Campo 1': 'active: Desativado',
    'Campo 2': 'active: Desativado',
  }),
  'the calendar of a league': rulesOfLeague('Calendarização', saveRules, {
    'Data de início': 'startDate',
    'Hora base de início': 'defaultStartTime',
    'Duração do jogo (minutos)': 'matchDurationMinutes',
    'Intervalo entre jornadas (dias)': 'gapBetweenRoundsDays',
    'Gerar automaticamente no arranque da época': 'autoGenerateOnSeasonStart',
    'Manter divisão no mesmo horário': 'keepDivisionSameSlot',
    'Usar disponibilidade dos jogadores': 'usePlayerAvailability',
    'Evitar repetir duplas': 'avoidRepeatedPartners',
  }),
  'the tables of a league': rulesOfLeague('Tabela', ['Guardar'], {
    'Mostrar Vitórias': 'showWins',
    'Mostrar Derrotas': 'showLosses',
    'Mostrar Diferença de sets ganhos': 'showSetDifference',
    'Mostrar avatares': 'showAvatars',
    'Ativar ranking da liga': 'enabled',
  }),
  'the rights of league admins': {
    section: 'roles',
    // With every right on, each switch starts in the same state and turning it can only block. The
    // document also has to exist before the first save: if it appeared only then, the comparison
    // would name its path instead of its fields.
    prepare: (club) =>
      club.write(`clubAccounts/${clubId}/settings/adminDashboard`, {
        sections: allOn(getDefaultLeagueAdminPermissions()),
        actions: allOn(getDefaultLeagueAdminActionPermissions()),
      }),
    async open(page) {
      await page.getByRole('tab', { name: 'Permissões' }).click();
      return page.locator('app-permissions-tab fieldset');
    },
    save: ['Guardar'],
    collections: [`clubAccounts/${clubId}/settings`],
    fields: {
      Resumo: 'overview: Bloqueado',
      'Jogadores & Divisões':
        'createPlayers deletePlayersPermanently disablePlayers editPlayers importPlayers movePlayers players viewLeagueRanking: Bloqueado',
      Treinadores: 'training: Bloqueado',
      'Transmissões e Vídeos': 'broadcasts: Bloqueado',
      'Jogos & Validação': 'matches: Bloqueado',
      'Chat & Canais':
        'archiveChatChannels chat createChatChannels deleteChatChannels editChatChannels manageChatWritePermissions: Bloqueado',
      'Configuração da Liga': 'setup: Bloqueado',
      'Estrutura & Regras': 'structure: Bloqueado',
      'Definições Visuais': 'visual: Bloqueado',
      'Log de Auditoria': 'audit: Bloqueado',
      'Criar jogadores': 'createPlayers: Bloqueado',
      'Importar jogadores': 'importPlayers: Bloqueado',
      'Editar jogadores': 'editPlayers: Bloqueado',
      'Mover jogadores': 'movePlayers: Bloqueado',
      'Desativar / reativar jogadores': 'deletePlayersPermanently disablePlayers: Bloqueado',
      'Apagar jogadores permanentemente': 'deletePlayersPermanently: Bloqueado',
      'Ver ranking da liga': 'viewLeagueRanking: Bloqueado',
      'Criar canais de chat': 'createChatChannels: Bloqueado',
      'Editar canais de chat': 'editChatChannels: Bloqueado',
      'Arquivar / reativar canais': 'archiveChatChannels: Bloqueado',
      'Gerir escrita nos canais': 'manageChatWritePermissions: Bloqueado',
      'Apagar canais permanentemente': 'deleteChatChannels: Bloqueado',
    },
  },
  'a channel': {
    section: 'chat',
    other: 'Divisão 1',
    async open(page, name = '') {
      await press(page.locator('app-admin-chat-channel-list li'), name);
      await press(dialog(page), 'Editar');
      return dialog(page);
    },
    save: ['Guardar'],
    collections: ['chats'],
    fields: {
      'Permitir aos jogadores criar jogos amigáveis': 'clubAccountId friendlyMatchesEnabled',
      'Permitir publicar jogos e resultados': 'clubAccountId matchPublicationsEnabled',
    },
  },
  'the limits of attachments': {
    section: 'chat',
    // This form stands in the page and not in a dialog, so opening it again only presses the tab
    // once more.
    async open(page) {
      await page.getByRole('tab', { name: 'Configurações' }).click();
      return page.locator('app-admin-chat-settings-section');
    },
    save: ['Guardar limites'],
    collections: ['leagues'],
    fields: {
      'Permitir anexos': 'attachmentsEnabled',
      'Imagem máx. (MB)': 'imageMaxSizeMb',
      'Documento máx. (MB)': 'documentMaxSizeMb',
    },
  },
  'the channel of videos': {
    section: 'broadcasts',
    prepare: linkVideos,
    // The form is there as soon as the section is, so nothing has to be pressed.
    open: (page) => Promise.resolve(page.locator('app-channel-tab form')),
    save: ['Guardar configuração'],
    collections: ['clubYouTubeChannels'],
    fields: {
      'URL, @handle ou ID do canal': 'channelHandle channelId channelTitle sourceUrl uploadsPlaylistId',
      'Disponibilizar aos utilizadores': 'enabled',
      'Publicar novos diretos automaticamente': 'autoPublishLive',
    },
  },
  'a video': {
    section: 'broadcasts',
    async prepare(club) {
      await linkVideos(club);
      // A second season for the league, so that Época has another value to choose.
      const closed = {
        ...(await club.document(`seasons/${season}`)),
        id: 'liga-de-verao-season-2',
        status: 'closed',
        number: 2,
      };
      await club.write(`seasons/${closed.id}`, closed);
      const [video] = await club.collection('clubYouTubeVideos');
      // The video starts with a league, season, division, round and match. Only then can a change
      // higher up show that it alters everything below: another Jornada changes matchId and
      // roundId, another Liga all five.
      const place = { leagueId: 'liga-de-verao', seasonId: season, divisionId: division, matchId: played };
      const data = { ...video!.data, ...place, roundId: `${division}-round-2`, title: 'A final' };
      await club.write(`clubYouTubeVideos/${video!.id}`, data);
    },
    other: 'Aula aberta',
    async open(page, name = 'A final') {
      await page.getByRole('tab', { name: /^Biblioteca/ }).click();
      // The pattern accepts any name, so this presses the first named button of the tile.
      await press(page.locator('app-video-tile', { hasText: name }), /./);
      return dialog(page);
    },
    save: ['Guardar vídeo'],
    collections: ['clubYouTubeVideos'],
    fields: {
      Estado: 'visibility',
      'Vídeo em destaque': 'featured',
      Liga: 'divisionId leagueId matchId roundId seasonId',
      Época: 'divisionId matchId roundId seasonId',
      Divisão: 'divisionId matchId roundId',
      Jornada: 'matchId roundId',
      'Jogo (opcional)': 'matchId',
    },
  },
};

/**
 * Relies on a coach in the seed. That one is written back with the new hours, and Marta Sol is a
 * copy with another id and name.
 */
async function addCoach(club: Club): Promise<void> {
  const [coach] = await club.collection('trainingCoaches');
  const week = [1, 2, 3, 4, 5, 6, 7].map((weekday) => ({ weekday, startTime: '08:00', endTime: '22:00' }));
  // Each day becomes a slot with its number as id: weekday 3 gives id "3", from 08:00 to 22:00.
  const always = { ...coach!.data, availability: week.map((day) => ({ ...day, id: `${day.weekday}` })) };
  await club.write(`trainingCoaches/${coach!.id}`, always);
  await club.write('trainingCoaches/marta', { ...always, id: 'marta', name: 'Marta Sol' });
}

function linkVideos(club: Club): Promise<void> {
  const channel = { clubId, sourceUrl: '@clube-marlume', enabled: true, autoPublishLive: false };
  // Goes through the function of the server as olga, not straight into the collection as addCoach
  // does.
  return club.call('olga', 'saveClubYouTubeChannel', channel);
}

/**
 * The fields are counted in the order of the page, and the tests address them by that position.
 * Disabled fields do not count, so a change that disables one moves the positions after it.
 */
const fieldsIn = (place: Locator): Locator => place.locator(':is(input:not([type=file]), select, textarea):enabled');

/**
 * The value of a checkbox does not tell whether it is ticked, so "true" or "false" stands for it.
 */
const valueOf = (field: Locator): Promise<string> =>
  field.evaluate((box: HTMLInputElement) => (box.type === 'checkbox' ? String(box.checked) : box.value));

const labelOf = (field: Locator): Promise<string> =>
  field.evaluate((box: HTMLInputElement) => {
    const label = box.labels?.[0];
    // An aria-label wins. Otherwise the marked part of the label is used if there is one, which
    // leaves out further text, and only then the whole label.
    return (box.ariaLabel ?? (label?.querySelector('.label, strong') ?? label)?.textContent ?? '').trim();
  });

/** Gives the field another value, and returns it. */
async function change(field: Locator): Promise<string> {
  const before = await valueOf(field);
  const type = await field.evaluate((box: HTMLInputElement) => box.type);
  if (type === 'checkbox') await field.click();
  else if (type === 'date' && !before) await field.fill(dateIn(40));
  else if (type === 'select-one') {
    const values = await field
      .locator('option')
      .evaluateAll((all: HTMLOptionElement[]) => all.map(({ value }) => value));
    // Takes the last option that is not chosen yet: of "", "a" and "b" it picks "b", or "a" if "b"
    // was chosen. An empty option at the top is taken only if nothing else is left.
    await field.selectOption(values.findLast((value) => value !== before)!);
  } else {
    // The arrows change numbers, dates and times. Text stays as it is.
    for (const key of ['ArrowUp', 'ArrowDown', 'End', 'x']) {
      // Each key is pressed only while the value is still the old one. A number 4 becomes 5 with
      // the first arrow and the rest is skipped; at its upper limit the second arrow lowers it. In
      // a text, End moves the cursor and x is added behind the last letter.
      if ((await valueOf(field)) === before) await field.press(key);
    }
  }
  // Waits until the field really shows another value, because the returned one is later expected
  // in the reopened form.
  await expect.poll(() => valueOf(field)).not.toBe(before);
  return valueOf(field);
}

type Fields = Readonly<Record<string, unknown>>;
/**
 * Arrays count as objects, so they are compared item by item. Null has to be ruled out by hand, as
 * its typeof is "object" too.
 */
const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

/** Names the stored fields that differ. */
function differences(before: unknown, after: unknown, name = ''): string[] {
  // The server adds former names. In the hosted project, this takes a moment.
  if (before === after || /updated|sync|formerNames/i.test(name)) return [];
  // At least one side is a plain value or absent, so the path ends here with the innermost name.
  // An object that exists on one side only is named as a whole.
  if (!isObject(before) || !isObject(after)) return [name];
  // Names from both sides, so that fields which were added or removed are found as well.
  const names = new Set([...Object.keys(before), ...Object.keys(after)]);
  // The same name may change in several places and is told once: startTime in a class and in its
  // weekly slot, both from 18:00 to 19:00, give just "startTime".
  return [...new Set([...names].flatMap((key) => differences(before[key], after[key], key)))].sort();
}

for (const [what, { section, prepare, other, open, save, collections, fields }] of Object.entries(forms)) {
  test(`stores each field of ${what} alone, and shows it in the form again`, async ({ club, visitAs }) => {
    const documents = async () => {
      const found = await Promise.all(collections.map((path) => club.collection(path)));
      const named = found.flatMap((all, index) =>
        all.map(({ id, data }) => [`${collections[index]}/${id}`, data] as const),
      );
      // One object for all collections, with keys such as "trainingCoaches/marta". The same keys
      // serve as paths when the documents are written back.
      return Object.fromEntries(named);
    };
    await prepare?.(club);
    // Read before the page opens, so writing it back also undoes what is later done to the other
    // record.
    const seeded = await documents();
    const page = await visitAs('olga', { path: `/app/admin?section=${section}`, width: 1280 });
    /** Saves the form, and names the stored fields that change. */
    const store = async (label: string) => {
      // Read right before the buttons are pressed, so that only this save can make a difference.
      const before = await documents();
      for (const name of save) await press(page, name);
      let changed: string[] = [];
      // Saving takes time, so the documents are read until something differs, and that difference
      // is returned. If nothing ever changes, the test fails with the label of the field.
      await expect.poll(async () => (changed = differences(before, await documents())), label).not.toEqual([]);
      return changed.join(' ');
    };
    let place = await open(page, other);
    /** Opens the form until this field shows the value. The page may get it a moment later. */
    const reopen = (index: number, value: unknown) =>
      expect(async () => {
        // An open dialog would cover the buttons that open the form. It must be gone before the
        // next attempt; forms without a dialog pass straight through.
        if (await dialog(page).isVisible()) await page.keyboard.press('Escape');
        await expect(dialog(page)).toHaveCount(0, { timeout: 5000 });
        place = await open(page);
        // The whole block is repeated until the value fits, so a form that opened with old data is
        // closed and opened again.
        expect(await valueOf(fieldsIn(place).nth(index))).toEqual(value);
      }).toPass({ timeout: 15_000 });

    // Counting does not wait, so the fields have to be there first.
    await expect(fieldsIn(place).first()).toBeVisible();
    await expectAccessible(page);
    if (other) {
      // What this record leaves behind in the form would be stored with the next one.
      await change(fieldsIn(place).nth((await fieldsIn(place).count()) - 1));
      // Some forms also have choices that are buttons and not fields. The last one is pressed too,
      // so that it could leave something behind.
      const choices = place.locator('[aria-pressed]:enabled');
      if (await choices.count()) await choices.last().click();
      await store(other);
      // Any value will do: this only changes from the other record to the one that is tested.
      await reopen(0, expect.any(String));
      await expectAtRest(page);
    }
    const found: Record<string, string> = {};
    // Counted anew in each round, since place is replaced whenever the form is opened again.
    for (let index = 0; index < (await fieldsIn(place).count()); index++) {
      const field = fieldsIn(place).nth(index);
      // Both are read before the change. The old value tells later that the page has received the
      // restored documents.
      const [label, value] = [await labelOf(field), await valueOf(field)];
      const typed = await change(field);
      const words = await field.locator('xpath=..').locator('.now').allTextContents();
      // The names of the stored fields come first, then the word beside the switch, if there is
      // one. A field without such a word yields only the names.
      found[label] = [await store(label), ...words].join(': ');
      await reopen(index, typed);
      for (const [path, data] of Object.entries(seeded)) await club.write(path, data);
      // Without this wait the next field could be saved together with the change that has just
      // been undone.
      await reopen(index, value);
    }
    // Compares in both directions: a field of the form that the table lacks fails the test, and so
    // does an entry whose field is gone.
    expect(found).toEqual(fields);
  });
}
