/*
 * Loads the proposal for one absence and lets the user adjust it before the hand-over. The user's
 * choices are kept apart from the server's suggestions; on each render both are merged into a
 * plan, and the button sends that plan to `runPlan`. While it runs, its progress stands on the
 * button and the choices are locked. In the end the result is told in words and the screen is
 * left.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { tell } from "@/device/dialogs";
import { ABSENCE_KIND_LABELS } from "@/model/staff/absenceKinds";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useLeave } from "@/ui/useLeave";
import { useOneOpen } from "@/ui/useOneOpen";
import { absencePeriodShort, type ReassignStep, reassignPlan } from "../absenceRules";
import { reassignment } from "./absenceQueries";
import { RequestToReassign } from "./RequestToReassign";
import { type AbsenceReassignment, type Choices, effectiveChoices } from "./reassignRules";
import { runPlan } from "./runPlan";

/** Hands the requests of an engineer who will be away to his colleagues. */
export function ReassignScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const proposal = useQuery(reassignment(id));
  return (
    <Screen loading={proposal}>
      <Loaded of={proposal} failed="Не удалось загрузить. Проверьте связь">
        {(answer) => <Proposal id={id} {...answer} />}
      </Loaded>
    </Screen>
  );
}

/**
 * Mounted once the answer is there, so its hooks can count on an absence and a list of requests.
 */
function Proposal({ id, absence, requests }: AbsenceReassignment & { id: string }) {
  const { text } = useTheme();
  const leave = useLeave();
  const queries = useQueryClient();
  const list = useOneOpen();
  // Holds what the user picked by hand, and nothing else. A missing key leaves the server's
  // suggestion in force, while null means the request stays where it is, so the two must not be
  // mixed up.
  const [made, setMade] = useState<Choices>({});
  const [progress, setProgress] = useState("");
  // Requests that end up with nobody give no step. With three requests, one of them set to null
  // and the others with an engineer, the button shows 2.
  const plan = reassignPlan(requests, effectiveChoices(requests, made));

  // The steps are handed in at the press, and the progress counts against them. A plan worked out
  // anew by a later render changes neither what is sent nor the total shown.
  const reassign = useChange({
    send: (steps: readonly ReassignStep[], { user }) =>
      runPlan(queries, id, steps, user, (step) => setProgress(`Переназначаю ${step} из ${steps.length}`)),
    // Each hand-over is a deed of its own.
    taken: "onPhone",
    // Lists, cards, absences and the day's board: all of them show who has which request.
    refresh: [[]],
    // `runPlan` puts refusals and lost answers into its text instead of rejecting, so this can
    // also tell that nothing was reassigned. The text has to be told here, since the screen is
    // left right after it.
    done: (result) => {
      tell(result);
      leave();
    },
  });

  return (
    <>
      <Text style={text.secondary}>
        {`${absence.fullName} · ${ABSENCE_KIND_LABELS[absence.kind].toLowerCase()} ${absencePeriodShort(absence)}. Предложен лучший по подсказке назначения из тех, кто на месте в день срока.`}
      </Text>
      {requests.map((request) => (
        <RequestToReassign
          key={request.id}
          request={request}
          made={made}
          isOpen={list.isOpen(request.id)}
          disabled={reassign.busy}
          toggle={() => list.toggle(request.id)}
          choose={(engineerId) => {
            // The other requests' choices are copied along. A null is stored under the key too, as
            // it must override the suggestion.
            setMade({ ...made, [request.id]: engineerId });
            list.close();
          }}
        />
      ))}
      {/* Says how far it is, where a spinner would hide it. */}
      <PrimaryButton
        title={reassign.busy ? progress : `Переназначить все · ${plan.length}`}
        disabled={plan.length === 0 || reassign.busy}
        onPress={() => reassign.run(plan)}
      />
      <PrimaryButton secondary title="Позже" disabled={reassign.busy} onPress={leave} />
      <Text style={text.caption}>
        «Позже» — заявки останутся на «Сегодня» в блоке «Инженер отсутствует — переназначьте».
      </Text>
    </>
  );
}
