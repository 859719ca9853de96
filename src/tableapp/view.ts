import {el, main} from './dom';

/** A table, a row or a document that fills the page. */
export interface View {
  show(): void;
  /** Loads and shows what other people have changed. */
  refresh(): Promise<unknown>;
}

/** Calls `act` as soon as the view is shown. */
export const afterShowing = (view: View, act: () => void): View => ({
  show() {
    view.show();
    act();
  },
  refresh: () => view.refresh(),
});

export const REFRESH_MS = 10_000;

let calls = 0;
/** The view on the screen. Undefined while another one is loading, and after that has failed. */
let current: View | undefined;

/** Loads a view and shows it, unless another one has been opened in the meantime. */
export async function openView(load: () => Promise<View>) {
  const call = ++calls;
  current = undefined;
  try {
    const view = await load();
    if (call !== calls) return;
    current = view;
    view.show();
  } catch (error) {
    if (call !== calls) return;
    const onclick = () => {
      tryAgain.disabled = true;
      void openView(load);
    };
    const tryAgain = el('button', {onclick}, 'Try again');
    main.replaceChildren(
      el('div', {class: 'notice', role: 'alert'}, el('p', {}, (error as Error).message), tryAgain),
    );
  }
}

export function refreshRegularly() {
  setInterval(() => {
    if (!document.hidden) current?.refresh().catch(() => {});
  }, REFRESH_MS);
}

/** A tab for each table or page. A single one needs no tabs. */
export function tabBar(
  items: {id: string; name: string}[],
  chosenId: string,
  load: (id: string) => Promise<View>,
) {
  if (items.length < 2) return '';
  const tabs: HTMLElement[] = items.map(({id, name}) => {
    const isChosen = id === chosenId;
    const open = () => {
      if (isChosen && current) return;
      // With a slow connection, the old page stays for a while. So the tab shows at once that it was tapped.
      for (const tab of tabs) tab.setAttribute('aria-selected', String(tab.dataset.id === id));
      void openView(() => load(id));
    };
    return el('button', {role: 'tab', 'data-id': id, 'aria-selected': String(isChosen), onclick: open}, name);
  });
  return el('div', {class: 'bar tabs', role: 'tablist'}, tabs);
}
