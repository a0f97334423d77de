/** Both are instants. */
export const endsLater = ({ startsAt, endsAt }: { startsAt: string; endsAt: string }) =>
  Date.parse(endsAt) > Date.parse(startsAt);

/**
 * Also shown when the end equals the start.
 */
export const ENDS_TOO_EARLY = "Окончание должно быть позже начала";
