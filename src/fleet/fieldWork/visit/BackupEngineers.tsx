/*
 * Searches for windows of other engineers and hands the request over to the one chosen. The search
 * takes its input from the proposal form around it, and a chosen option opens a panel with that
 * engineer's window and his other requests. Confirming there sends the new assignee and the window
 * in a single POST, guarded by two versions, the visit's and the request's. When it is done, the
 * surrounding form is closed through the same callback that cancels it.
 */
import { router } from "expo-router";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { AssignPayload } from "@/model/requests/requestBodies";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { requestDetail } from "@/requests/queries";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { framePaint } from "@/ui/Section";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useFormVersion } from "@/ui/useFormVersion";
import type { VisitOption } from "./optionQueries";
import { type SearchProps, useOptionSearch } from "./useOptionSearch";
import { leftBy, type VisitWindow, windowText } from "./windowRules";

type Backup = VisitOption & Required<Pick<VisitOption, "backup">>;

/**
 * Narrows the type for the rows below, which read the engineer from the option and so can't show
 * one without a backup.
 */
const hasBackup = (option: VisitOption): option is Backup => option.backup !== undefined;

/** Colleagues of the assigned engineer who could go in his place. */
export function BackupEngineers(props: SearchProps) {
  const { id, of: form } = props;
  const { text } = useTheme();
  const search = useOptionSearch(id, form);
  // The whole option is kept, not its key, so the panel doesn't depend on finding it again in the
  // results.
  const [chosen, choose] = useState<Backup | null>(null);
  // A row's key joins engineer and start, since one engineer may be offered with several windows.
  return (
    <>
      <PrimaryButton
        secondary
        title="Подобрать резервного инженера"
        busy={search.busy}
        onPress={() => {
          // A new search drops the earlier choice. Otherwise its panel would stay open and could
          // be confirmed beside results that no longer contain it.
          choose(null);
          search.run({ backup: "1" });
        }}
      />
      {search.options?.length === 0 && <Text style={text.caption}>У коллег подходящих окон тоже нет.</Text>}
      <Failure of={[search]} />
      {search.options?.filter(hasBackup).map((option) => (
        <OptionRow
          key={option.backup.engineerId + option.startsAt}
          title={dots(option.backup.fullName, formatDateTime(option.startsAt))}
          onPress={() => choose(option)}
        />
      ))}
      {chosen && <HandOver {...props} option={chosen} />}
    </>
  );
}

/** Gives the request to another engineer together with his window. */
function HandOver({ id, work, withVersion, close, option }: SearchProps & { option: Backup }) {
  const { colors, text } = useTheme();
  const { startsAt, endsAt, backup } = option;
  const request = requestDetail(id);
  // The request has a version of its own besides the visit's. Only its status and assignee matter
  // to a hand-over, so an edit elsewhere in the request changes updatedAt but not what is compared
  // here.
  const withRequest = useFormVersion(request, ({ updatedAt, status, assignedTo }) => ({
    version: updatedAt,
    sent: [status, assignedTo?.id],
  }));
  const handOver = useChange({
    // The engineer is split off, so that the remaining start and end serve both as the window to
    // send and as the input of leftBy. That gets the work without its visit, because the window
    // agreed with the present engineer doesn't carry over to the next.
    send: ({ engineerId, ...window }: VisitWindow & Pick<AssignPayload, "engineerId">) =>
      withVersion(
        (previousVersion) =>
          withRequest(
            (ifMatch) => {
              // An absent version is sent as an explicit null, since an undefined property would
              // vanish from JSON.
              const visitWindow = { ...window, previousVersion: previousVersion ?? null };
              const body: AssignPayload = { engineerId, visitWindow };
              // The request's version goes along as ifMatch. If the request's own read has given
              // none, the one delivered with the field work takes its place, and the button below
              // stays disabled without it.
              return api(at("requests", id, "assign"), {
                method: "POST",
                body,
                ifMatch: ifMatch ?? work.requestVersion,
              });
            },
            ["ASSIGNED", engineerId],
          ),
        leftBy(window, { ...work, visit: null }),
      ),
    // The new assignee is enough to recognise the hand-over. The window isn't compared.
    taken: ({ engineerId }) => becomes(request, ({ assignedTo }) => assignedTo?.id === engineerId),
    refresh: [["fleet"], ["requests"]],
    refused: "here",
    done: close,
  });
  return (
    // Its button stands right above the one that proposes a window to the present engineer.
    <View style={[styles.chosen, framePaint(colors, true)]}>
      <Lines of={[dots(backup.fullName, windowText(option))]} />
      <Text style={text.caption}>{`Других заявок на эту дату · ${backup.busyCount}`}</Text>
      {backup.requests.map(({ id: otherId, number, title }) => (
        <OptionRow
          key={otherId}
          title={dots(number, title)}
          onPress={() => router.push(requestPath(otherId))}
        />
      ))}
      <PrimaryButton
        title="Подтвердить замену инженера"
        busy={handOver.busy}
        disabled={!work.requestVersion}
        onPress={() => handOver.run({ engineerId: backup.engineerId, startsAt, endsAt })}
      />
      <Failure of={[handOver]} />
    </View>
  );
}

const styles = StyleSheet.create({
  chosen: { padding: spacing.lg, gap: spacing.lg, borderWidth: 1, borderRadius: radius.md },
});
