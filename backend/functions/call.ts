import type { Caller } from '../accounts/account-world';
import type { FunctionWorld } from './function-world';

export interface Call {
  readonly world: FunctionWorld;
  readonly caller: Caller | undefined;
  /** The JSON payload, not yet checked. */
  readonly data: Readonly<Record<string, unknown>>;
  /** Where the app's pages stand for whoever gets a link to one. Only the place where functions run can tell. */
  readonly origin: string;
  /** The network address from which somebody calls, to count what can be guessed. */
  readonly from: string;
}

export type Callable = (call: Call) => unknown;
