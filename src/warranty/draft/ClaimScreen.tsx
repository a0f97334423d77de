/*
 * Lets a service fill in and save its claim to the maker for one repair request. ClaimScreen reads
 * the request's claim and prefill, and only then mounts DraftForm, whose texts and photos start
 * from that state. The typed texts live in the form store, while the ticked photos are kept beside
 * it; draftBody joins the two for saving. After a successful save the user gets a message and
 * leaves the screen.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { numberError } from "@/model/text/decimals";
import type { ClaimDraftInput } from "@/model/warranty/claimBodies";
import { CLAIM_DEMAND_LABELS, CLAIM_DEMANDS } from "@/model/warranty/claimCodes";
import type { ManufacturerClaim, RequestManufacturerClaim } from "@/model/warranty/claimRecords";
import { DateField } from "@/ui/DateField";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import type { FormStore } from "@/ui/formStore";
import { RecordScreen } from "@/ui/RecordScreen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFresh } from "@/ui/useFresh";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { manufacturerClaim } from "../queries";
import { hoursError } from "../steps/replyRules";
import { DraftPhotos } from "./DraftPhotos";
import {
  commissionedError,
  DRAFT_FIELDS,
  draftBody,
  draftPhotos,
  draftTexts,
  hasDraft,
  hasReportedHours,
  makerInKalvor,
  savedText,
} from "./draftRules";

/** Where a service writes its claim to the maker of the machine that it has repaired. */
export function ClaimScreen() {
  // This is the id of the request, not of a claim: a claim may not exist yet, and both reading and
  // saving go by the request.
  const { id } = useLocalSearchParams<{ id: string }>();
  // The draft is saved whole: it starts from what colleagues have left of it.
  const state = useFresh({ ...manufacturerClaim(id), enabled: !!id });
  // The form is rendered from the loaded state alone, so draftTexts has real values for its
  // starting texts.
  return <RecordScreen of={state}>{(read) => <DraftForm requestId={id} state={read} />}</RecordScreen>;
}

function DraftForm({ requestId, state }: { requestId: string; state: RequestManufacturerClaim }) {
  const { text } = useTheme();
  const leave = useLeave();
  const { claim, prefill } = state;
  const form = useForm(draftTexts(state));
  // Null means that the user has not touched the photos, so the selection follows the loaded
  // state. Once he ticks, his list replaces it entirely. An empty list counts as a choice too,
  // because ?? falls back only on null or undefined.
  const [ticked, setTicked] = useState<readonly string[] | null>(null);
  const photoIds = ticked ?? draftPhotos(state);
  // This only decides whether the amount field is shown. Nothing here empties demandAmount when
  // another demand is picked, so draftBody still receives the typed text along with the demand.
  const wantsMoney = useRule(form, ({ demand }) => demand === "COMPENSATION");
  // Engine hours that come from the engineer's report are shown with a hint and cannot be edited
  // here.
  const isReported = hasReportedHours(state);
  const save = useChange<ClaimDraftInput, ManufacturerClaim>({
    send: (body, { key }) =>
      api(at("requests", requestId, "manufacturer-claim"), { method: "POST", body, idempotencyKey: key }),
    // Returns the claim itself and not a mere yes, because done builds its message from a saved
    // claim. With no claim yet, or one that does not hold this draft, the result is undefined.
    taken: (body) =>
      taken(manufacturerClaim(requestId), ({ claim: now }) => (now && hasDraft(now, body) ? now : undefined)),
    refresh: [["requests"], ["manufacturer-claims"]],
    fields: [...DRAFT_FIELDS, "photoIds"],
    refused: ["Не сохранено", "Повторите"],
    // The message is not awaited, so the screen is left at once while the dialog may still be
    // showing.
    done: (saved) => {
      void tell(...savedText(saved));
      leave();
    },
  });
  // The photos are passed to draftBody separately because they are not a form field. For the same
  // reason "photoIds" is added to the field names of the change by hand.
  return (
    <FormScreen
      of={form}
      body={(typed) => draftBody(typed, prefill, photoIds)}
      change={save}
      save="Сохранить"
      back={leave}
    >
      {claim && <Text style={text.mono}>{claim.number}</Text>}
      <MakerFields of={form} prefill={prefill} />
      <FormField of={form} name="ownerName" label="Владелец техники" />
      <FormField of={form} name="equipmentSerial" label="Серийный номер машины" autoCapitalize="characters" />
      <DateField
        of={form}
        name="commissionedAt"
        label="Ввод в эксплуатацию"
        placeholder="15.03.2025"
        error={commissionedError}
      />
      <FormField
        of={form}
        name="failedPartNumber"
        label="Номер детали"
        placeholder="Каталожный"
        autoCapitalize="characters"
      />
      <FormField of={form} name="failedPartBatch" label="Партия детали" autoCapitalize="characters" />
      <FormField
        of={form}
        name="engineHours"
        label="Моточасы при отказе"
        keyboardType="number-pad"
        readOnly={isReported}
        hint={isReported ? "Из отчёта инженера" : undefined}
        error={hoursError}
      />
      <FormField of={form} name="description" label="Описание отказа" multiline numberOfLines={6} />
      <FormChoice of={form} name="demand" label="Требование" options={DEMANDS} />
      {wantsMoney && (
        <FormField
          of={form}
          name="demandAmount"
          label="Сумма возмещения, ₽"
          keyboardType="decimal-pad"
          error={({ demandAmount }) => numberError(demandAmount)}
        />
      )}
      <DraftPhotos offered={prefill.photos} chosen={photoIds} onChange={setTicked} />
    </FormScreen>
  );
}

/**
 * Declared below the component that uses it, which works because DraftForm reads it only when
 * rendering, after the module has been evaluated. It must stay at module level for that.
 */
const DEMANDS = CLAIM_DEMANDS.map((value) => ({ value, label: CLAIM_DEMAND_LABELS[value] }));

interface MakerProps {
  /**
   * Only the two maker fields are asked of the store, so this part cannot touch the rest of the
   * draft.
   */
  of: FormStore<"manufacturerName" | "manufacturerEmail">;
  prefill: RequestManufacturerClaim["prefill"];
}

/** Whom the claim is for: a maker on the platform needs no letter. */
function MakerFields({ of: form, prefill }: MakerProps) {
  const { text, tone } = useTheme();
  const { brand } = prefill;
  // If the maker is found on the platform, a notice replaces both inputs, and the user can enter
  // neither a name nor an address. Otherwise both fields appear, with the brand in the label as a
  // guide to whom to name.
  const maker = makerInKalvor(prefill);
  if (maker) {
    return (
      <Text style={[text.secondary, tone.safe]}>
        {`Производитель ${brand} — ${maker.name} — работает в КАЛВОР: рекламация уйдёт ему сразу, письмо не нужно.`}
      </Text>
    );
  }
  return (
    <>
      <FormField
        of={form}
        name="manufacturerName"
        label={`Производитель (${brand})`}
        placeholder="АО «Завод»"
      />
      <FormField
        of={form}
        name="manufacturerEmail"
        label="E-mail отдела рекламаций"
        placeholder="claims@example.com"
        keyboardType="email-address"
        autoCapitalize="none"
      />
    </>
  );
}
