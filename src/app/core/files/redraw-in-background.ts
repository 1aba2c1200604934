import { withPatience } from '../connection/patience';
import { redrawPicture, type Redrawing, type Redrawn } from './redraw-picture';

/** Resizes a picture in a worker. On the main thread, a photo would block a slow phone for seconds. */
export async function redrawInBackground(redrawing: Redrawing): Promise<Redrawn> {
  if (typeof Worker === 'undefined' || typeof OffscreenCanvas === 'undefined') return redrawPicture(redrawing);
  const worker = new Worker(new URL('./redraw-picture.worker', import.meta.url), { type: 'module' });
  try {
    const redrawn = new Promise<Redrawn>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<Redrawn>) => resolve(data);
      worker.onerror = () => reject(new TypeError('The worker did not start.'));
      worker.postMessage(redrawing);
    });
    return await withPatience(redrawn);
  } catch {
    return redrawPicture(redrawing);
  } finally {
    worker.terminate();
  }
}
