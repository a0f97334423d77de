/*
 * Holds what the board asks for and how it words the answers, with no rendering and no requests of
 * its own. QUEUES gives each queue its texts and its query, which todayQueries sends and
 * TodayScreen draws in the same order. blocksFor decides on the blocks above them, and the
 * remaining functions turn needs, orders and risks into lines. Whatever depends on the time gets
 * it as an argument.
 */
import { can } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import type { PartsToday } from "@/model/parts/partsToday";
import type { ListRequestsQuery } from "@/model/requests/requestQueries";
import { codes } from "@/model/text/codes";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import { waitText } from "@/parts/waitText";
import { FORECAST_PARTY_LABELS, type ForecastParty } from "@/requests/forecast/forecastParties";
import type { Line } from "@/ui/Lines";
import { canConfirmAbsences, canManageAbsences } from "../absenceRules";

/** How many requests of a queue the board shows. */
export const QUEUE_SHOWN = 5;

export interface Queue {
  /**
   * Used in the query key and as the React key, so two queues must not share one.
   */
  key: string;
  title: string;
  /** Told in place of an empty queue. */
  empty: string;
  /** Whatever stands in it is late. */
  alarming?: boolean;
  /**
   * The page size is left out of the type because queueRequests sets it. This result is spread
   * after that size, so a size returned from here would replace it.
   */
  query(openedAt: Date): Partial<Omit<ListRequestsQuery, "page" | "pageSize">>;
}

/** The next midnight of the phone's own clock. */
const endOfDay = (moment: Date) => new Date(moment.getFullYear(), moment.getMonth(), moment.getDate() + 1);

export const QUEUES: readonly Queue[] = [
  {
    key: "overdue",
    title: "Срок прошёл",
    empty: "Просроченных нет",
    alarming: true,
    // The earliest planned come first. Since just QUEUE_SHOWN requests are asked for, the order
    // decides which ones are seen.
    query: () => ({
      status: ["ASSIGNED", "IN_PROGRESS", "ON_OBJECT"],
      overdue: "1",
      sort: "plannedAt",
      order: "asc",
    }),
  },
  {
    key: "due-today",
    title: "Срок сегодня",
    empty: "На сегодня всё на объектах",
    // The window starts at the given moment, not at midnight, so what was due earlier today is not
    // asked for here. At 15:30 on 31 December it runs from 15:30 to 00:00 on 1 January by the
    // phone's clock, sent as UTC. ON_OBJECT is left out: an engineer already on site no longer
    // needs watching here, as the text for the empty queue says.
    query: (openedAt) => ({
      status: ["ASSIGNED", "IN_PROGRESS"],
      plannedFrom: openedAt.toISOString(),
      plannedTo: endOfDay(openedAt).toISOString(),
      sort: "plannedAt",
      order: "asc",
    }),
  },
  {
    key: "unseen",
    title: "Инженер не открыл назначение",
    empty: "Все назначения открыты",
    query: () => ({ unseen: "1" }),
  },
  {
    key: "done",
    title: "Работы сданы — ждут приёмки",
    empty: "Принимать нечего",
    query: () => ({ status: ["COMPLETED_BY_ENGINEER"], sort: "createdAt", order: "asc" }),
  },
];

/** The blocks above the queues that a user gets; what is left out asks the server nothing. */
export function blocksFor(user: SessionUser | null) {
  // Without a user each flag is off, which keeps the queries behind them disabled.
  if (!user) return { risks: false, parts: false, absent: false, absenceRequests: false };
  const { role, companyMode } = user;
  // An owner does not get `absent`, whatever canManageAbsences says. Each flag has its own right,
  // so a user may get some blocks and not others.
  return {
    risks: can(role, "dashboard:read", companyMode),
    parts: can(role, "stock:read", companyMode),
    absent: role !== "OWNER" && canManageAbsences(role, companyMode),
    absenceRequests: canConfirmAbsences(role),
  };
}

/**
 * Taken from the needs, but orderLines passes the request of an order to machineOf as well, so
 * both must carry the number and the equipment.
 */
type Request = PartsToday["needs"][number]["request"];

const machineOf = ({ number, equipment }: Request) =>
  `${number} · ${equipment.inventoryNumber} ${equipment.model}`;

export const needTitle = ({ request }: PartsToday["needs"][number]) => machineOf(request);

export const needWait = ({ engineer, createdAt }: PartsToday["needs"][number], openedAt: Date) =>
  `${engineer} · ждёт ${waitText(createdAt, openedAt)}`;

const ON_THE_WAY = codes({ ORDERED: "", SHIPPED: "отгружен", PARTIAL: "пришёл не весь" }).labels;

/**
 * The result has three places: number and supplier, the machine, the state. An order without a
 * request keeps null in the second. One ordered on 20 December and due on the 22nd reads on the
 * 23rd "заказан 3 сут назад · срок 22.12.2026 — прошёл", in the critical tone.
 */
export function orderLines(order: PartsToday["orders"][number], openedAt: Date): Line[] {
  const { quote, supplier, request, status, orderedAt, dueAt, overdue } = order;
  const due = `срок ${formatDate(dueAt)}${overdue ? " — прошёл" : ""}`;
  return [
    `${quote.number} · ${supplier}`,
    request && { text: machineOf(request), kind: "secondary" },
    {
      text: dots(ON_THE_WAY[status], `заказан ${waitText(orderedAt, openedAt)} назад`, due),
      kind: "caption",
      tone: overdue ? "crit" : "smoke",
    },
  ];
}

/** A repair whose forecast is late. Days are YYYY-MM-DD. */
export interface RepairRisk {
  id: string;
  number: string;
  title: string;
  equipment: string;
  /** The forecast's own day has passed. */
  overdue: boolean;
  /**
   * Null when no day was planned; riskLines then gives the forecast day alone.
   */
  plannedOn: string | null;
  forecast: { expectedOn: string; blocker: string | null; nextParty: ForecastParty; nextStep: string };
}

export interface RepairRiskPage {
  /**
   * Counts all repairs at risk and may exceed the length of `items`, which RepairRisks then tells
   * the user.
   */
  total: number;
  /** The first of them. */
  items: RepairRisk[];
}

/**
 * Both titles stand for a late forecast: `overdue` says that the forecast day itself has gone by,
 * otherwise it is merely later than the plan. A missing blocker stays in the list as null.
 */
export function riskLines({ overdue, plannedOn, forecast }: RepairRisk): Line[] {
  const { expectedOn, blocker, nextParty, nextStep } = forecast;
  return [
    {
      text: dots(
        overdue ? "Прогноз просрочен" : "Прогноз позже срока",
        formatIsoDate(expectedOn),
        plannedOn && `срок ${formatIsoDate(plannedOn)}`,
      ),
      tone: "warn",
    },
    blocker,
    { text: `${FORECAST_PARTY_LABELS[nextParty]} · ${nextStep}`, kind: "secondary" },
  ];
}
