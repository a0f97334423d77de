/*
 * Shows the lot checks of a request and lets them be completed or followed by a replacement
 * request. Each Check has its own form and change, so a note typed for one leaves the others
 * alone. A PENDING check takes a note and a result; NEEDS_REPLACEMENT then offers to create the
 * request, and once its id is known a link takes that button's place.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { StockLotCheck, StockLotCheckAction } from "@/model/parts/lotCheckBodies";
import { STOCK_LOT_CHECK_LABELS } from "@/model/parts/stockCodes";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { lotChecks } from "./queries";

interface Props {
  /** The request's. */
  id: string;
  /**
   * Needed for completing a check and for creating a replacement alike.
   */
  canUpdate: boolean;
  /**
   * Needed on top of canUpdate, for the replacement only.
   */
  canCreate: boolean;
}

/** Parts that a factory asks the machine's owner to look at. */
export function OwnerLotChecks(props: Props) {
  // The default makes a list that hasn't loaded look empty, so the section appears only once there
  // are checks.
  const { data: checks = [] } = useQuery(lotChecks(props.id));
  if (checks.length === 0) return null;
  return (
    <Section title="Проверки установленных деталей">
      <Entries of={checks}>{(check) => <Check check={check} {...props} />}</Entries>
    </Section>
  );
}

/**
 * Tells from a reloaded check whether a step went through. A completion has to match in status and
 * in the trimmed note, so another result entered meanwhile doesn't pass for this one. For a
 * replacement any id will do, as the step names none.
 */
const isCheckedSo = (
  { status, resultNote, replacementRequestId }: StockLotCheck,
  body: StockLotCheckAction,
) =>
  body.action === "COMPLETE"
    ? status === body.status && resultNote === body.note.trim()
    : replacementRequestId !== null;

function Check({ check, id, canUpdate, canCreate }: Props & { check: StockLotCheck }) {
  const { text, tone } = useTheme();
  const form = useForm({ note: "" });
  // Holds back both results: "OK" needs a note just as a replacement does.
  const isShort = useRule(form, ({ note }) => !!tooShort(note));
  // Requests are refreshed too, as a step here may add one. A refusal is shown by the alert at the
  // end of this component.
  const change = useChange({
    send: (body: StockLotCheckAction) =>
      api<StockLotCheck[]>(at("requests", id, "lot-checks", check.id), { method: "PATCH", body }),
    // The id is compared first, so a neighbouring check with the same result and note doesn't
    // count.
    taken: (body) =>
      becomes(lotChecks(id), (all) => all.some((one) => one.id === check.id && isCheckedSo(one, body))),
    refresh: [["requests"]],
    refused: "here",
  });
  const { part, code, factoryName, instructions, status, resultNote, replacementRequestId } = check;
  // The note is read at the press and sent as typed, which is why isCheckedSo trims it before
  // comparing.
  const complete = (result: "OK" | "NEEDS_REPLACEMENT") =>
    change.run({ action: "COMPLETE", status: result, note: form.get().note });
  // The link to an existing replacement depends on no rights; creating one takes both of them and
  // the status NEEDS_REPLACEMENT.
  return (
    <>
      <Lines
        of={[
          dots(part, `партия ${code}`),
          { text: dots(factoryName, instructions), kind: "secondary" },
          { text: STOCK_LOT_CHECK_LABELS[status], kind: "secondary" },
          resultNote,
        ]}
      />
      {canUpdate && status === "PENDING" && (
        <>
          <FormField of={form} name="note" label="Результат осмотра" maxLength={500} multiline />
          <Missing of={form} names={({ note }) => [tooShort(note, 3, "результат осмотра")]} />
          <PrimaryButton
            secondary
            title="Замена не нужна"
            disabled={isShort}
            busy={change.busy}
            onPress={() => complete("OK")}
          />
          <PrimaryButton
            title="Требуется замена"
            disabled={isShort}
            busy={change.busy}
            onPress={() => complete("NEEDS_REPLACEMENT")}
          />
        </>
      )}
      {replacementRequestId ? (
        <PrimaryButton
          secondary
          title="Заявка на замену"
          onPress={() => router.push(requestPath(replacementRequestId))}
        />
      ) : (
        canUpdate &&
        canCreate &&
        status === "NEEDS_REPLACEMENT" && (
          <PrimaryButton
            title="Создать заявку на замену"
            busy={change.busy}
            onPress={() => change.run({ action: "CREATE_REPLACEMENT" })}
          />
        )
      )}
      {change.error && (
        <Text role="alert" style={[text.secondary, tone.warn]}>
          {change.error.message}
        </Text>
      )}
    </>
  );
}
