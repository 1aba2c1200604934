// A club's day, as the hosted service bills it: what the app reads, what access rules read to decide, and what functions
// and kept records read behind both.
const players = 80;
const openings = 4;
const messages = 100;
const agreedMatches = 3;
/** Half of what a project has for nothing each day. */
const marks = { reads: 25_000, writes: 10_000 };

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
const channel = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
const match = 'liga-de-verao-season-1-division-1-round-2-match-1';
const matchPage = `/app/league/division/liga-de-verao-season-1-division-1/match/${match}`;

export async function measureDay({ hook, newDevice, origin }) {
  const usage = async () => (await hook('GET', 'usage')).json();
  const pause = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));
  /** What has been read and written, once nothing more comes for a while. */
  async function settled() {
    for (let last = ''; ; await pause(3000)) {
      const { read, rules, written, deleted } = await usage();
      const now = JSON.stringify([read, rules, written, deleted]);
      if (now === last) return { reads: read + rules, writes: written + deleted };
      last = now;
    }
  }
  async function costOf(work) {
    const before = await settled();
    await work();
    const after = await settled();
    return { reads: after.reads - before.reads, writes: after.writes - before.writes };
  }
  /** Whoever has been away for longer than half an hour pays for whole answers again. */
  const letHoursPass = () => hook('POST', 'usage/reset');
  const close = async (...devices) => {
    for (const device of devices) await device.close();
    while (Object.keys((await usage()).liveQueries).length > 0) await pause(200);
  };
  const open = async (device, path, usable) => {
    const page = await device.newPage();
    await page.goto(origin + path);
    await page.locator(usable).first().waitFor();
  };
  const putAway = async (device) => {
    await settled();
    for (const page of device.pages().slice(0, -1)) await page.close();
    await device.pages()[0].goto('about:blank');
    while (Object.keys((await usage()).liveQueries).length > 0) await pause(200);
  };

  await hook('POST', 'reset', { seed: 'grande' });
  // One of the eighty in its evening league, who has the app since yesterday.
  const player = await newDevice('p100');
  const home = () => open(player, '/app/home', 'app-home [data-ready]');
  await putAway(player);
  await letHoursPass();
  await home();
  await putAway(player);
  await letHoursPass();
  const opening = await costOf(home);
  await close(player);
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

  await hook('POST', 'reset', { seed: 'clube' });
  const people = [];
  for (const who of ['ana', 'bruno', 'carla', 'duarte']) people.push(await newDevice(who));
  const pages = people.map((device) => device.pages()[0]);
  for (const page of pages) await page.goto(`${origin}/app/chats?channelId=${channel}`);
  for (const page of pages) await page.getByRole('log').waitFor();
  const message = await costOf(async () => {
    await pages[0].getByRole('textbox', { name: 'Escreve mensagem' }).fill('Olá');
    await pages[0].keyboard.press('Enter');
    await pages[3].getByRole('log').getByText('Olá').waitFor();
  });
  const [first, ...others] = pages;
  const agreement = await costOf(async () => {
    for (const page of pages) await page.goto(origin + matchPage);
    await first.getByRole('button', { name: 'Ações', exact: true }).click();
    await first.getByRole('menuitem', { name: 'Submeter resultado' }).click();
    for (const [field, games] of Object.entries({
      '1 · Equipa A': 6,
      '1 · Equipa B': 4,
      '2 · Equipa A': 6,
      '2 · Equipa B': 3,
    })) {
      await first.getByRole('spinbutton', { name: `Set ${field}` }).fill(String(games));
    }
    await first.getByRole('button', { name: 'Submeter resultado' }).click();
    for (const page of others) {
      await page.getByRole('button', { name: 'Aceitar resultado' }).click();
      await page.getByText('Resultado aceite.').waitFor();
    }
  });
  await close(...people);

  const parts = [
    [`${players} players open the app ${openings} times`, opening, players * openings],
    [`${messages} messages, read by three others at once`, message, messages],
    [`${agreedMatches} matches agreed on`, agreement, agreedMatches],
    ['an admin at work for an hour', hour, 1],
  ];
  const day = { reads: 0, writes: 0 };
  console.log("\na club's day");
  for (const [what, { reads, writes }, times] of parts) {
    console.log(`${what}: ${times} × ${reads} documents read, ${writes} written`);
    add(day, { reads: reads * times, writes: writes * times });
  }
  console.log(`together ${day.reads} read (mark ${marks.reads}), ${day.writes} written (mark ${marks.writes})`);
}

const add = (sum, { reads, writes }) => Object.assign(sum, { reads: sum.reads + reads, writes: sum.writes + writes });
