import { fold } from '#model/names';
import { meaningOf } from './import-identity.ts';

/** Of one line, by the names of the columns that are known. */
export type Values = Record<string, string>;

/** "Nº" is "no". */
const plain = (heading: string) => fold(heading.normalize('NFKC'));
/** As a heading is compared: "Phone #" is "phone". */
const nameOf = (heading: string) => plain(heading).replace(/[^\p{L}\p{N}]/gu, '');

/** What people add to a column's name: "Phone number", "Código postal", "Price (inc GST)". */
const ADDED =
  /^(n|no|num|numero|number|nr|code|codigo|name|address|vehicle|vehiculo|veiculo|auto|carro|de|del|do|da|du|d|l|el|la|le|o|a|of|the)$/;
const plainName = (heading: string) =>
  plain(heading)
    .replace(/\([^()]*\)/g, '')
    .split(/[^\p{L}\p{N}]+/u)
    .filter((word) => !ADDED.test(word))
    .join('');

const PHONE =
  /^(?!.*(ext|type|tipo|fax))(tel|.*(phone|cell|(?<!auto)mobil|handy|telefon|fone|celular|movil|portable|whatsapp))/;
const MOBILE = /cell|mobil|handy|celular|movil|portable|whatsapp/;

/** What other programs write above a column, also in other languages, as `nameOf` and `plainName` give it. */
const otherHeadings: Record<string, RegExp> = {
  firstname: /^(first|fname|given|forename|nombres?|primernombre|nome|primeiro(nome)?|vorname|prenom)$/,
  lastname:
    /^(last|lname|surname|family(name)?|apellidos?|apellidopaterno|primerapellido|sobrenome|ultimonome|nachname|familienname|nomfamille)$/,
  secondlastname: /^(apellidomaterno|segundoapellido)$/,
  company:
    /^(business|organi[sz]ation|empresa|compania|negocio|(nome)?fantasia|nombrecomercial|firma|entreprise|societe)$/,
  legalname: /^(razonsocial|razaosocial|raisonsociale|firmierung)$/,
  // A column of customers has their names or their numbers, which tells each cell.
  customernumber:
    /^((customer|owner|client|account|kunden?|halter|cliente?)(id|no|num|nr|number|numero|code|codigo|cod)?|(id|no|num|nr|numero|codigo|cod)(do|del|de)?(cliente?|customer|kunde))$/,
  phone: PHONE,
  email: /^((main|primary|home|work)?e?mail1?|correo(electronico)?|correio(eletronico)?|courriel|mel)$/,
  street:
    /^((home|mailing|street|bill(ing|to))?address1?|direccion|domicilio|calle|endereco|rua|logradouro|strasse|adresse)$/,
  housenumber: /^(house|hausn(umme)?r|(numero|num|no)ext(erior)?)$/,
  street2: /^((home|mailing|street)?address(line)?2|apt|complemento|(numero|num|no)int(erior)?)$/,
  district: /^(bairro|colonia|col)$/,
  city: /^(town|suburb|ciudad|cidade|municipio|comuna|localidad|poblacion|ort|stadt|wohnort|ville)$/,
  state: /^(st|(state)?province|county|region|estado|provincia|uf)$/,
  zip: /^(post(al)?(code)?|cp|codpostal|cep|plz|postleitzahl)$/,
  customerphone: PHONE,
  customername:
    /^(name|nombre|nome|customer|owner|client|cliente|propietario|dueno|proprietario|kunde|halter|nom|proprietaire|(full|nombre|nome|nom)(cliente?|completo|complet|name)|(nome|nombre|cliente)+(ou?)?raz(ao|on)social|raz(ao|on)social(ou?)?(nome|nombre))$/,
  vin: /^(chassis|chasis|chassi|niv|bastidor|serie|fin|fahrgestell(nummer|nr)?|numeroserie)$/,
  licenseplate:
    /^(plate|license|tag|rego?|registration|placas?|matricula|patente|(amtliches)?kennzeichen|plaque|(plaque)?immatriculation)$/,
  platestate: /^(licensestate|tagstate|estadoplacas?|ufplaca)$/,
  year: /^(modelyear|ano|anomodelo|modeloano|anofabmod|baujahr|annee|(datum)?erstzulassung|ez|fecha(primera)?matriculacion)$/,
  make: /^(marca|montadora|marke|hersteller|marque)$/,
  model: /^(modell?[oe]?|submarca|linea|typ)$/,
  trim: /^(submodel|version|versao)$/,
  odometer:
    /^((last|current)?(mileage|odometer)(in|out)?|miles|kms?|odometro|hodometro|kilometraje|kilometrage|quilometragem|kilometer(stand)?|kmstand|(km|odometro|hodometro|kilometraje|quilometragem)ac?tual)$/,
  invoice:
    /^(ro|order|repairorder|workorder|factura|folio|fatura|notafiscal|nf|orden(trabajo|servicio)?|ordem(servico)?|os|rechnung(snummer|snr)?|facture|boleta)$/,
  started:
    /^((start|open|create)(e?d)?(date|at|on)?|(date|time)(in|started|opened|created)|(ro|order|repairorder|workorder)date|(fecha|data)?(inicio|entrada|apertura|abertura)|(fecha|data)(orden|ordem)|auftragsdatum)$/,
  finished:
    /^(date|(end|close|finish|complete)(e?d)?(date|at|on)?|(invoice|service|repair)date|(date|time)(out|ended|closed|finished|completed)|(fecha|data)?(salida|saida|cierre|termino|fechamento)|(fecha|data)(factura|fatura)|fechafin|fecha|data|(rechnungs)?datum|date(facture|facturation))$/,
  status:
    /^((invoice|ro|order|repairorder|workorder|line|item|job)status|estado|estatus|situacao|statut|(estado|estatus|situacao)(factura|fatura|orden|ordem|os))$/,
  void: /^(voided|cancell?ed|anulad[ao]|storno|storniert|annulee?)$/,
  workunits: /^(aw|arbeitswerte?)$/,
  type: /^(linetype|itemtype|tipo|art|typ)$/,
  description:
    /^(desc|partname|(item|line|part|labou?r|work|job|service)desc(ription)?|item|work|job|descripcion|concepto|trabajo|descricao|servico|beschreibung|bezeichnung|designation|detalle)$/,
  quantity:
    /^(qty|quant|(qty|quantity)?onhand|qoh|stock|existencias?|estoque|bestand|qtyhours|qtyhrs|hours|cantidad|cant|horas|quantidade|qtde?|menge|anzahl|quantite|qte|uds?|unidades)$/,
  hours: /^(hrs|labou?rh(ou)?rs|horas|stunden|heures)$/,
  price:
    /^((unit|sales?|sell(ing)?)price|sell|precio|preco|(p|precio|preco|valor|vlr)unit(ario)?|preis|einzelpreis|vkpreis|prix(unitaire)?)$/,
  amount:
    /^((line|ext|extended)(amount|total|price)|ext|extended|importe|valor|(valor|vlr|preco|precio)total|betrag|gesamtpreis|montant|net)$/,
  tax: /^((sales|total)?tax(es|rate|percent|amount)?|impuestos?|iva|impostos?|(mwst|ust)(satz|betrag)?|steuer|tva|tps|vat|gst|hst)\d*$/,
  // Parts of Canada have two.
  secondtax: /^(pst|qst|rst|tvq)$/,
  total: /^(totalamount|gross|gesamt(betrag|summe)?|summe)$/,
  invoicetotal:
    /^((grand|ro|order|repairorder|workorder)total|total(due|invoice|ro|order|factura|boleta|fatura|facture|general|geral|nota|os|orden|ordem|apagar|ttc)|(rechnungs|end|brutto)(betrag|summe)|montantttc)$/,
  partnumber: /^(part|sku|parte|pieza|repuesto|refaccion|referencia|peca|(teile|artikel)(nummer|nr)|piece|reference)$/,
  manufacturer: /^(brand|mfg|mfr|marca|fabricante|fabricant|hersteller|marque)$/,
  category: /^(categoria|grupo|kategorie|categorie)$/,
  unit: /^(uom|unidade?|unidad|einheit|unite)$/,
  code: /^(cod(igo)?|clave)$/,
  cost: /^((unit|avg|average|last)cost|coste|(costo|custo)(unitario|promedio|medio)?|(preco|precio)(custo|costo|compra)|einkaufspreis|ek(preis)?|cout|prixachat)$/,
  listprice: /^(list|pvp|retail(price)?|(preco|precio|valor)(venda|venta|publico)|verkaufspreis|vk(preis)?|prixvente)$/,
  alertat:
    /^(min|minimum|minqty|reorderpoint|minimo|estoqueminimo|existenciaminima|stockminimo|(min|reorder)(stock|level)|mindestbestand)$/,
};

/** Of the customer, or the house. */
const OWN_NUMBER = /^(id|no?|nr|num|numero|number|cod|codigo|code)$/;

/** They name the town or the state only where no other column does. */
const VAGUE = /^(suburb|county|region)$/;

/** How the columns of a file become those that are known, by their names in the template. */
export function matchColumns(template: string[], headings: string[]) {
  const names = template.map(nameOf);
  const forms = headings.map((heading) => [nameOf(heading), plainName(heading)]);
  // Elsewhere a mere "Número" is the customer's, or the line's.
  for (const [place, [name]] of forms.entries()) {
    const isOfStreet = forms[place - 1]?.some((form) => form === 'street' || otherHeadings.street.test(form));
    if (isOfStreet && OWN_NUMBER.test(name)) forms[place] = ['housenumber'];
    else if (names.includes('street') && OWN_NUMBER.test(name)) forms[place] = ['customernumber'];
    // Where the model has this name, "Modelo" is the year.
    if (name === 'modelo' && forms.some(([other]) => /^(submarca|linea)$/.test(other))) forms[place] = ['year'];
  }
  // Beside a folio it is the invoice's, unless nothing else tells which car it is.
  const series = forms.findIndex(([name]) => names.includes('invoice') && /^series?$/.test(name));
  const isOfCar = (form: string) =>
    ['vin', 'licenseplate'].some((name) => form === name || otherHeadings[name].test(form));
  if (forms.some((form, place) => place !== series && form.some(isOfCar)) && series >= 0) forms[series] = ['series'];
  const isNamed = forms.map(([name]) => names.includes(name));
  /** The best one first, and the phone that people carry with them before all others. */
  const sources = names.map((name) => {
    const among = [...headings.keys()].filter(
      (place) =>
        forms[place][0] === name ||
        (!isNamed[place] && forms[place].some((form) => form === name || !!otherHeadings[name]?.test(form))),
    );
    const rank = (place: number) =>
      name.endsWith('phone') && MOBILE.test(forms[place][0]) ? 0 : forms[place][0] === name ? 1 : 2;
    const telling = among.filter((place) => !VAGUE.test(forms[place][0]));
    return (telling.length ? telling : among).sort((one, other) => rank(one) - rank(other));
  });
  // Where no column has the last names, "Nome" and "Nombre" have both.
  const [first, last, whole] = ['firstname', 'lastname', 'customername'].map(
    (name) => sources[names.indexOf(name)] ?? [],
  );
  if (!last.length) first.splice(0, first.length, ...first.filter((column) => !whole.includes(column)));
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
    has: (column: string) => !!sources[names.indexOf(nameOf(column))]?.length,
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
