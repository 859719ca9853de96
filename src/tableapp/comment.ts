import {postToApp} from './app';
import {el} from './dom';
import {newId, pathOf, request, type Post} from './server';
import {openSheet} from './sheet';
import {records} from './values';

const escapeHtml = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;');

export interface CommentDraft {
  quotedText: string;
  text: string;
  /**
   * All tries use the same id. If one got no response, the next one looks for this id on the server, so that
   * the comment isn't added twice.
   */
  clientId: string;
  /** The text of the last try. */
  lastSent?: string;
}
export const newComment = (quotedText: string): CommentDraft => ({
  quotedText,
  text: '',
  clientId: `post_${newId()}`,
});

/** Opens a form for a comment on the document. */
export function writeComment(boardId: string, {quotedText, text: written, clientId, lastSent}: CommentDraft) {
  const path = pathOf(boardId, 'posts');
  const area = el('textarea', {'aria-label': 'Comment', placeholder: 'Write a comment'});
  area.value = written;

  const findSent = async () => {
    const {posts} = await request<{posts: Post[]}>(`${path}?offset=0&limit=50`);
    return records(posts).find(post => post.clientId === clientId);
  };
  const send = async () => {
    const text = area.value.trim();
    if (!text) throw new Error('There is nothing to send yet.');
    // The server stores comments as HTML that is escaped once more.
    const componentBody = escapeHtml(escapeHtml(text).replace(/\n/g, '<br>'));
    const componentId = Math.random().toString(16).slice(2, 8);
    const body = {
      classification: 'POSTS',
      clientId,
      components: [{componentId, componentType: 'text', componentBody}],
      templateData: {hTxt: quotedText},
    };
    const sent = lastSent === undefined ? undefined : await findSent();
    if (!sent) {
      lastSent = text;
      await request(path, {method: 'POST', body});
    } else if (text !== lastSent) {
      await request(pathOf(boardId, 'posts', sent.postId), {method: 'PUT', body});
    }
    postToApp('comment_added');
  };
  const content = el('div', {}, quotedText && el('blockquote', {}, quotedText), area);
  const draft = (): CommentDraft => ({quotedText, text: area.value, clientId, lastSent});
  openSheet({title: 'Comment', content, actions: {Send: send}, draft, isWritten: !!written});
}
