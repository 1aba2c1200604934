import { phoneApps } from '../../phone-apps.config';

const address = 'https://iid.googleapis.com/iid/v1:batchImport';
const mostTokens = 100;

/**
 * Converts Apple's device tokens (APNs), which iPhones give the app, to registration tokens of the push service. The
 * result has no entry for invalid tokens.
 */
export async function readAppleTokens(
  tokens: readonly string[],
  accessToken: string,
  ask = fetch,
): Promise<ReadonlyMap<string, string>> {
  const found = new Map<string, string>();
  for (let at = 0; at < tokens.length; at += mostTokens) {
    const wanted = { application: phoneApps.id, sandbox: false, apns_tokens: tokens.slice(at, at + mostTokens) };
    const headers = {
      Authorization: `Bearer ${accessToken}`,
      access_token_auth: 'true',
      'Content-Type': 'application/json',
    };
    const response = await ask(address, { method: 'POST', headers, body: JSON.stringify(wanted) });
    if (!response.ok) throw new Error(`Converting APNs tokens failed: ${response.status} ${await response.text()}`);
    const { results = [] } = (await response.json()) as {
      results?: readonly { apns_token: string; registration_token?: string }[];
    };
    for (const { apns_token: apple, registration_token: own } of results) if (own) found.set(apple, own);
  }
  return found;
}
