import { expect } from "vitest";
import type { ApiOptions } from "@/core/api";
import { ApiError } from "@/core/errors";
import type { Surroundings } from "@/core/outbox";
import { Clock, diceOf, OutboxPhone, type TriedQueue } from "./faultyWorld";

const MINUTE = 60_000;
/** Before a user has filled in the next form, the last one has been kept or not. */
const TYPING = 10_000;

/** Something that a user made on the phone. */
interface Deed {
  user: string;
  text: string;
  /** What his form heard: without an answer the app had ended. */
  told?: "kept" | "failed";
}

/** Takes whatever it is sent, once for each key, but for what it refuses. Its lists are empty. */
function serverOf(refuses: (text: string) => boolean) {
  const taken: { user: string; text: string }[] = [];
  const known = new Set<string>();
  const handle = (user: string, _path: string, { body, form, idempotencyKey = "" }: ApiOptions) => {
    if (!form && body === undefined) return [];
    if (known.has(idempotencyKey)) return null;
    const text = form ? [...form.values()].join() : JSON.stringify(body);
    if (refuses(text)) throw new ApiError(422, { code: "VALIDATION_ERROR", message: "Не годится" });
    if (idempotencyKey) known.add(idempotencyKey);
    taken.push({ user, text });
    return null;
  };
  return { taken, handle };
}

/** Some hours of two users with one phone on which everything fails now and then, and a quiet end. */
async function live(seed: number, make: (surroundings: Surroundings) => TriedQueue): Promise<void> {
  const dice = diceOf(seed);
  const clock = new Clock();
  const deeds: Deed[] = [];
  /** What the server refuses, and whether it would take it if it were sent again. */
  const refused = new Map<Deed, "always" | "once">();
  const sentAgain = new Set<Deed>();
  const deedIn = (sent: string) => deeds.find(({ text }) => sent.includes(text)) as Deed;
  const server = serverOf((text) => refused.has(deedIn(text)));
  const phone = new OutboxPhone(clock, dice, server, make);

  function act(user: string): void {
    const deed: Deed = { user, text: `<${deeds.length} of ${seed}>` };
    const fate = dice();
    deeds.push(deed);
    if (fate < 0.2) refused.set(deed, fate < 0.1 ? "always" : "once");
    phone.queue.keep(user, deed.text).then(
      () => {
        deed.told = "kept";
      },
      () => {
        deed.told = "failed";
      },
    );
  }

  /** The user reads what was refused: he sends it again, or deletes it. */
  function decide(user: string): void {
    const { outbox } = phone.queue;
    for (const item of outbox.refused()) {
      if (item.userId !== user) continue;
      const deed = deedIn(JSON.stringify(item));
      if (refused.get(deed) === "always") outbox.remove(item);
      else {
        refused.delete(deed);
        sentAgain.add(deed);
        void outbox.sendAgain(item);
      }
    }
  }

  for (let turn = 0; turn < 60; turn += 1) {
    await clock.run(dice() * (dice() < 0.1 ? 10 * MINUTE : 10_000));
    const user = phone.signedIn;
    const chance = dice();
    if (chance < 0.1) phone.start();
    else if (!user || chance < 0.3) phone.signIn(dice() < 0.5 ? "anna" : "boris");
    else if (chance < 0.4) decide(user);
    else {
      act(user);
      await clock.run(TYPING);
    }
  }
  phone.hasFaults = false;
  for (const user of ["anna", "boris", "anna", "boris"]) {
    phone.signIn(user);
    for (let round = 0; round < 3; round += 1) {
      await clock.run(10 * MINUTE);
      decide(user);
    }
  }

  const { outbox } = phone.queue;
  expect([outbox.pending(), outbox.refused()], "what waits for ever").toEqual([[], []]);
  const arrived = server.taken.map(({ user, text }) => ({ user, deed: deedIn(text) }));
  for (const deed of deeds) {
    const takers = arrived.filter((entry) => entry.deed === deed).map(({ user }) => user);
    const isSure = deed.told === "kept" && refused.get(deed) !== "always";
    if (isSure || takers.length > 0) expect(takers, `${deed.text}, ${deed.told}`).toEqual([deed.user]);
  }
  for (const user of ["anna", "boris"]) {
    const own = arrived.filter(({ deed }) => deed.user === user && !sentAgain.has(deed));
    const places = own.map(({ deed }) => deeds.indexOf(deed));
    expect(places, `the order of what ${user} did`).toEqual([...places].sort((a, b) => a - b));
  }
}

/** Tries an outbox on a phone where everything fails now and then: what was kept arrives once, in order. */
export async function surviveFaults(
  make: (surroundings: Surroundings) => TriedQueue,
  days = 200,
): Promise<void> {
  for (let seed = 1; seed <= days; seed += 1) {
    await live(seed, make).catch((error) => {
      throw new Error(`Seed ${seed}: ${error.message}`, { cause: error });
    });
  }
}
