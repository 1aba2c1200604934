import { foldText } from '../../core/names/text-keys';

/** "active" players have a place in a division. "outside" players belong to the club, but not to the league. */
export type PastedStatus = 'active' | 'substitute' | 'outside';

/** What a text says about the people in it, beside it or below it. */
export interface Said {
  /** The words for a status, such as "suplente". */
  readonly status?: string;
  /** The number or the name of a division. */
  readonly division?: string;
  /** Words that can mean several things, such as "Div. 1 ou 2?". */
  readonly unclear?: string;
}

/** What two texts say. The first one takes precedence. */
export const bothSaid = (first: Said, second: Said): Said => ({
  status: first.status ?? second.status,
  division: first.division ?? second.division,
  unclear: first.unclear ?? second.unclear,
});

const anyOf = (...patterns: readonly RegExp[]): RegExp => new RegExp(patterns.map(({ source }) => source).join('|'));

/** Removes what surrounds the words of a text: "*Suplentes (3):* 🎾" becomes "suplentes". */
export const wordsIn = (text: string): string =>
  foldText(text.replace(/\([^\p{L}()]*\)/gu, '').replace(/[’`´]/g, "'")).replace(/^[^a-z\d❌]+|[^a-z\dª?❌]+$/g, '');

/** The words between the parts of a name, as in "João da Silva" and "Jan van der Berg". */
export const smallWord = /^(d[aeo]s?|del|di|du|e|y|i|l[ao]s?|el|van|von|de[nr]|te[nr]|bin|ibn|abu|al|ul|a[fv]|ap|zu)$/;

/** The names of groups without an order, and of those that a club calls by a medal. */
const groupName =
  /^(mascul\w+|fem[ei]nin\w+|mist[oa]s?|mixt[oa]s?|mixed|homens|hombres|senhor(as|es)|mulheres|mujeres|ladies|men|women|chic[oa]s|boys|girls|veteran[oa]s|platin\w+|diamante?s?|diamond|ou?ro|gold|prata|plata|silver|bron[cz]e)$/;
const divisionWord = 'div(?:is\\w+)?|grupo?|group|[qc]uadro|pool|serie|tier|cat(?:egoria|egory)?';

/** Words that stand in titles, greetings and answers, but in few names. */
const listWords = anyOf(
  /^((sub)?total|count|gera(l|is)|media|membros?|miembros?|members?|vag[ao]s?|li[vb]res?|tbc|jogador\w*|jugador\w*|players?|relac\w+|participantes?|inscri\w+|atletas?|soci[oa]s?|pessoas|personas|people|list(as?|s|ado|agem)?|n[ro]|nº|numero|nome|nombre|name|emails?|pts|pontos|puntos|points|tel|pagina|ranking|classificacao|clasificacion)$/,
  /^(ligas?|liguilla|league|ladder|doubles|finals?|tables?|tabela|tabla|report|places?|torneio|torneo|tournament|club\w*|padel|tennis|tenis|epoca|temporada|season|outono|otono|autumn|inverno|invierno|winter|verao|verano|summer|jornada|ronda|round|fase|pista|campo|court|nivel|level|categor\w+|divis\w+|div|grup\w*|[qc]uadro|nenhum|ninguem|none|nadie|groups?|series?|equip\w+|teams?|duplas?|parejas?|pairs?)$/,
  /^(prim(eir|er)a|segundas?|tercas?|terc(eir|er)a|quartas?|sextas?|lunes|martes|miercoles|jueves|viernes|(mon|tues|wednes|thurs|fri|satur|sun)days?|feira|horas?|hoje|hoy|today|ontem|ayer|copi\w+|copy|max\w*|aviso|inicio|presentes|juniors?|committee|like|reply|pessoal|malta|\w*encaminhad\w+|forwarded|reuniao|gosto|responder|yesterday|mon|tues?|wed|thurs?|fri|votos?|votes?)$/,
  /^(outr[oa]s|otr[oa]s|obrigad[oa]|gracias|thanks|bo[am]|buen[ao]s|hola|hi|hello|dear|quem|quien|who|please|the|direit[ao]|esquerd[ao]|derecha|izquierda|drive|reves|pronto|entao|olha|capit\w+|captain|los|las|not|restantes|true|false|guests|confirmed|attending|going|playing|pagad\w+|pend\w+|cumprimentos|abracos?|beijinhos|saludos|regards|wishes|direcao|president\w*|secretar\w+)$/,
  /^(nao|yes|si|sim|bjs|oh|ok|ac?tiv[ao]s?|confirmad[oa]s?|pag(ou|ar|a|o|as|os)|paid|owes|mb ?way|bizum|nov[oa]|new|falta[mn]?|convidad\w+|supl(entes?)?|reserv\w*|substitut\w+|subs?|fora|eu|yo|tu|me|you|por|vou|voy|[en]a|e[mn]|can't)$/,
);
/** Those of them that are surnames, too. */
export const alsoSurname =
  /^(winter|summer|prata|plata|ouro|oro|gold|silver|bronze|diamond|bom|bueno|nov[oa]|campo|malta|capitao|captain|court|sabado|friday|oh)$/;
export const isListWord = (text: string): boolean => {
  const word = /[a-zº]+('[tm])?/.exec(foldText(text))?.[0] ?? '';
  return listWords.test(word) || groupName.test(word);
};

const substitute =
  /\bsupl(?!ic)|\breserv(as?|es?|ist\w*)$|^reserv(?!a de)|\bsu[bp]s?\b(?![- ]\d)|\bsubst|substituir|suplir|\bespera$|^lista de espera|\bwaiting( list)?$|\bstand-?by|\bfills? in\b|\b(spare|back-?up)$|^(so(lo)? )?s[ei] faltar?( alg\w+)?$/;
/** Verbs and negations for people who don't play at all. */
const absence = anyOf(
  /\b(sa(ir?|em|iu|iram|idas?)\b|desist\w+|abandon\w+|deix(ou|aram|am?) |^fora$|(de|fica\w*) fora$|fora (d|es)\w+|este ano na?o\b|so volta|volta para o|emigr\w+|mudou(?! de (n|t|e))|parou|pausa|cancel\w+|ausentes?$|(?<!\b([tl]e|os|vos) )pass?o\b(?! ([ao]s?|el|l[ao]s?|mi|por|lista\w*)\b)|nao cont\w+|inac?tiv\w+|disabled)/,
  /\b(nao|ja nao) (\w+ )?(jog\w+|pode\w*|posso|vai|vao|vou|entr\w+|particip\w+|continu\w+|renov\w+|d[ao]|consig\w+|quer\w*|se inscr\w+)\b/,
  /\b(bajas?(?! (a|de) (la )?(\d|prim|seg))|baix(a|as|es)|fuera|tampoco|tambem nao|me voy|(lo |la )?deja[nr]?|dejo|salen?|se (ha )?(muda\w*|fue|va|ido|borra|cae)|descansa|borrar|quitar|renuncia|retirad[oa]|ya no|no (\w+ )?(jueg\w+|jug[au]\w+|pued\w+|podr\w+|va|van|voy|sigue\w*|repite|renueva|particip\w+|cont\w+|quier\w+|apunt\w+))\b/,
  /\b((has|have|who) left|^left$|left (the|us|in|for|after|last|this)\b|former|leav(es|ing|ers)|quit|stopped|(dropp|pull)\w+ out|moved|gone|a break|away|withdr\w+|outside|out(?![-/.]\w)|no longer|cannot|can.?t|won.?t|declin\w+|recus\w+|rechaz\w+|isn.?t|absent|unavailable|indispon\w+|retired|resign\w+|removed?|resting)\b/,
  /\b(not|non).(play\w+|going|attending|this|available|coming|returning|back)\b|^(nao|no|false)( \d+)?$/,
);
/** Days and hours: who can't play on Mondays is still a player. */
export const times =
  /\b(segundas?|tercas?|quartas?|quintas?|sextas?|sabados?|domingos?|lunes|martes|miercoles|jueves|viernes|\w+days?|fi[mn](es|s)? de semana|weekends?|antes|depois|despues|before|after|semana|week|manhas?|mananas?|mornings?|tardes?|noites?|noches?|evenings?)\b|\d ?h|\d:\d|[2-6]ª|\d (al?|ate|to) \d|\b(until|till|ate|hasta) (\w+ )?\d|\b\d\d?-\d\d?\b/;
const active =
  /^(j[ou]gadores )?((na|en la|in( the)?) (liga|league)|titular(es)?|ac?tiv[aoe]s?|(confirmad|inscrit|efetiv|pag)[oa]s?|confirmed|j[ou]gadora?|player|(por|falta) pagar|nov[oa]s?|nuev[oa]s?|new( players?)?|altas|siguen|continuam|joiners|staying|entra(m|ram|n)?|joga[mr]?|juegan?|play(s|ing)|tambem|tambien|ok|s[iy]m?|yes|in|true|[xys])( \d+)?$/;

export function statusIn(text: string): PastedStatus | undefined {
  const words = wordsIn(text);
  if (substitute.test(words)) return 'substitute';
  if (absence.test(words) && !times.test(words)) return 'outside';
  return active.test(words) ? 'active' : undefined;
}

export const isNotActive = (text = ''): boolean => (statusIn(text) ?? 'active') !== 'active';

/** "Terça" and "Quarta" are days. */
const ordinals = [
  /\b(prim(?:eir|er)[ao]?|first|one)\b/,
  /\b(segund[oa]|segon[ao]?|second|two)\b/,
  /\b(terce\w+|third|three)\b/,
  /\b([qc]uart[oa]|fourth|four)\b(?= div)/,
];
const divisionNumbers = [
  // "Box" only counts in front of a number, because it is also a surname.
  new RegExp(`\\b(?:${divisionWord}|box|d|g)\\W{0,3}(\\d{1,2})(?![\\d/])`),
  new RegExp(`(?<![\\d/])(\\d{1,2})\\W{0,3}(?:[ao]|st|nd|rd|th)?\\W{0,3}(?:${divisionWord})\\b`),
  /^(\d{1,2})\W*(?:[ao]|st|nd|rd|th)?$/,
  // "Sobe à 1ª", but not "Só à 2ª", which is a day
  /(?:^|\b(?:sobe|desce|passa|sube|baja|pasa|up|down|fica\w*|est\w+|jog\w+) )(?:na|a|para|para a|en|a la|to) (\d)\b/,
];
const divisionLetter = new RegExp(`(?:^|\\b(?:${divisionWord}) )([a-h]|i{1,3}|iv)(?:$| div|[,:]| [-–(])`);

/** The number of a division such as "2", "2ª divisão", "Segunda divisão", "Grupo B", "B" or "Divisão II". */
export function divisionNumberIn(text: string): string | undefined {
  // Dates and the numbers of members can stand beside a division.
  const typed = wordsIn(text.replace(/\d{1,4}([/.-]\d{1,4}){2}|\d{3,}/g, ''));
  const words = ordinals.reduce((all, word, index) => all.replace(word, `${index + 1}`), typed);
  const [, number] = divisionNumbers.map((pattern) => pattern.exec(words)).find(Boolean) ?? [];
  const [, letter = ''] = divisionLetter.exec(words) ?? [];
  const roman = ['i', 'ii', 'iii', 'iv'].indexOf(letter);
  if (!letter) return number;
  return number ?? `${(roman < 0 ? 'abcdefgh'.indexOf(letter) : roman) + 1}`;
}

/** The group in a title such as "Ladies" and "Grupo Ouro:". */
function groupIn(title: string): string | undefined {
  const name = title.replace(/^\P{L}*((grupo?|group|liga|div\p{L}*|cat\p{L}*)\.? )?|\P{L}+$/giu, '');
  return groupName.test(foldText(name)) ? name : undefined;
}

const doubt = anyOf(
  /\?|\b(talvez|se calhar|tal ?vez|quizas?|dud[ao]s?|duvidas?|maybe|perhaps|might|depend\w*|not sure|unsure|probabl\w+|provavel\w+|tentative|let you know|(no|hasn.?t) repl\w+|needs? to|nao (sei|sabe|confirm\w+|respond\w+)|no (lo )?(se|sabe|ha c\w+)|acho que|creo que|a lo mejor|em principio|en principio|vai ver|a ver|(por|a|sin|falta|to|will) confirm(ar)?|confirma|50.50|tbc|waiting to|sem resposta)\b/,
  /\b(sob(e|em|iu|iram)|subiu|desc(e|em|eu)|sube|promoted|relegated|se houver|si hay|if there)\b/,
);
/** They may play again soon. */
const injured =
  /❌|\b(lesionad\w+|les(ao|ion)|inj(ured)?|knee|maternity|baby|bebe|operad[oa]|gravida|pregnant|embarazada)\b/;

/** What a remark or a title says about people. Most remarks say nothing about the league. */
export function saidIn(text: string): Said {
  const words = wordsIn(text);
  // "(C)" is the captain, and "12" the points.
  const division = groupIn(text) ?? (/[a-z]{2}|ª|[a-z]\d|\da$/.test(words) ? divisionNumberIn(text) : undefined);
  if (/\d\W* (ou?|or|u) \d/.test(words)) return { unclear: text.trim() };
  if (doubt.test(words) && !division) return { unclear: text.trim(), division };
  return { status: isNotActive(text) || injured.test(words) ? text.trim() : undefined, division };
}

/** Whether a text is about players, such as "Lesionados" and "Confirmados". */
export const isAboutPlayers = (text: string): boolean =>
  statusIn(text) !== undefined || Object.values(saidIn(text)).some(Boolean);

/** The kind of a table column. A "note" only counts if it says that a player does not play. "other" columns are ignored. */
export type Column =
  | 'name'
  | 'pair'
  /** First names, if the surnames stand in front of them. */
  | 'given'
  | 'surname'
  | 'nickname'
  | 'email'
  | 'status'
  | 'division'
  | 'group'
  | 'note'
  | 'other';

/** What titles say about their column. The first match counts. */
const titles: readonly (readonly [Column, RegExp])[] = [
  ['other', /\b(pai|mae|parent|encarreg\w+|emerg\w+|treinador|coach|club\w?|referr\w+)\b/],
  ['email', /\be?-?mail|corre[io]o? ele|^corre[iou]+$/],
  [
    'other',
    anyOf(
      /^tel$|\btel(ef|em|ep)|\btl[mf]|phone|mobile|movil|nivel|level|\bdata\b|\bdate|fecha|\bnasc|\bnacim|carimbo|marca temp|timestamp|\bpont(os|u)|\bpts|score|jogos|^total$|^quotas?|^cuota|^fees?\b|^title$|^tratamento|\bside$|^lado|^posic/,
      /equip|team|(nome|nombre|name) (da|do|de la?|of the) (dupla|par|pareja)|middle/,
    ),
  ],
  ['note', /^obs|coment|^not[ae]s?$/],
  ['nickname', /^(nick|alcunha|apodo)/],
  ['name', /\b(nomes?|nombres?|names?)\b.*\bapell?idos?|apell?idos?.*\b(nome|nombre)s?\b/],
  ['surname', /apell?ido|cognom|sobrenome|ultimo nome|surname|(last|family) name/],
  ['division', /\bdiv(is\w+)?\b|^20\d\d\b|^\d\d\/\d\d$/],
  [
    'status',
    /^(estado|status|situac(ao|ion)|ac?tiv[oa]|active)$|\b(joga[rs]?|juga[rs]|juega\w*|play(s|ing)?|participar?)\b|\binscrit[oa] .*\d|^(continua|sigue|renova|renueva|repite|volta|vuelve|returning|fica)\b/,
  ],
  ['group', /^(grupo?(?! de)|group|serie|box|cat|escalao|tier)|^(liga|(which )?league)$/],
  [
    'name',
    /(nome|nombre|name)s?\b|^nom$|^((jogador|jugador|player|atleta|participante|inscrit[ao]|soci[ao]|member|alun[oa]|alumn[oa]|capitao|captain|titular|suplente|reserva|sub|parceir[oa]|partner|companer[oa])(e?s|as)?)( ?[\da-d])?$/,
  ],
  ['pair', /^(dupla|pareja|pair|par)s?$/],
];
export const columnOf = (title: string): Column | undefined =>
  titles.find(([, words]) => words.test(wordsIn(title.replace(/[(/]as?\)?$/, '')).replaceAll('_', ' ')))?.[0];

/** Words above a signature. */
export const closing =
  /^([oa] )?(president|secretar|direcao)|^((com os )?melhores |(muito )?obrigad|thank|cheers|(um |un )?(forte )?(cumprimentos|abra[cz]o|beij|bjs|saludo)|best(,?$| regards| wishes)|kind |yours |sem outro assunto|regards|atenciosamente|atentamente|gracias)/;
export const greeting = /^(exm[oa]s?|ola|hola|hi|hey|hello|dear|car[oa]s?|bo[am]s?|buen[oa]s|good|morning|evening)\b/;
export const mailHeader =
  /^[> ]*(from|to|de|para|cc|date|data|fecha|sent|enviad[oa]( el)?|subject|assunto|asunto) ?:|(wrote|escreveu|escribió):$/i;
/** Words in front of people who look after the players, as in "Treinador: Rui Sá". */
export const role =
  /^(chair|hon\b|coach|treinador|entrenador|monitor|profesor|professor|responsa|organi|contact|president|secretar|tesour|treasur)/;
/** The parts of a season or a page, which are no groups. */
export const occasion = /^(jornada|ronda|round|fase|campo|pista|court|pagina|page|semana|week|# vot)/;
/** Matches a writer who plays, too. */
export const writer = /(^|[,:] |\b(e|y|and|is) )(eu|yo|me|i|myself)( pr[oó]pri[oa]| mesm[oa])?(?=[.,;!]|$)/i;
