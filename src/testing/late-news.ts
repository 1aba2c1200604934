/**
 * Delays the updates of live queries by `sessionStorage['newsDelay']` milliseconds. Runs in a page before the app starts,
 * so it must not use anything from outside.
 */
export function delayNews(): void {
  const ask = window.fetch;
  window.fetch = async (...request) => {
    const response = await ask(...request);
    if (!response.url.includes('/Listen/channel') || !response.body) return response;
    // Each part waits on its own, so that several parts are not later than one.
    const delayed = response.body
      .pipeThrough(
        new TransformStream(
          {
            transform: (part, stream) =>
              stream.enqueue({ part, due: performance.now() + Number(sessionStorage['newsDelay'] ?? 0) }),
          },
          undefined,
          { highWaterMark: Infinity },
        ),
      )
      .pipeThrough(
        new TransformStream({
          async transform({ part, due }, stream) {
            await new Promise((resolve) => setTimeout(resolve, due - performance.now()));
            stream.enqueue(part);
          },
        }),
      );
    return new Response(delayed, response);
  };
}
