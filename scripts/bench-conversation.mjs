// Measures a conversation of 5,000 messages on a slow phone: opening it, scrolling back and typing.

const sentence = 'Amanhã levo bolas novas e duas garrafas de água, está bem?';
const runs = 3;

/** Runs in the page: opens the club's channel, whose messages are cached, and waits until the last ones are drawn. */
async function openAtItsEnd() {
  const drawn = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  const start = performance.now();
  [...document.querySelectorAll('app-channel-list .row')].find((row) => row.textContent.includes('Geral')).click();
  for (;;) {
    await drawn();
    const list = document.querySelector('app-message-viewport .viewport');
    const isAtEnd = list && list.scrollHeight - list.scrollTop - list.clientHeight < 2;
    if (isAtEnd && list.querySelectorAll('[data-row]').length >= 40) return performance.now() - start;
  }
}

/** Runs in the page: scrolls to the top and returns how far the first message moves while older ones load. */
async function readBack() {
  const list = document.querySelector('app-message-viewport .viewport');
  const rows = () => list.querySelectorAll('[data-row]');
  const count = rows().length;
  list.scrollTop = 0;
  const drawn = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
  await drawn();
  const [first] = rows();
  const { top } = first.getBoundingClientRect();
  let jump = 0;
  for (let frames = 0; frames < 20; frames += rows().length > count ? 1 : 0) {
    await drawn();
    jump = Math.max(jump, Math.abs(first.getBoundingClientRect().top - top));
  }
  return jump;
}

/** `page` shows the chat list of a user in the large club, at phone width. */
export async function measureConversation(page, cpu) {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const open = page.locator('app-channel-list .row', { hasText: 'Geral' });
  const back = page.locator('app-conversation-header button').first();
  await open.click();
  await page.locator('app-message-viewport [data-row]').nth(39).waitFor();
  await page.waitForTimeout(2000);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: cpu });

  const openings = [];
  for (let run = 0; run < runs; run += 1) {
    await back.click();
    await page.waitForTimeout(1000);
    openings.push(await page.evaluate(openAtItsEnd));
  }
  const jumps = [];
  for (let run = 0; run < runs; run += 1) {
    await page.waitForTimeout(1000);
    jumps.push(await page.evaluate(readBack));
  }

  /** Milliseconds spent on scripts, styles and layout. Not on other work, which a plain text field also causes. */
  const busy = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    const parts = ['ScriptDuration', 'LayoutDuration', 'RecalcStyleDuration'];
    return metrics.filter(({ name }) => parts.includes(name)).reduce((sum, { value }) => sum + value * 1000, 0);
  };
  await page.locator('app-composer textarea').click();
  await page.waitForTimeout(1000);
  const before = await busy();
  await page.keyboard.type(sentence, { delay: 50 });
  const perKey = ((await busy()) - before) / sentence.length;

  const middle = openings.toSorted((a, b) => a - b)[Math.floor(runs / 2)];
  console.log(
    `\na conversation of 5,000 messages: open at its end ${middle.toFixed(0)} ms after its data (target 300 ms)`,
  );
  console.log(`loading older messages shifts the visible ones by ${Math.max(...jumps).toFixed(1)} px (target 1 px)`);
  console.log(`a key press in its text field: ${perKey.toFixed(1)} ms (target 16 ms)`);
}
