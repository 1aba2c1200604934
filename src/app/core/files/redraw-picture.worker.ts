import { redrawPicture, type Redrawing } from './redraw-picture';

addEventListener('message', async ({ data }: MessageEvent<Redrawing>) => postMessage(await redrawPicture(data)));
