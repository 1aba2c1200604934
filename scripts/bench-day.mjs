// A club's day, as the hosted service bills it: what the app reads, what access rules read to decide, and what functions
// and kept records read behind both.
const players = 80;
const messages = 100;
/** Written in a conversation since somebody has last looked. */
const news = 10;
const agreedMatches = 3;
/** A project has 50,000 reads and 20,000 writes for nothing each day. */
const marks = { reads: 100_000, writes: 10_000 };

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
  console.log(`together ${day.reads} read (mark ${marks.reads}), ${day.writes} written (mark ${marks.writes})`);
}

const add = (sum, { reads, writes }) => Object.assign(sum, { reads: sum.reads + reads, writes: sum.writes + writes });
const pause = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));

function meterOf({ hook, origin }) {
  const usage = async () => (await hook('GET', 'usage')).json();
  const allLeft = async () => {
    while (Object.keys((await usage()).liveQueries).length > 0) await pause(200);
  };
  /** What has been read and written, once nothing more comes for a while. */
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
    /** Whoever has been away for longer than half an hour pays for whole answers again. */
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

/** Of a player's four openings two end at home, one looks at the league, and one reads the chats and a conversation. */
async function openings({ hook, newDevice, costOf, letHoursPass, open, putAway, close }) {
  await hook('POST', 'reset', { seed: 'grande' });
  // Two of those in its evening league, who have the app since yesterday.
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
      // One at a time: the next one waits until the last one is stored.
      for (; (await field.inputValue()) !== ''; await pause(200)) await page.keyboard.press('Enter');
      await page.getByRole('log').getByText(`Novidade ${number}`, { exact: true }).waitFor();
    }
    await putAway(writer);
  };
  const moveMatch = async () => {
    const { data } = await (await hook('GET', `documents/${ownMatch}`)).json();
    await hook('PUT', `documents/${ownMatch}`, { ...data, courtName: 'Campo 9' });
  };
  /** What it costs to do again what was done before, with what happened meanwhile. */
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
  // A few minutes for each: what all of them ask for stays known.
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
  // With the first one, each device also reads who writes there.
  await costOf(() => say('Olá'));
  const message = await costOf(() => say('Quem traz as bolas?'));
  const [first, ...others] = pages;
  const agreement = await costOf(async () => {
    for (const page of pages) await page.goto(origin + matchPage);
    await first.getByRole('button', { name: 'Ações', exact: true }).click();
    await first.getByRole('menuitem', { name: 'Submeter resultado' }).click();
    const fields = first.getByRole('spinbutton', { name: /^Set [12] · / });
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
