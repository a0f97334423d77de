/*
 * Presses buttons made with `useChange` while time, server and dialogs are under the test's
 * control. A press runs through `forms`, which holds the latest state of each drawn form; the
 * clock then moves on by a set time, and the test compares what the server stored, what the alerts
 * said and what the form shows. Sends and reads share one delay and one line that can die. All of
 * this is set anew before every test, so a test changes only what it is about.
 */
import { QueryClient, QueryClientProvider, useQuery } from "@tanstack/react-query";
import { createElement, useLayoutEffect } from "react";
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { ApiError, OfflineError } from "@/core/errors";
import { appears } from "@/core/taken";
import { closeSignIn, setTokenOwner } from "@/core/tokens";
import { liveBy, stage } from "@/testing/drawn";
import { Clock } from "@/testing/faultyWorld";
import { asButton } from "./shield";
import { type Change, type ChangeOptions, useChange } from "./useChange";

const SECOND = 1000;
const THINKING = 15 * SECOND;

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Hoisted because `vi.mock` is lifted above the imports, and its factory would otherwise reach
 * these names before they exist.
 */
const told = vi.hoisted((): string[] => []);
const answers = vi.hoisted(() => ({ next: true }));
vi.mock("@/device/dialogs", () => ({
  // The user answers after 15 seconds. `answers.next` is read only then, so a test may still set
  // it while the question is open.
  ask: () => wait(THINKING).then(() => answers.next),
  tell: async (...texts: string[]) => void told.push(texts.join(": ")),
}));

interface Page {
  entries: { id: string; text: string }[];
}

let clock: Clock;
let queries: QueryClient;
let server: { texts: string[]; reads: number; delay: number; isDead: boolean; losesAnswer: boolean };
let forms: Record<string, Change<string>>;
let show: Awaited<ReturnType<typeof stage>>;

beforeAll(async () => {
  // A getter, as `beforeEach` replaces the clock for every test.
  liveBy(() => clock);
  show = await stage();
});

beforeEach(() => {
  clock = new Clock();
  // Without this mode the query library would hold reads back whenever it believes the device
  // offline. Here only `isDead` decides whether a read fails.
  queries = new QueryClient({ defaultOptions: { queries: { networkMode: "always" } } });
  server = { texts: [], reads: 0, delay: 100, isDead: false, losesAnswer: false };
  forms = {};
  told.length = 0;
  answers.next = true;
  closeSignIn();
  setTokenOwner("anna");
});

const page = {
  queryKey: ["page"],
  queryFn: async (): Promise<Page> => {
    server.reads += 1;
    await wait(server.delay);
    if (server.isDead) throw new OfflineError();
    return { entries: server.texts.map((text, index) => ({ id: String(index), text })) };
  },
};

const ADD: ChangeOptions<string, unknown> = {
  send: async (text) => {
    await wait(server.delay);
    if (server.isDead) throw new OfflineError();
    server.texts.push(text);
    // The text is already stored when the line dies: the deed is done, its answer is lost, and
    // reads fail as well until a test revives the line.
    server.isDead = server.losesAnswer;
    if (server.isDead) throw new OfflineError();
  },
  taken: (text) =>
    appears(
      "entry",
      page,
      ({ entries }) => entries,
      (entry) => entry.text === text,
    ),
  refused: "here",
};

function Form({ name, options }: { name: string; options: ChangeOptions<string, unknown> }) {
  useQuery(page);
  const change = useChange(options);
  // Has no dependency list, so it runs after every draw and `forms` never keeps the state of an
  // earlier one.
  useLayoutEffect(() => {
    forms[name] = change;
  });
  return null;
}

/** Draws such forms side by side. */
async function open(names: string, options = ADD): Promise<void> {
  const drawn = [...names].map((name) => createElement(Form, { key: name, name, options }));
  // A new key mounts the forms afresh. The second that follows is enough for the first read, which
  // takes 100 ms by default.
  show(createElement(QueryClientProvider, { key: clock.now + Math.random(), client: queries }, drawn));
  await clock.run(SECOND);
}

test("a deed that is found while a question is open is not done again", async () => {
  let asks = false;
  await open("a", { ...ADD, ask: () => asks && { title: "Ещё раз?", yes: "Да" } });
  server.losesAnswer = true;
  forms.a?.run("x");
  await clock.run(5 * SECOND);
  asks = true;
  server.isDead = server.losesAnswer = false;
  forms.a?.run("x");
  await clock.run(THINKING + SECOND);
  expect([forms.a?.ok, server.texts]).toEqual([true, ["x"]]);
});

test.each([
  ["done", true, [], ["x"]],
  ["thought better of", false, ["Не получилось: До сервера не дошло. Повторите"], []],
])(
  "of a press without an answer nothing is said while the next one asks: %s",
  async (_, yes, last, texts) => {
    let asks = false;
    await open("a", { ...ADD, refused: undefined, ask: () => asks && { title: "Ещё раз?", yes: "Да" } });
    server.isDead = true;
    forms.a?.run("x");
    await clock.run(SECOND);
    asks = true;
    answers.next = yes;
    server.isDead = false;
    told.length = 0;
    const { reads } = server;
    forms.a?.run("x");
    await clock.run(THINKING - SECOND);
    // 14 of the 15 seconds have passed, so several 4-second rounds of asking came due. They must
    // skip their read while a press is running.
    expect([told, server.reads]).toEqual([[], reads]);
    // The answer falls into this stretch. A yes sends the text; after a no the rounds go on, read
    // that it is missing, and only then is the user told.
    await clock.run(10 * SECOND);
    expect([told, server.texts]).toEqual([last, texts]);
  },
);

test("what the phone has to do first is done at every press, also when nothing is left to send", async () => {
  const first = vi.fn(async () => {});
  await open("a", { ...ADD, first });
  server.losesAnswer = true;
  forms.a?.run("x");
  await clock.run(SECOND);
  forms.a?.run("x");
  await clock.run(SECOND);
  // One argument list per call: the phone's part ran twice for the same user, while the text was
  // stored once.
  expect([first.mock.calls, server.texts]).toEqual([[["anna"], ["anna"]], ["x"]]);
});

function UntilDone({ options }: { options: ChangeOptions<string, unknown> }) {
  const { data } = useQuery(page);
  // Once an entry has been read, the form is no longer drawn. The read that proves the deed thus
  // also takes its button away.
  return data?.entries.length === 0 && createElement(Form, { name: "a", options });
}

test("a deed found late is told also when its button goes with what was read", async () => {
  const done = vi.fn();
  const button = createElement(UntilDone, { options: { ...ADD, done } });
  show(createElement(QueryClientProvider, { key: "going", client: queries }, button));
  await clock.run(SECOND);
  server.losesAnswer = true;
  forms.a?.run("x");
  await clock.run(5 * SECOND);
  expect(done).not.toHaveBeenCalled();
  server.isDead = false;
  // Long enough for the next 4-second round. `done` still has to run, because whether the form was
  // in sight is noted before the redraw.
  await clock.run(10 * SECOND);
  expect(done).toHaveBeenCalledTimes(1);
});

test("buttons side by side don't wait for each other", async () => {
  await open("abcde");
  server.delay = SECOND;
  for (const name of "abcde") forms[name]?.run(name);
  // A send takes one second. If the buttons waited for one another, only the first text would be
  // stored by now.
  await clock.run(1.5 * SECOND);
  expect(server.texts.join("")).toBe("abcde");
  await clock.run(SECOND);
  expect(Object.values(forms).every(({ ok }) => ok)).toBe(true);
});

test("a list that takes longer to read than a press waits is not read from the start each time", async () => {
  server.delay = 12 * SECOND;
  await open("a");
  for (let press = 0; press < 2; press += 1) {
    // The second press comes 10 seconds after the list began to be read, while a read takes 12, so
    // that first read is still under way.
    forms.a?.run("x");
    await clock.run(9 * SECOND);
  }
  await clock.run(20 * SECOND);
  expect(server.texts).toEqual(["x"]);
});

test("a busy button stays busy when its message is taken away", async () => {
  await open("a");
  forms.a?.run("x");
  // Half of the 100 ms delay, so the send is still under way when `clear` is called.
  await clock.run(50);
  forms.a?.clear();
  await clock.run(10);
  expect(forms.a?.busy).toBe(true);
});

test("a press reads nothing in the name of whoever signs in next", async () => {
  await open("a");
  const { reads } = server;
  forms.a?.run("x");
  await clock.run(50);
  closeSignIn();
  // Covers the end of the send and several rounds of asking, none of which may read after the
  // sign-in has closed.
  await clock.run(20 * SECOND);
  expect(server.reads).toBe(reads);
});

test("a saved record without the list of a newer app doesn't break a press", async () => {
  server.isDead = true;
  // The cast lets in a record without `entries`, so the selector in `taken` gets undefined where
  // it expects a list.
  queries.setQueryData(page.queryKey, {} as Page);
  await open("a");
  forms.a?.run("x");
  await clock.run(SECOND);
  server.isDead = false;
  await clock.run(20 * SECOND);
  expect(forms.a?.error?.message).toMatch(/повторите/i);
  forms.a?.run("x");
  await clock.run(SECOND);
  expect([forms.a?.ok, server.texts]).toEqual([true, ["x"]]);
});

test.each<[string, Partial<ChangeOptions<string, unknown>>, boolean, string[]]>([
  ["in sight", { refused: undefined }, false, ["Не получилось: До сервера не дошло. Повторите"]],
  [
    "on another screen",
    {},
    true,
    ["«Отправить» не выполнено: До сервера это не дошло. Откройте этот экран снова и повторите"],
  ],
  [
    "there, by a title of its own",
    { refused: ["Смена не начата", "Повторите"] },
    true,
    ["Смена не начата: До сервера это не дошло. Откройте этот экран снова и повторите"],
  ],
  ["said at once and for good", { unanswered: ["Не отправлено", "Нет связи"] }, false, []],
])("whoever presses on a dead line hears that it is not done: %s", async (_, options, leaves, last) => {
  await open("a", { ...ADD, ...options });
  server.isDead = true;
  // Gives the press its button's label, which the alert quotes once the form has left the screen.
  asButton("Отправить", () => forms.a?.run("x"));
  await clock.run(SECOND);
  const { unanswered } = options;
  if (unanswered) expect(told).toEqual([unanswered.join(": ")]);
  // Drops what was said while the outcome was unknown; `last` lists only what follows.
  told.length = 0;
  if (leaves) show(null);
  await clock.run(SECOND);
  server.isDead = false;
  // Even a round for a form out of sight, which waits 30 seconds, fits in here.
  await clock.run(40 * SECOND);
  expect(told).toEqual(last);
});

test("an answer that says nothing is none while the record can't be read", async () => {
  const send = async () => {
    server.isDead = true;
  };
  await open("a", { ...ADD, send, refused: undefined });
  forms.a?.run("x");
  await clock.run(SECOND);
  // `splice(0)` counts the alerts and empties the list in one go, so the last check sees only the
  // later one.
  expect([forms.a?.ok, told.splice(0).length]).toEqual([false, 1]);
  server.isDead = false;
  await clock.run(10 * SECOND);
  expect(told).toEqual(["Не получилось: До сервера не дошло. Повторите"]);
});

function Versioned({ options }: { options: ChangeOptions<string, unknown> }) {
  const { data } = useQuery(page);
  // The number of entries serves as the version, so a colleague's text makes the one on the form
  // outdated.
  const version = String(data?.entries.length);
  return data && createElement(Form, { name: "a", options: { ...options, version } });
}

test("a press that was refused for its version is taken the next time, with the version on the screen", async () => {
  const sent: unknown[] = [];
  const send: (typeof ADD)["send"] = async (_, { version }) => {
    sent.push(version);
    if (version !== String(server.texts.length))
      throw new ApiError(409, { code: "STALE_VERSION", message: "" });
  };
  const form = createElement(Versioned, { options: { ...ADD, send } });
  show(createElement(QueryClientProvider, { client: queries }, form));
  await clock.run(SECOND);
  server.texts.push("a colleague's");
  for (let press = 0; press < 2; press += 1) {
    forms.a?.run("x");
    await clock.run(SECOND);
  }
  // The form opened on an empty list and sends "0", which is refused since the server holds one
  // text. By the second press the screen shows "1", and that is what goes out.
  expect(sent).toEqual(["0", "1"]);
});
