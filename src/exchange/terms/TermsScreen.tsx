/*
 * Sends a proposal of new terms or a refusal of one, from a single screen. The route decides
 * which: with a `reject` id it shows `RejectionForm`, otherwise `ProposalForm`. Both follow the
 * same path: typed texts become a body, `useChange` sends it, and on success the user is told and
 * the screen is left. Each also says how its result can be recognised in the request's detail, so
 * the bodies and those checks must be changed together.
 */
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { formatRub } from "@/model/money/roubles";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { missingReason } from "@/model/server/limits";
import { numberError } from "@/model/text/decimals";
import { zoneHint } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import { requestDetail } from "@/requests/queries";
import { DateField } from "@/ui/DateField";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { DealForm, DealFormScreen } from "../deal/DealFormScreen";
import { isSameMoment } from "../typedMoments";
import {
  type ContractChangeInput,
  changesOf,
  contractTerms,
  deadlineError,
  proposalBody,
  proposalTexts,
} from "./termsRules";

/** Where a contractor proposes other terms for a deal, or its customer refuses them. */
export function TermsScreen() {
  // Holds the id of the change to refuse, not a flag.
  const { reject } = useLocalSearchParams<{ reject?: string }>();
  return (
    <DealFormScreen>
      {(request) =>
        reject ? <RejectionForm request={request} changeId={reject} /> : <ProposalForm request={request} />
      }
    </DealFormScreen>
  );
}

const REFUSED = ["Не получилось", "Проверьте связь и повторите"] as const;

function ProposalForm({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { id, source, plannedAt } = request;
  const leave = useLeave();
  // Filled with the present terms. A field left as it was is sent as null, meaning no change, by
  // `proposalBody`.
  const form = useForm(proposalTexts(request));
  const propose = useChange<ContractChangeInput, unknown>({
    // The idempotency key lets a repeated send be recognised as the same proposal instead of a
    // second one.
    send: (body, { key }) =>
      api(at("requests", id, "contract-changes"), { method: "POST", body, idempotencyKey: key }),
    // The id of the new change isn't known here, so it is recognised by its contents. `plannedAt`
    // is the one from the sent body and hides the request's own above. The day is compared with
    // `isSameMoment`, while price and comment must be equal exactly, null included.
    taken: ({ price, plannedAt, comment }) =>
      appears(
        "terms",
        requestDetail(id),
        changesOf,
        (change) =>
          change.price === price && isSameMoment(change.plannedAt, plannedAt) && change.comment === comment,
      ),
    refresh: [["requests"]],
    fields: ["price", "plannedAt", "comment"],
    refused: REFUSED,
    // The message isn't awaited, so leaving the screen doesn't depend on it being closed.
    done: () => {
      void tell("Отправлено заказчику", "До его решения действуют прежние условия");
      leave();
    },
  });
  // `== null` covers a missing source as well as a missing price, while a price of 0 is still
  // shown as a sum.
  const sum = source?.price == null ? "сумма не указана" : formatRub(source.price);
  const term = plannedAt ? ` · срок ${formatDateTime(plannedAt)}` : "";
  return (
    <DealForm
      request={request}
      of={form}
      body={(typed) => proposalBody(typed, request)}
      lacks={({ comment }) => [missingReason(comment) > 0 && "что изменилось"]}
      change={propose}
      save="Отправить заказчику"
    >
      <Text style={text.secondary}>
        {`Сейчас: ${sum}${term}. До решения заказчика действуют прежние условия.`}
      </Text>
      <FormField
        of={form}
        name="price"
        label="Сумма, ₽"
        keyboardType="decimal-pad"
        error={({ price }) => numberError(price)}
      />
      <DateField
        withTime
        of={form}
        name="plannedAt"
        label={`Срок${zoneHint()}`}
        placeholder="04.10.2026 18:00"
        error={(typed) => deadlineError(typed.plannedAt)}
      />
      <FormField
        of={form}
        name="comment"
        label="Что изменилось"
        placeholder="Вскрыли редуктор — износ шестерни, нужна замена и ещё день работ"
        hint={({ comment }) => {
          // The number of symbols still needed. The same count feeds `lacks` above, so the hint
          // and the form agree on when the comment is long enough.
          const missing = missingReason(comment);
          return missing > 0 ? `Ещё ${missing} символов` : "Заказчик увидит это в заявке и в уведомлении";
        }}
        multiline
        numberOfLines={4}
      />
    </DealForm>
  );
}

/**
 * The reason is optional: a blank one is sent as null, not as an empty string.
 */
function RejectionForm({ request, changeId }: { request: RequestDetail; changeId: string }) {
  const { id } = request;
  const leave = useLeave();
  const form = useForm({ comment: "" });
  // Serves just to show the terms being refused. It may be undefined, and the refusal still goes
  // by `changeId`.
  const change = request.contractor?.changes.find((known) => known.id === changeId);
  const reject = useChange<{ comment: string | null }, unknown>({
    send: (body) => api(at("requests", id, "contract-changes", changeId, "reject"), { method: "POST", body }),
    // The stored comment must equal the sent one, which works because the body is trimmed and
    // turned to null before sending. A refusal with another comment isn't taken for this one.
    taken: ({ comment }) =>
      becomes(requestDetail(id), (seen) =>
        changesOf(seen).some(
          (known) =>
            known.id === changeId && known.status === "REJECTED" && known.decisionComment === comment,
        ),
      ),
    refresh: [["requests"]],
    fields: ["comment"],
    refused: REFUSED,
    done: () => {
      void tell("Отклонено", "Действуют прежние условия. Исполнитель получит уведомление");
      leave();
    },
  });
  // No `lacks` is given, as an empty form can be sent.
  return (
    <DealForm
      request={request}
      of={form}
      body={({ comment }) => ({ comment: comment.trim() || null })}
      change={reject}
      save="Отклонить"
    >
      <Lines of={[change && contractTerms(change)]} />
      <FormField
        of={form}
        name="comment"
        label="Причина, необязательно"
        hint="Исполнитель увидит её в уведомлении"
        multiline
        numberOfLines={4}
      />
    </DealForm>
  );
}
