import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { taskList } from './task-list';

function listOf(tasks: string, first?: number) {
  const [open, filter] = [signal<string | undefined>(tasks), signal('all')];
  const list = TestBed.runInInjectionContext(() =>
    taskList({ open: () => open()?.split(''), keyOf: (task) => task, of: filter, first }),
  );
  const shown = () =>
    list
      .rows()
      .map(({ key, isDone }) => (isDone ? `(${key})` : key))
      .join('');
  return { open, filter, list, shown };
}

it('keeps rows in place until the admin moves on, also if another admin has done the task', () => {
  const { open, filter, list, shown } = listOf('abc');
  expect(shown()).toBe('abc');
  open.set('bc');
  expect(shown()).toBe('(a)bc');
  // A new task comes first in the order of the list.
  open.set('db');
  expect([shown(), list.count()]).toEqual(['(a)b(c)d', 2]);
  // The task is open again.
  open.set('adb');
  expect(shown()).toBe('ab(c)d');
  // The tasks load again.
  open.set(undefined);
  expect(shown()).toBe('ab(c)d');
  open.set('');
  expect([shown(), list.count()]).toEqual(['(a)(b)(c)(d)', 0]);
  open.set('db');
  filter.set('pending');
  expect(shown()).toBe('db');
});

it('shows as many open tasks as before when one is done', () => {
  const { open, list, shown } = listOf('abcdefg', 3);
  expect(shown()).toBe('abc');
  // The last one was not shown yet.
  open.set('acdef');
  expect([shown(), list.end()]).toEqual(['a(b)cd', 3]);
  list.grow();
  expect([shown(), list.end()]).toEqual(['a(b)cdef', undefined]);
});
