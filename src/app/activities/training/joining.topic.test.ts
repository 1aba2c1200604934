import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import type { TrainingGroup } from '../../core/data/training/training-group.record';
import type { TrainingJoinRequest } from '../../core/data/training/training-join-request.record';
import { TrainingService } from '../../domain/training/training.service';
import type { ClassesTopic } from './classes.topic';
import { joiningTopic } from './joining.topic';

it('shows a sent request as loading until it is in the list, and as sent until it is answered', async () => {
  const requestJoin = vi.fn(() => Promise.resolve());
  TestBed.configureTestingModule({ providers: [{ provide: TrainingService, useValue: { requestJoin } }] });
  const myRequests = signal<readonly TrainingJoinRequest[]>([]);
  const getRequestForGroup = () => myRequests()[0];
  const texts = signal({ requestSent: 'Sent', requestSendError: 'Not sent' });
  const classes = { clubId: () => 'clube', texts, myRequests, getRequestForGroup } as unknown as ClassesTopic;
  const joining = TestBed.runInInjectionContext(() => joiningTopic(classes, () => undefined));

  expect(joining.isRequestComing()).toBe(false);
  await joining.requestJoin({ id: 'segunda' } as TrainingGroup);
  expect(joining.isRequestComing()).toBe(true);
  myRequests.set([{ groupId: 'segunda', status: 'pending' } as TrainingJoinRequest]);
  expect(joining.isRequestComing()).toBe(false);
  expect(joining.message()?.text).toBe('Sent');
  myRequests.set([{ groupId: 'segunda', status: 'accepted' } as TrainingJoinRequest]);
  expect(joining.message()).toBeNull();

  requestJoin.mockRejectedValueOnce(new Error('full'));
  await joining.requestJoin({ id: 'terca' } as TrainingGroup);
  expect(joining.isRequestComing()).toBe(false);
});

it('no longer says that a request was sent when an admin has answered it', async () => {
  const requestJoin = () => Promise.resolve();
  TestBed.configureTestingModule({ providers: [{ provide: TrainingService, useValue: { requestJoin } }] });
  const status = signal('pending');
  const classes = {
    clubId: () => 'clube',
    texts: signal({ requestSent: 'Pedido enviado.' }),
    myRequests: signal([]),
    getRequestForGroup: () => ({ status: status() }),
  } as unknown as ClassesTopic;
  const joining = TestBed.runInInjectionContext(() => joiningTopic(classes, () => undefined));
  await joining.requestJoin({ id: 'segunda' } as TrainingGroup);
  expect(joining.message()?.text).toBe('Pedido enviado.');
  status.set('accepted');
  expect(joining.message()).toBeNull();
});
