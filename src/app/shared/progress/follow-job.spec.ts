import { systemError } from '#core/http/api-error';
import { followJob } from './follow-job';
import { TimedProgress } from './timed-progress';

const pace = { every: 0, times: 2 };
const lineGone = () => Promise.reject(systemError('NO_CONNECTION'));

it('asks on over a line that drops, until the job is over or was asked for often enough', async () => {
  const ask = vi.fn().mockImplementationOnce(lineGone).mockResolvedValueOnce(40).mockResolvedValueOnce(100);
  expect(await followJob(ask, (percent) => percent === 100, pace)).toBe(true);
  expect(
    await followJob(
      async () => 40,
      (percent) => percent === 100,
      pace,
    ),
  ).toBe(false);
});

it('ends with a refusal', async () => {
  const refusal = { status: 'ERROR', type: 'ACCESS.ERROR', code: 'SESSION_EXPIRED', message: '' };
  await expect(
    followJob(
      () => Promise.reject(refusal),
      () => true,
      pace,
    ),
  ).rejects.toBe(refusal);
});

it('moves by itself, waits shortly before the end, and belongs to the latest work', async () => {
  vi.useFakeTimers();
  const progress = new TimedProgress({ step: 5, every: 200, last: 95 });
  let finish = () => {};
  const former = progress.run(new Promise<void>((resolve) => (finish = resolve)));
  vi.advanceTimersByTime(600);
  expect(progress.percent()).toBe(15);
  const work = progress.run(new Promise((resolve) => setTimeout(resolve, 60_000)));
  finish();
  await former;
  vi.advanceTimersByTime(50_000);
  expect(progress.percent()).toBe(95);
  vi.advanceTimersByTime(10_000);
  await work;
  expect(progress.percent()).toBe(100);
  vi.useRealTimers();
});
