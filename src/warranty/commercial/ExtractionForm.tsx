/*
 * Makes a claim draft from the engineer's mark and sends it to the maker. Texts live in the form
 * and ticks in component state; extraction joins them into a draft, or gives null while they can't
 * make one. A single change runs both steps: a draft is posted with the versions that the form has
 * seen, while "SEND" posts no body and so sends the claim as it was last saved. That is why
 * sending waits until nothing typed or ticked differs from the saved draft.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, holds } from "@/core/taken";
import { FAILURE_CAUSE_LABELS, FAILURE_CAUSES } from "@/model/requests/failures";
import { formatDate } from "@/model/time/dates";
import { CLAIM_LIMITS } from "@/model/warranty/claimCodes";
import { commercialWarrantyInputSchema } from "@/model/warranty/commercialBodies";
import type { CommercialWarrantyData } from "@/model/warranty/commercialRecords";
import {
  COMMERCIAL_ACT_LABELS,
  COMMERCIAL_WARRANTY_MATCH_LABELS,
  COMMERCIAL_WARRANTY_MAX_ROWS,
} from "@/model/warranty/commercialWarranty";
import { Check } from "@/ui/Check";
import { ErrorText } from "@/ui/ErrorText";
import { Failure } from "@/ui/Failure";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRule } from "@/ui/useRule";
import { ClaimRecipientPreview } from "../claim/ClaimRecipientPreview";
import { hoursError } from "../steps/replyRules";
import { checkedBody } from "./checkedBody";
import {
  type Extraction,
  extraction,
  firstTexts,
  firstTicks,
  hasExtraction,
  isTouched,
  isUnsaved,
  leftBy,
  seenByForm,
  versionsIn,
} from "./extractionRules";
import { PhotoChecks } from "./PhotoChecks";
import { commercialWarranty, touchedByCommercialClaim } from "./queries";
import { type Own, shownTicks, type Ticks, toggled } from "./ticks";

interface Props {
  id: string;
  data: CommercialWarrantyData;
}

/** Where a dispatcher makes a claim to the maker of what the engineer has marked, and sends it. */
export function ExtractionForm({ id, data }: Props) {
  const { text } = useTheme();
  const { rows, photos, issue, maker, claim, claimVersion } = data;
  // The draft of the claim comes first here; without one, the texts start from the engineer's
  // mark.
  const form = useForm(firstTexts(data));
  // Null until the user ticks something; the saved choice is shown up to then.
  const [own, setOwn] = useState<Own<Ticks> | null>(null);
  const [limit, setLimit] = useState<number | null>(null);
  const photoIds = photos.map((photo) => photo.id);
  // Own ticks win over the saved ones until the record that they made arrives. Saved over version
  // "1", they carry replaces "1" and still show while claimVersion is "1"; at "2" the saved ticks
  // take over. Own ticks of rows or photos that have left the request drop out.
  const ticks = shownTicks(own, firstTicks(data), claimVersion, { rows, photos: photoIds });
  // Only adding can hit the limit: with max at 3 and three ticked, a fourth changes nothing and
  // puts 3 into the message, while unticking one works and clears it. The new choice builds on the
  // ticks shown, so the first tap carries the saved ones along.
  const tick = (list: keyof Ticks, one: string, max: number) => {
    const isFull = ticks[list].length >= max && !ticks[list].includes(one);
    setLimit(isFull ? max : null);
    if (!isFull) setOwn({ ...ticks, [list]: toggled(ticks[list], one) });
  };

  const isReady = useRule(form, (typed) => extraction(typed, ticks) !== null);
  // False without a claim, where there is nothing to compare with and no send button either.
  const isChanged = useRule(form, (typed) => !!claim && isUnsaved(claim, typed, ticks));
  const isTyped = useRule(form, (typed) => isTouched(typed, ticks, data));
  // withVersion supplies the version for the body. leftBy gives the form's view of the data as
  // this draft will leave it, so after a lost answer the form knows its own draft instead of
  // taking it for someone else's change.
  const withVersion = useFormVersion(commercialWarranty(id), seenByForm, isTyped);
  const step = useChange<Extraction | "SEND">({
    send: (draft, { key }) =>
      draft === "SEND"
        ? api(at("manufacturer-claims", claim?.id ?? "", "sent"), { method: "POST" })
        : withVersion(
            (version) => {
              // A broken rule throws here, before the request, so nothing is posted.
              const body = checkedBody(commercialWarrantyInputSchema, { ...versionsIn(version), ...draft });
              const path = at("requests", id, "commercial-warranty");
              return api(path, { method: "POST", body, idempotencyKey: key });
            },
            leftBy(draft, data),
          ),
    // Each step has its own proof in the data: sending needs a sentAt, a draft needs a claim that
    // holds the same extraction.
    taken: (draft) =>
      draft === "SEND"
        ? becomes(commercialWarranty(id), (now) => !!now.claim?.sentAt)
        : holds(commercialWarranty(id), (now) => !!now.claim && hasExtraction(now.claim, draft)),
    refresh: touchedByCommercialClaim(id),
    refused: "here",
    // What is ticked while the draft is on its way isn't in it.
    done: (_, draft) =>
      draft !== "SEND" && setOwn((now) => (now === own ? now && { ...now, replaces: claimVersion } : now)),
  });
  // Both buttons share step.busy, so this tells which of them shows the progress. The other is
  // only disabled.
  const [isSending, setSending] = useState(false);
  // The limit message stands in the place of Failure, so it has to go before a step starts, or a
  // refusal would stay hidden behind it. A null draft starts nothing.
  const run = (draft: Extraction | "SEND" | null) => {
    if (!draft) return;
    setLimit(null);
    setSending(draft === "SEND");
    step.run(draft);
  };

  return (
    <Section title="Гарантийная часть коммерческой заявки">
      <Facts data={data} />
      <Text style={text.label}>Выполненные работы и запчасти</Text>
      <Group gap="sm">
        {rows.map((row) => (
          <Check
            key={row.id}
            label={`${row.title} · ${COMMERCIAL_ACT_LABELS[row.act]}`}
            checked={ticks.rowIds.includes(row.id)}
            onPress={() => tick("rowIds", row.id, COMMERCIAL_WARRANTY_MAX_ROWS)}
          />
        ))}
      </Group>
      {rows.length === 0 && <Text style={text.secondary}>В заявке нет выполненных строк.</Text>}
      <Text style={text.label}>Фото для завода</Text>
      <PhotoChecks
        photos={photoIds.map((photoId) => ({ key: photoId, photoId }))}
        chosen={ticks.photos}
        toggle={(photoId) => tick("photos", photoId, CLAIM_LIMITS.MAX_PHOTOS)}
      />
      {photos.length === 0 && <Text style={text.secondary}>Добавьте фото в исходную заявку.</Text>}
      <FormField
        of={form}
        name="description"
        label="Обнаруженный дефект и гарантийные работы"
        multiline
        numberOfLines={4}
        maxLength={CLAIM_LIMITS.DESCRIPTION_MAX}
      />
      <FormField of={form} name="failedUnit" label="Отказавший узел" maxLength={200} />
      <FormChoice of={form} name="failureCause" label="Причина" options={CAUSES} />
      <FormField
        of={form}
        name="engineHours"
        label="Моточасы при отказе"
        keyboardType="number-pad"
        error={hoursError}
      />
      {limit === null ? <Failure of={[step]} /> : <ErrorText text={`Можно выбрать до ${limit} позиций.`} />}
      <Lines of={(claim?.issues ?? []).map((missing) => ({ text: missing, tone: "warn" }))} />
      <Missing
        of={form}
        names={() => [ticks.rowIds.length === 0 && "работы", ticks.photos.length === 0 && "фото"]}
      />
      {/* Said at the top too: by now that is out of sight. */}
      <Lines
        of={[issue && { text: COMMERCIAL_WARRANTY_MATCH_LABELS[issue], kind: "secondary", tone: "warn" }]}
      />
      <PrimaryButton
        title="Сохранить черновик рекламации"
        busy={step.busy && !isSending}
        disabled={!!issue || !maker || !isReady || step.busy}
        onPress={() => run(extraction(form.get(), ticks))}
      />
      {claim && (
        <>
          <Lines
            of={[isChanged && { text: "Сначала сохраните черновик", kind: "secondary", tone: "warn" }]}
          />
          <ClaimRecipientPreview id={claim.id} disabled={isChanged} />
          <PrimaryButton
            secondary
            title="Отправить производителю"
            busy={step.busy && isSending}
            disabled={!!issue || isChanged || claim.issues.length > 0 || step.busy}
            onPress={() => run("SEND")}
          />
        </>
      )}
    </Section>
  );
}

/**
 * Stands below its use, which works because the form renders only after the module has loaded. Out
 * here the options stay the same array across renders.
 */
const CAUSES = FAILURE_CAUSES.map((value) => ({ value, label: FAILURE_CAUSE_LABELS[value] }));

/** Who has marked the works, who gets the claim, and what it asks for. */
function Facts({ data: { mark, issue, maker, actNumber } }: Pick<Props, "data">) {
  // An issue takes the line of the recipient, even when a maker is known. With act "А-7" the last
  // line opens with "Коммерческий акт А-7. "; without a number it is just the sentence on the
  // claim.
  return (
    <Lines
      of={[
        mark && { text: `Отметка инженера · ${mark.by}, ${formatDate(mark.at)}`, kind: "caption" },
        issue ? COMMERCIAL_WARRANTY_MATCH_LABELS[issue] : `Получатель · ${maker?.name ?? "—"}`,
        {
          text: `${actNumber ? `Коммерческий акт ${actNumber}. ` : ""}Рекламация на рассмотрение без денежного требования.`,
          tone: "warn",
        },
      ]}
    />
  );
}
