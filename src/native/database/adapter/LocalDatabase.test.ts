import {databaseCases} from '../../../../e2e/database/cases';

test.each(databaseCases)('%s', (_, run) => run());
