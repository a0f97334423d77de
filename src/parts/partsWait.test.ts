/*
 * Runs the staff wording through a table in which each row changes a few fields of one base wait
 * and states the exact title and body. Together the rows cover the three stages of wording:
 * quoting, ordered and shipped, with their delivery kinds and payment states.
 */
import { expect, test } from "vitest";
import type { PartsWait } from "@/model/parts/partsWait";
import { partsWaitStaffText } from "./partsWait";

/**
 * An order to a warehouse, in time, with a known supplier and date. Its null payment state must
 * leave no trace in the text, so rows that say nothing of payment end without it.
 */
const ordered: PartsWait = {
  stage: "ORDERED",
  quoteId: "00000000-0000-4000-8000-000000000001",
  quoteNumber: "ЗЦ-12",
  deliveryKind: "WAREHOUSE",
  receiverId: null,
  shipped: null,
  pickupBy: null,
  pickupAddress: null,
  paid: null,
  supplier: "Гидромаш",
  expectedBy: "2026-11-05",
  overdue: false,
};

test.each<[Partial<PartsWait>, string, string]>([
  [{ stage: "QUOTING" }, "Подбираются запчасти", "Запрос цен ЗЦ-12 — ждём предложений поставщиков"],
  [{}, "Ждёт запчасти", "Заказ ЗЦ-12 у Гидромаш, ориентировочно к 05.11"],
  [
    { overdue: true, supplier: null, expectedBy: null, paid: false },
    "Ждёт запчасти — срок поставки прошёл",
    "Заказ ЗЦ-12 у поставщика · не оплачено",
  ],
  [
    { deliveryKind: "SITE" },
    "Ждёт запчасти",
    "Заказ ЗЦ-12 у Гидромаш, ориентировочно к 05.11 — доставка на объект",
  ],
  [
    { deliveryKind: "PICKUP", pickupBy: "SERVICE", paid: true },
    "Ждёт запчасти",
    "Заказ ЗЦ-12 у Гидромаш, ориентировочно к 05.11 — самовывоз, заберёт сервис · оплачено",
  ],
  [
    { stage: "SHIPPED", deliveryKind: "SITE", shipped: "ТК «Путь», 4417", paid: true },
    "Запчасти едут на объект",
    "Заказ ЗЦ-12 у Гидромаш, ориентировочно к 05.11 · ТК «Путь», 4417 · оплачено",
  ],
  [{ stage: "SHIPPED" }, "Запчасти в пути", "Заказ ЗЦ-12 у Гидромаш, ориентировочно к 05.11"],
  // Ready to be collected wins over late.
  [
    { stage: "SHIPPED", deliveryKind: "PICKUP", overdue: true, pickupAddress: "Складская, 4", paid: false },
    "Запчасти готовы — забрать",
    "Заказ ЗЦ-12 у Гидромаш · где забрать: Складская, 4 · не оплачено",
  ],
  [
    { stage: "SHIPPED", deliveryKind: "PICKUP", pickupBy: "CUSTOMER" },
    "Запчасти заберёт заказчик",
    "Заказ ЗЦ-12 у Гидромаш",
  ],
])("a wait for parts %j reads %s", (change, title, body) => {
  // The change is spread last so that its fields win, explicit nulls included: that is how a row
  // takes away the supplier or the date.
  expect(partsWaitStaffText({ ...ordered, ...change })).toEqual({ title, body });
});
