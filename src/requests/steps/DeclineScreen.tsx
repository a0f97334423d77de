import { useQuery, useQueryClient } from "@tanstack/react-query";
import { router, useLocalSearchParams } from "expo-router";
import { ActivityIndicator, StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { LIMITS } from "@/model/server/limits";
import { Field } from "@/ui/Field";
import { FormScrollView } from "@/ui/FormScrollView";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { requestDetail } from "../queries";
import { codeOf, tellRefusal } from "./refusals";

/** Where an engineer gives an assigned request back to the dispatcher. */
export function DeclineScreen() {
  const { colors } = useTheme();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { data: request } = useQuery(requestDetail(id));
  if (request) return <DeclineForm request={request} />;
  return (
    <View style={styles.wait}>
      <ActivityIndicator color={colors.blaze} />
    </View>
  );
}

function DeclineForm({ request: { id, number, title, updatedAt } }: { request: RequestDetail }) {
  const { text } = useTheme();
  const queries = useQueryClient();
  const leave = useLeave();
  const { values, field } = useForm({ reason: "" });
  const declineReason = values.reason.trim();
  const missing = LIMITS.MIN_REASON_LENGTH - declineReason.length;

  const refreshLists = () => void queries.invalidateQueries({ queryKey: ["requests"] });
  const decline = useChange({
    send: () =>
      api<RequestDetail>(at("requests", id, "decline"), {
        method: "POST",
        body: { declineReason },
        ifMatch: updatedAt,
      }),
    refused: (failure) => {
      void tellRefusal(failure, "Заявка не отклонена");
      if (!["STALE_VERSION", "INVALID_TRANSITION"].includes(codeOf(failure))) return;
      refreshLists();
      leave();
    },
    done: (declined) => {
      // It is no longer this engineer's to read, so it must not be fetched again.
      queries.removeQueries({ queryKey: requestDetail(id).queryKey });
      refreshLists();
      void tell("Заявка отклонена", `Заявка ${declined.number} возвращена диспетчеру`);
      if (router.canDismiss()) router.dismissAll();
      router.replace("/(tabs)");
    },
  });

  return (
    <FormScrollView contentContainerStyle={styles.form}>
      <Text style={text.mono}>{number}</Text>
      <Text style={text.heading}>{title}</Text>
      <Field
        label="Почему не можете выполнить"
        placeholder="Нет нужного инструмента, нужен гидравлик"
        hint={
          missing > 0 ? `Ещё ${missing} символов — причину увидит диспетчер` : "Диспетчер получит уведомление"
        }
        multiline
        numberOfLines={4}
        {...field("reason")}
      />
      <PrimaryButton
        title="Отклонить заявку"
        disabled={missing > 0}
        busy={decline.busy}
        onPress={decline.run}
      />
      <PrimaryButton secondary title="Назад" onPress={leave} />
    </FormScrollView>
  );
}

const styles = StyleSheet.create({
  wait: { flex: 1, alignItems: "center", justifyContent: "center" },
  form: { padding: spacing.lg, gap: spacing.xs },
});
