interface CurrentUserSource {
  getUserId(): string | undefined;
}

let source: CurrentUserSource | undefined;

/** Called by the account store, so that modules which can't import it know who is signed in. */
export function setCurrentUserSource(accounts: CurrentUserSource) {
  source = accounts;
}

/** Returns the signed-in user's id, or undefined if nobody is signed in. */
export const getUserId = () => source?.getUserId();
