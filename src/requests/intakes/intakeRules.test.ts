/*
 * Checks the texts made from a customer's message: its own lines, the sender's line and the
 * machine's name. One bare intake serves every case, and the fuller case lays more fields over it.
 */
import { expect, test } from "vitest";
import type { Intake } from "@/model/requests/intakes";
import { intakeMachine, messageLines, senderLines } from "./intakeRules";

/**
 * The cast allows fields such as previousRepair to be left out, so the bare case also proves that
 * their absence adds no line.
 */
const intake = {
  description: "Не заводится",
  name: "Пётр",
  phone: "+7 (900) 123-45-67",
  location: null,
  equipment: null,
} as Intake;

/**
 * An empty array makes flatMap drop a falsy line. Other lines shrink to their text, so tones and
 * links go unchecked here.
 */
const textsOf = (of: Intake) =>
  messageLines(of).flatMap((line) => (line ? (typeof line === "string" ? line : line.text) : []));

test("a message alone, and one after a repair under warranty", () => {
  expect(textsOf(intake)).toEqual(["Не заводится"]);
  expect(
    textsOf({
      ...intake,
      machineDown: true,
      previousRepair: { id: "r", number: "З-1" },
      repairWarranty: { laborUntil: null, partsUntil: "2027-12-31" },
      repairCheckAnswers: [
        { id: "a", label: "Течи нет", passed: false },
        { id: "b", label: "Шум", passed: true },
      ],
    }),
  ).toEqual([
    "Машина стоит — простой считается с этого сообщения",
    "Не заводится",
    "Предыдущий ремонт · З-1",
    "Гарантия предыдущего ремонта · запчасти до 31.12.2027",
    "Течи нет · Есть проблема",
    "Шум · В порядке",
  ]);
});

test("the sender is called by his digits; a machine may be missing", () => {
  expect(senderLines(intake)).toContainEqual({ text: "Пётр · +7 (900) 123-45-67", to: "tel:+79001234567" });
  expect(intakeMachine(intake)).toBe("Машина не указана");
});
