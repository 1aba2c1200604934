import { signal } from '@angular/core';

import { liveForm } from './live-form';

it('follows the record in everything that the user has not edited', () => {
  const [id, record] = [signal('a'), signal({ name: 'Rui', days: [1], shown: { wins: true, sets: true } })];
  const form = liveForm(record, id);
  form.edit({ name: 'Rui Sá', shown: { wins: false, sets: true } });
  record.set({ name: 'R.', days: [2], shown: { wins: true, sets: false } });
  expect(form.value()).toEqual({ name: 'Rui Sá', days: [2], shown: { wins: false, sets: false } });
  form.edit({ name: 'R.' });
  expect(form.edits()).toEqual({ shown: { wins: false, sets: false } });
  form.discard();
  expect([form.value(), form.hasEdits()]).toEqual([record(), false]);

  form.edit({ name: 'Ana' });
  id.set('b');
  expect(form.hasEdits()).toBe(false);
});

it('keeps an edit that the record shows for a moment, because its write was refused', () => {
  const record = signal({ name: 'Rui' });
  const form = liveForm(record);
  form.edit({ name: 'Ana' });
  record.set({ name: 'Ana' });
  expect([form.value(), form.hasEdits()]).toEqual([{ name: 'Ana' }, false]);
  record.set({ name: 'Rui' });
  expect([form.value(), form.hasEdits()]).toEqual([{ name: 'Ana' }, true]);
});

it('keeps after a save what was edited meanwhile, in the same record or another one', async () => {
  const [id, record] = [signal('a'), signal({ name: 'Rui', note: '', days: [1] })];
  const form = liveForm(record, id);
  const saveWhile = (meanwhile: () => void) =>
    form.save(async (edits) => {
      meanwhile();
      record.update((stored) => ({ ...stored, ...edits }));
    });
  form.edit({ name: 'Rui Sá', note: 'Novo' });
  await saveWhile(() => form.edit({ note: 'Novo bar' }));
  expect(form.edits()).toEqual({ note: 'Novo bar' });
  expect(form.isOvertaken('note', 'Novo')).toBe(false);
  record.update((stored) => ({ ...stored, name: 'Rui S.', days: [2] }));
  expect(form.value()).toEqual({ name: 'Rui S.', note: 'Novo bar', days: [2] });
  await saveWhile(() => form.edit({ note: 'Novo' }));
  expect(form.edits()).toEqual({ note: 'Novo' });

  await saveWhile(() => {
    id.set('b');
    form.edit({ name: 'Ana' });
  });
  expect(form.value().name).toBe('Ana');
  await expect(form.save(() => Promise.reject(new TypeError()))).rejects.toThrow();
  expect(form.hasEdits()).toBe(true);
  await saveWhile(() => undefined);
  expect(form.hasEdits()).toBe(false);
});

it('keeps an edit of another record that equals the one being saved', async () => {
  const id = signal('a');
  const form = liveForm(() => ({ name: 'Rui' }), id);
  form.edit({ name: 'Ana' });
  await form.save(async () => {
    id.set('b');
    form.edit({ name: 'Ana' });
  });
  expect(form.edits()).toEqual({ name: 'Ana' });
});

it('says once that other people have changed an edited field', () => {
  const record = signal({ court: '1', note: '' });
  const form = liveForm(record);
  form.edit({ court: '2' });
  expect([form.isOvertaken('court', '1'), form.isOvertaken('note', 'Chuva')]).toEqual([false, false]);
  expect([form.isOvertaken('court', '3'), form.isOvertaken('court', '3')]).toEqual([true, false]);
});
