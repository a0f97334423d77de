/*
 * Sends completed works back with a reason and, where lines are ticked, a remark on each.
 * `ReturnScreen` reads the request named by the route and hands it to `ReturnForm`, so the form
 * starts from a request already read. The typed texts live in the form and the ticked lines with
 * their photos in `ticked`; the two are joined before they are judged or sent. The send then goes
 * one of two ways, depending on whether there are remarks, and in both it carries the version that
 * `withVersion` supplies.
 */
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
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { InPlace } from "@/ui/InPlace";
import { RecordScreen } from "@/ui/RecordScreen";
import { Suggestions } from "@/ui/Suggestions";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useLeave } from "@/ui/useLeave";
import { requestDetail } from "../queries";
import { tellRefusal } from "../steps/refusals";
import { judgedIn } from "./acceptanceCardRules";
import { LineRemarks } from "./LineRemarks";
import { acceptanceReviews } from "./queries";
import {
  remarkPhoto,
  remarksAreReady,
  returnHint,
  type TickedLines,
  type WorksReturn,
  withNotes,
  worksReturn,
} from "./returnRules";

/** Where completed works go back to the one who did them. */
export function ReturnScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const request = useQuery(requestDetail(id));
  return <RecordScreen of={request}>{(record) => <ReturnForm request={record} />}</RecordScreen>;
}

function ReturnForm({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { id, number, title, contractor } = request;
  const leave = useLeave();
  // With the notes, by the keys of their lines.
  const form = useForm<string>({ reason: "" });
  // Holds no notes: those are in the form under the same line keys, and `withNotes` brings the two
  // halves together.
  const [ticked, setTicked] = useState<TickedLines>({});

  // `judgedIn` picks what matters to a return: status, report, hours, parts and whether an
  // addition waits for a decision. An addition that is already agreed on is left out, so it
  // doesn't stand in the way here as it does for an acceptance.
  const withVersion = useFormVersion(requestDetail(id), judgedIn);
  const giveBack = useChange({
    send: ({ returnReason, remarks, files }: WorksReturn, { key }) =>
      withVersion(async (ifMatch): Promise<unknown> => {
        // Without remarks the reason is all there is to send, so a plain JSON body will do.
        if (remarks.length === 0) {
          return api(at("requests", id, "return"), { method: "POST", body: { returnReason }, ifMatch });
        }
        // A form field carries text, hence the JSON string. Each remark points to its photo by
        // `photoIndex`, a position in `files`, so the files must go out in the order in which they
        // came.
        const fields = { returnReason, remarks: JSON.stringify(remarks) };
        return api(at("requests", id, "acceptance-reviews"), {
          form: await formOf(fields, { files: files.map(remarkPhoto) }),
          ifMatch,
          idempotencyKey: key,
        });
      }),
    // Both conditions are needed: the status alone could have been changed by someone else, and
    // the same reason could be left from an earlier return.
    taken: ({ returnReason }) =>
      becomes(
        requestDetail(id),
        (read) => read.status !== "COMPLETED_BY_ENGINEER" && read.returnReason === returnReason,
      ),
    refresh: [["requests"], acceptanceReviews(id).queryKey],
    refused: (failure, title) => void tellRefusal(failure, "Заявка не возвращена", title),
    done: () => {
      // The photos are removed only once the return has gone through; until then another attempt
      // would need them.
      for (const { photo } of Object.values(ticked)) void removeTemporary(photo?.uri);
      void tell("Возвращено", `Заявка ${number} возвращена на доработку`);
      leave();
    },
  });

  return (
    <FormScreen
      of={form}
      body={(typed) => worksReturn(typed, ticked)}
      // The hint of the reason counts its letters.
      lacks={(typed) => [!remarksAreReady(withNotes(ticked, typed)) && "замечание к отмеченной строке"]}
      change={giveBack}
      save={contractor ? "Вернуть исполнителю" : "Вернуть на доработку"}
      back={leave}
    >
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
          hint={({ reason = "" }) => returnHint(reason, request)}
          multiline
          numberOfLines={4}
        />
        <Suggestions
          options={RETURN_REASON_PRESETS}
          onPick={(preset) => form.fill({ reason: appendReturnReason(form.get().reason ?? "", preset) })}
        />
      </Group>
      <InPlace title="Добавить замечания по строкам">
        {() => <LineRemarks requestId={id} notes={form} ticked={ticked} onTick={setTicked} />}
      </InPlace>
    </FormScreen>
  );
}
