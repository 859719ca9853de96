import {combineLatest, from, of, type Observable, type OperatorFunction} from 'rxjs';
import {catchError, switchMap} from 'rxjs/operators';
import type {Activities, BoardMembers, Boards, Contacts, Messages, Posts} from '@/database';

const orElse = <T>(value: T): OperatorFunction<T, T> => catchError(() => of(value));

export const observeRecentMembers = (board: Boards): Observable<Contacts[]> =>
  board.recentMembers.observe().pipe(orElse<Contacts[]>([]));

/** Emits the last message or the last post of a board. */
export const observeLastActivity = (
  board: Boards,
): Observable<{message?: Messages | null; post?: Posts | null}> =>
  board.lastActivity.observe().pipe(
    switchMap((activity: Activities | null) =>
      activity
        ? from(
            Promise.all([activity.message.fetch(), activity.post.fetch()]).then(([message, post]) => ({
              message,
              post,
            })),
          )
        : of({}),
    ),
    orElse({}),
  );

export const observeCreator = (board: Boards): Observable<Contacts | null> =>
  board.creator.observe().pipe(
    switchMap((link: BoardMembers | null) => (link ? from(link.contact.fetch()) : of(null))),
    orElse<Contacts | null>(null),
  );

/** Emits everything that a single row shows. The main list of chats loads its rows together instead. */
export const observeBoard = (board: Boards) =>
  combineLatest({
    board: board.observe(),
    recentMembers: observeRecentMembers(board),
    activity: observeLastActivity(board),
    creator: observeCreator(board),
  });
