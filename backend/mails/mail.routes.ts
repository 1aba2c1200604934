import type { SentMail } from '../accounts/account-world';
import type { Route } from '../http/route';
import { escaped } from './letter';

/** A page with all mails that the hosted project would have sent, newest first. */
export const mailsPage = (mails: readonly SentMail[]): string => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Mails · Tovalo</title>
<style>
  body { max-width: 520px; margin: 24px auto; padding: 0 12px; font: 16px/1.5 system-ui, sans-serif; }
  iframe { box-sizing: border-box; width: 100%; height: 560px; border: 1px solid #ccd; border-radius: 12px; }
</style>
<h1>Mails</h1>
${mails.toReversed().map(showMail).join('\n') || '<p>None yet.</p>'}
</html>
`;

function showMail({ to, kind, link, sentAt, letter }: SentMail): string {
  const page = letter
    ? `<iframe title="${escaped(letter.subject)}" sandbox="allow-popups allow-popups-to-escape-sandbox" srcdoc="${escaped(letter.html.replace('<head>', '<head><base target="_blank">'))}"></iframe>`
    : `<p><a href="${escaped(link)}" target="_blank">${escaped(link)}</a></p>`;
  return `<h2>${escaped(to)}</h2><p>${escaped(letter?.subject ?? kind)} · ${escaped(sentAt)}</p>${page}`;
}

export const mailRoutes: readonly Route[] = [
  {
    method: 'GET',
    path: /^\/mails$/,
    answer: (request) => ({
      headers: { 'Content-Type': 'text/html; charset=utf-8' },
      body: mailsPage(request.world(request.query.get('project')).mails),
    }),
  },
];
