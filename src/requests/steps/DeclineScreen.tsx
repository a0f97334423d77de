/*
 * Fetches one request by the id in the route and sends the server a decline with a typed reason.
 * The text goes through reasonOf, which yields nothing until it is long enough, and then to the
 * POST together with a version taken from the request. On success the request is forgotten locally
 * and the user lands on a tab; on refusal the cached requests are invalidated and the form may be
 * left.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { vanishes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { LIMITS } from "@/model/server/limits";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { RecordScreen } from "@/ui/RecordScreen";
import { useTheme } from "@/ui/theme";
import { toTab } from "@/ui/toTab";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useGoOn } from "@/ui/useGoOn";
import { useLeave } from "@/ui/useLeave";
import { activeRequests, requestDetail } from "../queries";
import { forgetRequest } from "../shownRequest";
import { codeOf, tellRefusal } from "./refusals";

/** Where an engineer gives an assigned request back to the dispatcher. */
export function DeclineScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const request = useQuery(requestDetail(id));
  // The form is a separate component because its hooks take fields of the record, which exists
  // only inside this callback.
  return <RecordScreen of={request}>{(record) => <DeclineForm request={record} />}</RecordScreen>;
}

function DeclineForm({ request: { id, number, title } }: { request: RequestDetail }) {
  const { text } = useTheme();
  const queries = useQueryClient();
  const leave = useLeave();
  const goOn = useGoOn();
  const form = useForm({ reason: "" });
  // updatedAt becomes the ifMatch of the POST, which ties the decline to a state of the request
  // that was read.
  const withVersion = useFormVersion(requestDetail(id), (read) => ({
    version: read.updatedAt,
    sent: [read.status, read.assignedTo?.id],
  }));
  const decline = useChange<string, unknown>({
    send: (declineReason) =>
      withVersion((ifMatch) =>
        api(at("requests", id, "decline"), { method: "POST", body: { declineReason }, ifMatch }),
      ),
    // A request that he has given back is no longer shown to its engineer, but for his list.
    taken: () => vanishes(activeRequests(false), ({ items }) => items, id),
    refused: (failure, title) => {
      void tellRefusal(failure, "Заявка не отклонена", title);
      // Query keys match by prefix, so this marks each cached query whose key begins with
      // "requests" as stale.
      void queries.invalidateQueries({ queryKey: ["requests"] });
      // Only these two codes leave the form. A failure without a code gives an empty string here
      // and does not.
      if (["STALE_VERSION", "INVALID_TRANSITION"].includes(codeOf(failure))) leave();
    },
    done: () => {
      forgetRequest(queries, id);
      void tell("Заявка отклонена", `Заявка ${number} возвращена диспетчеру`);
      // The card below shows a request that is no longer his.
      goOn(() => toTab("/(tabs)", 2));
    },
  });

  return (
    <FormScreen of={form} body={reasonOf} change={decline} save="Отклонить заявку" back={leave}>
      <Group>
        <Text style={text.mono}>{number}</Text>
        <Text style={text.heading}>{title}</Text>
      </Group>
      <FormField
        of={form}
        name="reason"
        label="Почему не можете выполнить"
        placeholder="Нет нужного инструмента, нужен гидравлик"
        hint={({ reason }) => {
          // Trimmed as in reasonOf, so the countdown ends exactly when the reason becomes
          // acceptable. With a minimum of 10, " нет " counts as 3 and leaves 7.
          const missing = LIMITS.MIN_REASON_LENGTH - reason.trim().length;
          return missing > 0
            ? `Ещё ${missing} символов — причину увидит диспетчер`
            : "Диспетчер получит уведомление";
        }}
        multiline
        numberOfLines={4}
      />
    </FormScreen>
  );
}

function reasonOf(typed: { reason: string }): string | null {
  const reason = typed.reason.trim();
  return reason.length < LIMITS.MIN_REASON_LENGTH ? null : reason;
}
