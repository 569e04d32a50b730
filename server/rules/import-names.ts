import { fold } from '#model/names';
import type { Owner } from '#model/owner';
import type { Values } from './import-columns.ts';

export const joined = (...words: string[]) => words.filter(Boolean).join(' ');

/** What only a company's name ends with, without its dots. */
const LEGAL_FORM =
  /[\s,](inc|incorporated|ll[cp]|ltd|limited|corp|corporation|company|(&|and) co|pty|plc|g?mbh|ag|kg|ohg|ug|e ?k|sa de cv|s de rl( de cv)?|ltda|limitada|eireli|spa|sarl)$/;
/** "Sá" is a last name. */
const isCompany = (name: string) => LEGAL_FORM.test(fold(name).replaceAll('.', '')) || /\ss\.a\.(s\.)?$/i.test(name);
const SUFFIX = /^(jr|sr|ii|iii|iv|esq)\.?$/i;

/** Where people have their father's surname and their mother's. */
const TWO_SURNAMES = /^(ES|MX|GT|HN|SV|NI|CR|PA|CU|DO|PR|VE|CO|EC|PE|BO|PY|UY|CL)$/;
/** What people there are called besides, without what is a surname as often. */
const SECOND_NAME = new RegExp(
  `^(${[
    'angel|antonio|alberto|alejandr[oa]|alfonso|alfredo|andres|armando|arturo|augusto|carlos|cesar|cristobal',
    'cristian|daniel|david|eduardo|emilio|emmanuel|enrique|ernesto|eugenio|felipe|fernand[oa]|francisco|gabriel|gerardo',
    'gilberto|guillermo|gustavo|hector|humberto|ignacio|isaac|isidro|ismael|ivan|jaime|javier|jesus|joaquin|jorge|jose',
    'juan|julian|julio|leonardo|leopoldo|luis|manuel|mario|mauricio|maximiliano|miguel|moises|octavio|omar|oscar|pablo',
    'patricio|pedro|rafael|ramiro|ramon|raul|ricardo|roberto|rodolfo|rodrigo|rogelio|ruben|salvador|samuel|sebastian',
    'sergio|victor|vladimir|adriana|alicia|amalia|amparo|ana|andrea|angel(a|es|ica|ina)|antonia|araceli|beatriz|belen',
    'berenice|carmen|carolina|catalina|cecilia|clara|claudia|concepcion|consuelo|cristina|daniela|dolores|elena|elisa',
    'elizabeth|elvira|esperanza|estela|esther|eugenia|eva|fatima|gabriela|gloria|graciela|guadalupe|ines|irene|isabel',
    'jimena|josefina|juana|julia|laura|leticia|lorena|lourdes|lucia|luisa|luz|magdalena|marcela|margarita|maria|mariana',
    'marta|martha|mercedes|monica|natalia|norma|olga|paola|patricia|paula|pilar|raquel|rebeca|rocio|rosa|rosario|ruth',
    'sandra|sara|silvia|sofia|soledad|susana|teresa|valentina|valeria|veronica|victoria|virginia|ximena|yolanda',
  ].join('|')})$`,
);
/** "María del Carmen" and "Juan de Dios" are first names whole, and "de la Cruz" is a last one. */
const JOINED_NAME =
  /^(del (carmen|pilar|rosario|mar|rocio|socorro|consuelo|refugio|sol)|de los (angeles|dolores|remedios)|de las? (mercedes|nieves|luz|soledad|asuncion|concepcion)|de (jesus|dios|guadalupe|lourdes|fatima))$/;
const PARTICLE = /^(de|del|la|las|los|y|e)$/i;

/** "José Ángel | Muñoz Peña", "Juan | de la Cruz Soto", "Santiago | Ramón y Cajal". */
function withTwoSurnames(name: string): [first: string, last: string] {
  const parts: string[] = [];
  let particles: string[] = [];
  for (const word of name.split(/\s+/)) {
    if (PARTICLE.test(word)) {
      particles.push(word);
      continue;
    }
    const part = joined(...particles, word);
    if (/^[ye]$/i.test(particles[0] ?? '') && parts.length) parts.push(joined(parts.pop()!, part));
    else if (parts.length && JOINED_NAME.test(fold(part))) parts.push(joined(parts.pop()!, part));
    else parts.push(part);
    particles = [];
  }
  const isSecondName = parts.length > 3 || SECOND_NAME.test(fold(parts[1]));
  const firstNames = parts.length < 3 ? parts.length - 1 : Math.max(parts.length - 2, isSecondName ? 2 : 1);
  return [parts.slice(0, firstNames).join(' '), joined(...parts.slice(firstNames), ...particles)];
}

/** First and last name: "Ana Paz", "Paz, Ana", "Smith, John, Jr.". */
export function partsOf(name: string, country = ''): [first: string, last: string] {
  const [family = '', ...others] = name
    .split(',')
    .map((part) => part.trim())
    .filter(Boolean);
  const first = others.filter((part) => !SUFFIX.test(part));
  const suffixes = others.filter((part) => SUFFIX.test(part));
  if (first.length) return [first.join(' '), joined(family, ...suffixes)];
  if (TWO_SURNAMES.test(country)) {
    const [given, surnames] = withTwoSurnames(family);
    return [given, joined(surnames, ...suffixes)];
  }
  // "José de Sá" is Mr. "de Sá".
  const lastWords = /( (d[aeo]s?|del|las?|los|v[ao]n|der?))* \S+( (jr|sr|ii|iii|iv)\.?)?$/i;
  const end = Math.max(family.search(lastWords), 0);
  return [family.slice(0, end), joined(family.slice(end).trim(), ...suffixes)];
}

/** Beside a first name, a mere "Name" may have the last one or all of it. */
const isLastName = (name: string, firstname: string) =>
  !!firstname && !` ${fold(name)} `.replace(/[^\p{L}\p{N}]+/gu, ' ').includes(` ${fold(firstname)} `);

type Names = Pick<Owner, 'nameFirst' | 'nameLast' | 'companyName'> & { otherName: string };

/** A company may have another name by law than on its door: `otherName`. */
export function namesIn(line: Values, country: string): Names {
  const { firstname, lastname, secondlastname, customername } = line;
  const company = line.company || line.legalname;
  const isOther = (name: string) => !!name && fold(name) !== fold(company);
  const otherName = isOther(line.legalname) ? line.legalname : '';
  const own = { nameFirst: firstname, nameLast: joined(lastname, secondlastname), companyName: company, otherName };
  // Some programs write the company there, too.
  const isKnown = !!own.nameLast || [company, firstname].some((other) => fold(customername) === fold(other));
  const name = isKnown ? '' : customername;
  const [whole, more] = [name, own.nameLast, firstname].filter(Boolean);
  if (whole && isCompany(whole)) {
    const byLaw = otherName || (company && isOther(whole) ? whole : '');
    return { nameFirst: more ?? '', nameLast: '', companyName: company || whole, otherName: byLaw };
  }
  if (!name) return own;
  if (isLastName(name, firstname)) return { ...own, nameLast: name };
  const [nameFirst, nameLast] = partsOf(name, country);
  return { nameFirst, nameLast, companyName: company, otherName };
}

/** As a line names the customer, in one column or in several. */
export function nameOn({ customername, firstname, lastname, secondlastname, company, legalname }: Values): string {
  if (firstname && lastname) return joined(firstname, lastname, secondlastname);
  if (customername && isLastName(customername, firstname)) return joined(firstname, customername);
  return customername || firstname || lastname || company || legalname;
}
