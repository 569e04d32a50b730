import { type CarConfiguration, carById } from '../cars/cars.ts';
import { codeFor } from '../catalogue/codes.ts';
import { DRAWINGS, pictureOf } from '../catalogue/drawings.ts';
import { exampleNote } from '../catalogue/example.ts';
import { jobFor } from '../catalogue/jobs.ts';
import { placeById, wiringFor } from '../catalogue/places.ts';
import { fullAddress } from '../documents/frame/links.ts';
import { notFound } from '../frame/failure.ts';
import { text, texts } from '../frame/fields.ts';
import { escapeHtml, sendPage } from '../frame/html.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { findDocuments } from '../rules/techdoc-search.ts';
import {
  carIn,
  codeRepairs,
  engineOf,
  manualWithPlace,
  pictureWithNote,
  placeWithReadings,
  specificationLines,
  specificationPanels,
} from '../rules/techdoc.ts';

const searchFields = { keyword: text, source: texts, type: texts, modelTrim: text };

/** Documents about a car, and what the data provider has of it. */
const resource: Resource = ({ get, post, page }) => {
  const found = (call: Call, types?: string[]) => {
    const car = carIn(call);
    const { keyword, source: sources, type, modelTrim } = call.record(searchFields);
    const addressOf = (path: string) => fullAddress(call.reply.request, path);
    const result = car ? findDocuments(types ?? type, { car, keyword, sources, modelTrim, addressOf }) : [];
    return { numFound: result.length, result };
  };

  post('/techdoc/search', 'ANY_WORKER', (call) => found(call));
  post('/techdoc/diagrams', 'ANY_WORKER', (call) => found(call, ['DIAGRAM']));

  post('/diagnostic/DTCInfo', 'ANY_WORKER', (call) => found(call, ['OBD']).result.map(({ dtc }) => dtc));

  // The provider's data is open to every shop

  get('/motor/validate', 'ANY_WORKER', () => true);

  post('/motor/specificationCategories', 'ANY_WORKER', (call) => {
    const car = carIn(call);
    return car ? specificationPanels(car) : [];
  });
  post('/motor/specificationsByCategory', 'ANY_WORKER', (call) =>
    specificationLines(call, call.query.categoryId ?? ''),
  );

  post('/motor/diagrams', 'ANY_WORKER', (call) => {
    const car = carIn(call);
    if (!car) return [];
    return wiringFor(car).map(({ id, group, name }) => ({
      applicationId: id,
      category: [{ name: group, subcategory: [name] }],
      subModel: car.modelTrim,
      engine: engineOf(car),
    }));
  });
  post('/motor/diagrams/:id', 'ANY_WORKER', (call) => {
    const car = carIn(call);
    const diagram = car && wiringFor(car).find(({ id }) => id === call.id());
    if (!diagram) throw notFound();
    return [{ id: `wiring-${diagram.drawing}` }];
  });

  post('/motor/locations/:id', 'ANY_WORKER', (call) => {
    const car = carIn(call);
    const place = placeById(call.params.id);
    if (!car || !place) throw notFound();
    return {
      displayName: placeWithReadings(place, car),
      documents: place.points.map(({ id, caption }) => ({ id, caption })),
    };
  });

  post('/motor/procedures/:id', 'ANY_WORKER', (call) => {
    const car = carIn(call);
    const manual = car && manualWithPlace(call.params.id, car, call.worker.language);
    if (!manual) throw notFound();
    return manual;
  });

  post('/motor/dtc', 'ANY_WORKER', (call) => {
    const { keyword } = call.record({ keyword: text });
    const car = carIn(call);
    return car && codeFor(keyword, car) ? codeRepairs(keyword, car, call.worker.language) : { documents: [] };
  });

  post('/motor/document/:id', 'ANY_WORKER', async (call) => {
    const picture = await pictureWithNote(call.params.id, call.worker.language);
    if (!picture) throw notFound();
    return picture.toString('base64');
  });

  /** A manual of a library that opens in a window of its own. */
  page(`${DRAWINGS}manual/:carId/:job`, (request, reply) => {
    const { carId, job: id } = request.params as { carId: string; job: string };
    const car = carById(Number(carId));
    const job = car && jobFor(id, car);
    if (!job) throw notFound();
    const parts = job.parts.map(({ part, qty }) => `${qty} × ${part.name}: ${part.place}`);
    const item = (line: string) => `<li>${escapeHtml(line)}</li>`;
    return sendPage(
      reply,
      job.name,
      `<p><small>${escapeHtml(nameOf(car))}</small></p>
<p>${escapeHtml(job.caution)}</p>
<ol>${job.steps.map(item).join('')}</ol>
<ul>${parts.map(item).join('')}</ul>
<p><small>${escapeHtml(exampleNote())}</small></p>`,
    );
  });

  page(`${DRAWINGS}wiring/:carId`, (request, reply) => {
    const car = carById(Number((request.params as { carId: string }).carId));
    if (!car) throw notFound();
    const diagrams = wiringFor(car).map(
      ({ name, drawing }) => `<h2>${escapeHtml(name)}</h2>
<img src="${pictureOf(`wiring-${drawing}`)}" alt="" style="max-width: 100%; background: #fff; border-radius: .5rem">`,
    );
    return sendPage(
      reply,
      'Wiring diagrams',
      `<p><small>${escapeHtml(nameOf(car))}</small></p>
${diagrams.join('\n')}
<p><small>${escapeHtml(exampleNote())}</small></p>`,
    );
  });
};
export default resource;

const nameOf = ({ modelYear, modelMake, modelName, modelTrim }: CarConfiguration) =>
  `${modelYear} ${modelMake} ${modelName} ${modelTrim}`;
