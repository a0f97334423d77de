import { expect, test } from "vitest";
import { ApiError } from "@/core/errors";
import { formVersion } from "./formVersion";

/** A record whose "sent" part the form edits, on a server that refuses every version but its own. */
function opened() {
  const server = { version: "1", sent: "a" };
  const form = formVersion({ ...server });
  let next = 1;
  const change = (sent = server.sent) => Object.assign(server, { version: String(++next), sent });
  return {
    colleagueSaves: change,
    read: (isTyped?: boolean) => form.seen({ ...server }, isTyped),
    save: (sent: string) =>
      form
        .send(async (version) => {
          if (version !== server.version)
            throw new ApiError(409, { code: "STALE_VERSION", message: "Заявка изменилась" });
          change(sent);
        })
        .then(
          () => "saved",
          () => "refused",
        ),
  };
}

test("changes elsewhere in the record don't refuse the form", async () => {
  const { colleagueSaves, read, save } = opened();
  colleagueSaves();
  read();
  expect(await save("mine")).toBe("saved");
});

test("a colleague's change to the same fields is refused once, then the user means the record on screen", async () => {
  const { colleagueSaves, read, save } = opened();
  colleagueSaves("theirs");
  read();
  expect(await save("mine")).toBe("refused");
  expect(await save("mine")).toBe("saved");
});

test("what was read before the first key is no change under the form", async () => {
  const { colleagueSaves, read, save } = opened();
  colleagueSaves("theirs");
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
