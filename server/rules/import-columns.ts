import { fold } from '#model/names';
import { meaningOf } from './import-identity.ts';

/** Of one line, by the names of the columns that are known. */
export type Values = Record<string, string>;

/** As a heading is compared: "Phone #" is "phone". */
const nameOf = (heading: string) => fold(heading).replace(/[^\p{L}\p{N}]/gu, '');

/** What people add to a column's name: "Phone number", "Código postal". */
const ADDED =
  /^(n|no|num|numero|number|nr|code|codigo|name|address|vehicle|vehiculo|veiculo|auto|carro|de|del|do|da|el|la|o|a|of|the)$/;
const plainName = (heading: string) =>
  fold(heading)
    .split(/[^\p{L}\p{N}]+/u)
    .filter((word) => !ADDED.test(word))
    .join('');

const PHONE = /^(?!.*(ext|type|tipo|fax))(tel|.*(phone|cell|mobile|telefon|fone|celular|movil|whatsapp))/;
const MOBILE = /cell|mobile|celular|movil|whatsapp/;

/** What other programs write above a column, also in Spanish and Portuguese, as `nameOf` and `plainName` give it. */
const otherHeadings: Record<string, RegExp> = {
  firstname: /^(first|given|forename|nombres?|primernombre|nome|primeiro(nome)?)$/,
  lastname: /^(last|surname|family(name)?|apellidos?|sobrenome|ultimonome)$/,
  company: /^(business|organi[sz]ation|empresa|compania|negocio|razonsocial|razaosocial)$/,
  phone: PHONE,
  email: /^(mail|correo(electronico)?|correio(eletronico)?)$/,
  street: /^((home|mailing|street)?address1?|direccion|domicilio|calle|endereco|rua|logradouro)$/,
  city: /^(town|ciudad|cidade|municipio|localidad)$/,
  state: /^(st|province|estado|provincia|uf)$/,
  zip: /^(post(al)?(code)?|cp|codpostal|cep)$/,
  customerphone: PHONE,
  customername:
    /^(name|nombre|nome|customer|owner|client|cliente|propietario|dueno|proprietario|(full|nombre|nome)(cliente|completo|name))$/,
  vin: /^(chassis|chasis|chassi|niv|bastidor|serie)$/,
  licenseplate: /^(plate|license|tag|registration|placas?|matricula|patente)$/,
  platestate: /^(licensestate|tagstate|estadoplacas?|ufplaca)$/,
  year: /^(modelyear|ano|anomodelo|modeloano)$/,
  make: /^(marca|montadora)$/,
  model: /^(modelo)$/,
  trim: /^(submodel|version|versao)$/,
  odometer: /^(mileage|miles|km|odometro|hodometro|kilometraje|quilometragem)$/,
  invoice:
    /^(ro|repairorder|workorder|factura|folio|fatura|notafiscal|nf|orden(trabajo|servicio)?|ordem(servico)?|os)$/,
  started: /^(start(date)?|datein|opened|inicio|fechainicio|fechaentrada|entrada|datainicio|dataentrada|abertura)$/,
  finished:
    /^(date|end(date)?|dateout|closed|invoicedate|fecha|fechafactura|fechasalida|fechafin|salida|fin|data|datafatura|datasaida|datatermino|termino|saida)$/,
  type: /^(linetype|itemtype|tipo)$/,
  description: /^(item|work|job|descripcion|concepto|trabajo|descricao|servico)$/,
  quantity: /^(qty|quant|hours|cantidad|cant|horas|quantidade|qtde?)$/,
  price: /^(unitprice|precio|preciounitario|preco|precounitario|valorunitario)$/,
  tax: /^(taxrate|taxpercent|salestax|impuesto|iva|imposto)$/,
  partnumber: /^(part|sku|parte|pieza|repuesto|refaccion|referencia|peca)$/,
  manufacturer: /^(brand|marca|fabricante)$/,
  category: /^(categoria|grupo)$/,
  unit: /^(uom|unidade?|unidad)$/,
  cost: /^(unitcost|costo|costounitario|coste|custo|custounitario)$/,
  alertat: /^(minimum|minqty|reorderpoint|minimo|estoqueminimo|existenciaminima)$/,
};

/** How the columns of a file become those that are known, by their names in the template. */
export function matchColumns(template: string[], headings: string[]) {
  const names = template.map(nameOf);
  const forms = headings.map((heading) => [nameOf(heading), plainName(heading)]);
  const isNamed = forms.map(([name]) => names.includes(name));
  /** The best one first, and the phone that people carry with them before all others. */
  const sources = names.map((name) => {
    const among = [...headings.keys()].filter(
      (place) =>
        forms[place][0] === name ||
        (!isNamed[place] && forms[place].some((form) => form === name || !!otherHeadings[name]?.test(form))),
    );
    const rank = (place: number) =>
      name === 'phone' && MOBILE.test(forms[place][0]) ? 0 : forms[place][0] === name ? 1 : 2;
    return among.sort((one, other) => rank(one) - rank(other));
  });
  const nameAt = (column: number) => names[sources.findIndex((among) => among.includes(column))] ?? 'email';
  /** Columns with something in them that nothing here takes. */
  const left = new Set<string>();
  /** Where the values of a line stand. */
  const placesIn = (cells: string[]): [name: string, column: number | undefined][] =>
    names.flatMap((name, place) => {
      const filled = sources[place].filter((column) => meaningOf(name, cells[column]));
      return (name === 'phone' ? [name, 'otherphone'] : [name]).map((field, rank) => [field, filled[rank]] as const);
    }) as [string, number | undefined][];
  return {
    found: sources.filter((among) => among.length).length,
    left,
    valuesOf: (cells: string[]): Values => {
      const places = placesIn(cells);
      const taken = new Set(places.map(([, column]) => column));
      for (const [column, heading] of headings.entries()) {
        // Whatever stands for nothing is no loss.
        if (heading && !taken.has(column) && meaningOf(nameAt(column), cells[column])) left.add(heading);
      }
      return Object.fromEntries(places.map(([name, column]) => [name, column === undefined ? '' : cells[column]]));
    },
    /** The one above that value. */
    headingOf: (cells: string[], name: string): string =>
      headings[placesIn(cells).find(([field]) => field === name)?.[1] ?? -1] ?? name,
  };
}
