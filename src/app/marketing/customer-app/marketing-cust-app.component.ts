import { Component } from '@angular/core';

@Component({ selector: 'marketing-cust-app', template: '' })
export class MarketingCustAppComponent {}
