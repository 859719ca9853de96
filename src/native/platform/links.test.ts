import {Linking} from 'react-native';
import {openLink} from './links';

test.each([
  ['mailto:ada@acme.test?subject=Lunch at one', 'mailto:ada@acme.test?subject=Lunch%20at%20one'],
  ['https://acme.test/our plan', 'https://acme.test/our%20plan'],
  ['tel:+49 301 234', 'tel:+49301234'],
])('the link "%s" is opened without spaces, because iOS 16 could not open it', async (link, opened) => {
  const openURL = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
  await openLink(link);
  expect(openURL).toHaveBeenLastCalledWith(opened);
});
