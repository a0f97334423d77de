/*
 * Pins the path to which a notification's data leads, including the escaping of ids and the null
 * for data that opens nothing.
 */
import { expect, test } from "vitest";
import { notificationTarget } from "./notificationTarget";

// A code may pick the screen, but needs its id: N150 without a handover falls back to the request.
// An array is no id, so the listing wins there.
test.each<[object, string | null]>([
  [{ code: "N157", id: "d 1", requestId: "7" }, "/notification-digest?id=d%201"],
  [{ code: "N157" }, "/notification-digest"],
  [{ code: "N52", partQuoteId: "4", requestId: "7" }, "/part-quotes/4"],
  [{ code: "N161", partQuoteId: "4", requestId: "7" }, "/parts-market/4"],
  [{ code: "N150", fleetHandoverId: "9", requestId: "7" }, "/fleet-handovers/9"],
  [{ code: "N150", requestId: "7" }, "/request/7"],
  [{ code: "N183", requestId: "7" }, "/request/7?approval=REVISION"],
  [{ code: "N183" }, null],
  [{ code: "N9", requestId: "7", acceptanceRow: "a&b" }, "/acceptance?requestId=7&row=a%26b"],
  [{ requestId: "7/close" }, "/request/7%2Fclose"],
  [{ requestId: ["7", "8"], listingId: "3" }, "/exchange/3"],
  [{ code: "N85" }, "/my-work"],
  [{ code: "N137" }, "/(tabs)/clients"],
  [{ code: "N9999" }, null],
  [{}, null],
])("%o leads to %s", (data, path) => {
  expect(notificationTarget(data)).toBe(path);
});
