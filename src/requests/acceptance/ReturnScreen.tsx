import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { removeTemporary } from "@/media/removeTemporary";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { appendReturnReason, RETURN_REASON_PRESETS } from "@/model/requests/requestPhotos";
import { missingReason } from "@/model/server/limits";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { InPlace } from "@/ui/InPlace";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Suggestions } from "@/ui/Suggestions";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { requestDetail } from "../queries";
import { tellRefusal } from "../steps/refusals";
import { judgedIn } from "./acceptanceCardRules";
import { LineRemarks } from "./LineRemarks";
import { acceptanceReviews } from "./queries";
import {
  prepareAcceptanceReview,
  remarkPhoto,
  remarksAreReady,
  returnHint,
  type TickedLines,
  withNotes,
} from "./returnRules";

/** Where completed works go back to the one who did them. */
export function ReturnScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { data: request } = useQuery(requestDetail(id));
  return <Screen loading={{ isLoading: !request }}>{request && <ReturnForm request={request} />}</Screen>;
}

function ReturnForm({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { id, number, title, contractor } = request;
  const leave = useLeave();
  const form = useForm({ reason: "" });
  const notes = useForm<string>({});
  const [ticked, setTicked] = useState<TickedLines>({});
  const typedReturn = () => ({
    returnReason: form.get().reason.trim(),
    ...prepareAcceptanceReview(withNotes(ticked, notes.get())),
  });
  const hasReason = useRule(form, ({ reason }) => missingReason(reason) <= 0);
  const hasNotes = useRule(notes, (typed) => remarksAreReady(withNotes(ticked, typed)));

  const withVersion = useFormVersion(requestDetail(id), judgedIn);
  const giveBack = useChange({
    send: ({ returnReason, remarks, files }: ReturnType<typeof typedReturn>, { key }) =>
      withVersion(async (ifMatch): Promise<unknown> => {
        if (remarks.length === 0) {
          return api(at("requests", id, "return"), { method: "POST", body: { returnReason }, ifMatch });
        }
        const fields = { returnReason, remarks: JSON.stringify(remarks) };
        return api(at("requests", id, "acceptance-reviews"), {
          form: await formOf(fields, { files: files.map(remarkPhoto) }),
          ifMatch,
          idempotencyKey: key,
        });
      }),
    taken: ({ returnReason }) =>
      becomes(
        requestDetail(id),
        (read) => read.status !== "COMPLETED_BY_ENGINEER" && read.returnReason === returnReason,
      ),
    refresh: [["requests"], acceptanceReviews(id).queryKey],
    refused: (failure) => void tellRefusal(failure, "Заявка не возвращена"),
    done: () => {
      for (const { photo } of Object.values(ticked)) void removeTemporary(photo?.uri);
      void tell("Возвращено", `Заявка ${number} возвращена на доработку`);
      leave();
    },
  });

  return (
    <>
      <Group>
        <Text style={text.mono}>{number}</Text>
        <Text style={text.heading}>{title}</Text>
      </Group>
      <Group gap="sm">
        <FormField
          of={form}
          name="reason"
          label="Что не так с работами"
          placeholder="Течь осталась на штоке, нужна повторная проверка"
          hint={({ reason }) => returnHint(reason, request)}
          multiline
          numberOfLines={4}
        />
        <Suggestions
          options={RETURN_REASON_PRESETS}
          onPick={(preset) => form.fill({ reason: appendReturnReason(form.get().reason, preset) })}
        />
      </Group>
      <InPlace title="Добавить замечания по строкам">
        {() => <LineRemarks requestId={id} notes={notes} ticked={ticked} onTick={setTicked} />}
      </InPlace>
      <PrimaryButton
        title={contractor ? "Вернуть исполнителю" : "Вернуть на доработку"}
        busy={giveBack.busy}
        disabled={!hasReason || !hasNotes}
        onPress={() => giveBack.run(typedReturn())}
      />
      <PrimaryButton secondary title="Назад" onPress={leave} />
    </>
  );
}
