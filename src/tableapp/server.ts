export interface Board {
  id: string;
  name?: string;
  wsId?: string;
  access: number;
  payload?: {pages?: Named[]; tables?: Named[]};
}
export interface Named {
  id: string;
  name?: string;
}
export interface Person {
  id: string;
  fN?: string;
  lN?: string;
  emailId?: string;
}
export interface Post {
  postId: string;
  clientId?: string;
}

const EDITOR_ACCESS = 30;
export const canEdit = ({access}: Board) => access >= EDITOR_ACCESS;

/**
 * The maximum length of a request with `keepalive`, in characters of up to 3 bytes. Browsers refuse more than
 * 64 KB.
 */
const MAX_KEEPALIVE_LENGTH = 20_000;

export class ServerError extends Error {
  constructor(
    message: string,
    readonly status: number,
  ) {
    super(message);
  }
}

let token = '';
export const setToken = (accessToken: string) => {
  token = accessToken;
};

interface Options {
  method?: 'GET' | 'POST' | 'PUT';
  body?: object;
  /**
   * Whether the user is leaving this web page. The browser then completes a short request without the page.
   */
  isLeaving?: boolean;
}

/**
 * Sends a request about a board. `path` begins with the board's id. The messages of errors can be shown to
 * the user.
 */
export async function request<T>(path: string, {method = 'GET', body, isLeaving}: Options = {}): Promise<T> {
  const text = body && JSON.stringify(body);
  let response: Response;
  try {
    response = await fetch(`${document.documentElement.dataset.server}api/1.1/zv/boards/${path}`, {
      method,
      headers: {Authorization: `bearer ${token}`, ...(text && {'Content-Type': 'application/json'})},
      body: text,
      keepalive: !!isLeaving && !!text && text.length < MAX_KEEPALIVE_LENGTH,
    });
  } catch {
    throw new Error('No answer. Please try again.');
  }
  const result = await response.json().catch(() => ({}));
  if (response.ok) return result;
  throw new ServerError(
    result.errors?.[0]?.msg || 'Something went wrong. Please try again.',
    response.status,
  );
}

/** Joins ids and names to a path, such as "BOARD/tables/TABLE". */
export const pathOf = (...parts: string[]) => parts.map(encodeURIComponent).join('/');

export const loadBoard = async (id: string): Promise<Board> => ({...(await request<Board>(pathOf(id))), id});

export const newId = () => `${Date.now()}_${Math.random().toString(16).slice(2)}`;
