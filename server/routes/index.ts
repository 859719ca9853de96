import type {Bot} from '../bot';
import type {Router} from '../http/router';
import type {World} from '../world';
import {assistantRoutes} from './assistant';
import {boardRoutes} from './boards';
import {fileRoutes} from './files';
import {messageRoutes} from './messages';
import {pageRoutes} from './pages';
import {peopleRoutes} from './people';
import {postRoutes} from './posts';
import {scheduleRoutes} from './schedule';
import {searchRoutes} from './search';
import {signInRoutes} from './signIn';
import {syncRoutes} from './sync';
import {workspaceRoutes} from './workspaces';

export function addRoutes(on: Router, world: World, bot: Bot) {
  const {newSsoToken} = signInRoutes(on, world);
  pageRoutes(on, world, newSsoToken);
  syncRoutes(on, world);
  peopleRoutes(on, world);
  boardRoutes(on, world);
  messageRoutes(on, world);
  postRoutes(on, world);
  workspaceRoutes(on, world);
  fileRoutes(on, world);
  scheduleRoutes(on, world);
  searchRoutes(on, world);
  assistantRoutes(on, world, bot);
}
