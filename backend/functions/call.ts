import type { Caller } from '../accounts/account-world';
import type { FunctionWorld } from './function-world';

export interface Call {
  readonly world: FunctionWorld;
  readonly caller: Caller | undefined;
  /** The JSON payload, not yet checked. */
  readonly data: Readonly<Record<string, unknown>>;
  /** The origin of the app's pages, for links in mails. Determined by the server, not by the caller. */
  readonly origin: string;
  /** The caller's network address, for limits on calls that need no sign-in. */
  readonly from: string;
}

export type Callable = (call: Call) => unknown;
