/*
 * Checks the pure pass rules without rendering: the texts for cars and passports, plates, due
 * days, and the way from typed form to request body.
 */
import { describe, expect, it } from "vitest";
import { maskPassport, normalizePlate, passBody, passDueDay, passForm, vehicleLine } from "./passRules";

const car = { make: "Lada", model: "", color: "", plate: "" };

it("names of a car what is known", () => {
  expect(vehicleLine({ ...car, color: "белый" })).toBe("Lada, белый");
  expect(vehicleLine({ ...car, make: "", plate: "А123АА 69" })).toBe("А123АА 69");
});

it("hides a passport but for its end, and writes plates in one alphabet", () => {
  expect(maskPassport("2810", "123456")).toBe("28 10 •••456");
  // Typed in Latin letters.
  expect(normalizePlate("a123bc 69")).toBe("А123ВС69");
});

// 2025 is not a leap year, so two days before 1 March is 27 February. No lead time keeps the day,
// and no day stays null.
it("counts back the days that a pass takes", () => {
  expect([passDueDay("2025-03-01", 2), passDueDay("2025-03-01", 0), passDueDay(null, 1)]).toEqual([
    "2025-02-27",
    "2025-03-01",
    null,
  ]);
});

describe("the form", () => {
  // "12.05" has no year and must pass through untouched. One filled car field is enough for the
  // whole car to be sent.
  it("sends whole dates as the server takes them, others as typed, and no empty car", () => {
    const typed = { ...passForm(null), birthDate: "12.03.1985", "passport.issuedAt": "12.05" };
    expect(passBody(typed)).toMatchObject({
      birthDate: "1985-03-12",
      passport: { issuedAt: "12.05" },
      vehicle: null,
      consent: false,
    });
    expect(passBody({ ...typed, "vehicle.color": "белый" }).vehicle).toEqual({
      ...car,
      make: "",
      color: "белый",
    });
  });
});
