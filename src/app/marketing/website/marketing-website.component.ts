import { Component } from '@angular/core';

@Component({ selector: 'marketing-website', template: '' })
export class MarketingWebsiteComponent {}
