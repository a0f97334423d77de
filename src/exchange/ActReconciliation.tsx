/*
 * Lets the contractor compare, before the act is issued, the exchange price with the agreed
 * additions and with the parts the engineer used. reconcileExchangeAct does the sums and gives
 * each part a status. The section shows the totals and additions, then one entry per part, where a
 * part can be marked as covered by the price or sent to be agreed separately. All parts share one
 * change, so its busy state and its failure belong to the section as a whole.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan } from "@/core/session";
import { holds } from "@/core/taken";
import { formatRub } from "@/model/money/roubles";
import type { IncludedActPart } from "@/model/requests/actParts";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestPath, requestScreenPath } from "@/model/requests/requestLinks";
import { withComma } from "@/model/text/decimals";
import { russianNumber } from "@/model/text/russianNumber";
import { dots } from "@/model/text/texts";
import { unpricedAdditions } from "@/requests/additions/agreedAdditions";
import { requestDetail } from "@/requests/queries";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { type Change, useChange } from "@/ui/useChange";
import { useFormVersion } from "@/ui/useFormVersion";
import { OfferScopeSummary } from "./OfferScopeSummary";
import { type ExchangeActReconciliation, reconcileExchangeAct } from "./reconcileAct";

/** Before the act of works won on the exchange: what the agreed price covers. */
export function ActReconciliation({ request }: { request: RequestDetail }) {
  const mayAssign = useCan()("request:assign");
  const { id, status, source, parts, additions, includedActParts = [], exchangeScope } = request;
  // A photo that arrives meanwhile refuses no mark.
  const withVersion = useFormVersion(
    requestDetail(id),
    (seen) => ({ version: seen.updatedAt, sent: [seen.parts, seen.additions, seen.includedActParts] }),
    false,
  );
  // The request carries the version that withVersion supplies as `ifMatch`, so a mark is tied to
  // the state of the request the user was looking at.
  const mark = useChange({
    send: (body: IncludedActPart) =>
      withVersion((ifMatch) =>
        api(at("requests", id, "repair-record", "included-part"), { method: "PATCH", body, ifMatch }),
      ),
    // The mark counts as taken when the part's presence in the list equals the wanted value, which
    // covers both setting and removing it. A record without the list reads as an empty one.
    taken: ({ partId, included }) =>
      holds(requestDetail(id), (seen) => (seen.includedActParts ?? []).includes(partId) === included),
    refused: "here",
  });
  // Has to follow the hooks. The loose comparison catches both null and undefined, so a request
  // without an exchange price shows nothing, while a price of 0 still shows the section.
  if (!mayAssign || status !== "COMPLETED_BY_ENGINEER" || source?.price == null) return null;
  // Parts supplied by the customer are left out before reconciling, so they neither appear below
  // nor wait for a mark.
  const own = parts.filter((part) => part.source !== "CUSTOMER");
  const act = reconcileExchangeAct(source.price, own, additions, includedActParts);
  return (
    <Section title="Сверка перед выпуском акта">
      <Row label="Цена с биржи" value={formatRub(act.base)} />
      <Row label="Согласованные доплаты" value={formatRub(act.extras)} />
      <Row label="Итого по акту" value={formatRub(act.total)} />
      {exchangeScope && <OfferScopeSummary scope={exchangeScope} />}
      <Lines
        of={[
          {
            text: "Нормо-часы инженера отражены в отчёте. Отдельно в акт попадают согласованные допработы.",
            kind: "caption",
          },
        ]}
      />
      <Entries of={[...act.approved, ...unpricedAdditions(request)]}>
        {({ id: additionId, seq, total, lines }) => (
          <Lines
            of={[
              total === null
                ? { text: `Дополнение № ${seq} · цены не проставлены`, tone: "warn" }
                : `Дополнение № ${seq} · +${formatRub(total)}`,
              { text: lines.map(({ name }) => name).join(", "), kind: "caption" },
              openAgreement(id, additionId),
            ]}
          />
        )}
      </Entries>
      {act.pending.length > 0 && (
        <Lines
          of={[
            { text: `Дополнений ждут решения: ${act.pending.length}`, tone: "warn" },
            { text: "Открыть ожидающие дополнения", to: agreements(id) },
          ]}
        />
      )}
      <Entries of={act.parts}>
        {(part) => <Part requestId={id} part={part} mark={mark} mayAgree={!!request.additionTerms} />}
      </Entries>
      <Failure of={[mark]} />
    </Section>
  );
}

/**
 * Without an addition id the link opens the approvals of additions in general; with one it points
 * to that addition.
 */
const agreements = (id: string, additionId?: string) => requestPath(id, { approval: "ADDITION", additionId });
const openAgreement = (id: string, additionId: string) => ({
  text: "Открыть согласование",
  to: agreements(id, additionId),
});

interface PartProps {
  requestId: string;
  /** The customer can be asked to pay for it separately. */
  mayAgree: boolean;
  /**
   * Taken from the reconciliation's own result type, so the two can't drift apart.
   */
  part: ExchangeActReconciliation["parts"][number];
  mark: Change<IncludedActPart>;
}

/**
 * Shows one part in one of three ways: fully agreed, with no action; not yet reconciled, with a
 * warning and ways to settle it; or covered by the exchange price, with a button to undo the mark.
 */
function Part({ requestId, part, mark, mayAgree }: PartProps) {
  const { id, name, quantity, status, remainingQuantity, pendingAdditionId } = part;
  const isOpen = status === "UNRECONCILED";
  // The quantity already covered by agreed additions. With 5 used and 2 remaining it is 3, shown
  // as "Согласовано 3 из 5"; at 0 the line is left out.
  const agreed = quantity - remainingQuantity;
  // Returning here keeps the mark button away from a part whose extra payment is agreed in full.
  if (status === "APPROVED") {
    return <Lines of={[dots(name, withComma(quantity)), { text: "Доплата согласована", tone: "safe" }]} />;
  }
  // A pending addition puts its own link in place of the one that starts a new agreement, so the
  // same part isn't offered for pricing twice. The button sends the opposite of the present state:
  // an unreconciled part goes out with `included` true, a marked one with false.
  return (
    <>
      <Lines
        of={[
          dots(name, withComma(quantity)),
          isOpen ? { text: "Цена отдельно не согласована", tone: "warn" } : "Входит в цену биржи",
          agreed > 0 && `Согласовано ${russianNumber(agreed, 3)} из ${withComma(quantity)}`,
          !!pendingAdditionId && openAgreement(requestId, pendingAdditionId),
          isOpen &&
            !pendingAdditionId &&
            mayAgree && {
              text: "Согласовать цену",
              to: requestScreenPath(requestId, "addition", { reportPart: id, reconcile: "1" }),
            },
        ]}
      />
      <PrimaryButton
        secondary
        title={isOpen ? "Входит в сделку" : "Снять отметку"}
        busy={mark.busy}
        onPress={() => mark.run({ partId: id, included: isOpen })}
      />
    </>
  );
}
