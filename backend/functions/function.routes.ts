import { callerOf } from '../accounts/tokens';
import { BackendError } from '../errors';
import type { LocalRequest, Reply, Route } from '../http/route';
import { nearOrigin } from '../mails/links';
import { callables } from './callables';
import { invalid, isPayload } from './payload';

async function answerCall(request: LocalRequest): Promise<Reply> {
  const call = callables.get(request.part('name'));
  if (!call) throw new BackendError('not-found', `There is no function "${request.part('name')}".`);
  const { data = {} } = await request.json();
  if (data !== null && !isPayload(data)) throw invalid('request');
  const world = request.world(request.part('project'));
  world.usage.functionCalls += 1;
  world.attempt(request.part('name'));
  const caller = callerOf(world, request.token);
  const from = request.incoming.socket.remoteAddress ?? '';
  const given = { caller, data: data ?? {}, origin: nearOrigin(request.header('origin')), from };
  await world.meter?.call(call, given);
  const result = await call({ ...given, world });
  return { body: { result: result ?? null } };
}

export const functionRoutes: readonly Route[] = [
  { method: 'POST', path: /^\/(?<project>[^/]+)\/europe-west1\/(?<name>\w+)$/, answer: answerCall },
];
