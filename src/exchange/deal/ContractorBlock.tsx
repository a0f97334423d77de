/*
 * Shows a company the other party to its request's deal. A request with `contractor` is seen from
 * the customer's side, one with only `source` from the contractor's side, and one with neither
 * renders nothing. Both sides end with the contract changes and the reviews; the customer's side
 * also carries the contractor's work, with contact details filtered by the viewer's company mode.
 */
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { CONTACTS_AFTER_PREPAYMENT } from "@/model/exchange/exchange";
import type { RequestContractorInfo, RequestSourceInfo } from "@/model/exchange/exchangeDeals";
import { formatRub } from "@/model/money/roubles";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import { CallButton } from "@/ui/CallButton";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";
import { ReviewSection } from "../reviews/ReviewSection";
import { ContractChanges } from "../terms/ContractChanges";
import { ContractorWork } from "./ContractorWork";
import { arrivalLines, contractorLines, hidesContacts } from "./dealLines";

/** The other side of a deal, and what both have agreed since. */
export function ContractorBlock({ request }: { request: RequestDetail }) {
  const { contractor, source } = request;
  // `contractor` is tested first, so a request that has both fields is shown from the customer's
  // side. `dealSide` settles it in the same order.
  if (contractor) return <CustomersSide request={request} deal={contractor} />;
  return source && <ContractorsSide request={request} deal={source} />;
}

function CustomersSide({ request, deal }: { request: RequestDetail; deal: RequestContractorInfo }) {
  const { text } = useTheme();
  const { user } = useSession();
  // One flag governs the company's phone, the engineer's phone and the contacts written inside the
  // report. Without a user or a mode it is true, so the contacts stay hidden until the session
  // says otherwise.
  const isHidden = hidesContacts(user?.companyMode);
  const phone = !isHidden && deal.company.phone;
  // The contractor's own request and its assignee may each be missing, in which case the
  // engineer's call button is left out while the company's can still appear.
  const engineerPhone = !isHidden && deal.request?.assignee?.phone;
  // The dispatcher is shown to a FLEET_OWNER alone, the mode whose other phones are hidden here. A
  // FACTORY has them hidden too but gets no dispatcher block.
  return (
    <>
      <Lines of={contractorLines(deal)} />
      {user?.companyMode === "FLEET_OWNER" && <Dispatcher contact={deal.dispatcherContact} />}
      <Group gap="sm">
        {phone && <CallButton phone={phone} who="исполнителю" />}
        {engineerPhone && <CallButton phone={engineerPhone} who="инженеру исполнителя" />}
      </Group>
      <Lines of={arrivalLines(request)} />
      {request.awaitingPrepayment && <Text style={text.secondary}>{CONTACTS_AFTER_PREPAYMENT.customer}</Text>}
      <ContractChanges request={request} />
      {deal.request && <ContractorWork request={request} work={deal.request} hideContactDetails={isHidden} />}
      <ReviewSection request={request} />
    </>
  );
}

/** Absent where the server does not name him, null where the contractor has no phone for him. */
function Dispatcher({ contact }: { contact: RequestContractorInfo["dispatcherContact"] }) {
  const { text } = useTheme();
  // The null test has to come before the general falsy one: null earns a note that no phone is
  // given, while undefined shows nothing at all. Swapping the two would silence the note.
  if (contact === null) return <Text style={text.caption}>У исполнителя не указан телефон диспетчера</Text>;
  if (!contact) return null;
  return (
    <Group gap="sm">
      <Text style={text.body}>{`Диспетчер: ${contact.fullName}`}</Text>
      <CallButton phone={contact.phone} who="диспетчеру исполнителя" />
    </Group>
  );
}

function ContractorsSide({ request, deal }: { request: RequestDetail; deal: RequestSourceInfo }) {
  const { text } = useTheme();
  const { customer, number, price } = deal;
  // A null price drops the agreed sum from the line, while a price of zero would still be printed.
  // Without a customer phone the prepayment note appears only if the request awaits prepayment;
  // otherwise the place stays empty.
  return (
    <>
      <Lines
        of={[
          { text: customer.name, kind: "heading" },
          dots(`Их заявка ${number}`, price !== null && `договорились на ${formatRub(price)}`),
        ]}
      />
      {customer.phone ? (
        <CallButton phone={customer.phone} who="заказчику" />
      ) : (
        request.awaitingPrepayment && (
          <Text style={text.secondary}>{CONTACTS_AFTER_PREPAYMENT.contractor}</Text>
        )
      )}
      <ContractChanges request={request} />
      <ReviewSection request={request} />
    </>
  );
}
