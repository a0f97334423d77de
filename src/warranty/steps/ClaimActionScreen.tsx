/*
 * Reads the route's parameters, picks the step form that `kind` names and loads the claim it works
 * on. The claim comes from its own query, or from the one for a replacement's return when the
 * parameters describe a unit to ship. Once there is a claim, the chosen step fills the screen;
 * until then a loading, retry or no-claim view stands in.
 */
import { useLocalSearchParams } from "expo-router";
import type { ComponentType } from "react";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { useFresh } from "@/ui/useFresh";
import { useLeave } from "@/ui/useLeave";
import { manufacturerClaim, replacementReturn } from "../queries";
import { AnswerStep } from "./AnswerStep";
import { type StepForm, stepFrom, type UnitParams, unitFrom } from "./claimStep";
import { ReceivedStep } from "./ReceivedStep";
import { ReplyStep } from "./ReplyStep";
import { ShipStep } from "./ShipStep";
import type { StepProps } from "./useClaimStep";
import { WithdrawStep } from "./WithdrawStep";

const STEPS: Record<StepForm, { heading: string; Step: ComponentType<StepProps> }> = {
  answer: { heading: "Ответ производителя", Step: AnswerStep },
  reply: { heading: "Ответ на запрос данных", Step: ReplyStep },
  ship: { heading: "Отправка детали", Step: ShipStep },
  received: { heading: "Деталь получена", Step: ReceivedStep },
  withdraw: { heading: "Отозвать рекламацию", Step: WithdrawStep },
};

type Params = UnitParams & { id: string; kind?: string };

/** Where the filer of a claim writes down its next step. */
export function ClaimActionScreen() {
  const { id, kind, ...unitParams } = useLocalSearchParams<Params>();
  const leave = useLeave();
  // An absent or unknown kind becomes "reply", so the lookup in STEPS can't miss.
  const step = stepFrom(kind);
  const { heading, Step } = STEPS[step];
  const unit = unitFrom(step, unitParams);
  // Both hooks run on each render, since hooks can't be conditional; `enabled` lets one of them
  // fetch at most, and neither without an id.
  const own = useFresh({ ...manufacturerClaim(id), enabled: !!id && !unit });
  const ofUnit = useFresh({ ...replacementReturn(id), enabled: !!id && !!unit });
  const state: Claimed = unit ? ofUnit : own;
  const claim = state.data?.claim;
  // Comes before the loading view, so a refetch that keeps its data doesn't unmount a half-filled
  // form.
  if (claim) return <Step requestId={id} claim={claim} unit={unit} heading={heading} leave={leave} />;
  return (
    <Screen loading={state}>
      <Loaded of={state} missing="Не удалось загрузить рекламацию" retry="Повторить">
        {() => <Lines of={["По заявке нет рекламации для отправки детали"]} />}
      </Loaded>
    </Screen>
  );
}

type Claimed = Omit<ReturnType<typeof useFresh>, "data"> & {
  data: { claim: ManufacturerClaim | null } | undefined;
};
