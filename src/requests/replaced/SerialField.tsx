/*
 * Asks what other repairs know of a serial number after the user leaves the field, and shows the
 * findings below it. Leaving the field stores the number in asked, which feeds one of two queries,
 * for an installed or a removed unit. The findings are shown only as long as the field still holds
 * that number.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import {
  UNIT_INSTALLATION_HISTORY_LABELS,
  type UnitInstallationCheck,
  type UnitRemovalCheck,
} from "@/model/requests/unitChecks";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { FormField, type FormFieldProps } from "@/ui/FormField";
import { type Line, Lines } from "@/ui/Lines";
import { spacing } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { hasSerial } from "./replacementRules";
import { installationCheck, removalCheck } from "./unitQueries";

interface Props extends FormFieldProps<string> {
  requestId: string;
  /**
   * Decides which of the two checks is asked; the other query gets null for its serial.
   */
  check: "INSTALLATION" | "REMOVED";
}

const ELSEWHERE = "Узел с этим номером уже числится установленным на другой машине";

/** A serial number. Once it is typed, other repairs tell what they know of the unit. */
export function SerialField({ requestId, check, ...field }: Props) {
  const { of: form, name } = field;
  // The number as it was when the field was last left. Typing alone doesn't change it, so no
  // request goes out per keystroke.
  const [asked, setAsked] = useState<string | null>(null);
  // Turns false at the first changed character, which hides findings about a number no longer in
  // the field. Typing the same number again brings them back without another blur.
  const isAsked = useRule(form, (typed) => typed[name] === asked);
  const serial = isAsked ? asked : null;
  // Both hooks run on every render, as React requires; the serial is what tells them apart.
  const installation = useQuery(installationCheck(requestId, check === "INSTALLATION" ? serial : null));
  const removal = useQuery(removalCheck(requestId, check === "REMOVED" ? serial : null));
  // The query that wasn't asked has no data and adds no lines, so the two lists can simply be
  // joined.
  const lines = isAsked ? [...historyLines(installation.data), ...removalLines(removal.data)] : [];
  return (
    <View>
      <FormField
        {...field}
        hint={isAsked && installation.data?.installedElsewhere ? ELSEWHERE : undefined}
        onBlur={() => {
          // A text that hasSerial rejects leaves asked as it was, and nothing is looked up.
          const typed = form.get()[name] ?? "";
          if (hasSerial(typed)) setAsked(typed);
        }}
      />
      <View aria-live="polite" style={lines.length > 0 && styles.known}>
        <Lines of={lines} />
      </View>
    </View>
  );
}

/**
 * The default covers a query that has no data yet; a missing history gives no lines either.
 */
function historyLines({ history }: Partial<UnitInstallationCheck> = {}): Line[] {
  if (!history) return [];
  const { state, conclusion, publishedAt, number, requestId } = history;
  // A unit that was disposed of or is in transit shouldn't be turning up in a repair, so it is
  // marked critical, while other findings are warnings. Without a state the text just says that a
  // conclusion exists.
  const isGone = state === "DISPOSED" || state === "IN_TRANSIT";
  const text = state ? UNIT_INSTALLATION_HISTORY_LABELS[state] : "Есть заключение по узлу с таким номером";
  return [
    { text, kind: "secondary", tone: isGone ? "crit" : "warn" },
    { text: dots(conclusion, formatDate(publishedAt)), kind: "secondary" },
    { text: number, to: requestPath(requestId) },
  ];
}

/**
 * Under one shared warning, each earlier removal gives two lines: a link to its request with the
 * date, and what was swapped for what.
 */
function removalLines({ previousRemovals = [] }: Partial<UnitRemovalCheck> = {}): Line[] {
  if (previousRemovals.length === 0) return [];
  return [
    { text: "Узел с таким номером уже снимали", kind: "secondary", tone: "warn" },
    ...previousRemovals.flatMap(({ requestId, number, repairedAt, removed, installed }): Line[] => [
      { text: dots(number, formatDate(repairedAt)), to: requestPath(requestId) },
      { text: `${removed} → ${installed}`, kind: "caption" },
    ]),
  ];
}

const styles = StyleSheet.create({ known: { paddingTop: spacing.sm } });
