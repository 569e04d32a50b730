import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { WorkerService } from './worker.service';

describe('WorkerService', () => {
  let workers: WorkerService;
  let http: HttpTestingController;

  beforeEach(() => {
    localStorage.clear();
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
    workers = TestBed.inject(WorkerService);
    http = TestBed.inject(HttpTestingController);
  });

  it('sends typed texts so that they cannot change the request', () => {
    void workers.sendPasscodeByEmail('a+b+c&phone=1@shop.test', 'EMAIL');
    void workers.checkConfirmation('../12?x#');
    http.expectOne('/worker/sendPasscode?email=a%2Bb%2Bc%26phone=1@shop.test&mediaType=EMAIL');
    http.expectOne('/worker/confirmEmail/..%2F12%3Fx%23');
  });

  it('judges the removal of another worker by the rights on others', async () => {
    const rights = { appSection: 'CONFIGURATIONS', workerId: 100, myDelete: 'y', notmyDelete: 'n' };
    localStorage.setItem('permissions', JSON.stringify([rights]));
    expect(await workers.deleteWorker(101)).toBeUndefined();
    void workers.deleteWorker(100);
    http.expectOne({ method: 'DELETE', url: '/worker/100' });
    http.verify();
  });
});
