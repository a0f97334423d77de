/*
 * Draws the order part of the card: its status and sum, the texts on its progress, and the actions
 * open to the user now. `orderSteps` works out the permitted steps once per render from the quote,
 * the order and the two rights, and its flags switch the buttons on. The order and quote are
 * handed down together as `of`.
 */
import { useCan } from "@/core/session";
import { PART_ORDER_STATUS_LABELS } from "@/model/parts/quoteCodes";
import type { PartOrder, PartQuote } from "@/model/parts/quoteRecords";
import { Lines } from "@/ui/Lines";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { amountText } from "../offerRules";
import { Discrepancies } from "./Discrepancies";
import { GiveBack } from "./GiveBack";
import { CancelOrder, CloseShort, MarkPaid, RepeatOrder, TakeToRequest } from "./OrderButtons";
import { OrderReceipt } from "./OrderReceipt";
import { cameLines, expeditedLines, progressLines } from "./orderCardTexts";
import { orderSteps } from "./orderSteps";
import { Shortage } from "./Shortage";
import { useReceivingWarehouse } from "./useReceivingWarehouse";

interface Props {
  quote: PartQuote;
  order: PartOrder;
  editable: boolean;
}

/** Where the order is, and what the buyer does about it until every part has come or gone back. */
export function OrderSection({ quote, order, editable }: Props) {
  // Kept apart from `editable`, because a user who may not edit the order may still be allowed to
  // reorder what is lacking.
  const mayReorder = useCan()("stock:write");
  // The same choice of warehouse serves both taking parts in and giving them back.
  const place = useReceivingWarehouse(order, editable);
  const { status, total } = order;
  const steps = orderSteps(quote, order, { editable, mayReorder });
  const of = { quote, order };
  // `Shortage` is drawn whatever the steps say: once a follow-up exists `steps.reorder` is false,
  // but the link to it must still show.
  return (
    <Section title="Заказ">
      <Lines of={expeditedLines(order)} />
      <Row label={PART_ORDER_STATUS_LABELS[status]} value={amountText(total)} />
      <Lines of={progressLines(quote, order)} />
      {steps.pay && <MarkPaid {...of} />}
      {steps.takeToRequest && <TakeToRequest {...of} />}
      <Lines of={cameLines(order)} />
      {steps.receive && <OrderReceipt {...of} place={place} />}
      {steps.closeShort && <CloseShort {...of} />}
      <SideBySide buttons>
        {steps.cancel && <CancelOrder {...of} />}
        {steps.repeat && <RepeatOrder {...of} />}
      </SideBySide>
      <Discrepancies {...of} editable={editable} />
      <Shortage {...of} mayReorder={steps.reorder} />
      {steps.giveBack && <GiveBack {...of} place={place} />}
    </Section>
  );
}
