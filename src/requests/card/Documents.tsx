/*
 * Shows the papers and money of a request: the act download, the payment state and the invoice
 * download. Each component decides for itself whether it has anything to show and returns null
 * otherwise, so they can be placed on the card independently.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { DealClaimStatus } from "@/finance/payment/DealClaimStatus";
import { PaymentStatus } from "@/finance/payment/PaymentStatus";
import { requestPayment, useRequestPayment } from "@/finance/queries";
import { downloadAct, downloadInvoice } from "@/media/documents";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { actButtonTitle, actCaption } from "./cardTexts";
import type { CardView } from "./cardView";

/**
 * Needs an act on the request; its number goes to the download along with the request id.
 */
export function ActSection(view: CardView) {
  const { text } = useTheme();
  const { id, act } = view.request;
  if (!act) return null;
  const caption = actCaption(view);
  return (
    <Group gap="sm">
      <ChangeButton
        secondary
        title={actButtonTitle(view)}
        taken="onPhone"
        send={() => downloadAct(id, act.number)}
      />
      {caption && <Text style={[text.caption, styles.caption]}>{caption}</Text>}
    </Group>
  );
}

/** What the platform does about the money of a deal. */
export function PaymentSections({ request: { id, status } }: CardView) {
  // Nothing is shown without a payment, not even the claim status of a closed request.
  const payment = useRequestPayment(id);
  if (!payment) return null;
  return (
    <>
      <PaymentStatus payment={payment} />
      {status === "CLOSED" && <DealClaimStatus requestId={id} />}
    </>
  );
}

/**
 * For a viewer who reads payments, only an explicit null payment lets the button appear. While no
 * answer is there, the value is undefined, which also differs from null, so the button stays
 * hidden. Other viewers skip the check.
 */
export function InvoiceButton({ request: { id, number }, readsPayments, companyWrite }: CardView) {
  const paid = useQuery({ ...requestPayment(id), enabled: readsPayments });
  // Until it is known that no deal bills the customer, a second invoice could reach him.
  if (readsPayments && paid.data?.payment !== null) return null;
  // Only those who may write company data get a way to the requisites screen.
  const fill = companyWrite ? () => router.push("/requisites") : undefined;
  return (
    <ChangeButton
      secondary
      title="Счёт на оплату"
      taken="onPhone"
      send={() => downloadInvoice(id, number, fill)}
    />
  );
}

const styles = StyleSheet.create({ caption: { textAlign: "center" } });
