/** Whether a contractor's company takes new work, and from when. */
export interface ExchangeAvailability {
  /** It makes no new offers for now. */
  paused: boolean;
  /** Its nearest departure. */
  availableFrom: string | null;
  /** In which `availableFrom` is shown and typed. */
  timeZone: string;
}
