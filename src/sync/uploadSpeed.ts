/** Below this the link counts as slow. */
export const SLOW_BYTES_PER_SEC = 30_000;
/** An estimate older than this counts as none. */
export const STALE_MS = 600_000;

const SAMPLE_WEIGHT = 0.5;
/** Shorter uploads say more about the answer's way than about the speed. */
const SHORTEST_SAMPLE_MS = 200;
/** The most that a link can be worth on which an upload got no answer. */
const SPEED_AFTER_FAILURE = 15_000;

/** A running estimate of the upload speed, in bytes per second. */
export class UploadSpeed {
  private bps: number | null = null;
  private at = 0;

  constructor(private readonly now: () => number = Date.now) {}

  /** Takes in an upload that went well. */
  record(bytes: number, ms: number): void {
    if (bytes <= 0 || ms < SHORTEST_SAMPLE_MS) return;
    const sample = (bytes * 1000) / ms;
    const known = this.value();
    this.set(known === null ? sample : (1 - SAMPLE_WEIGHT) * known + SAMPLE_WEIGHT * sample);
  }

  /** Takes in an upload that got no answer. */
  recordFailure(): void {
    this.set(Math.min(this.value() ?? SPEED_AFTER_FAILURE, SPEED_AFTER_FAILURE));
  }

  isSlow(): boolean {
    const known = this.value();
    return known !== null && known < SLOW_BYTES_PER_SEC;
  }

  value(): number | null {
    const age = this.now() - this.at;
    // A clock that was set back would make an old estimate last.
    return age < 0 || age > STALE_MS ? null : this.bps;
  }

  private set(bps: number): void {
    this.bps = bps;
    this.at = this.now();
  }
}

export const uploadSpeed = new UploadSpeed();
