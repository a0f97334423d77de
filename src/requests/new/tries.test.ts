/*
 * Checks how sends without an answer are remembered in a query client and offered to a later
 * wizard as a try it may repeat. The helper `wizards` gives each test a fresh client, so no try
 * leaks from one test into another. `send` plays one submission with a chosen outcome, and `ask`
 * reads what that left behind, so the order of the sends in a test matters.
 */
import { QueryClient } from "@tanstack/react-query";
import { expect, test } from "vitest";
import { ApiError, OfflineError } from "@/core/errors";
import { keepQuery } from "@/core/offlineCopy";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { type NewRequestBody, newDraft } from "./newRequestRules";
import { earlierTry, trying, unansweredTries } from "./tries";

const bodyFor = (equipmentId: string, title = "Стук") => ({ equipmentId, title }) as NewRequestBody;
const refusal = new ApiError(400, { code: "VALIDATION_ERROR", message: "Нет" });

/** The wizards of one sign-in. */
function wizards() {
  const queries = new QueryClient();
  return {
    queries,
    // On success it resolves to how many earlier bodies went out under the key. A failure becomes
    // null, so a test can go on to look at what was kept.
    send: (key: string, machine: string, outcome: "made" | Error, intakeId: string | null = null) =>
      trying(queries, { key, body: bodyFor(machine), intakeId }, async (earlier) => {
        if (outcome !== "made") throw outcome;
        return earlier.length;
      }).catch(() => null),
    ask: (
      ownKey: string,
      machine: string,
      intakeId?: string,
      earlier = newDraft({ withClients: false }).earlier,
    ) => {
      const intake = intakeId ? { id: intakeId, name: "Пётр" } : null;
      return earlierTry(
        unansweredTries(queries),
        { machine: { id: machine } as Equipment, intake, earlier },
        ownKey,
      );
    },
  };
}

test("the next wizard for the machine asks, until a request is made", async () => {
  const { send, ask } = wizards();
  await send("first", "m", refusal);
  expect(ask("next", "m")).toBeNull();
  await send("first", "m", new OfflineError());
  // A refusal after a lost answer must not wipe the try: the entry goes back to the one body that
  // was sent offline.
  await send("first", "m", refusal);
  const asked = ask("next", "m");
  expect(asked).toEqual({ key: "first", isSame: null, isAsked: true });
  // A wizard is not asked about its own key, nor about a machine that no kept body names.
  expect([ask("first", "m"), ask("next", "other")]).toEqual([null, null]);
  // Whoever goes back and forth is not asked twice.
  const answered = { key: "first", isSame: false, isAsked: true };
  // `toBe` checks that the very same object comes back, so the user's answer `isSame: false`
  // survives.
  expect(ask("next", "m", undefined, answered)).toBe(answered);

  // Three sends came before, but both refused bodies were taken out again, so one earlier body is
  // left and not three.
  expect(await send("first", "m", "made")).toBe(1);
  expect(ask("next", "m")).toBeNull();
});

test("another request that was made leaves nothing to ask about its machine", async () => {
  const { send, ask } = wizards();
  await send("first", "m", new OfflineError());
  await send("elsewhere", "other", new OfflineError());
  await send("next", "m", "made");
  // Success under "next" drops "first", which shares machine "m", though the keys differ.
  // "elsewhere" names another machine and stays.
  expect([ask("third", "m"), ask("third", "other")?.key]).toEqual([null, "elsewhere"]);
});

test("from one message it is always the same request", async () => {
  const { send, ask } = wizards();
  await send("first", "m", new OfflineError(), "i");
  // The message decides before the machine does: the machines differ here, and still the try is
  // the same request.
  expect(ask("next", "other", "i")).toEqual({ key: "first", isSame: true, isAsked: false });
  // No try has message "j", so the search falls back to machine "m", where the user has to be
  // asked.
  expect(ask("next", "m", "j")).toMatchObject({ isSame: null });
  expect(ask("first", "m", "i")).toBeNull();
});

test("what has had no answer outlives a restart", async () => {
  const { send, queries } = wizards();
  await send("first", "m", new OfflineError());
  expect(
    queries
      .getQueryCache()
      .getAll()
      .map((query) => keepQuery(query)),
  ).toEqual([true]);
});
