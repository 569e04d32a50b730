import { NOT_FOUND } from './api-error';
import { changeSeen } from './change-seen';

it('tells what was typed into a record that somebody else has deleted', async () => {
  const line = { id: 7, notes: 'Call first', workDescription: 'Brakes' };
  const send = () => Promise.reject(NOT_FOUND);
  await expect(changeSeen(line, { id: 7, workDescription: 'Front brakes' }, send)).rejects.toMatchObject({
    code: 'NOT_FOUND',
    lost: { words: 'Front brakes' },
  });
});
