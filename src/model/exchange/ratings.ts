/*
 * Condenses customers' scores into averages, counts and rankings, and words them in Russian for
 * the customer, the engineer and notifications. ratingSummary does the arithmetic for single
 * summaries, for each engineer's group and for the overview, so they all round alike and give null
 * when there are no scores. Lists of ratings pass through newestFirst before they are cut, which
 * keeps the latest ones. The functions hold no state and do not change their input.
 */
import type { UserRef } from "../server/fields";
import { dots, plural } from "../text/texts";
import type { Instant } from "../time/timeZones";
import type { CustomerRating } from "./customerRating";

export const RATING_LIMITS = {
  MAX_COMMENT: 1000,
  PER_IP_HOUR: 10,
  /** The highest score that counts as low. */
  LOW_MAX: 3,
  /** The fewest ratings that make a public rating, and its span in days. */
  PUBLIC_MIN: 5,
  PUBLIC_DAYS: 365,
  /** The most comments in an engineer's month. */
  ENGINEER_COMMENTS: 3,
} as const;

export interface RatingSummary {
  /** To one decimal. */
  average: number;
  count: number;
}

/**
 * The bound is included: a 3 is low, a 4 is not.
 */
export function isLowRating(score: number): boolean {
  return score <= RATING_LIMITS.LOW_MAX;
}

/** 4,5 */
export function averageText(average: number): string {
  // toFixed keeps the decimal of a whole number, so 5 reads "5,0"; the comma is the Russian
  // decimal sign.
  return (Math.round(average * 10) / 10).toFixed(1).replace(".", ",");
}

function countText(count: number): string {
  return `${count} ${plural(count, "оценка", "оценки", "оценок")}`;
}

export function customerRatingText({ score, comment }: Pick<CustomerRating, "score" | "comment">): string {
  return dots(`Оценка заказчика: ${score} из 5`, comment);
}

export function customerRatingSummaryText({ average, count }: RatingSummary): string {
  return `Оценка заказчиков: ${averageText(average)} из 5 · ${countText(count)}`;
}

export function engineerRatingsText({ average, count }: RatingSummary): string {
  return `Оценки заказчиков: ${averageText(average)} из 5 · ${countText(count)}`;
}

export function clientRatingsText({ average, count }: RatingSummary): string {
  return `Ваши оценки за месяц: средняя ${averageText(average)} · ${countText(count)}`;
}

/** Nothing without scores, or with fewer than the least. */
export function ratingSummary(scores: readonly number[], least = 1): RatingSummary | null {
  // The test for zero stands apart from `least`, so even a `least` of 0 cannot lead to a division
  // by zero.
  const count = scores.length;
  if (count === 0 || count < least) return null;
  const sum = scores.reduce((total, score) => total + score, 0);
  // Rounded here already, so whatever uses the average, ranking included, sees one decimal: 14 / 3
  // becomes 4.7.
  return { average: Math.round((sum / count) * 10) / 10, count };
}

/**
 * Checks the number of scores but no dates, so the caller must pass only those of the wanted span.
 */
export function publicCustomerRating(scores: readonly number[]): RatingSummary | null {
  return ratingSummary(scores, RATING_LIMITS.PUBLIC_MIN);
}

/** A rated request as the platform summarises it. */
export interface RatedRequest {
  requestId: string;
  number: string;
  score: number;
  comment: string | null;
  createdAt: Instant;
  engineer: UserRef | null;
}

export interface ListedRating {
  requestId: string;
  number: string;
  score: number;
  comment: string | null;
  createdAt: string;
}

const time = (rated: RatedRequest) => new Date(rated.createdAt).getTime();

/**
 * Copies first because sort works in place and the argument belongs to the caller.
 */
function newestFirst(rated: readonly RatedRequest[]): RatedRequest[] {
  return [...rated].sort((a, b) => time(b) - time(a));
}

/**
 * Names the fields one by one so that the engineer is left out, and turns the instant into an ISO
 * string in UTC.
 */
function listed({ requestId, number, score, comment, createdAt }: RatedRequest): ListedRating {
  return { requestId, number, score, comment, createdAt: new Date(createdAt).toISOString() };
}

interface EngineerRating extends UserRef {
  rated: number;
  average: number;
}

/** The weakest first; of equals, the one with more ratings. */
function ratingsByEngineer(rated: readonly RatedRequest[]): EngineerRating[] {
  // Keyed by id, so engineers who share a name stay apart.
  const groups = new Map<string, { engineer: UserRef; scores: number[] }>();
  for (const { engineer, score } of rated) {
    // A rating without an engineer counts in the overall figures but in nobody's own.
    if (!engineer) continue;
    const group = groups.get(engineer.id) ?? { engineer, scores: [] };
    group.scores.push(score);
    groups.set(engineer.id, group);
  }
  return [...groups.values()]
    .map(({ engineer: { id, fullName }, scores }) => {
      // Cannot be null: a group gets its first score before it is stored, and one score is enough
      // here.
      const { average, count } = ratingSummary(scores)!;
      return { id, fullName, rated: count, average };
    })
    .sort((a, b) => a.average - b.average || b.rated - a.rated || a.fullName.localeCompare(b.fullName, "ru"));
}

export interface RatingsOverview {
  closed: number;
  rated: number;
  /**
   * Null when nothing is rated, as opposed to a low average.
   */
  average: number | null;
  /** In per cent of the closed requests. */
  ratedShare: number | null;
  /** How many ratings have the scores 1 to 5. */
  distribution: number[];
  engineers: EngineerRating[];
  /**
   * Holds the engineer's name alone, or null if the request had none.
   */
  recentLow: (ListedRating & { engineer: string | null })[];
}

/**
 * `closed` comes from the caller and is not checked against `rated`; `limit` shortens only the
 * list of low ratings, while the other figures use all of them.
 */
export function summarizeRatings(
  closed: number,
  rated: readonly RatedRequest[],
  limit = 10,
): RatingsOverview {
  const scores = rated.map(({ score }) => score);
  // Sorting must come before the cut, or the list would hold the first low ratings given instead
  // of the newest.
  const low = newestFirst(rated.filter(({ score }) => isLowRating(score))).slice(0, limit);
  return {
    closed,
    rated: rated.length,
    average: ratingSummary(scores)?.average ?? null,
    ratedShare: closed === 0 ? null : Math.round((Math.min(rated.length, closed) / closed) * 100),
    distribution: [1, 2, 3, 4, 5].map((score) => scores.filter((given) => given === score).length),
    engineers: ratingsByEngineer(rated),
    recentLow: low.map((one) => ({ ...listed(one), engineer: one.engineer?.fullName ?? null })),
  };
}

interface EngineerMonthRatings extends RatingSummary {
  comments: ListedRating[];
}

/**
 * The average and count cover all ratings passed in, also those without a comment; only the
 * comments are limited. The caller picks the engineer and the month, as neither is checked.
 */
export function engineerMonthRatings(rated: readonly RatedRequest[]): EngineerMonthRatings | null {
  const summary = ratingSummary(rated.map(({ score }) => score));
  if (!summary) return null;
  // Drops null and empty comments before the cut, so they take none of the three places.
  const commented = newestFirst(rated.filter(({ comment }) => comment));
  return { ...summary, comments: commented.slice(0, RATING_LIMITS.ENGINEER_COMMENTS).map(listed) };
}

const NOTIFIED_COMMENT_LENGTH = 200;

export function lowRatingNotificationText(
  subject: string,
  { score, comment }: Pick<CustomerRating, "score" | "comment">,
  engineerName?: string | null,
): { title: string; body: string } {
  // Spreading splits by code points, not UTF-16 units, so the cut cannot fall inside an emoji's
  // surrogate pair.
  const letters = [...(comment ?? "")];
  const cut = letters.length > NOTIFIED_COMMENT_LENGTH;
  // The ellipsis comes on top of the 200 letters. A null or empty comment passes through and gets
  // the advice to call the customer instead of quotes.
  const quoted = cut ? `${letters.slice(0, NOTIFIED_COMMENT_LENGTH).join("")}…` : comment;
  return {
    title: `Оценка заказчика: ${subject} — ${score} из 5`,
    body: dots(
      engineerName && `Инженер ${engineerName}`,
      quoted ? `«${quoted}»` : "Комментария нет — позвоните заказчику, узнайте причину",
    ),
  };
}
