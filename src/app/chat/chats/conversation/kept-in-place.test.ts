import { keptInPlace } from './kept-in-place';

/** Resolves after the next frame was painted. The scroll events that it caused are still to come. */
const painted = (): Promise<void> => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

describe('the list of messages', () => {
  const viewport = document.createElement('div');
  const content = document.createElement('div');
  const row = (height: number): HTMLElement => {
    const made = document.createElement('p');
    made.style.cssText = `height: ${height}px; margin: 0`;
    made.dataset['row'] = '';
    return made;
  };
  const toEnd = () => viewport.scrollHeight - viewport.scrollTop - viewport.clientHeight;
  let list: ReturnType<typeof keptInPlace>;

  beforeEach(async () => {
    viewport.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 300px; height: 400px; overflow: auto';
    viewport.style.overflowAnchor = 'none';
    content.style.paddingBottom = '';
    content.replaceChildren(...Array.from({ length: 20 }, () => row(100)));
    viewport.append(content);
    document.body.append(viewport);
    list = keptInPlace(viewport, content, () => undefined);
    list.goToEnd();
    await painted();
    await painted();
  });
  afterEach(() => {
    list.stop();
    viewport.remove();
  });

  it.each<[string, () => void]>([
    ['a long message arrives', () => content.append(row(300))],
    ['the keyboard opens', () => (viewport.style.height = '200px')],
    ['a long message disappears', () => content.lastElementChild!.remove()],
    ['it gets space for a floating button', () => (content.style.paddingBottom = '72px')],
  ])('stays at its end when %s just after another message', async (_, change) => {
    content.append(row(300));
    await painted();
    change();
    await painted();
    await painted();
    expect(toEnd()).toBe(0);
  });

  it('follows the finger while older messages arrive', async () => {
    viewport.scrollTop = 500;
    await painted();
    await painted();
    const shown = content.children[6]!;
    viewport.scrollTop = 450;
    const { top } = shown.getBoundingClientRect();
    content.prepend(row(700));
    await painted();
    await painted();
    expect(shown.getBoundingClientRect().top).toBe(top);
  });
});
