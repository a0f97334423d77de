import type { ApiOptions, api } from "@/core/api";
import { ApiError, NoResponseError, OfflineError } from "@/core/errors";
import type { Outbox, Surroundings } from "@/core/outbox";
import { inOrder } from "@/device/inOrder";
import { type ReportBasis, reportBasis } from "@/model/requests/reportBasis";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { TRANSITIONS } from "@/model/requests/transitions";
import { fieldQueues } from "@/sync/fieldQueues";
import { fieldVideos } from "@/sync/fieldVideos";
import { type QueueFiles, queueStorage } from "@/sync/queueStorage";
import { UploadSpeed } from "@/sync/uploadSpeed";
import type { QueuedVideo } from "@/sync/videoQueue";

// The bench of the fault test. Everything that can go wrong around the queues does, by the dice of a seed. All that
// a user does carries a text of its own; the server is the list of the texts that it took.

export type Dice = () => number;

export function diceOf(seed: number): Dice {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Lets all promises run to their end. Turns of the event loop would do as well and take twice the time. */
const settled = () => new Promise<void>((resolve) => process.nextTick(resolve));

/** Makes things happen in the order of their times, each to its end before the next. */
export class Clock {
  now = 1_000_000;
  private due: { at: number; happen: () => void }[] = [];

  /** Gives the way to call it off. */
  after(happen: () => void, ms: number): () => void {
    const event = { at: this.now + ms, happen };
    const place = this.due.findIndex(({ at }) => at > event.at);
    this.due.splice(place < 0 ? this.due.length : place, 0, event);
    return () => {
      this.due = this.due.filter((other) => other !== event);
    };
  }

  async run(ms: number): Promise<void> {
    const end = this.now + ms;
    // The test runner wants to breathe.
    await new Promise(setImmediate);
    for (let event = this.due[0]; event && event.at <= end; event = this.due[0]) {
      this.due.shift();
      this.now = event.at;
      event.happen();
      await settled();
    }
    this.now = end;
  }
}

export type ServerRequest = Pick<
  RequestDetail,
  | "id"
  | "status"
  | "availableTransitions"
  | "arrivedAt"
  | "engineerReport"
  | "engineerHours"
  | "equipmentHoursAtWork"
  | "history"
  | "parts"
> & { assignedTo: { id: string }; additions: { id: string; status: string }[] };

const refusal = (status: number, code: string, details?: unknown) =>
  new ApiError(status, { code, message: `отказ ${code}`, details });

export class Server {
  readonly taken: { user: string; text: string }[] = [];
  readonly photos: { id: string; user: string; light: boolean; file: string }[] = [];
  private readonly answers = new Map<string, unknown>();
  private readonly received = new Set<string>();

  constructor(
    readonly requests: Record<string, ServerRequest>,
    private readonly refuses: (text: string) => boolean,
    private readonly now: () => number = Date.now,
  ) {}

  handle(user: string, path: string, { body, form, idempotencyKey }: ApiOptions): unknown {
    const [, family, id = "", kind = "", photoId] = path.split("/");
    const sent = (body ?? {}) as Record<string, string>;
    const file = String(form?.get("file"));
    const text = form ? file.replace("light ", "") : (sent.text ?? `${id} ${kind}`);
    const take = (key: string | undefined, act: () => unknown) => {
      if (key && this.answers.has(key)) return this.answers.get(key);
      if (this.refuses(text)) throw refusal(422, "VALIDATION_ERROR");
      this.taken.push({ user, text });
      const answer = structuredClone(act());
      if (key) this.answers.set(key, answer);
      return answer;
    };

    if (family === "part-needs") return take(idempotencyKey, () => null);
    if (family === "additions") {
      const all = Object.values(this.requests).flatMap(({ additions }) => additions);
      const addition = all.find((other) => other.id === id);
      if (addition?.status !== "PENDING") throw refusal(409, "INVALID_TRANSITION");
      const answer = { status: "APPROVED", approvedVia: "SIGNATURE", signerName: sent.signerName };
      return take(undefined, () => Object.assign(addition, answer));
    }

    if (family === "part-quotes") {
      if (this.received.has(id)) throw refusal(409, "INVALID_TRANSITION");
      return take(undefined, () => void this.received.add(id));
    }

    const request = this.requests[id] as ServerRequest;
    switch (kind) {
      case "":
        return structuredClone(request);
      case "photos": {
        const known = this.photos.find((photo) => photo.id === photoId);
        if (known && known.user !== user) throw refusal(403, "FORBIDDEN");
        if (known) return Object.assign(known, { file, light: false });
        const photo = { id: `photo-${this.photos.length}`, user, light: form?.get("light") === "1", file };
        return take(idempotencyKey, () => {
          this.photos.push(photo);
          return photo;
        });
      }
      case "repair-videos":
        return take(idempotencyKey, () => null);
      case "part-needs":
        return take(idempotencyKey, () => ({ id: "need" }));
      case "additions":
        return take(sent.key, () => null);
      case "commercial-warranty":
        return take(sent.submissionId, () => null);
      default: {
        const { from, to } = TRANSITIONS[kind.toUpperCase() as "ACCEPT" | "ARRIVE" | "COMPLETE"];
        const basis = body as { reportBasis?: ReportBasis } | undefined;
        if (basis?.reportBasis && basis.reportBasis.engineerReport !== request.engineerReport) {
          throw refusal(409, "STALE_VERSION", { currentReport: reportBasis(request) });
        }
        if (!from.includes(request.status)) throw refusal(409, "INVALID_TRANSITION");
        return take(undefined, () => this.move(request, user, to, sent));
      }
    }
  }

  shows(path: string): boolean {
    const [, family, id = "", kind = ""] = path.split("/");
    const isPending = (addition: ServerRequest["additions"][number]) =>
      addition.id === id && addition.status === "PENDING";
    if (family === "additions") return Object.values(this.requests).some((r) => r.additions.some(isPending));
    const request = family === "requests" && this.requests[id];
    if (!request) return false;
    const step = TRANSITIONS[kind.toUpperCase() as "ACCEPT" | "ARRIVE" | "COMPLETE"];
    return step ? step.from.includes(request.status) : ["", "photos", "part-needs"].includes(kind);
  }

  /** The office looks at finished works: it accepts them, sends them back, or puts the report into its own words. */
  judge(request: ServerRequest, verdict: "CLOSED" | "ON_OBJECT" | "edit"): void {
    if (request.status !== "COMPLETED_BY_ENGINEER") return;
    // In the office's words nothing would tell a report from a second device from one of this phone.
    if (request.engineerReport?.includes("elsewhere")) return;
    if (verdict !== "edit") return void this.move(request, "office", verdict);
    request.engineerReport = `${request.engineerReport}, проверено`;
    this.note(request, "office", "EDIT");
  }

  private note({ history, status }: ServerRequest, actor: string, kind: "TRANSITION" | "EDIT"): void {
    const createdAt = new Date(this.now()).toISOString();
    history.push({ kind, toStatus: status, actor: { id: actor }, createdAt } as (typeof history)[number]);
  }

  private move(request: ServerRequest, actor: string, to: RequestStatus, fields = {}): ServerRequest {
    Object.assign(request, fields, { status: to });
    this.note(request, actor, "TRANSITION");
    return request;
  }
}

/** An outbox with the way in which a user's form keeps something there that carries a text. */
export interface TriedQueue {
  outbox: Outbox<{ userId: string }>;
  keep(userId: string, text: string): Promise<void>;
}

interface AnyServer {
  /** Whether it can be seen there if this has not arrived. */
  shows?(path: string): boolean;
  handle(user: string, path: string, options: ApiOptions): unknown;
}

/** A phone that several users share, with an app that may end at any moment. */
abstract class FaultyPhone {
  readonly disk = new Map<string, string>();
  /** The ids and texts that a finished write has put on the disk. */
  readonly kept = new Set<string | undefined>();
  signedIn: string | null = null;
  hasFaults = true;
  hasNetwork = true;
  /** The calls to which somebody else has said yes, until the phone has found out. */
  readonly deceived = new Set<string>();
  /** What costs the phone battery. */
  readonly work = { lightCopies: 0, writes: 0, calls: [] as string[] };
  /** Counts the starts of the app: what an earlier one still had to do never happens. */
  private life = 0;
  private signIns = 0;

  constructor(
    protected readonly clock: Clock,
    protected readonly dice: Dice,
    private readonly server: AnyServer,
  ) {}

  /** Sets up the queues as a new start of the app does. */
  protected abstract launch(): void;
  /** Tells the queues who is signed in. */
  protected abstract followUser(): void;

  /** Ends the app wherever it is and starts it anew. */
  start(): void {
    this.life += 1;
    this.launch();
    this.tellQueues();
  }

  signIn(user: string | null): void {
    const isSame = user === this.signedIn;
    this.signIns += 1;
    this.signedIn = user;
    // A user who has changed his password signs in anew without the queues hearing of it.
    if (!isSame) this.tellQueues();
  }

  private tellQueues(): void {
    this.later(() => this.followUser(), this.dice() * 50);
  }

  protected later = (act: () => void, ms: number): void => {
    const { life } = this;
    this.clock.after(() => life === this.life && act(), ms);
  };

  protected pause(most: number): Promise<void> {
    return new Promise((resolve) => this.later(resolve, this.dice() * most));
  }

  call = async (path: string, options: ApiOptions = {}): Promise<unknown> => {
    const { signedIn: user, signIns } = this;
    if (user === null || (options.user !== undefined && options.user !== user)) throw new OfflineError();
    const fate = this.hasFaults ? this.dice() : 1;
    this.work.calls.push(path);
    await this.pause(this.hasFaults && this.dice() < 0.1 ? 60_000 : 4_000);
    if (!this.hasNetwork) throw new OfflineError();
    if (fate < 0.25) throw fate < 0.15 ? new OfflineError() : new NoResponseError(15_000);
    if (fate < 0.35) throw refusal(503, "SERVICE_UNAVAILABLE");
    if (fate < 0.4) {
      if (signIns !== this.signIns) throw new OfflineError();
      this.signIn(null);
      throw refusal(401, "UNAUTHENTICATED");
    }
    if (fate < 0.41) throw refusal(403, "PASSWORD_CHANGE_REQUIRED");
    if (fate < 0.42) throw refusal(403, "COMPANY_BLOCKED");
    if (fate < 0.43) throw refusal(426, "UPGRADE_REQUIRED");
    // A filter on the way refuses photos without a reason.
    if (fate > 0.57 && fate < 0.7 && /part-needs.*photos/.test(path)) {
      throw new ApiError(403, { code: "VALIDATION_ERROR", message: "" }, true);
    }
    // A gateway says yes in the server's place, or the server says nothing of what it has taken.
    const isStranger = fate > 0.7 && fate < 0.75 && options.method !== "PUT" && this.server.shows?.(path);
    const answer = isStranger ? { status: "maintenance" } : this.server.handle(user, path, options);
    await this.pause(1_000);
    if (fate < 0.57) throw new NoResponseError(30_000);
    const said = fate > 0.75 && fate < 0.8 && options.method === "POST" ? {} : answer;
    if (isStranger) this.deceived.add(path);
    await Promise.resolve(options.check?.(said)).finally(() => this.deceived.delete(path));
    return said;
  };

  protected files(): QueueFiles {
    const { disk, dice, kept } = this;
    const slowly =
      <A extends unknown[], R>(work: (...args: A) => R) =>
      async (...args: A): Promise<R> => {
        await this.pause(dice() < 0.1 ? 2_000 : 20);
        return work(...args);
      };
    // A file is written in the order of the calls.
    const inWrites = inOrder();
    const write = slowly((uri: string, text: string) => {
      this.work.writes += 1;
      if (this.hasFaults && dice() < 0.03) throw new Error("Нет места");
      disk.set(uri, text);
      for (const item of [JSON.parse(text)].flat()) kept.add(item.id).add(disk.get(item.uri));
    });
    return {
      documentDir: (name = "") => `${name}/`,
      documentFile: (name) => name,
      isInside: (uri, folder) => uri.startsWith(folder),
      readJson: slowly((uri) => JSON.parse(disk.get(uri) ?? "null")),
      writeText: (uri, content) => inWrites(() => write(uri, String(content)), uri),
      removeFile: slowly((uri) => void disk.delete(uri)),
      copyFile: slowly((from, to) => void disk.set(to, from)),
      fileExists: slowly((uri) => disk.has(uri)),
      fileSize: slowly(() => 50_000),
      makeFolder: slowly(() => {}),
      appendFile: slowly((form, field, { uri }) => {
        const content = disk.get(uri);
        if (content === undefined) throw new Error(`Нет файла ${uri}`);
        form.append(field, content);
      }),
    };
  }
}

/** The phone of an engineer with his queues of steps, photos and videos. */
export class Phone extends FaultyPhone {
  queues!: ReturnType<typeof fieldQueues>;
  videos!: ReturnType<typeof fieldVideos>;
  storage!: ReturnType<typeof queueStorage>;

  constructor(clock: Clock, dice: Dice, server: Server) {
    super(clock, dice, server);
    this.start();
  }

  protected launch(): void {
    const files = this.files();
    this.storage = queueStorage(files, this.later);
    this.queues = fieldQueues({
      api: this.call as typeof api,
      files,
      storage: this.storage,
      lightCopy: async (uri) => {
        this.work.lightCopies += 1;
        await this.pause(50);
        if (this.hasFaults && this.dice() < 0.2) return null;
        this.disk.set(`light ${uri}`, `light ${this.disk.get(uri)}`);
        return `light ${uri}`;
      },
      speed: new UploadSpeed(() => this.clock.now),
      refresh: () => {},
      now: () => this.clock.now,
      schedule: this.later,
    });
    this.videos = fieldVideos({
      upload: this.uploadVideo,
      storage: this.storage,
      // Now and then only mobile data.
      mayGo: async () => !this.hasFaults || this.dice() < 0.7,
      refresh: () => {},
      now: () => this.clock.now,
      schedule: this.later,
    });
    void this.queues.start();
    void this.videos.start();
  }

  protected followUser(): void {
    this.queues.setUser(this.signedIn);
    this.videos.setUser(this.signedIn);
  }

  private uploadVideo = async ({ id, uri, requestId, userId }: QueuedVideo): Promise<void> => {
    const form = new FormData();
    await this.files().appendFile(form, "file", { uri, name: "", type: "" });
    // A proxy that takes no large files has no words for it.
    if (this.hasFaults && this.dice() < 0.1) throw Object.assign(new Error("413"), { status: 413 });
    await this.call(`/requests/${requestId}/repair-videos`, { form, idempotencyKey: id, user: userId });
  };
}

/** The phone of anybody, with one outbox. */
export class OutboxPhone<Queue extends TriedQueue> extends FaultyPhone {
  queue!: Queue;

  constructor(
    clock: Clock,
    dice: Dice,
    server: AnyServer,
    private readonly make: (surroundings: Surroundings) => Queue,
  ) {
    super(clock, dice, server);
    this.start();
  }

  protected launch(): void {
    this.queue = this.make({
      api: this.call as typeof api,
      files: this.files(),
      userId: () => this.signedIn,
      schedule: this.later,
    });
    const { outbox } = this.queue;
    const flush = () => {
      if (this.signedIn !== null) void outbox.flush();
      this.later(flush, 60_000);
    };
    this.later(flush, 60_000);
  }

  protected followUser(): void {
    if (this.signedIn !== null) void this.queue.outbox.flush();
  }
}
