import { TestBed } from '@angular/core/testing';
import { ReportService } from '#core/clients/report.service';
import { TranslateService } from '#core/translate/translate.service';
import type { ImportProgress, ImportResult } from '#model/report';
import { ImportComponent } from './import.component';

const texts: Record<string, string> = {
  'LBL.IMPORT.OWNERS': 'Customers',
  'LBL.IMPORT.UNKNOWN': 'not understood: {columns}.',
  'LBL.IMPORT.MISSING': 'Missing: {missing}.',
  'LBL.IMPORT.RESULT': '{parsed} of {total}.',
  'LBL.IMPORT.COMPLETED': 'Completed: {completed}.',
  'LBL.IMPORT.KNOWN': 'Already there: {known}.',
  'LBL.MAIN.SUCCESS': 'Success',
};

it.each<[told: Partial<ImportResult>, isWhole: boolean, ...lines: string[]]>([
  [{ completedLines: 2, knownLines: 1 }, true, 'Customers - Success!', '3 of 3. Completed: 2. Already there: 1.'],
  [
    { unknownColumns: ['Sitio', '$&'], missingColumns: ['City'] },
    false,
    'Customers - not understood: "Sitio", "$&". Missing: City.',
    '3 of 3.',
  ],
  [
    { failedParsingLines: 3, parsedLines: 0, unknownColumns: ['Client'], missingColumns: ['Name'] },
    false,
    'Customers - not understood: "Client". Missing: Name.',
    '0 of 3.',
  ],
])('tells what an import has completed, and first what it did not understand: %j', async (told, isWhole, ...lines) => {
  const result = JSON.stringify({ totalLines: 3, failedParsingLines: 0, parsedLines: 3, ...told });
  const over: ImportProgress = {
    status: told.parsedLines === 0 ? 'FINISHED_ERROR' : 'FINISHED_OK',
    bar: 100,
    title: 'OWNERS',
    result,
  };
  const reports = { importStatus: () => Promise.resolve(over), uploadOwnVehRepCSV: () => Promise.resolve(true) };
  TestBed.configureTestingModule({
    providers: [
      { provide: ReportService, useValue: reports },
      { provide: TranslateService, useValue: { translateRef: (key: string) => texts[key] ?? key } },
    ],
  });
  TestBed.overrideComponent(ImportComponent, { set: { template: '', imports: [] } });
  const page = TestBed.createComponent(ImportComponent).componentInstance;
  page['selectedFileType'].set('OWNER');
  await page['onFileChange'](new File(['Name,City'], 'customers.csv'));
  expect([page['isWhole'](), page['resultTitle'](), page['resultMsg']()]).toEqual([isWhole, ...lines]);
});
