import { useQuery, useQueryClient } from "@tanstack/react-query";
import { router, useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { LIMITS } from "@/model/server/limits";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { requestDetail } from "../queries";
import { forgetRequest } from "../shownRequest";
import { codeOf, tellRefusal } from "./refusals";

/** Where an engineer gives an assigned request back to the dispatcher. */
export function DeclineScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { data: request } = useQuery(requestDetail(id));
  return <Screen loading={{ isLoading: !request }}>{request && <DeclineForm request={request} />}</Screen>;
}

function DeclineForm({ request: { id, number, title, updatedAt } }: { request: RequestDetail }) {
  const { text } = useTheme();
  const queries = useQueryClient();
  const leave = useLeave();
  const form = useForm({ reason: "" });

  const refreshLists = () => void queries.invalidateQueries({ queryKey: ["requests"] });
  const decline = useChange({
    send: (declineReason: string) =>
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
      forgetRequest(queries, id);
      void tell("Заявка отклонена", `Заявка ${declined.number} возвращена диспетчеру`);
      if (router.canDismiss()) router.dismissAll();
      router.replace("/(tabs)");
    },
  });

  return (
    <>
      <Group>
        <Text style={text.mono}>{number}</Text>
        <Text style={text.heading}>{title}</Text>
      </Group>
      <Form of={form} body={reasonOf} change={decline} save="Отклонить заявку">
        <FormField
          of={form}
          name="reason"
          label="Почему не можете выполнить"
          placeholder="Нет нужного инструмента, нужен гидравлик"
          hint={({ reason }) => {
            const missing = LIMITS.MIN_REASON_LENGTH - reason.trim().length;
            return missing > 0
              ? `Ещё ${missing} символов — причину увидит диспетчер`
              : "Диспетчер получит уведомление";
          }}
          multiline
          numberOfLines={4}
        />
      </Form>
      <PrimaryButton secondary title="Назад" onPress={leave} />
    </>
  );
}

function reasonOf(typed: { reason: string }): string | null {
  const reason = typed.reason.trim();
  return reason.length < LIMITS.MIN_REASON_LENGTH ? null : reason;
}
