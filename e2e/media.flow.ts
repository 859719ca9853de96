import {fixedId} from '../server/organisation/ids';
import {flow, type Phone} from './harness';
import {canType, choose, expect, inChat, photo, pick, settled, shows, tapNotification, until} from './steps';

/**
 * Records a video of three seconds in the browser. It is small, because a busy computer would leave out most
 * frames of a larger one.
 */
async function recordVideo({page}: Phone) {
  const content = await page.evaluate(async () => {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, {width: 120, height: 160});
    const pen = canvas.getContext('2d')!;
    const recorder = new MediaRecorder(canvas.captureStream(15), {mimeType: 'video/webm'});
    const parts: Blob[] = [];
    recorder.ondataavailable = ({data}) => parts.push(data);
    const stopped = new Promise(resolve => (recorder.onstop = resolve));
    recorder.start();
    for (let frame = 0; frame < 45; frame++) {
      pen.fillStyle = `hsl(${200 + frame * 2} 70% 45%)`;
      pen.fillRect(0, 0, 120, 160);
      pen.fillStyle = 'white';
      pen.fillRect(10 + frame * 2, 70, 15, 15);
      await new Promise(resolve => setTimeout(resolve, 66));
    }
    recorder.stop();
    await stopped;
    const bytes = new Uint8Array(await new Blob(parts).arrayBuffer());
    return btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''));
  });
  return {name: 'walk.mp4', mimeType: 'video/mp4', buffer: Buffer.from(content, 'base64')};
}

/** Swipes to the left in the middle of the screen. */
async function swipeLeft({page, context}: Phone) {
  const touch = await context.newCDPSession(page);
  const draw = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...xs: number[]) =>
    touch.send('Input.dispatchTouchEvent', {type, touchPoints: xs.map(x => ({x, y: 400}))});
  await draw('touchStart', 320);
  for (let x = 300; x >= 60; x -= 20) await draw('touchMove', x);
  await draw('touchEnd');
}

export default [
  flow('pictures are picked, captioned and sent; the other person opens one and enlarges it', async flow => {
    const {open, shot} = flow;
    const [alex, mira] = await Promise.all([
      inChat(open, 'demo', 'Mira Lindholm'),
      inChat(open, 'mira', 'Alex Morgan'),
    ]);
    const {page} = alex;
    await pick(alex, 'Attachment', 'Media', [photo('harbour.png', 'coast'), photo('wrong.png', 'dusk')]);
    await page.getByText('Media Preview').waitFor();
    await page.getByRole('button', {name: '2. wrong.png'}).click();
    await settled(page);
    await shot(alex, 'two picked');
    await page.getByRole('button', {name: 'Delete', exact: true}).click();
    await page.getByRole('button', {name: '2. wrong.png'}).waitFor({state: 'detached'});
    await pick(alex, 'Add files', 'Media', [photo('evening.png', 'sunset')]);
    await page.getByRole('button', {name: '2. evening.png'}).waitFor();
    await page.getByPlaceholder('Type your message').last().fill('From the harbour walk');
    await shot(alex, 'captioned');
    await page.getByRole('button', {name: 'Send', exact: true}).last().click();
    await page.getByText('Media Preview').waitFor({state: 'detached'});
    await shot(alex, 'sent');

    await mira.page.getByText('From the harbour walk').last().waitFor();
    await settled(mira.page);
    await shot(mira, 'arrived');
    await mira.page
      .getByRole('button', {name: /harbour\.png/})
      .last()
      .click();
    const picture = mira.page.getByRole('img', {name: 'harbour.png', exact: true});
    await mira.page.getByRole('button', {name: 'Save', exact: true}).waitFor();
    await settled(mira.page);
    await shot(mira, 'open');

    const width = async () => (await picture.boundingBox())!.width;
    const before = await width();
    await mira.page.mouse.dblclick(195, 400);
    await settled(mira.page);
    if ((await width()) < before * 2) throw new Error('A double tap does not enlarge the picture.');
    // A phone keeps only as many pixels of a picture as its view needs. So the app must not only scale the
    // picture, but also render it in a larger view.
    const rooms = await picture.locator('img').evaluateAll(all => {
      const places = (all as HTMLElement[]).map(one => one.getBoundingClientRect());
      return {
        more:
          Math.max(...(all as HTMLElement[]).map(one => one.offsetWidth)) /
          (all[0] as HTMLElement).offsetWidth,
        apart: Math.max(...places.map(({x}) => Math.abs(x - places[0].x))),
      };
    });
    if (rooms.more < 2 || rooms.apart > 1)
      throw new Error(`The enlarged picture has no more pixels than before: ${JSON.stringify(rooms)}`);
    await shot(mira, 'enlarged');
    await mira.page.mouse.dblclick(195, 400);
    await settled(mira.page);
    await swipeLeft(mira);
    await mira.page.getByRole('img', {name: 'evening.png', exact: true}).waitFor();
    await settled(mira.page);
    await shot(mira, 'next');
    await mira.page.getByRole('button', {name: 'Back', exact: true}).last().click();
    await mira.page.getByRole('button', {name: 'Save', exact: true}).waitFor({state: 'detached'});
  }),

  flow(
    'pictures are added to an edited message, and the unfinished new message is kept',
    async ({open, shot}) => {
      const [alex, mira] = await Promise.all([
        inChat(open, 'demo', 'Mira Lindholm'),
        inChat(open, 'mira', 'Alex Morgan'),
      ]);
      const {page} = alex;
      const input = page.getByPlaceholder('Type your message');
      const waitForInput = (text: string) =>
        page.waitForFunction(
          wanted => Array.from(document.querySelectorAll('textarea')).at(-1)?.value === wanted,
          text,
        );
      const send = () => page.getByRole('button', {name: 'Send', exact: true}).last().click();
      const waitUntilPreviewCloses = () => page.getByText('Media Preview').waitFor({state: 'detached'});

      await input.fill('The harbour');
      await pick(alex, 'Attachment', 'Media', [photo('harbour.png', 'coast')]);
      await page.getByText('Media Preview').waitFor();
      await input.last().fill('The harbour at noon');
      await page.getByRole('button', {name: 'Back', exact: true}).last().click();
      await page.getByRole('button', {name: 'OK', exact: true}).click();
      await waitUntilPreviewCloses();
      await waitForInput('The harbour at noon');
      await pick(alex, 'Attachment', 'Media', [photo('harbour.png', 'coast')]);
      await page.getByText('Media Preview').waitFor();
      await send();
      await waitUntilPreviewCloses();
      await waitForInput('');

      await input.fill('Half a thought');
      const picture = (phone: Phone, name: string) =>
        phone.page.getByRole('button', {name, exact: true}).last();
      await picture(mira, 'harbour.png').waitFor();
      await choose(alex, picture(alex, 'harbour.png'), 'Edit');
      await canType(alex);
      await waitForInput('The harbour at noon');
      await shot(alex, 'editing');
      await input.fill('The harbour, twice');
      await pick(alex, 'Attachment', 'Media', [photo('evening.png', 'sunset')]);
      await page.getByRole('button', {name: '2. evening.png'}).waitFor();
      await shot(alex, 'another picture');
      await send();
      await waitUntilPreviewCloses();
      await waitForInput('Half a thought');
      await send();
      await mira.page.getByText('Half a thought', {exact: true}).waitFor();
      await mira.page.getByText('The harbour, twice', {exact: true}).waitFor();
      for (const name of ['harbour.png', 'evening.png']) await picture(mira, name).waitFor();
      await settled(mira.page);
      await shot(mira, 'arrived');
    },
  ),

  flow('a video and a document are sent, and the video plays and pauses for both people', async flow => {
    const {open, shot} = flow;
    const [alex, mira] = await Promise.all([
      inChat(open, 'demo', 'Mira Lindholm'),
      inChat(open, 'mira', 'Alex Morgan'),
    ]);
    // The other person gets the file with the name that it had on the phone.
    const name = 'Plan #2 für Zoë 🌊.pdf';
    const notes = {name, mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4 notes')};
    const video = await recordVideo(alex);
    await pick(alex, 'Attachment', 'Media', [video]);
    await pick(alex, 'Add files', 'Files', [notes]);
    await alex.page.getByRole('button', {name: `2. ${name}`}).waitFor();
    await shot(alex, 'picked');
    await alex.page.getByRole('button', {name: 'Play', exact: true}).last().click();
    await alex.page.getByText(/^00:01\/00:0[234]$/).waitFor();
    await shot(alex, 'playing before it is sent');
    await alex.page.getByRole('button', {name: `2. ${name}`}).click();
    await settled(alex.page);
    await shot(alex, 'document');
    await alex.page.getByRole('button', {name: 'Send', exact: true}).last().click();

    await mira.page
      .getByRole('button', {name: /walk\.mp4/})
      .last()
      .click();
    await mira.page.getByRole('button', {name: 'Save', exact: true}).waitFor();
    await mira.page.getByText(/^00:00\/00:0[234]$/).waitFor();
    await shot(mira, 'arrived');
    await mira.page.getByRole('button', {name: 'Play', exact: true}).last().click();
    await mira.page.getByText(/^00:01\/00:0[234]$/).waitFor();
    await shot(mira, 'playing');
    await mira.page.getByRole('button', {name: `2. ${name}`}).click();
    await mira.page.waitForFunction(() =>
      Array.from(document.querySelectorAll('video')).every(({paused}) => paused),
    );
    await mira.page.getByRole('button', {name, exact: true}).waitFor();
    await shot(mira, 'document');
    const opened = mira.page.waitForEvent('download');
    await mira.page.getByRole('button', {name, exact: true}).click();
    expect((await opened).suggestedFilename(), name);
  }),

  flow(
    'pictures go to the chat for which they were picked, also when another one opens',
    async ({open, server, shot}) => {
      const alex = await inChat(open, 'demo', 'Launch crew');
      const {page} = alex;
      const {organisation} = server.controls.world;
      const news = fixedId('room Company News');
      const caption = page
        .getByPlaceholder(/^Type your (message|post)$/)
        .filter({visible: true})
        .last();
      const press = async (name: string) => {
        await page.getByRole('button', {name, exact: true}).filter({visible: true}).last().click();
        await settled(page);
      };
      type Written = {components: {componentType?: string; componentBody?: string}[]};
      const sent = async (list: Map<string, Written[]>, id: string) => {
        const parts = await until(() => {
          const newest = list.get(id)?.at(-1)?.components ?? [];
          return newest.some(({componentType}) => componentType === 'image') && newest;
        });
        return [parts.length, parts.find(({componentType}) => componentType === 'text')?.componentBody];
      };

      const preview = async (picture: ReturnType<typeof photo>) => {
        await pick(alex, 'Attachment', 'Media', [picture]);
        await page.getByText('Media Preview').filter({visible: true}).last().waitFor();
        await settled(page);
      };

      await preview(photo('harbour.png', 'coast'));
      await caption.fill('For the crew alone');
      await tapNotification(alex, {t: 'p', ed: {boardId: news, type: 'discussion'}});
      await preview(photo('evening.png', 'sunset'));
      await caption.fill('For everybody');
      await shot(alex, 'second preview');
      await press('Send');
      expect(await sent(organisation.posts, news), [2, 'For everybody']);
      await press('Back');
      await shot(alex, 'first preview again');
      expect(await caption.inputValue(), 'For the crew alone');
      await press('Send');
      expect(await sent(organisation.messages, fixedId('chat Launch crew')), [2, 'For the crew alone']);
      await shows(alex, 'For the crew alone');
    },
  ),
];
