import { DestroyRef, Directive, inject, input, type OnInit, type Type, ViewContainerRef } from '@angular/core';

/** Shows a component that is loaded when it is first needed. */
@Directive({ selector: '[kvxLazy]' })
export class LazyDirective implements OnInit {
  readonly kvxLazy = input.required<() => Promise<Type<unknown>>>();
  private readonly place = inject(ViewContainerRef);
  private readonly destroyRef = inject(DestroyRef);

  async ngOnInit(): Promise<void> {
    const component = await this.kvxLazy()();
    if (!this.destroyRef.destroyed) this.place.createComponent(component);
  }
}
