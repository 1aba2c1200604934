// Counts the billed reads and writes of a club's day: by the app, the access rules, the functions and the record updates.
const players = 80;
const messages = 100;
/** New messages since the player last opened the conversation. */
const news = 10;
const agreedMatches = 3;
/** For comparison: 50,000 reads and 20,000 writes a day are free. */
const targets = { reads: 100_000, writes: 10_000 };

const sections = [
  'overview',
  'players',
  'training',
  'broadcasts',
  'matches',
  'chat',
  'setup',
  'structure',
  'visual',
  'audit',
];
const ownMatch = 'matches/liga-noturna-season-1-division-3-round-5-match-1';
const channel = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
const match = 'liga-de-verao-season-1-division-1-round-2-match-1';
const matchPage = `/app/league/division/liga-de-verao-season-1-division-1/match/${match}`;

export async function measureDay(bench) {
  const tools = { ...bench, ...meterOf(bench) };
  const parts = [...(await openings(tools)), ...(await matchEvening(tools)), await adminHour(tools)];
  const day = { reads: 0, writes: 0 };
  console.log("\na club's day");
  for (const [what, { reads, writes }, times] of parts) {
    console.log(`${what}: ${times} × ${reads} documents read, ${writes} written`);
    add(day, { reads: reads * times, writes: writes * times });
  }
  console.log(`together ${day.reads} read (target ${targets.reads}), ${day.writes} written (target ${targets.writes})`);
}

const add = (sum, { reads, writes }) => Object.assign(sum, { reads: sum.reads + reads, writes: sum.writes + writes });
const pause = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));

function meterOf({ hook, origin }) {
  const usage = async () => (await hook('GET', 'usage')).json();
  const allLeft = async () => {
    while (Object.keys((await usage()).liveQueries).length > 0) await pause(200);
  };
  /** Waits until the counts stop changing, then returns them. */
  async function settled() {
    for (let last = ''; ; await pause(3000)) {
      const { read, rules, written, deleted } = await usage();
      const now = JSON.stringify([read, rules, written, deleted]);
      if (now === last) return { reads: read + rules, writes: written + deleted };
      last = now;
    }
  }
  return {
    async costOf(work) {
      const before = await settled();
      await work();
      const after = await settled();
      return { reads: after.reads - before.reads, writes: after.writes - before.writes };
    },
    /** Simulates hours offline: after half an hour, a resumed listener is billed for its whole result again. */
    letHoursPass: () => hook('POST', 'usage/reset'),
    async open(device, path, usable) {
      const page = await device.newPage();
      await page.goto(origin + path);
      await page.locator(usable).first().waitFor();
      return page;
    },
    async putAway(device) {
      await settled();
      for (const page of device.pages().slice(0, -1)) await page.close();
      await device.pages()[0].goto('about:blank');
      await allLeft();
    },
    async close(...devices) {
      for (const device of devices) await device.close();
      await allLeft();
    },
  };
}

/** A player opens the app four times a day: twice for home only, once for the league, once for a conversation. */
async function openings({ hook, newDevice, costOf, letHoursPass, open, putAway, close }) {
  await hook('POST', 'reset', { seed: 'grande' });
  // Two players of the evening league, whose devices already have a cache.
  const player = await newDevice('p100');
  await putAway(player);
  const writer = await newDevice('p101');
  await putAway(writer);

  const home = (device) => open(device, '/app/home', 'app-home [data-ready]');
  const tap = (page, tab) => page.locator(`ion-tab-bar a[href='/app/${tab}']`).click();
  const league = async (device) => {
    const page = await home(device);
    await tap(page, 'league');
    await page.locator('app-league [data-ready]').first().waitFor();
  };
  const conversation = async (device) => {
    const page = await home(device);
    await tap(page, 'chats');
    await page.locator('app-channel-list .row', { hasText: 'Geral' }).click();
    await page.getByRole('log').waitFor();
    return page;
  };
  const write = async () => {
    const page = await conversation(writer);
    const field = page.getByRole('textbox', { name: 'Escreve mensagem' });
    for (let number = 1; number <= news; number += 1) {
      await field.fill(`Novidade ${number}`);
      // The app sends one message at a time: retry until it accepts this one.
      for (; (await field.inputValue()) !== ''; await pause(200)) await page.keyboard.press('Enter');
      await page.getByRole('log').getByText(`Novidade ${number}`, { exact: true }).waitFor();
    }
    await putAway(writer);
  };
  const moveMatch = async () => {
    const { data } = await (await hook('GET', `documents/${ownMatch}`)).json();
    await hook('PUT', `documents/${ownMatch}`, { ...data, courtName: 'Campo 9' });
  };
  /** The cost of a repeated visit, after the changes that `happened` makes in between. */
  const nextTime = async (play, happened) => {
    await play(player);
    await putAway(player);
    await happened?.();
    await letHoursPass();
    const cost = await costOf(() => play(player));
    await putAway(player);
    return cost;
  };
  const parts = [
    [`${players} players look at home, twice`, await nextTime(home), 2 * players],
    [`${players} players look at the league, where a match has changed`, await nextTime(league, moveMatch), players],
    [`${players} players read a conversation with ${news} new messages`, await nextTime(conversation, write), players],
  ];
  await close(player, writer);
  return parts;
}

async function adminHour({ hook, newDevice, costOf, letHoursPass, open, putAway, close }) {
  await hook('POST', 'reset', { seed: 'grande' });
  const admin = await newDevice('olga');
  await putAway(admin);
  await letHoursPass();
  // Don't reset the billing between the sections: within half an hour, queries that they share are not billed again.
  const hour = await costOf(async () => {
    for (const section of sections) {
      await open(admin, `/app/admin?section=${section}`, 'ion-content');
      await putAway(admin);
    }
  });
  await close(admin);
  return ['an admin at work for an hour', hour, 1];
}

/** Four players write to each other and agree on a result. */
async function matchEvening({ hook, newDevice, origin, costOf, close }) {
  await hook('POST', 'reset', { seed: 'clube' });
  const people = [];
  for (const who of ['ana', 'bruno', 'carla', 'duarte']) people.push(await newDevice(who));
  const pages = people.map((device) => device.pages()[0]);
  for (const page of pages) await page.goto(`${origin}/app/chats?channelId=${channel}`);
  for (const page of pages) await page.getByRole('log').waitFor();
  const say = async (words) => {
    await pages[0].getByRole('textbox', { name: 'Escreve mensagem' }).fill(words);
    await pages[0].keyboard.press('Enter');
    await pages[3].getByRole('log').getByText(words).waitFor();
  };
  // The first message is not counted: each device also reads its author.
  await costOf(() => say('Olá'));
  const message = await costOf(() => say('Quem traz as bolas?'));
  const [first, ...others] = pages;
  const agreement = await costOf(async () => {
    for (const page of pages) await page.goto(origin + matchPage);
    await first.getByRole('button', { name: 'Ações', exact: true }).click();
    await first.getByRole('menuitem', { name: 'Submeter resultado' }).click();
    const fields = first.getByRole('textbox', { name: /^Set [12] · / });
    for (const [index, games] of [6, 4, 6, 3].entries()) await fields.nth(index).fill(String(games));
    await first.getByRole('button', { name: 'Submeter resultado' }).click();
    for (const page of others) {
      await page.getByRole('button', { name: 'Aceitar resultado' }).click();
      await page.getByText('Resultado aceite.').waitFor();
    }
  });
  await close(...people);
  return [
    [`${messages} messages, read by three others at once`, message, messages],
    [`${agreedMatches} matches agreed on`, agreement, agreedMatches],
  ];
}
