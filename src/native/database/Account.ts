import type {Authorizations, Users} from './users';

/** The current user, in the form that messages, posts, boards and analytics use. */
export interface CompactUser {
  emailId: string;
  id: string;
  fN: string;
  lN: string;
  icon: string;
  orgId: string;
}

/** The signed-in user, with the access token and other data of the session. */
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
