/*
 * Builds a multipart form from mixed input and checks its parts in order.
 */
import { expect, test } from "vitest";
import { writeText } from "@/device/files";
import { formOf } from "./formOf";

test("a form leaves out what is absent, but not an empty text or a zero", async () => {
  const uri = "file:///cache/a.jpg";
  await writeText(uri, "…");
  const part = (name: string) => ({ uri, name, type: "image/jpeg" });
  const form = await formOf(
    { text: "", hours: 0, note: null, kind: undefined },
    { files: [part("1.jpg"), part("2.jpg")], scan: null },
  );
  // File values are objects, so their names are compared.
  const parts = [...form].map(([name, value]) => [name, typeof value === "string" ? value : value.name]);
  // Appending keeps both files under one name; setting would keep the last.
  expect(parts).toEqual([
    ["text", ""],
    ["hours", "0"],
    ["files", "1.jpg"],
    ["files", "2.jpg"],
  ]);
});
