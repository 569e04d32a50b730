import { AppCacheService } from './app-cache.service';

type Answer = string[] | null;

describe('AppCacheService', () => {
  let cache: AppCacheService;
  /** Ends the loads begun, in their order. */
  let answers: ((answer: Answer | Promise<Answer>) => void)[];

  const load = () => new Promise<Answer>((resolve) => answers.push(resolve));

  beforeEach(() => {
    cache = new AppCacheService();
    answers = [];
  });

  it.each([
    ['its group is dropped', () => cache.removeCache('stock'), false],
    ['another group is dropped', () => cache.removeCache('pages'), true],
    ['all is dropped', () => cache.clearCache(), false],
  ])('meets an answer on its way when %s', async (_case, drop, isKept) => {
    const former = cache.cacheLoad('stock1', load);
    drop();
    const latter = cache.cacheLoad('stock1', load);
    expect(answers).toHaveLength(isKept ? 1 : 2);
    answers.at(-1)!(['new']);
    expect(await latter).toEqual(['new']);
    answers[0](['old']);
    await former;
    expect(cache.cacheCheck('stock1')).toEqual(['new']);
  });

  it('keeps no failure, but an empty answer', async () => {
    const failed = cache.cacheLoad('key', load);
    answers[0](Promise.reject(new Error('no connection')));
    await expect(failed).rejects.toThrow('no connection');
    const empty = cache.cacheLoad('key', load);
    answers[1](null);
    await empty;
    expect(await cache.cacheLoad('key', load)).toBeNull();
    expect(answers).toHaveLength(2);
  });

  it('gives every caller a copy', async () => {
    const both = Promise.all([cache.cacheLoad('key', load), cache.cacheLoad('key', load)]);
    answers[0](['part']);
    for (const own of await both) own?.push('mine');
    (await cache.cacheLoad('key', load))?.push('mine');
    expect(await cache.cacheLoad('key', load)).toEqual(['part']);
  });
});
