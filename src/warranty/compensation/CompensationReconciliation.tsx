/*
 * Lists what the maker reports as sent towards a compensation and lets each side do its part. The
 * maker, for whom incoming is true, adds reports with ReportForm; the filer answers each
 * unconfirmed one with MatchForm. Both kinds of message go through one shared change to the same
 * address, and one slot remembers which form is open. A successful send closes the form it came
 * from.
 */
import { api } from "@/core/api";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { COMPENSATION_SHIPMENT_LABELS, COMPENSATION_SUMMARY_UNITS } from "@/model/warranty/claimCodes";
import type { ClaimCompensation, ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { useOneOpen } from "@/ui/useOneOpen";
import { type ClaimSide, claimGains, claimPath, claimShows, touchedOn } from "../claimSide";
import { compensationIn } from "./fulfilmentRules";
import { MatchForm } from "./MatchForm";
import { ReportForm } from "./ReportForm";
import { hasReply, type Reconciling, sentLine } from "./reconciliationRules";

interface Props extends Pick<ClaimSide, "claim"> {
  item: ClaimCompensation;
  /** The user's company got the claim. */
  incoming?: boolean;
  /** The user may act on the claim. */
  writable: boolean;
}

/**
 * This key lives in the same slot as the shipment ids, so it must differ from all of them.
 */
const REPORT = "report";

/** What the maker says that he has sent towards a compensation, matched with what the filer has booked. */
export function CompensationReconciliation({ claim, item, incoming = false, writable }: Props) {
  const { kind, description, shipments = [] } = item;
  const unit = COMPENSATION_SUMMARY_UNITS[kind];
  const target = useOneOpen();
  const side = { claim, incoming };
  // This single change serves the report form and each match form, so its busy state and its
  // failure belong to whichever was sent last.
  const reconcile = useChange<Reconciling>({
    send: (body, { key }) =>
      api(claimPath(side, "compensations", item.id, "reconciliation"), {
        method: "POST",
        body,
        idempotencyKey: key,
      }),
    // A reply names its shipment, so that shipment's present state shows whether it arrived. A
    // report has no id and is recognised by quantity and reference among the shipments. The
    // reference is trimmed for this because reportBody passes it on as typed.
    taken: (body) => {
      const shipmentsIn = (now: ManufacturerClaim) => compensationIn(now, item.id)?.shipments;
      return "action" in body
        ? claimShows(side, (now) => hasReply(shipmentsIn(now) ?? [], body))
        : claimGains(
            `shipment for ${item.id}`,
            side,
            shipmentsIn,
            ({ quantity, reference }) => quantity === body.quantity && reference === body.reference.trim(),
          );
    },
    refresh: touchedOn(side),
    refused: "here",
    // The key is taken from the body that was sent, not from what is open at that moment.
    done: (_, body) => target.closeOne("action" in body ? body.shipmentId : REPORT),
  });
  const open = (id: string) => {
    // Clearing comes first, since a refusal left from one shipment would otherwise appear under
    // the next form, which shows the same change.
    reconcile.clear();
    target.toggle(id);
  };
  // An empty list hides the whole block, except for a maker with the right to write: he needs the
  // button below to send his first report.
  if (shipments.length === 0 && !(incoming && writable)) return null;
  return (
    <Group gap="lg">
      <Lines of={[dots("Отправки возмещения", description), incoming && sentLine(item)]} />
      {shipments.map((shipment) => {
        const { id, quantity, reference, status, note } = shipment;
        const isOpen = target.isOpen(id);
        // Only a confirmed shipment is closed to the filer. A disputed one can still be matched,
        // for example once the missing booking has been made.
        const mayMatch = !incoming && writable && status !== "CONFIRMED";
        return (
          <Group key={id} gap="lg">
            <Lines
              of={[
                {
                  text: dots(
                    `${formatNumber(quantity)} ${unit}`,
                    reference,
                    COMPENSATION_SHIPMENT_LABELS[status],
                  ),
                  kind: "caption",
                },
                !!note && { text: note, kind: "caption" },
              ]}
            />
            {mayMatch && !isOpen && (
              <PrimaryButton secondary title="Сверить отправку" onPress={() => open(id)} />
            )}
            {mayMatch && isOpen && <MatchForm item={item} shipment={shipment} change={reconcile} />}
          </Group>
        );
      })}
      {incoming && writable && target.isOpen(REPORT) && <ReportForm unit={unit} change={reconcile} />}
      {incoming && writable && !target.isOpen(REPORT) && (
        <PrimaryButton secondary title="Отметить отправку возмещения" onPress={() => open(REPORT)} />
      )}
    </Group>
  );
}
