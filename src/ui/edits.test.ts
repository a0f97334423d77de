/*
 * Plays several people who edit one record on a small server in memory. Each form keeps what it
 * shows and what is typed, and sends through its own edits, which remember what went out. The
 * tests save and read in different orders, then compare the whole record on the server, so that a
 * colleague's lost change would show.
 */
import { expect, test } from "vitest";
import { NoResponseError } from "@/core/errors";
import { edits } from "./edits";

const FIRST = { rate: "2500", markup: "15", from: "01.10", to: "10.10" };
type Body = typeof FIRST;

/** A record that several people have open, each with a form of his own. */
function opened() {
  // A save replaces this object and doesn't alter it, so FIRST stays the same for every test.
  const server = { now: FIRST };
  return {
    server,
    form(shown = FIRST) {
      const own = edits<Body>([["from", "to"]]);
      let typed = shown;
      return {
        /** The record is read again: what nobody has touched follows it. */
        read(): void {
          // Text equal to the one shown counts as untouched. This needs the old record, so shown
          // is replaced only after all fields have been gone through.
          const follow = ([name, text]: [string, string]) =>
            text === shown[name as keyof Body] ? server.now[name as keyof Body] : text;
          typed = Object.fromEntries(Object.entries(typed).map((field) => [field[0], follow(field)])) as Body;
          shown = server.now;
          // The form asks at every draw whether it can be sent.
          own.changed(typed, shown);
        },
        async save(change: Partial<Body>, isLost = false): Promise<string> {
          typed = { ...typed, ...change };
          // The record is stored before the answer is lost: the server has the change, though the
          // form sees a failure.
          const take = async (body: Body) => {
            server.now = body;
            if (isLost) throw new NoResponseError(30_000);
            return "saved";
          };
          // Compares all that is typed, not just this change, so a save of {} sends again what was
          // refused before.
          const changes = own.changed(typed, shown);
          return own
            .send(changes, shown, async () => server.now, take)
            .catch((failure: Error) => failure.message);
        },
      };
    },
  };
}

const TORN = "Данные изменились. Проверьте их и повторите";

// The last column is what differs from FIRST in the end. For the same field the later save wins,
// 2900 over 3100; equal days pass because the server already has what the second form wants.
test.each<[string, Partial<Body>, Partial<Body>, Partial<Body>]>([
  ["other fields", { rate: "3100" }, { markup: "20" }, { rate: "3100", markup: "20" }],
  ["the same field", { rate: "3100" }, { rate: "2900" }, { rate: "2900" }],
  [
    "both days alike",
    { from: "02.10", to: "17.10" },
    { from: "02.10", to: "17.10" },
    { from: "02.10", to: "17.10" },
  ],
  ["a field beside the days", { to: "17.10" }, { rate: "3100" }, { to: "17.10", rate: "3100" }],
])("two people change %s", async (_, theirs, ours, left) => {
  const { server, form } = opened();
  const [their, our] = [form(), form()];
  expect(await their.save(theirs)).toBe("saved");
  expect(await our.save(ours)).toBe("saved");
  expect(server.now).toEqual({ ...FIRST, ...left });
});

test("days that hold together are not put together of two people's, until the second has seen the first's", async () => {
  const { server, form } = opened();
  const [their, our] = [form(), form()];
  await their.save({ to: "17.10" });
  // The server has 10.10 changed to 17.10, which this form has neither shown nor typed, so its own
  // 02.10 is refused before anything is stored.
  expect(await our.save({ from: "02.10" })).toBe(TORN);
  expect(server.now).toEqual({ ...FIRST, to: "17.10" });
  our.read();
  expect(await our.save({})).toBe("saved");
  expect(server.now).toEqual({ ...FIRST, from: "02.10", to: "17.10" });
});

test.each([
  ["without an answer", true],
  ["and was answered", false],
])("what went out %s is taken back by typing the old text before the record is read", async (_, isLost) => {
  const { server, form } = opened();
  const our = form();
  await our.save({ rate: "3100" }, isLost);
  expect(server.now.rate).toBe("3100");
  // The screen still shows 2500, so by comparison alone nothing has changed and the server's 3100
  // would go out again. The field counts as changed because it was sent before.
  expect(await our.save({ rate: "2500" })).toBe("saved");
  expect(server.now).toEqual(FIRST);
});

test.each([
  ["read", { rate: "3100" }, {}],
  ["taken back", { rate: "3100" }, { rate: "2500" }],
])("what was %s is no longer sent over a colleague's change", async (_, lost, next) => {
  const { server, form } = opened();
  const our = form();
  await our.save(lost, true);
  if ("rate" in next) await our.save(next);
  // The screen now shows another rate than the one before the last save, so the field is forgotten
  // as sent; otherwise the old rate would overwrite 3300 below.
  our.read();
  await form(server.now).save({ rate: "3300" });
  expect(await our.save({ markup: "20" })).toBe("saved");
  expect(server.now).toEqual({ ...FIRST, rate: "3300", markup: "20" });
});

test("a record that the form can't send as it is goes out as it was shown", async () => {
  const sent: Body[] = [];
  const call = async (body: Body) => void sent.push(body);
  await edits<Body>().send({ rate: "3100" }, FIRST, async () => null, call);
  expect(sent).toEqual([{ ...FIRST, rate: "3100" }]);
});

test("an empty text where there was nothing is sent, for the server to refuse", () => {
  const shown = { slug: null, about: "" };
  expect(edits<object>().changed({ slug: "", about: "" }, shown)).toEqual({ slug: "" });
});
