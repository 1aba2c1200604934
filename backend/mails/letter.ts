import type { AppLanguage } from '../../src/app/core/language/app-language';
import { truncate } from '../../src/app/core/tools/truncate';
import { letterTexts, type LetterKind, type LetterNames } from './letter.texts';

export interface LetterFacts extends LetterNames {
  readonly kind: LetterKind;
  readonly language: AppLanguage;
  readonly link: string;
  /** The code of an invite, which can be typed into the app on another device. */
  readonly shortCode: string;
}

export interface Letter {
  readonly subject: string;
  readonly text: string;
  readonly html: string;
}

/**
 * Makes a name safe for a mail, because users choose their names: short, without markup or anything that mail programs
 * turn into links.
 */
const nameIn = (typed: string): string => {
  const name = typed
    .normalize('NFKC')
    .replace(/\p{Cf}/gu, '')
    .replace(/[\s\p{Cc}/\\:@<>]+/gu, ' ')
    // Mail programs turn two words with a dot between them into a link.
    .replace(/\.(?=[\p{L}\d])/gu, '. ')
    .trim();
  return truncate(name, 60).trim();
};

/** Whether a name looks like a URL or an email address. */
const isAddress = (typed: string): boolean =>
  /:\/\/|\b[Ww]{3}\.|@|[\p{L}\d-]{2,}\.(?!\p{Lu}\p{Ll})\p{L}{2,}/u.test(
    typed.normalize('NFKC').replace(/\p{Cf}/gu, ''),
  );

const personIn = (typed: string): string => (isAddress(typed) ? '' : nameIn(typed));

export function writeLetter({ kind, language, link, shortCode, ...names }: LetterFacts): Letter {
  const { code, linkHint, ...texts } = letterTexts[language];
  const club = nameIn(names.club);
  const { subject, title, lines, action, note } = texts[kind]({ club, person: personIn(names.person) });
  const parts = [title, ...lines, `${action}:\n${link}`, shortCode && `${code}: ${shortCode}`, note, 'Tovalo'];

  // Styles are inline, because many mail programs ignore style sheets.
  const html = `<!doctype html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<meta name="color-scheme" content="light">
<title>${escaped(subject)}</title>
</head>
<body style="margin:0;background:#f2f5fa;color:#0b1b33;font:16px/1.5 -apple-system,'Segoe UI',Roboto,Helvetica,Arial,sans-serif">
<div style="display:none;max-height:0;overflow:hidden">${escaped(lines[0] ?? '')}</div>
<table role="presentation" width="100%" cellpadding="0" cellspacing="0"><tr><td align="center" style="padding:24px 12px">
<table role="presentation" width="100%" cellpadding="0" cellspacing="0" style="max-width:480px;text-align:left">
<tr><td style="padding:0 8px 14px;color:#4d5f7a;font-size:15px;font-weight:700;overflow-wrap:anywhere">${escaped(club || 'Tovalo')}</td></tr>
<tr><td style="padding:28px 24px;border-radius:20px;background:#ffffff;overflow-wrap:anywhere">
<h1 style="margin:0 0 14px;font-size:24px;line-height:1.25">${escaped(title)}</h1>
${lines.map((line) => `<p style="margin:0 0 16px">${escaped(line)}</p>`).join('\n')}
<p style="margin:24px 0 0"><a href="${escaped(link)}" style="display:block;padding:15px 20px;border-radius:14px;background:#266de9;color:#ffffff;font-size:17px;font-weight:700;text-align:center;text-decoration:none">${escaped(action)}</a></p>
${shortCode && codeBox(code, shortCode)}
</td></tr>
<tr><td style="padding:18px 8px 0;color:#4d5f7a;font-size:13px;overflow-wrap:anywhere">
<p style="margin:0 0 16px">${escaped(note)}</p>
<p style="margin:0 0 16px">${escaped(linkHint)}<br><a href="${escaped(link)}" style="color:#1c4fc4">${escaped(link)}</a></p>
<p style="margin:0;font-weight:700">Tovalo</p>
</td></tr>
</table>
</td></tr></table>
</body>
</html>
`;
  return { subject, text: `${parts.filter(Boolean).join('\n\n')}\n`, html };
}

const codeBox = (label: string, code: string): string =>
  `<p style="margin:24px 0 0;padding:14px 16px;border-radius:14px;background:#f2f5fa;color:#4d5f7a;font-size:14px">${escaped(label)}<br><strong style="color:#0b1b33;font-size:22px;letter-spacing:3px">${escaped(code)}</strong></p>`;

const entities: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};
export const escaped = (text: string): string => text.replace(/[&<>"']/g, (sign) => entities[sign] ?? sign);
