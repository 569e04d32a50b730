import type { AppSection, PermissionFlag, WorkerPermission } from '#model/worker';
import { changesOf, tableOf, toggleColumn, toggleItem, toggleLine, withChanges } from './permission-table';

/** Eight letters: read, create, update, delete of own records, then of others'. */
function entry(appSection: AppSection, letters: string, id = 7): WorkerPermission {
  const [myGet, myCreate, myUpdate, myDelete, notmyGet, notmyCreate, notmyUpdate, notmyDelete] = [
    ...letters,
  ] as PermissionFlag[];
  const own = { myGet, myCreate, myUpdate, myDelete };
  return { id, workerId: 5, appSection, ...own, notmyGet, notmyCreate, notmyUpdate, notmyDelete };
}
const settings = (letters: string) => tableOf([entry('CONFIGURATIONS', letters), entry('REPORTS', 'n---n---')]);

it('turns cells, columns and rows, and never what does not apply', () => {
  expect(toggleItem(settings('ynnnnnnn'), 'CONFIGURATIONS', 'myGet')).toEqual(settings('nnnnnnnn'));
  expect(toggleItem(settings('nnnnnnnn'), 'REPORTS', 'myDelete')).toEqual(settings('nnnnnnnn'));
  const column = toggleColumn(settings('-nnnnnnn'), 'myGet');
  expect([column.CONFIGURATIONS!.myGet, column.REPORTS!.myGet]).toEqual(['-', 'y']);
  expect(toggleColumn(column, 'myCreate').REPORTS!.myCreate).toBe('-');
  expect(toggleLine(settings('nyyynnnn'), 'CONFIGURATIONS')).toEqual(settings('yyyyyyyy'));
  expect(toggleLine(settings('-yyynnnn'), 'CONFIGURATIONS')).toEqual(settings('-nnnnnnn'));
});

it('sends of a role’s rights what differs, and leaves what somebody else gave meanwhile', () => {
  const asManager = tableOf([{ ...entry('CONFIGURATIONS', 'yyynynnn', 1), workerId: 3 }]);
  const changes = changesOf(settings('ynnnynnn'), asManager);
  expect(changes).toEqual({ CONFIGURATIONS: { myCreate: 'y', myUpdate: 'y' } });
  expect(withChanges(settings('ynnnynny'), changes)).toEqual(settings('yyynynny'));
});
