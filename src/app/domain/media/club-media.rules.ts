import { codeOf, isAccessRefused, judgeFailure } from '../../core/connection/failure.rules';
import { failureText } from '../../core/connection/failure-text';
import { appWebHost } from '../../../config/hosts.config';
import { loadRefusals } from '../../core/data/loaded/load-refusals.texts';
import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { preferredLanguage } from '../../core/language/preferred-language';
import { timeOf } from '../../core/language/text-order';

/** Sorts videos, latest first. A broadcast counts by its scheduled start, and a video without a date comes last. */
export const byVideoTime = (a: ClubYouTubeVideo, b: ClubYouTubeVideo): number => videoTime(b) - videoTime(a);

const videoTime = ({ scheduledStartAt, actualStartAt, publishedAt, importedAt }: ClubYouTubeVideo): number =>
  timeOf(scheduledStartAt || actualStartAt || publishedAt || importedAt);

/**
 * Builds the URL of an embedded video from its id. Never embed a stored URL, which could lead to any site. The iPhone app
 * frames `video.html` of the web app, because YouTube refuses to play without a referrer.
 */
export function videoFrameAddress(
  { youtubeVideoId, embeddable }: ClubYouTubeVideo,
  platform: string,
): string | undefined {
  if (!embeddable || !/^[\w-]{11}$/.test(youtubeVideoId)) return undefined;
  return platform === 'ios'
    ? `https://${appWebHost}/video.html?id=${youtubeVideoId}`
    : `https://www.youtube-nocookie.com/embed/${youtubeVideoId}?rel=0`;
}

export function mediaErrorText(error: Error, language = preferredLanguage()): string {
  const { broadcasts, broadcastsClosed, youTubeNotSetUp } = loadRefusals[language];
  if (isAccessRefused(error)) return broadcastsClosed;
  const isNotSetUp = codeOf(error).includes('failed-precondition') && !judgeFailure(error).sentence;
  if (isNotSetUp) return youTubeNotSetUp;
  return failureText(error, broadcasts, language);
}

/** Hides the error if there is something to show. */
export const resolveVisibleLoadError = (error: string | null, isAvailable: boolean): string | null =>
  isAvailable ? null : error;
