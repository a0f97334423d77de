import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { useCan } from "@/core/session";
import { requestPayment } from "@/finance/queries";
import { downloadAct, downloadInvoice } from "@/media/documents";
import { ChangeButton } from "@/ui/ChangeButton";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { actButtonTitle, actCaption } from "./cardTexts";
import type { CardView } from "./cardView";

export function ActSection(view: CardView) {
  const { text } = useTheme();
  const { id, act } = view.request;
  if (!act) return null;
  const caption = actCaption(view);
  return (
    <Group gap="sm">
      <ChangeButton secondary title={actButtonTitle(view)} send={() => downloadAct(id, act.number)} />
      {caption && <Text style={[text.caption, styles.caption]}>{caption}</Text>}
    </Group>
  );
}

export function InvoiceButton({ request: { id, number } }: CardView) {
  const mayReadPayments = useCan()("payments:read");
  const paid = useQuery({ ...requestPayment(id), enabled: mayReadPayments });
  if (paid.data?.payment) return null;
  const fill = () => router.push("/requisites");
  return <ChangeButton secondary title="Счёт на оплату" send={() => downloadInvoice(id, number, fill)} />;
}

const styles = StyleSheet.create({ caption: { textAlign: "center" } });
