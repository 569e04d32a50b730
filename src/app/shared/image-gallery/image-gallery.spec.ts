import { type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ImagePopupComponent } from './image-popup.component';
import { ImagePreviewComponent } from './image-preview.component';

async function show<T>(component: Type<T>, inputs: Record<string, unknown>) {
  const fixture = TestBed.createComponent(component);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  return { element, component: fixture.componentInstance, stable: () => fixture.whenStable() };
}

const layer = () => document.querySelector('.layer');
const click = (selector: string) => document.querySelector<HTMLElement>(selector)!.click();
const press = (key: string) => {
  // The overlays still go by the key's number.
  const keyCode = key === 'Escape' ? 27 : 0;
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key, keyCode, bubbles: true }));
};
const images = ['a', 'b', 'c'].map((name) => ({ img: `${name}.png`, thumb: `${name}-small.png` }));

describe('ImagePopupComponent', () => {
  it.each([
    ['the previous button', () => click('.previous'), 'c.png', '3/3'],
    ['the left arrow key', () => press('ArrowLeft'), 'c.png', '3/3'],
    ['the next button', () => click('.next'), 'b.png', '2/3'],
    ['a click on the picture', () => click('.picture'), 'b.png', '2/3'],
  ])('%s leads from the first of three on, and back again', async (_, act, address, caption) => {
    const { stable } = await show(ImagePopupComponent, { modalImages: images, imagePointer: 0 });
    act();
    await stable();
    expect(layer()!.querySelector('img')!.getAttribute('src')).toBe(address);
    expect(layer()!.querySelector('p')!.textContent).toContain(caption);
    press(address === 'c.png' ? 'ArrowRight' : 'ArrowLeft');
    await stable();
    expect(layer()!.querySelector('p')!.textContent).toContain('1/3');
  });

  it.each([
    ['one picture', images.slice(0, 1), ['close', 'picture']],
    ['no picture', [], ['close']],
  ])('%s cannot be turned over', async (_, modalImages, expected) => {
    await show(ImagePopupComponent, { modalImages, imagePointer: 0 });
    const buttons = [...layer()!.querySelectorAll('button')];
    expect(buttons.map((button) => button.className.replace('icon ', ''))).toEqual(expected);
  });

  it('shows the thumbnails first when no position is given, and again after closing', async () => {
    const { element, component, stable } = await show(ImagePopupComponent, { modalImages: images });
    const closed = vi.fn();
    component.cancelEvent.subscribe(closed);
    expect(layer()).toBeNull();
    element.querySelector<HTMLElement>('img[alt="Image 2"]')!.click();
    await stable();
    expect(layer()!.querySelector('p')!.textContent).toContain('2/3');
    press('Escape');
    await stable();
    expect(layer()).toBeNull();
    expect(closed).toHaveBeenCalledOnce();
    expect(element.querySelectorAll('img')).toHaveLength(3);
  });
});

describe('ImagePreviewComponent', () => {
  it.each([
    [{ selected: true }, [true]],
    [{ selected: false }, [false]],
    [{ selected: true, disabled: true }, []],
  ])('with %o a click tells %o, and the row around it nothing', async (inputs, expected) => {
    const { element, component } = await show(ImagePreviewComponent, { thumbnail: 'a.png', ...inputs });
    const told: boolean[] = [];
    component.onSelect.subscribe((selected) => told.push(selected));
    const row = vi.fn();
    element.addEventListener('click', row);
    element.querySelector('img')!.click();
    expect(told).toEqual(expected);
    expect(row).not.toHaveBeenCalled();
  });

  it('enlarges the picture until the gallery is closed', async () => {
    const { element, stable } = await show(ImagePreviewComponent, { thumbnail: 'a.png' });
    element.querySelector<HTMLElement>('.icon')!.click();
    await stable();
    expect(layer()!.querySelector('img')!.getAttribute('src')).toBe('a.png');
    click('.close');
    await stable();
    expect(element.querySelector('image-popup')).toBeNull();
  });

  it('shows nothing without a picture', async () => {
    const { element } = await show(ImagePreviewComponent, { thumbnail: '' });
    expect(element.children).toHaveLength(0);
  });
});
