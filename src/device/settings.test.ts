/*
 * Checks how the web address follows from the server's: "api." is dropped, port 3001 becomes 3000,
 * other hosts stay, and a configured address wins.
 */
import { expect, test } from "vitest";
import { webUrlFor } from "./settings";

test.each([
  ["https://api.kalvor.example", undefined, "https://kalvor.example"],
  ["http://10.0.2.2:3001", undefined, "http://10.0.2.2:3000"],
  ["https://server.example", undefined, "https://server.example"],
  ["https://api.kalvor.example", "https://www.kalvor.example//", "https://www.kalvor.example"],
])("the web site of %s, configured as %s", (apiUrl, configured, expected) => {
  expect(webUrlFor(apiUrl, configured)).toBe(expected);
});
