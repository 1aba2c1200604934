import { TestBed } from '@angular/core/testing';

import type { FriendlyMatchCreateInput } from '../../domain/friendly-matches/friendly-match.service';
import { FriendlyMatchCreateModalComponent } from './friendly-match-create-modal.component';
import { futureInstant, isEventImage, nextFullHour } from './friendly-match-create-modal.rules';

const channelsNamed = (ids: string) => [...ids].map((id) => ({ id, title: id }));

describe('time of a new match', () => {
  it.each([
    ['2030-05-04T14:37', '2030-05-04 15:00'],
    ['2030-12-31T23:10', '2031-01-01 00:00'],
  ])('offers the next full hour at %s', (now, offered) => {
    const { date, time } = nextFullHour(new Date(now));
    expect(`${date} ${time}`).toBe(offered);
  });

  it('must be in the future', () => {
    const now = new Date('2030-05-04T15:00').getTime();
    expect(futureInstant({ date: '2030-05-04', time: '15:01' }, now)).toBe(new Date(now + 60_000).toISOString());
    for (const time of ['15:00', '14:59', '']) expect(futureInstant({ date: '2030-05-04', time }, now)).toBe(undefined);
    expect(futureInstant({ date: '', time: '15:01' }, now)).toBe(undefined);
  });
});

it.each([
  ['image/PNG', 5_242_880, true],
  ['image/png', 5_242_881, false],
  ['image/gif', 1, false],
])('accepts a picture of type %s with %i bytes: %s', (type, size, taken) =>
  expect(isEventImage({ type, size })).toBe(taken),
);

describe('form of a new match', () => {
  async function open(inputs: Record<string, unknown> = {}) {
    const fixture = TestBed.createComponent(FriendlyMatchCreateModalComponent);
    const all = { leagueId: 'liga', channels: channelsNamed('abcdef'), showChannelPicker: true, ...inputs };
    for (const [name, value] of Object.entries(all)) fixture.componentRef.setInput(name, value);
    const sent: FriendlyMatchCreateInput[] = [];
    const cancelled = vi.fn();
    fixture.componentInstance.submitted.subscribe((match) => sent.push(match));
    fixture.componentInstance.cancelled.subscribe(cancelled);
    await fixture.whenStable();
    const element: HTMLElement = fixture.nativeElement;
    const button = (name: string) =>
      [...element.querySelectorAll('button')].find((found) => found.textContent?.trim().startsWith(name));
    const tap = async (...names: string[]) => {
      for (const name of names) {
        button(name)!.click();
        await fixture.whenStable();
      }
    };
    const error = () => element.querySelector('[role=alert]')?.textContent;
    const set = async (name: string, value: unknown) => {
      fixture.componentRef.setInput(name, value);
      await fixture.whenStable();
    };
    return { fixture, form: fixture.componentInstance, element, button, tap, error, set, sent, cancelled };
  }

  it('publishes a friendly match of a player, but no event', async () => {
    const { button, tap, sent, form } = await open();
    expect(button('Evento')).toBe(undefined);
    form.selectMatchType('event');
    await tap('8', 'M3', '#b', 'Publicar jogo');
    expect(sent).toEqual([
      {
        leagueId: 'liga',
        channelIds: ['a', 'b'],
        startsAt: expect.stringMatching(/T\d\d:00:00\.000Z$/),
        capacity: 8,
        level: 'm3',
        type: 'friendly',
        requestId: expect.any(String),
      },
    ]);
  });

  it('requires one to five channels', async () => {
    const { tap, error, sent, set } = await open();
    await tap('#b', '#c', '#d', '#e', '#f');
    expect(error()).toBe('Seleciona no máximo cinco canais.');
    await tap('✓a', '✓b', '✓c', '✓d', '✓e', 'Publicar jogo');
    expect([error(), sent]).toEqual(['Seleciona pelo menos um canal.', []]);
    await set('channels', channelsNamed('xy'));
    await tap('Publicar jogo');
    expect(sent[0]?.channelIds).toEqual(['x']);
  });

  it('announces the match in the first channel without a picker', async () => {
    const { tap, sent, error, set } = await open({ showChannelPicker: false });
    await tap('Publicar jogo');
    expect(sent[0]?.channelIds).toEqual(['a']);
    await set('channels', []);
    await tap('Publicar jogo');
    expect([sent.length, error()]).toEqual([1, 'Seleciona pelo menos um canal.']);
  });

  it('clears the description and the picture when the type changes from an event', async () => {
    const { form, element, tap, sent, set } = await open({ isAdmin: true, language: 'en-US' });
    const choose = (type: string) => {
      const chooser = element.querySelector<HTMLInputElement>('input[type=file]')!;
      const files = new DataTransfer();
      files.items.add(new File(['x'], 'court', { type }));
      chooser.files = files.files;
      form.selectEventImage(chooser);
    };
    await tap('Event');
    choose('image/webp');
    choose('image/gif');
    expect(form.validationError()).toBe('Choose a JPG, PNG or WEBP image up to 5 MB.');
    form.updateDescription(` ${'x'.repeat(600)}`);
    await tap('Publish match');
    expect(sent[0]).toMatchObject({ type: 'event', description: 'x'.repeat(499), eventImageFile: { name: 'court' } });

    await tap('Friendly', 'Event', 'Publish match');
    expect(sent[1]).toMatchObject({ type: 'event' });
    expect(Object.keys(sent[1]!)).not.toContain('description');
    expect(Object.keys(sent[1]!)).not.toContain('eventImageFile');

    form.updateDescription('x');
    await set('isAdmin', false);
    await set('isAdmin', true);
    expect([form.matchType(), form.description()]).toEqual(['friendly', '']);
  });

  it('opens as new after a friendly match was not published, but with the text of an event', async () => {
    const reopen = async ({ fixture }: Awaited<ReturnType<typeof open>>) => {
      fixture.destroy();
      return open({ isAdmin: true });
    };
    const first = await open({ isAdmin: true });
    await first.tap('8');
    const second = await reopen(first);
    expect(second.form.capacity()).toBe(4);
    await second.tap('8', 'Evento');
    second.form.updateDescription('Torneio');
    const third = await reopen(second);
    expect([third.form.capacity(), third.form.description()]).toEqual([8, 'Torneio']);
    third.element.querySelector<HTMLElement>('app-earlier-input button')!.click();
    expect([third.form.capacity(), third.form.description()]).toEqual([4, '']);
  });

  it('is locked while submitting', async () => {
    const { fixture, element, button, set, cancelled } = await open();
    expect(document.body.className).toContain('friendly-match-modal-open');
    await set('submitting', true);
    await set('externalError', 'Sem rede.');
    const controls = [button('A publicar…'), button('Cancelar'), button('8'), element.querySelector('[type=date]')];
    expect(controls.map((control) => control?.matches(':disabled'))).toEqual([true, true, true, true]);
    expect(element.querySelector('[role=alert]')?.textContent).toBe('Sem rede.');
    element.querySelector('dialog')!.click();
    expect(cancelled).not.toHaveBeenCalled();
    fixture.destroy();
    expect(document.body.className).not.toContain('friendly-match-modal-open');
  });
});
