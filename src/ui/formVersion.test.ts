/*
 * Checks which version a form sends, against a server in memory that raises its version at each
 * save. A test mixes a colleague's saves, readings by the phone and own saves, and looks at
 * whether a save passes, is refused or loses its answer. A save can ask the server twice, as a
 * refusal makes the form read the record and perhaps try again.
 */
import { expect, test } from "vitest";
import { ApiError, NoResponseError } from "@/core/errors";
import { formVersion } from "./formVersion";

/** A record whose "sent" part the form edits, on a server that refuses every version but its own. */
function opened() {
  const server = { version: "1", sent: "a" };
  // The form gets copies, since the server's record is altered in place and would otherwise change
  // under the form unread.
  const form = formVersion({ ...server }, async () => ({ ...server }));
  let next = 1;
  // Without an argument only the version rises, as when a colleague changes another part of the
  // record.
  const change = (sent = server.sent) => Object.assign(server, { version: String(++next), sent });
  const save = (sent: string, isLost = false, takeIn?: (fresh: typeof server) => void) =>
    form
      .send(
        async (version) => {
          if (version !== server.version)
            throw new ApiError(409, { code: "STALE_VERSION", message: "Заявка изменилась" });
          // Stored before the answer can get lost, so the next save meets a version that the form
          // hasn't heard of.
          change(sent);
          if (isLost) throw new NoResponseError(30_000);
        },
        sent,
        takeIn,
      )
      .then(
        () => "saved",
        (failure: Error) => (failure instanceof ApiError ? "refused" : "lost"),
      );
  return {
    colleagueSaves: change,
    read: (isTyped?: boolean) => form.seen({ ...server }, isTyped),
    save,
  };
}

test("changes elsewhere in the record don't refuse the form, whether the phone has read them or not", async () => {
  const { colleagueSaves, read, save } = opened();
  colleagueSaves();
  read();
  expect(await save("mine")).toBe("saved");
  read();
  colleagueSaves();
  // The phone knows version 3 and the server has 4. The first call is refused, but the fresh
  // record still says "mine", so the form repeats the call with 4.
  expect(await save("mine, too")).toBe("saved");
});

test.each([
  ["has been read", true],
  ["is not on the phone yet", false],
])("a colleague's change to the same fields that %s is refused once", async (_, isRead) => {
  const { colleagueSaves, read, save } = opened();
  colleagueSaves("theirs");
  if (isRead) read();
  expect(await save("mine")).toBe("refused");
  // The press after a refusal sends the version last read, so without this reading the phone would
  // still hold version 1 in the second case.
  read();
  expect(await save("mine")).toBe("saved");
});

test("an own save whose answer was lost refuses nobody", async () => {
  const { save } = opened();
  expect(await save("mine", true)).toBe("lost");
  // Version 1 is refused, then the fresh record shows "mine", remembered from the lost call, and
  // the save is repeated with version 2.
  expect(await save("mine, better")).toBe("saved");
});

test("what the server has already, word for word, is no colleague's change", async () => {
  const { colleagueSaves, save } = opened();
  colleagueSaves("mine");
  expect(await save("mine")).toBe("saved");
});

test("what was read before the first key is no change under the form", async () => {
  const { colleagueSaves, read, save } = opened();
  colleagueSaves("theirs");
  read(false);
  expect(await save("mine")).toBe("saved");
});

test("a form that is closed and opened again is as new as the record behind it", async () => {
  const { colleagueSaves, read, save } = opened();
  colleagueSaves("theirs");
  read();
  // The record is the same as in the reading before; that nothing is typed is enough to open the
  // form on it.
  read(false);
  expect(await save("mine")).toBe("saved");
});

test("an own save opens the form anew: the next save goes through, but not over a colleague", async () => {
  const { colleagueSaves, read, save } = opened();
  await save("mine");
  read();
  expect(await save("mine, too")).toBe("saved");
  read();
  colleagueSaves("theirs");
  read();
  expect(await save("mine again")).toBe("refused");
});

test("a form that takes in what a colleague has saved sends that record's version, and no newer one", async () => {
  const { colleagueSaves, read, save } = opened();
  const taken: string[] = [];
  const press = () => save("mine", false, ({ sent }) => taken.push(sent));
  colleagueSaves("theirs");
  expect(await press()).toBe("refused");
  colleagueSaves("theirs, too");
  read();
  // The form has taken in version 2 and sends that, though the phone has read 3: "theirs, too" has
  // not been joined to the typed text yet. This refusal hands it over, and the third press sends
  // 3.
  expect(await press()).toBe("refused");
  expect(await press()).toBe("saved");
  expect(taken).toEqual(["theirs", "theirs, too"]);
});
