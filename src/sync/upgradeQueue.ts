interface FullSize {
  /** The key under which the photo was queued, alone or with its part need. */
  id: string;
  userId: string;
  requestId: string;
  /** The full-size file. */
  uri: string;
}

/** A photo of a part need that something on the way has refused. The server has the need. */
export interface NeedPhoto extends FullSize {
  needId: string;
}

/** A photo whose full-size file is still to be sent: the server holds a light copy of it, or its part need. */
export type PhotoUpgrade = NeedPhoto | (FullSize & { /** The server's id of the photo. */ photoId: string });

/** The period of the runs and, on a slow link, the least time between two tries. */
export const PROBE_EVERY_MS = 300_000;

interface UpgradeQueueOptions {
  isSlow: () => boolean;
  /** Whether this file was refused, and the others may still go. */
  isRefused: (error: unknown) => boolean;
  /** Whether it was refused for good. Any other refusal puts it off until the next start. */
  isPermanent: (error: unknown) => boolean;
  persist?: (items: PhotoUpgrade[]) => void;
  onDone?: (upgrade: PhotoUpgrade, sent: boolean) => void;
  now?: () => number;
  probeEveryMs?: number;
}

/** Sends the full-size files that go after the rest; while the link is slow, one now and then. */
export class UpgradeQueue {
  private items: readonly PhotoUpgrade[] = [];
  private userId: string | null = null;
  private lastProbe = 0;
  private readonly putOff = new Set<PhotoUpgrade["id"]>();
  private running: Promise<void> | null = null;

  constructor(
    private readonly send: (upgrade: PhotoUpgrade) => Promise<unknown>,
    private readonly options: UpgradeQueueOptions,
  ) {}

  restore(stored: readonly PhotoUpgrade[]): void {
    this.items = [...this.items, ...stored.filter((item) => !this.has(item.id))];
  }

  setUser(userId: string | null | undefined): void {
    this.userId = userId ?? null;
  }

  add(upgrade: PhotoUpgrade): void {
    if (this.has(upgrade.id)) return;
    this.items = [...this.items, upgrade];
    this.options.persist?.(this.snapshot());
  }

  /** Takes in a file that was refused just now: it is tried after the next start. */
  addRefused(upgrade: PhotoUpgrade): void {
    this.putOff.add(upgrade.id);
    this.add(upgrade);
  }

  has(id: string): boolean {
    return this.items.some((item) => item.id === id);
  }

  holdsFile(uri: string): boolean {
    return this.items.some((item) => item.uri === uri);
  }

  snapshot(): PhotoUpgrade[] {
    return this.items.map((item) => ({ ...item }));
  }

  /** Starts a run, or gives the one under way. */
  run(): Promise<void> {
    this.running ??= this.drain().finally(() => {
      this.running = null;
    });
    return this.running;
  }

  async drain(): Promise<void> {
    const { isSlow, isRefused, isPermanent, now = Date.now, probeEveryMs = PROBE_EVERY_MS } = this.options;
    for (const upgrade of this.items) {
      if (upgrade.userId !== this.userId || this.putOff.has(upgrade.id)) continue;
      if (isSlow()) {
        const pause = now() - this.lastProbe;
        if (pause >= 0 && pause < probeEveryMs) return;
        this.lastProbe = now();
      }
      try {
        await this.send(upgrade);
      } catch (error) {
        if (!isRefused(error)) return;
        if (isPermanent(error)) this.finish(upgrade, false);
        else this.putOff.add(upgrade.id);
        continue;
      }
      this.finish(upgrade, true);
    }
  }

  finish(upgrade: PhotoUpgrade, sent: boolean): void {
    this.items = this.items.filter((item) => item.id !== upgrade.id);
    this.options.persist?.(this.snapshot());
    this.options.onDone?.(upgrade, sent);
  }
}
