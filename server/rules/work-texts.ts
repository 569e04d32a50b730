import { nameOfJob, titleOfJob } from '../catalogue/jobs.ts';
import { jobs, kinds } from '../catalogue/records.ts';

/** How a shop words its work in languages that the catalogue doesn't speak. */
const labor: Record<string, string> = {
  ES: `
    Afinación de motor; Alineación de ruedas; Balanceo de ruedas; Cambio de aceite y filtro; Cambio de amortiguadores; Cambio de balatas delanteras;
    Cambio de balatas traseras; Cambio de batería; Cambio de bujías; Cambio de correa de distribución; Cambio de discos de freno;
    Cambio de filtro de aire; Cambio de líquido de frenos; Cambio de líquido refrigerante; Cambio de llantas; Cambio de termostato;
    Diagnóstico de motor; Diagnóstico eléctrico; Limpieza de inyectores; Purga de frenos; Reemplazo de alternador; Reemplazo de bomba de agua;
    Reemplazo de bomba de gasolina; Reemplazo de radiador; Reparación de escape; Revisión de frenos; Rotación de llantas`,
  PT: `
    Alinhamento de rodas; Balanceamento de rodas; Diagnóstico do motor; Diagnóstico elétrico; Limpeza de bicos injetores; Reparo do escapamento;
    Revisão dos freios; Rodízio de pneus; Sangria dos freios; Troca da bateria; Troca da bomba de água; Troca da correia dentada;
    Troca das pastilhas dianteiras; Troca das pastilhas traseiras; Troca das velas; Troca de óleo e filtro; Troca do alternador;
    Troca do filtro de ar; Troca do fluido de freio; Troca do radiador; Troca dos amortecedores; Troca dos discos de freio; Troca dos pneus`,
};

const listOf = (texts: string) => texts.split(';').map((text) => text.trim());
const capital = (text: string) => text[0].toUpperCase() + text.slice(1);

const partTexts = kinds.map(({ name }) => name);
/** "Replace front brakes, pads only", and "Front brakes, replace" for those who begin with the part. */
const jobTexts = [
  ...jobs.flatMap((job) => [nameOfJob(job), `${capital(titleOfJob(job))}, ${job.path[3].toLowerCase()}`]),
  ...partTexts,
];

/** What follows the first word typed, in the texts that begin with it. */
function endingsOf(texts: readonly string[], typed: string): string[] {
  const firstWord = /\S+/.exec(typed)?.[0].toLowerCase();
  const found = texts.filter((text) => text.toLowerCase().startsWith(`${firstWord} `));
  return [...new Set(found.map((text) => text.slice(text.indexOf(' ') + 1)))];
}

export const laborEndings = (typed: string, language: string): string[] =>
  endingsOf(Object.hasOwn(labor, language) ? listOf(labor[language]) : jobTexts, typed);
export const partEndings = (typed: string): string[] => endingsOf(partTexts, typed);
