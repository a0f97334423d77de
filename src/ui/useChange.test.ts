/*
 * Plays random sessions on a simulated clock and checks that `useChange` does no deed twice and
 * that the screen doesn't contradict the server. For each seed `live` builds a server, a faulty
 * line and a phone; a wish goes through `act` and `tap` to `change.run`, and from there over
 * `call` to `server.take`. Messages and drawn cards are compared with the server's log, and each
 * contradiction lands in `lies`, which has to be empty after every turn. `clock` and the stage are
 * shared by the module, so seeds have to run one after another.
 */
import { QueryClient, QueryClientProvider, useQuery } from "@tanstack/react-query";
import { createElement, useLayoutEffect, useState } from "react";
import { beforeAll, expect, test, vi } from "vitest";
import { ApiError, NoResponseError, OfflineError } from "@/core/errors";
import type { Query } from "@/core/readNow";
import { appears, becomes, holds, vanishes } from "@/core/taken";
import { closeSignIn, setTokenOwner, signedInUserId } from "@/core/tokens";
import { liveBy, stage } from "@/testing/drawn";
import { Clock, diceOf } from "@/testing/faultyWorld";
import { noteKeystroke } from "./keystrokes";
import type { ChangeOptions } from "./press";
import { asButton, isShielded } from "./shield";
import { type Change, useChange } from "./useChange";

/**
 * Hoisted because `vi.mock` is lifted above the imports. The mock looks `tell` up at each call, so
 * every run can put its own listener here.
 */
const alert = vi.hoisted(() => ({ tell: (_title: string, _text = "") => {} }));
vi.mock("@/device/dialogs", () => ({
  ask: async () => true,
  tell: async (title: string, text?: string) => alert.tell(title, text),
}));

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const UNKNOWN =
  "Нет связи с сервером. Дошло ли, пока неизвестно. Не закрывайте приложение: оно скажет, если нужно повторить";
const TRY_AGAIN = /интернет и повторите$|слабая связь$|^До сервера не дошло. Повторите$/;
const DONE_BEFORE = /Прошлая отправка всё-таки дошла/;

/** Buttons that order the same once more: their presses carry nothing, and their entries stand in one list. */
const ORDERS = ["oil", "belts"] as const;
const KINDS = ["reserve", "note", "entry", "removal", ...ORDERS] as const;
type Kind = (typeof KINDS)[number];
const isOrder = (kind: string) => ORDERS.some((order) => order === kind);
/**
 * The " for " in this text is also how `wishFor` recognises orders and keeps them out of the
 * removals.
 */
const orderOf = (kind: Kind, user: string | null) => `${kind} for ${user}`;

interface Body {
  text: string;
  isReserved?: boolean;
}

/** What a user wants, until he has been told that it is so. */
interface Wish extends Body {
  kind: Kind;
  user: string;
  /** Put into other words it is still the same wish. */
  texts: string[];
  /**
   * When he made up his mind, not when he tapped: a repeated tap leaves it as it is, and for an
   * order it opens the span in which log lines count as his.
   */
  pressedAt: number;
  /**
   * What the last tap carried. `text` may have been reworded since, so messages about a press are
   * judged by this.
   */
  pressed?: Body;
  told?: "done" | "before";
}

/** A card with a switch, a note and entries. Whatever it took stands in its log. */
function serverOf() {
  const card = {
    isReserved: false,
    note: { text: "", version: 1 },
    entries: [{ id: "first", text: "first" }],
  };
  // Holds accepted changes alone: a refused one throws before it gets here, and a repeated key
  // returns before it.
  const log: (Body & { kind: Kind; user: string; at: number; id: string })[] = [];
  const known = new Set<string>();
  const refuse = (code: string) => {
    throw new ApiError(409, { code, message: code });
  };

  function take(kind: Kind, user: string, body: Body, key = "", version = card.note.version): void {
    // A repeated key gets the same answer as a success but changes nothing. Just entries and
    // orders leave their key in `known`; for the other kinds the state of the card refuses the
    // repeat.
    if (key && known.has(key)) return;
    const { text, isReserved } = body;
    const id = `entry-${log.length}`;
    const isEntry = kind === "entry" || isOrder(kind);
    if (kind === "reserve") {
      if (card.isReserved === isReserved) refuse("INVALID_TRANSITION");
      card.isReserved = !!isReserved;
    } else if (kind === "note") {
      // A save at version 1 leaves version 2, so the same save sent again is refused as stale,
      // even to the one who made it. A call without a version takes the current one and passes.
      if (version !== card.note.version) refuse("STALE_VERSION");
      card.note = { text, version: version + 1 };
    } else if (isEntry) card.entries.push({ id, text: kind === "entry" ? text : orderOf(kind, user) });
    else {
      if (!card.entries.some(({ id }) => id === text)) refuse("NOT_FOUND");
      card.entries = card.entries.filter(({ id }) => id !== text);
    }
    if (isEntry && key) known.add(key);
    log.push({ ...body, kind, user, at: clock.now, id });
  }
  return { card, log, take };
}

type Card = ReturnType<typeof serverOf>["card"];

interface Phone {
  record: Query<Card>;
  changeOf(kind: Kind): ChangeOptions<Body, unknown>;
  /** What its user sees: the card as it was drawn, its buttons, and the forms that he has opened. */
  screen: { card: Card | undefined; changes: { [K in Kind]?: Change<Body> }; forms: Kind[]; draw(): void };
}

function CardScreen({ phone }: { phone: Phone }) {
  const { data } = useQuery(phone.record);
  const [, setDrawn] = useState(0);
  const { screen } = phone;
  // Without dependencies, so it runs after each draw: `screen.card` is what was really drawn,
  // which may lag behind the query's cache.
  useLayoutEffect(() => {
    screen.card = data;
    screen.draw = () => setDrawn((times) => times + 1);
  });
  // The switch, the removal and the orders stand there as soon as the card is read; a note or an
  // entry has a button just while its form is open.
  const kinds = data ? (["reserve", "removal", ...ORDERS, ...screen.forms] as const) : [];
  return kinds.map((kind) => createElement(Form, { key: kind, kind, phone, version: data?.note.version }));
}

function Form({ kind, phone, version }: { kind: Kind; phone: Phone; version: number | undefined }) {
  const change = useChange({ ...phone.changeOf(kind), version: String(version) });
  useLayoutEffect(() => {
    phone.screen.changes[kind] = change;
    // A closed form leaves no change behind, so `tap` finds nothing to press there.
    return () => {
      delete phone.screen.changes[kind];
    };
  });
  return null;
}

let clock = new Clock();
let show: Awaited<ReturnType<typeof stage>>;
beforeAll(async () => {
  // A function rather than the clock itself, as `live` puts a new one in its place for each seed.
  liveBy(() => clock);
  show = await stage();
});

/** One hour of two users with one phone, a colleague, and a line that loses whatever it likes. */
async function live(seed: number): Promise<void> {
  // All chance in a run comes from this one sequence: one more or one fewer `dice()` shifts
  // everything that follows for the same seed.
  const dice = diceOf(seed);
  const pick = <T>(all: readonly T[]) => all[Math.floor(dice() * all.length)] as T;
  clock = new Clock();
  const server = serverOf();
  // `losses` is the chance from 0 to 1 that a call is lost, `delay` the longest wait each way in
  // milliseconds, `since` the time of the last change of the line.
  const line = { losses: 0, delay: 200, since: 0 };
  // Otherwise the library may pause a query when it believes the phone is offline; here `call`
  // alone decides what gets through.
  const queries = new QueryClient({ defaultOptions: { queries: { networkMode: "always" } } });

  /** One call, as the app makes it: the line breaks before or after the server, at once or by silence. */
  async function call<T>(user: string | undefined, work: () => T): Promise<T> {
    if (user === undefined || user !== signedInUserId()) throw new OfflineError();
    const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
    // A lost "request" never reaches the server; a lost "answer" means that the work is done and
    // the phone can't know it.
    const loss = dice() < line.losses ? pick(["request", "answer"]) : null;
    const silence = dice() < 0.3 ? 25 * SECOND : 0;
    await wait(dice() * line.delay);
    let answer: { value: T } | { refusal: unknown } | null = null;
    if (loss !== "request") {
      try {
        // A copy, because `take` changes the card in place and the phone would otherwise see
        // changes it hasn't read.
        answer = { value: structuredClone(work()) };
      } catch (refusal) {
        answer = { refusal };
      }
    }
    await wait(loss ? silence : dice() * line.delay);
    // A loss shows either at once as offline or after 25 seconds without an answer. A refusal that
    // was lost on the way back looks the same as any other loss.
    if (loss || !answer) throw silence ? new NoResponseError(silence) : new OfflineError();
    if ("refusal" in answer) throw answer.refusal;
    return answer.value;
  }

  const record = {
    queryKey: ["card"],
    queryFn: () => call(signedInUserId() ?? undefined, () => server.card),
  };
  const wishes: { [K in Kind]?: Wish } = {};
  const ended: Wish[] = [];
  const orders: Wish[] = [];
  const lies: string[] = [];
  const screen: Phone["screen"] = { card: undefined, changes: {}, forms: [], draw: () => {} };
  const openForms = (forms: Kind[]) => {
    screen.forms = forms;
    screen.draw();
  };

  /** What has become of an order, until the next one by the same button. */
  const ordersOf = ({ kind, user, pressedAt }: Wish) => {
    // Orders of one kind all read alike, so time tells them apart: with wishes at 1000 and 61000,
    // a log line at 50000 belongs to the first. The last one has no end.
    const next = orders.find((one) => one.kind === kind && one.pressedAt > pressedAt)?.pressedAt ?? Infinity;
    return server.log.filter(
      (one) => one.kind === kind && one.user === user && one.at >= pressedAt && one.at < next,
    );
  };

  const isSo = (wish: Wish) => {
    const { kind, texts, isReserved, pressedAt } = wish;
    if (isOrder(kind)) return ordersOf(wish).length > 0;
    // For the switch it is enough that it stands so now, stood so when he wished, or has been put
    // so since, by whomever: a colleague may have been first while the screen still showed the old
    // position.
    return kind === "reserve"
      ? server.card.isReserved === isReserved ||
          server.log.findLast((one) => one.kind === kind && one.at < pressedAt)?.isReserved === isReserved ||
          server.log.some((one) => one.isReserved === isReserved && one.at >= pressedAt)
      : server.log.some((one) => one.kind === kind && texts.includes(one.text));
  };

  const ownDeeds = (wish: Wish) =>
    isOrder(wish.kind)
      ? ordersOf(wish)
      : server.log.filter(
          ({ kind, user, text }) => kind === wish.kind && user === wish.user && wish.texts.includes(text),
        );

  const isShown = ({ kind, text, isReserved }: Body & { kind: Kind }, { note, entries, ...card }: Card) => {
    const wish = wishes[kind];
    // Matched by id, as an earlier order by the same user has the very same text.
    const isOrdered = !!wish && ordersOf(wish).some(({ id }) => entries.some((entry) => entry.id === id));
    return {
      reserve: card.isReserved === isReserved,
      note: note.text === text,
      entry: entries.some((entry) => entry.text === text),
      removal: !entries.some(({ id }) => id === text),
      oil: isOrdered,
      belts: isOrdered,
    }[kind];
  };

  const isOwn = (kind: Kind, pressed: string | undefined) =>
    server.log.some((one) => one.kind === kind && one.user === signedInUserId() && one.text === pressed);

  /** Whoever reads "try again" beside what he has done does it twice, or takes it back. */
  async function lookForLies(): Promise<void> {
    const isLie = (kind: Kind) => {
      const { pressed } = wishes[kind] ?? {};
      const said = screen.changes[kind]?.error?.message ?? "";
      if (!pressed || !screen.card || !(TRY_AGAIN.test(said) || said === UNKNOWN)) return false;
      return isOwn(kind, pressed.text) && isShown({ kind, ...pressed }, screen.card);
    };
    if (!KINDS.some(isLie)) return;
    // What was read this very moment may not have been drawn.
    await clock.run(100);
    // Asked a second time after the pause: what has been corrected by then is no lie.
    for (const kind of KINDS.filter(isLie)) lies.push(`${kind}: ${screen.changes[kind]?.error?.message}`);
  }
  alert.tell = (title, text = "") => {
    for (const kind of KINDS) {
      const wish = wishes[kind];
      // A message for a form that is still open belongs in the form. The switch and the removal
      // have none, so theirs may come as an alert at any time; orders are left out, for their
      // buttons stay on the screen.
      const isAway = kind === "removal" || !(isOrder(kind) || screen.forms.includes(kind));
      if (DONE_BEFORE.test(text) && wish?.pressed && isAway && isSo(wish)) tellEnd(kind, "before");
    }
    if (title === "Не убрано" && TRY_AGAIN.test(text) && isOwn("removal", wishes.removal?.text))
      lies.push(`removal is done: ${text}`);
  };

  // Ends a wish and closes its form. Once it is ended, a second message about it finds nothing and
  // changes nothing.
  function tellEnd(kind: Kind, told: Wish["told"]): void {
    const wish = wishes[kind];
    if (!wish) return;
    if (!isSo(wish)) lies.push(`${kind} "${wish.text}" is told as ${told}`);
    ended.push(Object.assign(wish, { told }));
    delete wishes[kind];
    openForms(screen.forms.filter((other) => other !== kind));
  }

  const isOrdered = (kind: Kind) => {
    const text = orderOf(kind, signedInUserId());
    return appears(
      kind,
      record,
      (now: Card) => now.entries,
      (entry) => entry.text === text,
    );
  };
  // What each kind looks for in the record: the switch and the note by their new value, an entry
  // by its text, a removal by an id that is gone. An order's text is the same each time, so text
  // alone can't tell a new one from the last.
  const changes: { [K in Kind]: () => ChangeOptions<Body, unknown>["taken"] } = {
    reserve:
      () =>
      ({ isReserved }) =>
        becomes(record, (now: Card) => now.isReserved === isReserved),
    note:
      () =>
      ({ text }) =>
        holds(record, (now: Card) => now.note.text === text),
    entry:
      () =>
      ({ text }) =>
        appears(
          "entry",
          record,
          (now: Card) => now.entries,
          (entry) => entry.text === text,
        ),
    removal:
      () =>
      ({ text }) =>
        vanishes(record, (now: Card) => now.entries, text),
    oil: () => () => isOrdered("oil"),
    belts: () => () => isOrdered("belts"),
  };

  const phone: Phone = {
    record,
    screen,
    changeOf: (kind) => ({
      // The user comes with the press: if someone else has signed in meanwhile, `call` turns it
      // away before the server.
      send: (body, { key, user, version }) =>
        call(user, () => server.take(kind, user as string, body, key, Number(version))),
      taken: changes[kind](),
      refused: kind === "removal" ? ["Не убрано", "Проверьте связь"] : "here",
      done: (_answer, body) => {
        const { text } = body;
        const wish = wishes[kind];
        // Only after a minute without losses can the screen be expected to have read the change.
        // `isRead` also asks the server's card, since a colleague may have undone it by then.
        const isGood = line.losses === 0 && clock.now - line.since > MINUTE;
        const isRead = isGood && isShown({ kind, ...body }, server.card);
        if (isRead && screen.card && !isShown({ kind, ...body }, screen.card))
          lies.push(`${kind} "${text}" is offered again`);
        if (wish?.text === text) tellEnd(kind, "done");
        else if (wish?.texts.includes(text)) lies.push(`"${wish.text}" goes with the form of "${text}"`);
      },
    }),
  };

  function signIn(user: string): void {
    closeSignIn();
    // The next user must not see the card that the last one read. The new key below mounts
    // everything afresh, so no change keeps its state either.
    queries.clear();
    setTokenOwner(user);
    // Whoever has left can't be told any more, so his wishes go without being counted as ended.
    // The server and its log stay.
    for (const kind of KINDS) delete wishes[kind];
    screen.forms = [];
    show(
      createElement(
        QueryClientProvider,
        { key: `${seed} ${user} ${clock.now}`, client: queries },
        createElement(CardScreen, { phone }),
      ),
    );
  }

  /** What the user makes up his mind to do next. */
  function wishFor(kind: Kind, card: Card): Wish | undefined {
    // An entry that he still waits for is not offered for removal, nor is an order.
    const isSettled = ({ text }: { text: string }) =>
      !wishes.entry?.texts.includes(text) && !text.includes(" for ");
    const text =
      kind === "removal"
        ? pick(card.entries.filter(isSettled))?.id
        : isOrder(kind)
          ? "more"
          : `${kind} ${clock.now}`;
    const user = signedInUserId();
    if (!text || !user) return undefined;
    const isReserved = kind === "reserve" ? !card.isReserved : undefined;
    const wish = { kind, user, text, texts: [text], isReserved, pressedAt: clock.now };
    if (isOrder(kind)) orders.push(wish);
    return wish;
  }

  // Presses as a real button would: not while it is busy, shielded or gone.
  function tap(kind: Kind): void {
    const change = screen.changes[kind];
    const wish = wishes[kind];
    if (!change || change.busy || isShielded() || !wish) return;
    const { text, isReserved } = wish;
    wish.pressed = { text, isReserved };
    asButton(kind, () => change.run({ text, isReserved }));
  }

  async function act(kind: Kind): Promise<void> {
    const { card } = screen;
    if (!card) return;
    const isForm = kind === "note" || kind === "entry";
    if (isForm && !screen.forms.includes(kind)) {
      // Before he writes it once more he looks at the card, or he writes the very same.
      const wish = wishes[kind];
      const isThere = wish?.texts.some((text) => isShown({ kind, text }, card));
      // A note that stands there is settled. So is an entry that he has reworded, as another press
      // would add a second one; otherwise in half the cases he sends the same text from a newly
      // opened form.
      if (wish && isThere && (kind === "note" || wish.texts.length > 1 || dice() < 0.5))
        return tellEnd(kind, "done");
      openForms([...screen.forms, kind]);
      await clock.run(SECOND);
    }
    const change = screen.changes[kind];
    if (!change || change.busy) return;
    const said = change.error?.message ?? "";
    if (DONE_BEFORE.test(said)) return tellEnd(kind, "before");
    if (said === "STALE_VERSION") {
      // A stale version is honest only if a colleague has ever saved a note; otherwise the refusal
      // came from the user's own save.
      const isColleagues = server.log.some((one) => one.kind === kind && one.user === "colleague");
      if (!isColleagues) lies.push("his own note is called a colleague's");
      // He presses once more, or thinks better of it.
      if (dice() < 0.5) return openForms(screen.forms.filter((other) => other !== kind));
    }
    // A wish that is still open is kept, so trying again counts as the same deed and not as a new
    // one.
    wishes[kind] ??= wishFor(kind, card);
    const wish = wishes[kind];
    if (!wish) return;
    if (said && isForm && dice() < 0.3) {
      wish.text = `${wish.text}'`;
      wish.texts.push(wish.text);
      noteKeystroke();
      if (dice() < 0.3) return;
    }
    if (kind === "reserve" && wish.isReserved === card.isReserved) {
      // The button offers the opposite by now: whoever is told to try again takes back what he did.
      await lookForLies();
      delete wishes.reserve;
      return;
    }
    tap(kind);
    // An impatient second tap, 100 to 300 ms after the first.
    if (dice() < 0.3) {
      await clock.run(100 + dice() * 200);
      // By now the button may offer the opposite, or another entry stand in its place.
      if (!wishes[kind] && !isShielded()) lies.push(`the second tap on ${kind} presses something else`);
      tap(kind);
    }
    await clock.run(SECOND);
  }

  signIn("anna");
  for (let turn = 0; turn < 150; turn += 1) {
    await clock.run(dice() * 20 * SECOND);
    // One throw chooses the turn: 2% sign in, 10% change the line, 4% are a colleague's, 4% close
    // the forms, and the other 80% press something.
    const chance = dice();
    if (chance < 0.02) signIn(pick(["anna", "boris"]));
    else if (chance < 0.12)
      Object.assign(
        line,
        { since: clock.now },
        pick([{ losses: 0, delay: 200 }, { losses: 0.5, delay: 4000 }, { losses: 1 }]),
      );
    else if (chance < 0.16) {
      const kind = pick(["reserve", "note", "entry"] as const);
      // Goes past the line and without a key or a version. The opposite of the current position is
      // asked for, so the switch doesn't refuse it.
      server.take(kind, "colleague", { text: `colleague ${turn}`, isReserved: !server.card.isReserved });
    } else if (chance < 0.2) {
      for (const kind of screen.forms)
        if (DONE_BEFORE.test(screen.changes[kind]?.error?.message ?? "")) tellEnd(kind, "before");
      openForms([]);
    } else await act(pick(KINDS));
    await lookForLies();
    expect(lies).toEqual([]);
  }

  // From here on nothing is lost: within 20 rounds of a minute each, every open wish has to be
  // told, and no button may still wait or call the outcome unknown.
  Object.assign(line, { losses: 0, delay: 200, since: clock.now });
  for (let round = 0; round < 20 && Object.keys(wishes).length > 0; round += 1) {
    await clock.run(MINUTE);
    for (const kind of KINDS) {
      const change = screen.changes[kind];
      expect(change?.busy, `${kind} still waits`).not.toBe(true);
      expect(change?.error?.message, kind).not.toBe(UNKNOWN);
      if (wishes[kind]) await act(kind);
    }
  }
  await clock.run(MINUTE);
  expect([lies, wishes], "never told").toEqual([[], {}]);

  for (const wish of ended) {
    // To save a note as it is does no harm, and what a colleague has taken back may be done once more.
    const undone = server.log.filter(({ kind, user }) => kind === wish.kind && user === "colleague").length;
    // Just the switch may need repeating: if colleagues changed it twice, up to three deeds of his
    // own are fine.
    const most = {
      entry: 1,
      removal: 1,
      oil: 1,
      belts: 1,
      reserve: 1 + undone,
      note: Number.POSITIVE_INFINITY,
    }[wish.kind];
    expect(ownDeeds(wish).length, `${wish.kind} "${wish.texts}", ${wish.told}`).toBeLessThanOrEqual(most);
  }
}

/**
 * "5-9" runs seeds 5 to 9, and "7" alone runs from 7 to 100.
 */
const [FIRST = 1, LAST = 100] = process.env.PRESS_HOURS?.split("-").map(Number) ?? [];

// The time limit grows with the seeds, 3 seconds for each: 300 seconds for the usual hundred.
test(
  "whatever the line loses, a press is done once and the screen tells the truth",
  async () => {
    for (let seed = FIRST; seed <= LAST; seed += 1) {
      await live(seed).catch((error) => {
        throw new Error(`Seed ${seed}: ${error.message}`, { cause: error });
      });
    }
  },
  3000 * (LAST - FIRST + 1),
);
