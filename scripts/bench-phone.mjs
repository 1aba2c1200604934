// A simulated phone, driven through raw DevTools messages. Playwright's own instrumentation records every script, which
// costs a fifth of a second on a throttled CPU.

const pause = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));

export async function newPhone(browser, { origin, backendPort, width = 390, height = 844 }) {
  const devtools = await browser.newBrowserCDPSession();
  const { browserContextId } = await devtools.send('Target.createBrowserContext');
  let closeLast = async () => undefined;

  async function newPage(beforeItLoads) {
    const { targetId } = await devtools.send('Target.createTarget', { url: 'about:blank', browserContextId });
    const { sessionId } = await devtools.send('Target.attachToTarget', { targetId, flatten: false });
    await closeLast();
    const answers = new Map();
    const listeners = new Map();
    const receive = ({ sessionId: sender, message }) => {
      if (sender !== sessionId) return;
      const { id, method, params, ...answer } = JSON.parse(message);
      if (method) listeners.get(method)?.(params);
      else answers.get(id)?.(answer);
    };
    devtools.on('Target.receivedMessageFromTarget', receive);
    closeLast = async () => {
      devtools.off('Target.receivedMessageFromTarget', receive);
      await devtools.send('Target.closeTarget', { targetId });
    };

    const send = async (method, params = {}) => {
      const id = answers.size + 1;
      const answered = new Promise((resolve) => answers.set(id, resolve));
      await devtools.send('Target.sendMessageToTarget', { sessionId, message: JSON.stringify({ id, method, params }) });
      const { result, error } = await answered;
      if (error) throw new Error(`${method}: ${error.message}`);
      return result;
    };
    const read = async (expression) =>
      (await send('Runtime.evaluate', { expression, returnByValue: true, awaitPromise: true })).result.value;
    const until = async (expression, seconds = 60) => {
      for (const end = Date.now() + seconds * 1000; Date.now() < end; await pause(100)) {
        const value = await read(expression);
        if (value) return value;
      }
      throw new Error(`Timed out waiting for ${expression}`);
    };

    await send('Page.enable');
    await send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: 1, mobile: false });
    const source = `globalThis.TOVALO_BACKEND_PORT = ${backendPort}; ${beforeItLoads ?? ''}`;
    await send('Page.addScriptToEvaluateOnNewDocument', { source });
    return { send, read, until, on: (method, listener) => listeners.set(method, listener) };
  }

  /**
   * Signs in with autofilled fields, half a second before the tap. Returns the milliseconds from the tap until home is
   * ready.
   */
  async function signIn(email, password, slowed) {
    const { send, read, until } = await newPage();
    await send('Page.navigate', { url: `${origin}/auth/login` });
    await until(`document.querySelector('button[type=submit]') && !document.querySelector('.startup-splash')`);
    const type = (kind, text) => `{
      const field = document.querySelector('input[type=${kind}]');
      field.value = ${JSON.stringify(text)};
      field.dispatchEvent(new Event('input', { bubbles: true }));
    }`;
    if (slowed) await slowDown(send, slowed);
    await read(`${type('email', email)} ${type('password', password)}`);
    await pause(500);
    await read(`addEventListener('click', () => {
      const tapped = performance.now();
      requestAnimationFrame(function look() {
        if (!document.querySelector('app-home [data-ready]')) requestAnimationFrame(look);
        else globalThis.signedInAfter = performance.now() - tapped;
      });
    }, { once: true, capture: true })`);
    const [x, y] = await read(`(() => {
      const { x, y, width, height } = document.querySelector('button[type=submit]').getBoundingClientRect();
      return [x + width / 2, y + height / 2];
    })()`);
    for (const event of ['mousePressed', 'mouseReleased']) {
      await send('Input.dispatchMouseEvent', { type: event, x, y, button: 'left', clickCount: 1 });
    }
    const milliseconds = await until('globalThis.signedInAfter');
    await send('Emulation.setCPUThrottlingRate', { rate: 1 });
    // The app writes its cache shortly after reading.
    await pause(3000);
    return milliseconds;
  }

  /** Without a speed, only the CPU is throttled. */
  async function slowDown(send, { latency, bytesPerSecond, cpu }) {
    const speed = { downloadThroughput: bytesPerSecond, uploadThroughput: bytesPerSecond };
    if (bytesPerSecond) {
      await send('Network.enable');
      await send('Network.emulateNetworkConditions', { offline: false, latency, ...speed });
    }
    await send('Emulation.setCPUThrottlingRate', { rate: cpu });
  }

  /** Returns the milliseconds until `usable` is visible without the splash, and the size of the scripts loaded until then. */
  async function open(path, usable, { cached = true, slowed } = {}) {
    const { send, until, on } = await newPage(`requestAnimationFrame(function look() {
      const isCovered = document.querySelector('.startup-splash:not(.startup-splash--leaving)') !== null;
      if (isCovered || !document.querySelector(${JSON.stringify(usable)})) requestAnimationFrame(look);
      else globalThis.usableAfter = performance.now();
    });`);
    let scriptBytes = 0;
    if (!cached) {
      const scripts = new Set();
      on('Network.responseReceived', ({ requestId, type }) => type === 'Script' && scripts.add(requestId));
      on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
        if (scripts.has(requestId)) scriptBytes += encodedDataLength;
      });
      await send('Network.enable');
      await send('Network.setCacheDisabled', { cacheDisabled: true });
    }
    if (slowed) await slowDown(send, slowed);
    await send('Page.navigate', { url: origin + path });
    const milliseconds = await until('globalThis.usableAfter');
    const bytesUntilUsable = scriptBytes;
    await send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await pause(3000);
    return { milliseconds, scriptBytes: bytesUntilUsable };
  }

  async function close() {
    await devtools.send('Target.disposeBrowserContext', { browserContextId });
    await devtools.detach();
  }
  return { signIn, open, close };
}
