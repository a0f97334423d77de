/*
 * Checks which version goes out on each press after refusals, a lost connection and a success.
 */
import { expect, test } from "vitest";
import { ApiError, OfflineError } from "@/core/errors";
import { onceOnly } from "./onceOnly";

const refused = () => new ApiError(409, { code: "STALE_VERSION", message: "Заявку изменили" });

test("what the server may have taken is not sent again with a newer version", async () => {
  const send = onceOnly();
  const versions: (string | undefined)[] = [];
  const press = (latest: string, failure?: Error) =>
    send(latest, async (version) => {
      versions.push(version);
      if (failure) throw failure;
    }).catch(() => {});

  await press("1", refused());
  await press("2", new OfflineError());
  await press("3", refused());
  await press("4");
  await press("5");
  // The refusal of "1" frees the version; the offline try pins "2", and neither a later refusal
  // nor a success releases it.
  expect(versions).toEqual(["1", "2", "2", "2", "2"]);
});
