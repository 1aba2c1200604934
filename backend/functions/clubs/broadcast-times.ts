import { text, type Fields } from '../../documents/values';
import type { ChannelVideo } from '../function-world';

const minute = 60_000;
const hour = 60 * minute;

/** How often the server looks for changes while a broadcast runs or is about to. */
const soon = 5 * minute;
/** A broadcast can begin before its announced time. */
const early = 10 * minute;
/** A broadcast that was announced but has not begun by then is probably forgotten. */
const latestStart = 3 * hour;
/** Some channels show their courts all day. */
const longestBroadcast = 12 * hour;
/** A broadcast can begin without an announcement. Only clubs that publish new ones by themselves wait for it. */
const rarely = { published: hour / 2, draft: 24 * hour };

/** When the server has to synchronise a channel again, given its running and announced broadcasts. */
export function nextSync(now: Date, channel: Fields, videos: readonly ChannelVideo[]): string {
  const time = now.getTime();
  const isPublished = channel['enabled'] === true && channel['autoPublishLive'] === true;
  const pauses = videos.map((video) => {
    const [start, announced] = [video['actualStartAt'], video['scheduledStartAt']].map((at) => Date.parse(text(at)));
    if (video.broadcastState === 'live') return time < start! + longestBroadcast ? soon : hour;
    if (video.broadcastState !== 'upcoming' || !(time < announced! + latestStart)) return Infinity;
    return Math.max(soon, announced! - early - time);
  });
  return new Date(time + Math.min(rarely[isPublished ? 'published' : 'draft'], ...pauses)).toISOString();
}
