interface CurrentUserSource {
  getUserId(): string | undefined;
}

let source: CurrentUserSource | undefined;

/** The account store registers itself here, so that helpers below it know who is signed in. */
export function setCurrentUserSource(accounts: CurrentUserSource) {
  source = accounts;
}

/** The id of the signed-in user, or nothing. */
export const getUserId = () => source?.getUserId();
