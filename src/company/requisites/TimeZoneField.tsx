/*
 * Picks a time zone in two states: folded, it shows the chosen zone as one row, and a press
 * unfolds the list. The choice lives in the form store; only the folding is local.
 */
import { useState } from "react";
import { TIME_ZONES, timeZoneLabel } from "@/model/time/timeZones";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { useRule } from "@/ui/useRule";

/** The zone in which the whole app shows and takes times. */
export function TimeZoneField({ of: form }: { of: FormStore<"timeZone"> }) {
  const [isOpen, setOpen] = useState(false);
  const chosen = useRule(form, ({ timeZone }) => timeZone);
  if (!isOpen) {
    return (
      <OptionRow
        selected
        title={timeZoneLabel(chosen)}
        subtitle="Нажмите, чтобы изменить"
        onPress={() => setOpen(true)}
      />
    );
  }
  return (
    <Group gap="sm">
      {TIME_ZONES.map(({ id }) => (
        <OptionRow
          key={id}
          title={timeZoneLabel(id)}
          selected={id === chosen}
          onPress={() => {
            // Pressing the zone already chosen fills in the same id and just folds the list again.
            form.fill({ timeZone: id });
            setOpen(false);
          }}
        />
      ))}
    </Group>
  );
}
