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

it('ends the edits that it has saved, but not those of the next record', async () => {
  const id = signal('a');
  const form = liveForm(() => ({ name: 'Rui' }), id);
  form.edit({ name: 'Ana' });
  await expect(form.save(() => Promise.reject(new TypeError()))).rejects.toThrow();
  expect(form.hasEdits()).toBe(true);
  await form.save(async () => {
    id.set('b');
    form.edit({ name: 'Ana' });
  });
  expect(form.edits()).toEqual({ name: 'Ana' });
  await form.save(async () => undefined);
  expect(form.hasEdits()).toBe(false);
});

it('says once that other people have changed an edited field', () => {
  const record = signal({ court: '1', note: '' });
  const form = liveForm(record);
  form.edit({ court: '2' });
  expect([form.isOvertaken('court', '1'), form.isOvertaken('note', 'Chuva')]).toEqual([false, false]);
  expect([form.isOvertaken('court', '3'), form.isOvertaken('court', '3')]).toEqual([true, false]);
});
