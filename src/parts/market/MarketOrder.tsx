/*
 * Shows the seller one order as a card and lets them confirm payment and mark shipment. The card
 * follows the order's course from top to bottom: sale, payment, delivery, discrepancies, what was
 * kept, and the shipping form at the end. Both actions post under the price request's id, not the
 * order's, and both judge success by the order inside that same price request. Which controls
 * appear depends on the order passed in, so they change when a fresh order arrives.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, hasKept } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { PartOrder } from "@/model/parts/quoteRecords";
import type { PartShipInput } from "@/model/parts/sellerBodies";
import { Card } from "@/ui/Card";
import { ChangeButton } from "@/ui/ChangeButton";
import { Entries } from "@/ui/Entries";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { Discrepancy } from "../Discrepancy";
import { marketQuote } from "../queries";
import { deliveryLines, keptLines, needsPayment, soldLines } from "./marketTexts";

interface Props {
  /** The price request's. */
  quoteId: string;
  order: PartOrder;
}

/** What the seller has sold: paid, shipped, received, and made good. */
export function MarketOrder({ quoteId, order }: Props) {
  // An order may come without discrepancies, and the empty default lets the list below take it as
  // it is.
  const { status, paymentConfirmedAt, lines, receiptDiscrepancies = [] } = order;
  // The payment button needs both conditions: an order that has no payment record and is not
  // cancelled, and no confirmation yet. Once paymentConfirmedAt is set the button goes, while the
  // payment text of soldLines may stay, since that looks at needsPayment alone.
  return (
    <Card>
      <Lines of={soldLines(order)} />
      {needsPayment(order) && !paymentConfirmedAt && (
        <ChangeButton<unknown>
          secondary
          title="Оплата получена"
          send={() => api(at("parts-market", quoteId, "payment-received"), { method: "POST" })}
          taken={() => becomes(marketQuote(quoteId), ({ order }) => !!order?.paymentConfirmedAt)}
          refresh={[["parts-market"]]}
        />
      )}
      <Lines of={deliveryLines(order)} />
      <Entries of={receiptDiscrepancies}>
        {(row) => <Discrepancy quoteId={quoteId} row={row} lines={lines} seller />}
      </Entries>
      <Lines of={keptLines(order)} />
      {status === "ORDERED" && <ShipForm quoteId={quoteId} />}
    </Card>
  );
}

/**
 * Stands in the card only while the status is ORDERED, so it disappears once the order moves on.
 */
function ShipForm({ quoteId }: Pick<Props, "quoteId">) {
  const form = useForm({ waybill: "", trackNumber: "" });
  const ship = useChange<PartShipInput>({
    send: (body) => api(at("parts-market", quoteId, "ship"), { method: "POST", body }),
    // A shipping time alone is not enough: the order must also hold the waybill and track number
    // that were sent. They are compared in the form the body gave them, trimmed and with null for
    // blank.
    taken: ({ waybill, trackNumber }) =>
      becomes(
        marketQuote(quoteId),
        ({ order }) => !!order?.shippedAt && hasKept(order, { waybill, trackNumber }),
      ),
    refresh: [["parts-market"]],
    done: () => void tell("Отгрузка отмечена", "Покупатель получит уведомление"),
  });
  // Both fields may stay blank. A waybill of two spaces is trimmed to nothing and sent as null,
  // while " 512 " is sent as "512".
  return (
    <Form
      of={form}
      body={({ waybill, trackNumber }): PartShipInput => ({
        waybill: waybill.trim() || null,
        trackNumber: trackNumber.trim() || null,
        comment: null,
      })}
      change={ship}
      save="Отгружено"
    >
      <FormField of={form} name="waybill" label="Накладная" placeholder="УПД 512" />
      <FormField of={form} name="trackNumber" label="Трек-номер" placeholder="Необязательно" />
    </Form>
  );
}
