import { Component } from '@angular/core';

@Component({ selector: 'marketing-direct-email', template: '' })
export class MarketingDirectEmailComponent {}
