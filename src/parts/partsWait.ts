/*
 * Words the state of a wait for parts, once for staff and once for the customer. Both functions
 * deal with quoting first, since there is no order to describe then, and both take the expected
 * date from the same helper. Staff also read the order number, supplier, handover and payment,
 * while the customer gets one sentence without them.
 */
import type { PartsWait } from "@/model/parts/partsWait";
import { dots } from "@/model/text/texts";
import { dayMonth } from "@/model/time/days";

interface Notice {
  title: string;
  body: string;
}

/** What the company's own staff read about the parts that a request waits for. */
export function partsWaitStaffText(wait: PartsWait): Notice {
  const { stage, quoteNumber, deliveryKind, pickupAddress, supplier } = wait;
  if (stage === "QUOTING") {
    return {
      title: "Подбираются запчасти",
      body: `Запрос цен ${quoteNumber} — ждём предложений поставщиков`,
    };
  }
  const order = `Заказ ${quoteNumber} у ${supplier ?? "поставщика"}`;
  // Three states: null gives false, which adds nothing to the text, while true and false each have
  // their own words.
  const paid = wait.paid !== null && (wait.paid ? "оплачено" : "не оплачено");
  // Has to come before titleOnTheWay, which would call a late order overdue even when it is ready
  // to be collected. The expected date is left out here as well.
  if (deliveryKind === "PICKUP" && stage === "SHIPPED") {
    return {
      title: wait.pickupBy === "CUSTOMER" ? "Запчасти заберёт заказчик" : "Запчасти готовы — забрать",
      body: dots(order, pickupAddress && `где забрать: ${pickupAddress}`, paid),
    };
  }
  return {
    title: titleOnTheWay(wait),
    body: dots(order + expected(wait) + arrangement(wait), wait.shipped, paid),
  };
}

function titleOnTheWay({ overdue, stage, deliveryKind }: PartsWait): string {
  // Lateness outranks the stage, so a late order reads the same whether it has been shipped or
  // not.
  if (overdue) return "Ждёт запчасти — срок поставки прошёл";
  if (stage === "ORDERED") return "Ждёт запчасти";
  return deliveryKind === "SITE" ? "Запчасти едут на объект" : "Запчасти в пути";
}

const expected = ({ expectedBy }: PartsWait): string =>
  expectedBy ? `, ориентировочно к ${dayMonth(expectedBy)}` : "";

/** Where an order that has not left the supplier yet will be handed over. */
function arrangement({ stage, deliveryKind, pickupBy }: PartsWait): string {
  if (stage !== "ORDERED") return "";
  if (deliveryKind === "SITE") return " — доставка на объект";
  if (deliveryKind !== "PICKUP") return "";
  return ` — самовывоз, заберёт ${pickupBy === "CUSTOMER" ? "заказчик" : "сервис"}`;
}

/** What the customer reads about it. */
export function partsWaitCustomerText(wait: PartsWait): string {
  const { stage, overdue, expectedBy, deliveryKind } = wait;
  if (stage === "QUOTING") return "Подбираем запчасти у поставщиков";
  // Unlike the staff text, this has no case for pickup, so a late order reads as delayed even once
  // it is shipped for collection.
  if (overdue) {
    const promised = expectedBy ? ` (обещал к ${dayMonth(expectedBy)})` : "";
    return `Ждём запчасти — поставщик задерживает${promised}`;
  }
  if (stage === "ORDERED") return `Ждём запчасти${expected(wait)}`;
  return `Запчасти в пути${deliveryKind === "SITE" ? " на объект" : ""}${expected(wait)}`;
}
