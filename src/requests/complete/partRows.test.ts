/*
 * Checks how a part row is matched with the van's stock, taken from it and compared with what is
 * left there. The two stock rows differ in what matters: one is used up, the other has an article
 * with stray spaces and a lower-case letter.
 */
import { expect, test } from "vitest";
import { emptyPart, partFromVehicle, takeFromVehicle, vehicleMatch, vehicleShortfall } from "./partRows";

const stock = (article: string, available: number) => ({
  warehouse: { id: "van", name: "УАЗ" },
  part: { id: `part ${article}`, name: "Фильтр", article, unit: "шт" },
  available,
});
const rows = [stock("1R-0750", 0), stock(" 1r-0751 ", 2.5)];

// No match for a used-up part, a blank article or a row that already has a warehouse.
test.each([
  [{ article: " 1R-0751" }, " 1r-0751 "],
  [{ article: "1R-0750" }, undefined],
  [{ article: " " }, undefined],
  [{ article: "1R-0751", warehouseId: "van" }, undefined],
])("a row with %o matches the van's %j", (fields, article) => {
  expect(vehicleMatch({ ...emptyPart("p"), ...fields }, rows)?.part.article).toBe(article);
});

test("a typed row taken from the van keeps what was typed, and says when the van has less", () => {
  const typed = { ...emptyPart("p-1"), name: "Масляный", article: "1R-0751", quantity: "3" };
  const taken = takeFromVehicle(typed, rows[1]!);
  expect(taken).toEqual({
    ...typed,
    warehouseId: "van",
    partId: "part  1r-0751 ",
    vehicleNote: "Из машины «УАЗ» · в наличии 2,5 шт",
  });
  // 3 wanted less 2,5 in the van leaves 0.5 short. An exact fit gives null, and so does a row
  // without a link to the van. The last row wants the default 1 of a part with 0 available.
  expect(vehicleShortfall(taken, rows)).toBe(0.5);
  expect(vehicleShortfall({ ...taken, quantity: "2,5" }, rows)).toBeNull();
  expect(vehicleShortfall(typed, rows)).toBeNull();
  expect(vehicleShortfall(partFromVehicle(rows[0]!, "v-1"), rows)).toBe(1);
});
