/*
 * Decides which further screens a request's card offers. Each entry pairs a condition on the whole
 * view with a function that builds the target from the request, and cardLinks keeps the entries
 * whose condition holds.
 */
import type { Href } from "expo-router";
import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import type { CardView } from "./cardView";

interface CardLink {
  title: string;
  when(view: CardView): boolean;
  to(request: RequestDetail): Href;
}

/**
 * Opens the form for a new request with the old id in its parameters. The defect flag is the
 * string "1" because route parameters are text; left out, it adds no key.
 */
const repeat = (id: string, more: { defect?: "1" } = {}): Href => ({
  pathname: "/request/new",
  params: { repeat: id, ...more },
});

/** The screens that a request's card leads to, in order. */
const CARD_LINKS: readonly CardLink[] = [
  {
    title: "Изменить заявку",
    when: ({ request }) => request.editable,
    to: ({ id }) => requestScreenPath(id, "edit"),
  },
  {
    title: "Повторить заявку",
    // A request that has a source is not offered for repeating.
    when: ({ createRequests, request }) => createRequests && !request.source,
    to: ({ id }) => repeat(id),
  },
  {
    title: "Неисправность повторилась",
    when: ({ mayReturnRepair }) => mayReturnRepair,
    to: ({ id }) => requestScreenPath(id, "return"),
  },
  {
    title: "Неисправность повторилась",
    // Bears the same title as the entry above but leads elsewhere: that one opens the return of
    // this request, this one a new request with the defect flag.
    when: ({ createRequests, request, user }) =>
      createRequests &&
      user.companyMode === "FLEET_OWNER" &&
      !request.source &&
      request.status === "CLOSED" &&
      request.type !== "MAINTENANCE",
    to: ({ id }) => repeat(id, { defect: "1" }),
  },
  {
    title: "Запросить цены",
    // Needs a request without a contractor in a status that is not terminal.
    when: ({ stockWrite, request }) =>
      stockWrite && !request.contractor && !STATUS_META[request.status].terminal,
    to: ({ id }) => ({ pathname: "/part-quotes/new", params: { requestId: id } }),
  },
];

/**
 * The entries come back whole and in order, so the caller still has to call to with the request.
 */
export const cardLinks = (view: CardView): CardLink[] => CARD_LINKS.filter(({ when }) => when(view));
