/*
 * Shows how far a request's journey has come and, where the work permits it, offers the next step.
 * Without a journey that step is a departure button; with one it is a form for reporting a delay.
 * Both steps send a JourneyInput by PUT to the same journey path through useJourneyStep, which
 * also holds the test that tells from the request's field work whether the step is already
 * recorded.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { JourneyInput } from "@/model/fleet/fieldVisits";
import { dateTimeError, formatDateTimeInput, zoneHint } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { delayBody, delayLacks, holdsDelay, journeyLines } from "./fieldWorkRules";
import { type FleetFieldWork, fieldWorkPath, fleetFieldWork, type Journey } from "./queries";

interface Props {
  /** The request's. */
  id: string;
  work: FleetFieldWork;
}

/** The engineer's road to the site: when he left, when he will come, and what holds him up. */
export function JourneyForm({ id, work: { journey, canUpdateJourney } }: Props) {
  return (
    <Section title="Дорога на объект">
      {journey && <Lines of={journeyLines(journey)} />}
      {canUpdateJourney &&
        (journey ? (
          <InPlace title="Сообщить о задержке">
            {(close) => <DelayForm id={id} journey={journey} close={close} />}
          </InPlace>
        ) : (
          <Departure id={id} />
        ))}
    </Section>
  );
}

/**
 * The delay form passes done to close itself. The departure passes none, as its button gives way
 * to the delay form once there is a journey.
 */
const useJourneyStep = (id: string, done?: () => void) => {
  return useChange({
    send: (body: JourneyInput) => api(fieldWorkPath(id) + at("journey"), { method: "PUT", body }),
    // Any journey proves a departure. A delay is reported on a journey that exists already, so
    // there both the new time and the reason have to match.
    taken: (body) =>
      becomes(fleetFieldWork(id), (work) =>
        body.action === "DEPART" ? work.journey !== null : holdsDelay(work, body),
      ),
    refused: "here",
    done,
  });
};

function Departure({ id }: { id: string }) {
  const depart = useJourneyStep(id);
  return (
    <>
      <PrimaryButton title="Выехал" busy={depart.busy} onPress={() => depart.run({ action: "DEPART" })} />
      <Failure of={[depart]} />
    </>
  );
}

interface DelayProps {
  id: string;
  journey: Journey;
  close(): void;
}

function DelayForm({ id, journey, close }: DelayProps) {
  // The time starts from the arrival expected so far and the reason starts empty, so delayBody
  // gives null until a reason is typed.
  const form = useForm({ expected: formatDateTimeInput(journey.expectedAt), reason: "" });
  const report = useJourneyStep(id, close);
  return (
    <Form
      of={form}
      body={delayBody}
      lacks={delayLacks}
      change={report}
      save="Сообщить диспетчеру"
      cancel={close}
    >
      <DateField
        withTime
        of={form}
        name="expected"
        label={`Новое время прибытия${zoneHint()}`}
        error={({ expected }) => dateTimeError(expected)}
      />
      <FormField of={form} name="reason" label="Причина задержки" multiline maxLength={300} />
    </Form>
  );
}
