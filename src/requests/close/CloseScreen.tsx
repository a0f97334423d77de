import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useEffect, useEffectEvent, useState } from "react";
import { Text } from "react-native";
import { clientDetail } from "@/company/catalogQueries";
import { companySettings } from "@/company/queries";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import { onceMore } from "@/core/onceMore";
import { putAnswer } from "@/core/putAnswer";
import { becomes } from "@/core/taken";
import { ask, tell } from "@/device/dialogs";
import type { Question } from "@/device/dialogType";
import { ActReconciliation } from "@/exchange/ActReconciliation";
import { downloadAct } from "@/media/documents";
import type { CompanySettings } from "@/model/company/companyBodies";
import { effectiveLaborRate, effectiveVatRate } from "@/model/money/money";
import type { RequestDetail, RequestPart } from "@/model/requests/requestDetail";
import type { PricingPayload } from "@/model/requests/reviewBodies";
import { refusalOf } from "@/ui/changeRules";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useFresh } from "@/ui/useFresh";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { AcceptanceReviewHistory } from "../acceptance/AcceptanceReviewHistory";
import { useAcceptanceReviews } from "../acceptance/queries";
import { pendingVisitRemarks } from "../acceptance/reviewRules";
import { agreedAdditions } from "../additions/agreedAdditions";
import { requestDetail } from "../queries";
import { codeOf } from "../steps/refusals";
import { ActParts } from "./ActParts";
import { actFigures, assertAgreed, closeQuestion, WAITS_FOR_ADDITION, waitsForAddition } from "./actFigures";
import { CloseTotals } from "./CloseTotals";
import {
  afterSaving,
  type CloseState,
  type CloseTexts,
  changedParts,
  closeForms,
  firstTexts,
  hasPrices,
  hoursError,
  type LotChoices,
  missingInAct,
  type PartEdits,
  reportError,
  withLots,
} from "./closeForm";
import { buildPricingPayload } from "./closeRules";
import { type ClientQuery, LaborRate } from "./LaborRate";
import { onceOnly } from "./onceOnly";

/** The last step of a request: prices on the act, and the act itself. */
export function CloseScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  // Whoever works alone comes here right after his report: the copy on the phone has no parts of it yet.
  const request = useFresh(requestDetail(id));
  const company = useQuery(companySettings());
  const clientId = request.data?.client?.id;
  const client = useQuery({ ...clientDetail(clientId ?? ""), enabled: !!clientId });
  // Without the client's rate the company's own stands there. Another try later must not take the form away.
  const isReady = !clientId || client.data || client.errorUpdateCount > 0;
  if (request.data && company.data && isReady) {
    return <CloseForm request={request.data} company={company.data} client={clientId ? client : null} />;
  }
  const states = {
    wait: <Spinner />,
    missing: "Не удалось загрузить. Проверьте связь",
    retry: "Повторить",
  };
  return (
    <Screen>
      <Loaded of={request} {...states}>
        {() => (
          <Loaded of={company} {...states}>
            {() => <Spinner />}
          </Loaded>
        )}
      </Loaded>
    </Screen>
  );
}

interface Props {
  request: RequestDetail;
  company: CompanySettings;
  /** Whose rate counts before the company's. */
  client: ClientQuery | null;
}

function CloseForm({ request: latest, company, client: clientQuery }: Props) {
  const { text } = useTheme();
  // Prices without an answer may be in the request already: made from that, the next try would add its new lines again.
  const [sent, setSent] = useState<Sent | null>(null);
  // What the customer has agreed to since is on the screen, and belongs into the sum.
  const { source, additions } = latest;
  const request = sent ? { ...sent.request, source, additions } : latest;
  const { id, number, title, client, parts, engineerHours } = request;
  const { updatedAt, availableTransitions, status } = latest;
  const vatRate = effectiveVatRate(company.legalForm, request.vatRate, company.vatRate);
  // They stay those of the opening: what others change in the act since must be seen before it is closed.
  const [opened] = useState({ request, companyRate: company.laborRate });
  const ownRate = opened.request.laborRate;
  // A client's rate that comes late fills its field, unless somebody has typed there.
  const laborRate = effectiveLaborRate(ownRate, clientQuery?.data?.laborRate, opened.companyRate);
  const form = useForm<string>(firstTexts(opened.request, laborRate));
  const [edits, setEdits] = useState<PartEdits>({ removed: [], added: [] });
  const [lots, setLots] = useState<LotChoices>({});
  const partsChanged = useRule(form, (texts) => changedParts(texts, parts));
  // Prices sent twice would put the new lines into the act twice.
  const [sendOnce, setSendOnce] = useState(onceOnly);
  const goOnFrom = (saved: RequestDetail, from: CloseState) => {
    const texts = form.get();
    setSendOnce(onceOnly);
    setSent({ request: saved });
    setEdits((now) => afterSaving({ texts, edits: now }, from, saved.parts).edits);
    form.fill(afterSaving({ texts, edits: from.edits }, from, saved.parts).texts);
  };
  const close = useClose(id, {
    sendOnce,
    seen: latest,
    question: () => closeQuestion(request, typed(form.get()), vatRate),
    partsChanged: (read) => (read === parts ? partsChanged : changedParts(form.get(), read)),
    leaves: (body) => [
      body.laborRate,
      body.engineerHours ?? engineerHours,
      body.engineerReport ?? request.engineerReport,
      "",
    ],
    onSent: (body) => {
      const state = { texts: form.get(), edits };
      setSent((open) => (open?.body ? open : { request, body, state }));
      return state;
    },
    onRefused: (body) => setSent((open) => (open?.body === body ? null : open)),
    onSaved: goOnFrom,
  });
  const takeNote = useEffectEvent((read: RequestDetail) => {
    if (sent && !sent.body) setSent(null);
    else if (sent && hasPrices(read, sent.body, sent.request.parts)) goOnFrom(read, sent.state);
  });
  useEffect(() => takeNote(latest), [latest]);

  const reviews = useAcceptanceReviews(id, true).data;
  const isReviewed = !!reviews && pendingVisitRemarks(reviews).length === 0;
  const awaitsAddition = waitsForAddition(latest);
  const mayClose = availableTransitions.includes("CLOSE");

  const typed = (texts: CloseTexts) => closeForms(texts, parts, edits);
  const missing = (texts: CloseTexts) => missingInAct(texts, request, edits);
  const pricing = (texts: CloseTexts): PricingPayload | null => {
    if (missing(texts).length > 0 || !isReviewed || awaitsAddition || !mayClose) return null;
    const forms = typed(texts);
    const body = buildPricingPayload(parts, forms.prices, vatRate, forms.work, request);
    return withLots(body, parts, lots);
  };

  return (
    <FormScreen
      of={form}
      body={pricing}
      lacks={(texts) => [
        ...missing(texts),
        !isReviewed && "проверка замечаний",
        awaitsAddition && "решение по дополнению",
      ]}
      change={close}
      save="Закрыть и сформировать акт"
    >
      <Group>
        <Text style={text.mono}>{number}</Text>
        <Text style={text.heading}>{title}</Text>
        {client && <Text style={text.secondary}>{client.name}</Text>}
      </Group>
      <Lines
        of={[
          awaitsAddition && { text: WAITS_FOR_ADDITION, tone: "warn" },
          !mayClose && status !== "CLOSED" && { text: "Закрытие доступно после сдачи работ", tone: "warn" },
        ]}
      />
      <ActReconciliation request={latest} />
      <FormField
        of={form}
        name="report"
        label="Отчёт для акта — как увидит заказчик"
        error={(texts) => reportError(texts.report)}
        multiline
        numberOfLines={5}
      />
      <Lines of={agreedAdditions(latest)} />
      <ActParts form={form} parts={parts} edits={edits} onEdit={setEdits} lots={lots} onLots={setLots} />
      <FormField
        of={form}
        name="hours"
        label="Нормо-часы"
        keyboardType="decimal-pad"
        error={(texts) => hoursError(texts.hours, engineerHours)}
      />
      <LaborRate form={form} first={laborRate} client={ownRate === null ? clientQuery : null} />
      <CloseTotals
        form={form}
        figures={(texts) => actFigures(request, typed(texts), vatRate)}
        selfEmployed={company.legalForm === "SELF_EMPLOYED"}
      />
      {!isReviewed && (
        <AcceptanceReviewHistory
          id={id}
          enabled
          version={updatedAt}
          canReturn={availableTransitions.includes("RETURN")}
          signing
        />
      )}
    </FormScreen>
  );
}

/** What the form is made from, and the prices that went out of it while nobody knows whether the server has them. */
type Sent = { request: RequestDetail } & (
  | { body: PricingPayload; state: CloseState }
  | { body?: undefined; state?: undefined }
);

interface Closing {
  sendOnce: ReturnType<typeof onceOnly>;
  /** The request on the screen at the press. */
  seen: RequestDetail;
  question(): Question;
  /** Tells of changes that others have made to the parts. */
  partsChanged(parts: RequestPart[]): string;
  /** What `useFormVersion` reads once the server has these prices. */
  leaves(body: PricingPayload): unknown;
  /** The prices go out. Gives the form as it is. */
  onSent(body: PricingPayload): CloseState;
  onRefused(body: PricingPayload): void;
  /** The server has the prices, and has not closed the request, or not said so. */
  onSaved(saved: RequestDetail, from: CloseState): void;
}

/** Saves the prices, then closes. */
function useClose(
  id: string,
  { sendOnce, seen, question, partsChanged, leaves, onSent, onRefused, onSaved }: Closing,
) {
  const queries = useQueryClient();
  const leave = useLeave();
  const withVersion = useFormVersion(requestDetail(id), (read) => {
    const { updatedAt: version, laborRate, engineerHours, engineerReport, parts } = read;
    return { version, sent: [laborRate, engineerHours, engineerReport, partsChanged(parts)] };
  });

  return useChange({
    ask: question,
    send: async (body: PricingPayload, { key, user }) => {
      const from = onSent(body);
      const pricing = { method: "PATCH", body, idempotencyKey: key, user };
      const priced = await withVersion(
        (latest) =>
          sendOnce(latest, (version) =>
            onceMore(() =>
              api<RequestDetail>(at("requests", id, "pricing"), { ...pricing, ifMatch: version }),
            ),
          ),
        leaves(body),
      ).catch((failure) => {
        if (!isTemporaryError(failure)) onRefused(body);
        throw failure;
      });
      const ifMatch = priced.updatedAt;
      try {
        assertAgreed(priced, seen);
        return await api<RequestDetail>(at("requests", id, "close"), { method: "POST", ifMatch, user });
      } catch (failure) {
        putAnswer(queries, requestDetail(id).queryKey, priced);
        onSaved(priced, from);
        throw failure;
      }
    },
    taken: () => becomes(requestDetail(id), ({ status }) => status === "CLOSED"),
    refresh: [["requests"]],
    refused: (failure, title) => {
      const isOutdated = codeOf(failure) === "STALE_VERSION";
      const { message } = refusalOf(failure, [], "Заявка не закрыта");
      void tell(title, isOutdated ? "Заявка изменилась — откройте её заново" : `${message}`);
    },
    done: async ({ act, client }) => {
      const sends = await tellClosed(act?.number, !!client);
      leave();
      if (act && sends) await downloadAct(id, act.number);
    },
  });
}

/** Gives whether the user wants to send the act on. */
async function tellClosed(actNumber: string | undefined, hasClient: boolean): Promise<boolean> {
  const title = "Заявка закрыта";
  if (!actNumber) {
    await tell(title, "Акт сформирован", "Готово");
    return false;
  }
  return ask({
    title,
    text: `Акт ${actNumber} сформирован`,
    yes: hasClient ? "Отправить акт клиенту" : "Отправить акт",
    no: "Готово",
  });
}
