/*
 * Collects a start and an end for the visit and submits them through the change owned by the
 * parent. If the current window is already confirmed, it also asks for a category and a reason of
 * the delay. Users other than engineers get a search for windows inside the same form, which works
 * on the same typed values. Body and missing fields are worked out by windowRules from those
 * values and the latest field work.
 */
import { useState } from "react";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { VISIT_DELAY_CAUSES } from "@/model/fleet/fleetCodes";
import { dateTimeError, zoneHint } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { useTheme } from "@/ui/theme";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import type { FleetFieldWork } from "../queries";
import type { useVisitVersion } from "../useVisitVersion";
import { WindowSearch } from "./WindowSearch";
import {
  endError,
  firstProposal,
  leavesGroup,
  type Proposal,
  proposalBody,
  proposalLacks,
} from "./windowRules";

interface Props {
  /** The request's. */
  id: string;
  work: FleetFieldWork;
  propose: Change<Proposal>;
  /**
   * Comes from the parent, so that the search below and the proposal itself use the same version.
   */
  withVersion: ReturnType<typeof useVisitVersion>;
  close(): void;
}

/** A window for the visit, or another one in place of that agreed on, which needs a reason. */
export function VisitProposalForm({ id, work, propose, withVersion, close }: Props) {
  const { text } = useTheme();
  // The role decides only whether the search is offered. The form's other parts depend on the
  // work.
  const { user } = useSession();
  // What it began with stays: a colleague's newer window would mix with the half that the user has typed.
  const [first] = useState(() => firstProposal(work));
  // The first values are computed once, when the form is mounted, and include the fields that are
  // hidden until the visit is confirmed.
  const form = useForm(first);
  // Unlike the first values, the work used here is the current one. If the visit is confirmed
  // while the form is open, the category and reason fields appear and the typed window stays.
  return (
    <Form
      of={form}
      body={(typed) => proposalBody(typed, work)}
      lacks={(typed) => proposalLacks(typed, work)}
      change={propose}
      save="Отправить предложение"
      cancel={close}
    >
      <DateField
        withTime
        of={form}
        name="startsAt"
        label={`Начало окна${zoneHint()}`}
        error={({ startsAt }) => dateTimeError(startsAt)}
      />
      <DateField withTime of={form} name="endsAt" label={`Конец окна${zoneHint()}`} error={endError} />
      {leavesGroup(work) && (
        <Text style={text.caption}>
          После подтверждения эта заявка получит отдельное окно. Остальные заявки сохранят свои окна.
        </Text>
      )}
      {work.visit?.confirmedAt && (
        <>
          <FormChoice
            of={form}
            name="delayCause"
            label="Категория задержки"
            options={VISIT_DELAY_CAUSES.choices}
          />
          <FormField of={form} name="reason" label="Причина переноса" multiline maxLength={500} />
        </>
      )}
      {user?.role !== "ENGINEER" && (
        <WindowSearch id={id} of={form} work={work} withVersion={withVersion} close={close} />
      )}
    </Form>
  );
}
