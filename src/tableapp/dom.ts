export type Content = Node | string | false | undefined;

type Listeners = {
  [Name in keyof HTMLElementEventMap as `on${Name}`]?: (event: HTMLElementEventMap[Name]) => void;
};
type TextAttribute =
  | 'class'
  | 'contenteditable'
  | 'dir'
  | 'href'
  | 'inputmode'
  | 'method'
  | 'name'
  | 'pattern'
  | 'placeholder'
  | 'role'
  | 'scope'
  | 'spellcheck'
  | 'type'
  | 'value'
  | `aria-${string}`
  | `data-${string}`;
interface Attributes extends Listeners, Partial<Record<TextAttribute, string>> {
  min?: number;
  max?: number;
  step?: number;
  colspan?: number;
  checked?: boolean;
  disabled?: boolean;
}

/** Creates an element. Strings among its children become text, never markup. */
export function el<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  attributes: Attributes = {},
  ...children: (Content | Content[])[]
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  for (const [name, value] of Object.entries(attributes)) {
    if (value === undefined || value === false) continue;
    if (typeof value === 'function')
      element.addEventListener(name.slice('on'.length), value as EventListener);
    else element.setAttribute(name, value === true ? '' : String(value));
  }
  element.append(...children.flat().filter((child): child is Node | string => !!child));
  return element;
}

export const byId = <T extends HTMLElement>(id: string) => document.getElementById(id) as T;

/** The bar above the content, for tabs and tools. */
export const head = byId('head');
export const main = byId('main');
