import type {Authorizations, Users} from './users';

/** The form in which the current user goes into messages, posts, boards and analytics. */
export interface CompactUser {
  emailId: string;
  id: string;
  fN: string;
  lN: string;
  icon: string;
  orgId: string;
}

/** A signed-in user with the authorization of the session. */
export class Account {
  constructor(
    private readonly user?: Users,
    private readonly authorization?: Authorizations,
  ) {}

  getUser = () => this.user;
  getAuthorization = () => this.authorization;

  getUserJson(): CompactUser | undefined {
    const {user, authorization} = this;
    if (!user || !authorization) return undefined;
    const {emailId, id, fName, lName, profImage} = user;
    return {emailId, id, fN: fName, lN: lName, icon: profImage, orgId: authorization.orgID};
  }
}
