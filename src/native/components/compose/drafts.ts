import {databaseManager} from '@/database';
import {forgetEmptied} from '@/database/operations';
import {openDrafts, readDrafts, storeDrafts, type Draft} from '@/database/operations/unsent';
import {getUserId} from '@/lib/currentUser';
import {previewActions} from '@/store/actions/preview';
import {dispatch, select} from '@/store/storeRef';

const PAUSE_IN_TYPING_MS = 500;

let saving: ReturnType<typeof setTimeout> | undefined;

/** What was left in the bars that have gone. */
const left = () => select(state => state.preview.draftsSet);
const others = (drafts: Draft[], id: string) => drafts.filter(draft => draft.id !== id);

/** At the first look since the sign-in, the drafts come from the user's database. */
async function load(): Promise<Draft[]> {
  if (!left()) {
    const stored = await readDrafts(databaseManager.active).catch(() => []);
    if (!left()) dispatch(previewActions.addDraftSet(stored));
  }
  return left() ?? [];
}

/** The system may end the app without a word: so what is being typed is stored too. */
export async function saveDrafts() {
  clearTimeout(saving);
  const user = getUserId();
  let drafts = await load();
  if (getUserId() !== user) return;
  for (const draft of openDrafts.values()) drafts = [...others(drafts, draft.id), draft];
  await storeDrafts(databaseManager.active, drafts).catch(() => {});
}

/** The unsent text of one bar. Nothing is kept once another user has signed in, or nobody is. */
export class BoardDraft {
  /** What it held when its bar went. */
  private last?: Draft;
  private readonly user = getUserId();
  private readonly isCurrent = () => getUserId() === this.user;

  /** The text has changed; without an id, or with mere blanks, there is nothing to keep. */
  change(id = '', text = '') {
    if (id && text.trim()) openDrafts.set(this, {id, text});
    else if (!openDrafts.delete(this)) return;
    clearTimeout(saving);
    saving = setTimeout(saveDrafts, PAUSE_IN_TYPING_MS);
  }

  /** Gives up what is written for a place that may be here for its sake alone. */
  async discard() {
    openDrafts.delete(this);
    await saveDrafts();
    await forgetEmptied().catch(() => {});
  }

  /** The bar goes away: the next one for the same board finds the text. */
  async leave() {
    const draft = openDrafts.get(this);
    this.last = draft;
    openDrafts.delete(this);
    if (!this.isCurrent()) return;
    if (draft) {
      const drafts = await load();
      if (!this.isCurrent()) return;
      dispatch(previewActions.addDraftSet([...others(drafts, draft.id), draft]));
    }
    await saveDrafts();
  }

  /** What the bar had left when it went has been sent after all; what was written there since stays. */
  async wasSent() {
    const {id, text} = this.last ?? {};
    const drafts = id ? await load() : [];
    if (!this.isCurrent() || !drafts.some(kept => kept.id === id && kept.text === text)) return;
    dispatch(previewActions.addDraftSet(others(drafts, id!)));
    await saveDrafts();
  }

  /** The text that was left for the board, once. */
  async take(id = ''): Promise<string | undefined> {
    const drafts = id ? await load() : [];
    const draft = drafts.find(kept => kept.id === id);
    if (!draft || !this.isCurrent()) return undefined;
    dispatch(previewActions.addDraftSet(others(left() ?? [], id)));
    return draft.text;
  }
}
