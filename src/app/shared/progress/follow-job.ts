import { isUnanswered, toApiError } from '#core/http/api-error';
import { pause } from '#core/pause';

/**
 * Asks the server how far its job is until `hear` says that it is over, at most `times`. Questions that got no answer
 * don't count; a refusal is the end. True when the job is over, false when it was given up.
 */
export async function followJob<T>(
  ask: () => Promise<T>,
  hear: (answer: T) => boolean,
  { every, times }: { every: number; times: number },
): Promise<boolean> {
  for (let heard = 0; heard < times;) {
    const answer = await ask().then(
      (value) => ({ value }),
      (error: unknown) => {
        if (!isUnanswered(toApiError(error))) throw error;
      },
    );
    if (answer && hear(answer.value)) return true;
    if (answer) heard++;
    await pause(every);
  }
  return false;
}
