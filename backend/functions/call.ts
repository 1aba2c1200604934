import type { Caller } from '../accounts/account-world';
import type { FunctionWorld } from './function-world';
import type { Payload } from './payload';

/** A call of a function. `Sent` is what the app sends. The server can't rely on it: any client can send anything. */
export interface Call<Sent = unknown> {
  readonly world: FunctionWorld;
  readonly caller: Caller | undefined;
  /** The JSON payload, not yet checked. */
  readonly data: Unchecked<Sent>;
  /** Never set. The app's types read it. */
  readonly sent?: Sent;
  /** The origin of the app's pages, for links in mails. Determined by the server, not by the caller. */
  readonly origin: string;
  /** The caller's network address, for limits on calls that need no sign-in. */
  readonly from: string;
}

/** The fields of the payload, with unknown values. */
type Unchecked<Sent> = [keyof Sent] extends [never] ? Payload : Readonly<Partial<Record<keyof Sent & string, unknown>>>;

/** A function with any payload. */
export type Callable = (call: Call<never>) => unknown;

/** A call as it arrives, before it gets a world. */
export type ReceivedCall = Omit<Call<never>, 'world'>;

/** The hosted project adds this to an answer if it is still deleting data. */
export interface MayBeClearing {
  readonly isClearing?: boolean;
}
