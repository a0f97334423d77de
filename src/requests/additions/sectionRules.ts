import { can, type Permission } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import { formatRub } from "@/model/money/roubles";
import { ADDITION_STATUS_LABELS } from "@/model/requests/additionStatuses";
import type { Addition } from "@/model/requests/additions";
import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import type { QueuedAction } from "@/sync/queuedAction";
import { withQueuedReport } from "@/sync/queueRules";
import { waitingState } from "@/sync/queueTexts";
import type { Line } from "@/ui/Lines";
import type { OwnStep } from "../steps/ownItems";
import { additionLineText, canSignOnSite } from "./additionRules";
import { signedBy } from "./additionSignature";

type Viewer = Pick<SessionUser, "role" | "companyMode">;
type Seen = Pick<RequestDetail, "status" | "source" | "additions" | "additionTerms">;

/**
 * What a user may do about the additions of a request. Terms are given to the company that does the works. `steps` are
 * the user's own, which are still on the phone.
 */
export function additionsView(request: Seen, user: Viewer, steps: readonly QueuedAction[]) {
  const { status, source, additions, additionTerms } = withQueuedReport(request, steps);
  const may = (permission: Permission) => can(user.role, permission, user.companyMode);
  const isPerformer = additionTerms !== null;
  const isWorking = status === "IN_PROGRESS" || status === "ON_OBJECT";
  const mayPrice = isPerformer && may("request:assign");
  /** After the works the prices of the parts are agreed with a customer from the exchange. */
  const agreesAfterwards = mayPrice && !!source && status === "COMPLETED_BY_ENGINEER";
  return {
    isPerformer,
    isWorking,
    isOver: !!STATUS_META[status].terminal,
    mayPrice,
    agreesAfterwards,
    mayCompose: isPerformer && (isWorking || agreesAfterwards),
    mayPriceReported: mayPrice && !!source && (isWorking || agreesAfterwards),
    mayDecide:
      !isPerformer &&
      additions.length > 0 &&
      may(user.companyMode === "FLEET_OWNER" ? "estimate:approve" : "exchange:publish"),
    terms: additionTerms,
  };
}
export type AdditionsView = ReturnType<typeof additionsView>;

/** The buttons of one addition. */
export function additionActions(addition: Addition, view: AdditionsView) {
  const { status, total, priced, sentAt, sendRequested, requiresInstallationApproval } = addition;
  const { terms, mayPrice, mayDecide, isWorking, isOver } = view;
  const isPending = status === "PENDING";
  const isApproved = status === "APPROVED";
  return {
    price: mayPrice && !isOver && ((isPending && !sentAt) || (isApproved && !priced)),
    permitInstallation:
      mayPrice &&
      isWorking &&
      !!requiresInstallationApproval &&
      isApproved &&
      priced &&
      !addition.installationApprovedAt,
    sign: isPending && !!terms && canSignOnSite(total, terms.signLimit),
    send: isPending && !!terms?.customerInKalvor && !sentAt && !sendRequested && (priced || !mayPrice),
    withdraw: isPending && !!terms,
    decide: isPending && mayDecide && priced && !!sentAt,
  };
}

/** What is decided about an addition, by the last segment of the call's path, and how the addition shows it. */
export const ADDITION_STEPS = {
  send: ({ sentAt, sendRequested }: Addition) => !!sentAt || !!sendRequested,
  withdraw: ({ status }: Addition) => status === "WITHDRAWN",
  approve: ({ status }: Addition) => status === "APPROVED",
  reject: ({ status }: Addition) => status === "REJECTED",
  "authorize-installation": ({ installationApprovedAt }: Addition) => !!installationApprovedAt,
};

const TONES = { APPROVED: "safe", PENDING: "warn" } as const;

/** The customer's answer to an addition, while it waits on the phone. */
export const waitingSignature = (steps: readonly OwnStep[], { id }: Addition): OwnStep | undefined =>
  steps.find(
    ({ code, status, body }) => code === "ADDITION_SIGN" && status !== "failed" && body?.additionId === id,
  );

export function additionTexts(addition: Addition, { mayPrice }: AdditionsView, signature?: OwnStep): Line[] {
  const { seq, total, reason, lines, status, requiresInstallationApproval, installationApprovedAt } =
    addition;
  return [
    {
      text: dots(`№ ${seq}`, total === null ? mayPrice && "цены не проставлены" : formatRub(total)),
      kind: "heading",
    },
    { text: reason, kind: "caption" },
    ...lines.map((line) => ({ text: additionLineText(line), kind: "caption" as const })),
    signature
      ? queuedLine(signature)
      : {
          text: ADDITION_STATUS_LABELS[status] + decision(addition),
          kind: "secondary",
          tone: status === "APPROVED" || status === "PENDING" ? TONES[status] : undefined,
        },
    status === "APPROVED" &&
      !!requiresInstallationApproval && {
        text: installationApprovedAt
          ? "Установка разрешена диспетчером"
          : "Стоимость согласована. Ждём разрешения диспетчера на установку",
        kind: "caption",
      },
  ];
}

function decision(addition: Addition): string {
  const { status, approvedVia, signerName, signerPosition, decidedBy, rejectReason } = addition;
  switch (status) {
    case "APPROVED":
      return approvedVia === "SIGNATURE"
        ? ` — ${signedBy({ signerName, signerPosition })}`
        : ` — ${decidedBy} в КАЛВОР`;
    case "REJECTED":
      return rejectReason ? `: ${rejectReason}` : "";
    case "PENDING":
      if (addition.sentAt) return " — отправлено заказчику";
      return addition.sendRequested ? " — диспетчер проставит цены и отправит заказчику" : "";
    default:
      return "";
  }
}

/** The addition that a link has asked for comes first. */
export function focusedFirst(additions: readonly Addition[], focusedId: string | undefined): Addition[] {
  const isFocused = ({ id }: Addition) => id === focusedId;
  return [...additions.filter(isFocused), ...additions.filter((addition) => !isFocused(addition))];
}

const QUEUED: Partial<Record<QueuedAction["code"], { what: string; refused: string }>> = {
  ADDITION: { what: "Дополнение", refused: "не принято" },
  ADDITION_SIGN: { what: "Подпись к дополнению", refused: "не принята" },
};

/** The user's additions and signatures that are still on the phone, but for those that their additions tell of. */
export function queuedAdditions(steps: readonly OwnStep[], additions: readonly Addition[]): Line[] {
  const told = additions.map((addition) => waitingSignature(steps, addition));
  return steps.filter((step) => !told.includes(step)).map(queuedLine);
}

function queuedLine({ code, status, error, waitsFor }: OwnStep): Line {
  const known = QUEUED[code];
  if (!known) return null;
  const { what, refused } = known;
  if (status === "failed") {
    return { text: `${what} ${refused}: ${error ?? "ошибка"}`, kind: "secondary", tone: "crit" };
  }
  const state = waitingState(waitsFor, "ждёт связи, уйдёт само");
  return { text: `${what} — ${state}`, kind: "secondary", tone: "warn" };
}

type TypedPrices = Readonly<Record<string, string>>;

const textOf = (price: number | null | undefined) => (price == null ? "" : String(price));

/** The first texts of the fields in which an addition's lines are priced, by their places. */
export function firstPrices({ lines }: Addition, laborRate: number | null | undefined): TypedPrices {
  return Object.fromEntries(
    lines.map((line, place) => [
      place,
      textOf(line.kind === "WORK" ? (line.rate ?? laborRate) : (line.price ?? line.suggestedPrice)),
    ]),
  );
}

export function pricesLack({ lines }: Addition, typed: TypedPrices): string[] {
  const empty = lines.filter((_, place) => !typed[place]?.trim());
  return [...new Set(empty.map(({ kind }) => (kind === "WORK" ? "ставка" : "цена")))];
}

/** Nothing while a price is missing. The server reads the texts, as plain numbers, and says what is wrong with them. */
export function pricesBody(addition: Addition, typed: TypedPrices) {
  const { lines } = addition;
  if (pricesLack(addition, typed).length > 0) return null;
  const texts = lines.map((_, place) => (typed[place] ?? "").replace(/\s/g, "").replace(",", "."));
  return {
    lines: lines.map(({ kind }, place) =>
      kind === "WORK" ? { rate: texts[place] } : { price: texts[place] },
    ),
  };
}

/** Whether prices typed over the shown addition would change a sum that the user has not seen. */
export const isPricedAnew = (shown: Addition, now: Addition | undefined): boolean =>
  now?.total != null &&
  (now.status !== shown.status || now.sentAt !== shown.sentAt || now.total !== shown.total);

/** The server shows the prices that were sent. */
export const arePriced = (
  lines: Addition["lines"],
  sent: NonNullable<ReturnType<typeof pricesBody>>,
): boolean =>
  lines.every((line, place) => {
    const { rate, price } = sent.lines[place] ?? {};
    return line.kind === "WORK" ? line.rate === Number(rate) : line.price === Number(price);
  });
