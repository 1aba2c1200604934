/**
 * Delays the updates of live queries by `sessionStorage['newsDelay']` milliseconds. Runs in a page before the app starts,
 * so it must not use anything from outside.
 */
export function delayNews(): void {
  const ask = window.fetch;
  window.fetch = async (...request) => {
    const response = await ask(...request);
    if (!response.url.includes('/Listen/channel') || !response.body) return response;
    const reader = response.body.getReader();
    const delayed = new ReadableStream({
      async start(controller) {
        const later = (step: () => void) => setTimeout(step, Number(sessionStorage['newsDelay'] ?? 0));
        for (;;) {
          const { done, value } = await reader.read();
          later(() => (done ? controller.close() : controller.enqueue(value)));
          if (done) return;
        }
      },
    });
    return new Response(delayed, response);
  };
}
