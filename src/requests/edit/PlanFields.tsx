/*
 * Draws the type, priority, planned time and duration of a request, with warnings that follow the
 * typing. Fields write texts into the form's store, and the rules below read them back as codes, a
 * date and a number. The warnings get those parsed values, so they can react before anything is
 * saved.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { useSession } from "@/core/session";
import { equipmentOptions } from "@/equipment/queries";
import { FleetCalendarWarning } from "@/fleet/FleetCalendarWarning";
import { PRIORITY_LABELS, type Priority, type RequestType } from "@/model/requests/requestCodes";
import { codes } from "@/model/text/codes";
import { readNumber } from "@/model/text/decimals";
import { parseDateTimeInput, zoneHint } from "@/model/time/dateInput";
import { DEFAULT_PLANNED_HOURS } from "@/staff/dayLoad";
import { SoloDayWarning } from "@/staff/SoloDayWarning";
import { DateField } from "@/ui/DateField";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { RequestTypeField } from "../RequestTypeField";
import type { EditField } from "./editField";
import { dateError, hoursError, isHandedIn } from "./editRules";

/**
 * Short names for the row of choices; the caption under it shows the label from PRIORITY_LABELS
 * for the chosen one.
 */
const PRIORITIES = codes({ LOW: "Низкий", NORMAL: "Обычный", HIGH: "Высокий", CRITICAL: "Критич." });

/** What kind of work it is, how soon, when and for how long. */
export function PlanFields({ form, request, clientId }: EditField) {
  const { text } = useTheme();
  const { user } = useSession();
  // The same options as in MachineField, so both share one cache entry and one request. Here the
  // list serves only to find the chosen machine's warranty date, which is undefined when the
  // machine isn't among the loaded items.
  const machines = useQuery({ ...equipmentOptions(clientId), enabled: !isHandedIn(request) });
  // The store holds plain strings, hence the casts. The text starts as the request's own code and
  // is replaced only by what the type field reports or by WARRANTY.
  const type = useRule(form, (typed) => typed.type) as RequestType;
  const priority = useRule(form, (typed) => typed.priority) as Priority;
  const equipmentId = useRule(form, (typed) => typed.equipmentId);
  // An empty or malformed text gives no date here; dateError tells the two apart and complains
  // only about the second.
  const plannedAt = useRule(form, (typed) => parseDateTimeInput(typed.plannedAt));
  // "2,5" gives 2.5, an empty text null and "два" undefined. Only undefined is an error for
  // hoursError.
  const hours = useRule(form, (typed) => readNumber(typed.plannedHours));
  return (
    <>
      <RequestTypeField
        type={type}
        warrantyUntil={machines.data?.items.find(({ id }) => id === equipmentId)?.warrantyUntil}
        onChange={(chosen) => form.fill({ type: chosen })}
        onClaim={() => form.fill({ type: "WARRANTY" })}
      />
      <Group gap="sm">
        <FormChoice of={form} name="priority" label="Приоритет" options={PRIORITIES.choices} />
        <Text style={text.caption}>{PRIORITY_LABELS[priority]}</Text>
      </Group>
      <DateField
        withTime
        of={form}
        name="plannedAt"
        label={`Плановый срок${zoneHint()}`}
        placeholder="31.12.2027 10:00"
        error={dateError}
        hint="Пусто — без срока"
      />
      <FleetCalendarWarning equipmentId={equipmentId} plannedAt={plannedAt} requestId={request.id} />
      <FormField
        of={form}
        name="plannedHours"
        label="Длительность работ, ч"
        placeholder="2,5"
        keyboardType="decimal-pad"
        error={hoursError}
        hint={`Пусто — в загрузке по ${DEFAULT_PLANNED_HOURS} ч`}
      />
      {user?.companyMode === "SOLO_ENGINEER" && (
        <SoloDayWarning plannedAt={plannedAt} hours={hours} requestId={request.id} />
      )}
    </>
  );
}
