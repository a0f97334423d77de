/*
 * Lists the machine's requests together with repairs recorded from before the platform, each with
 * its findings, papers, media and the actions the viewer has. Rows come from the history already
 * loaded by the screen; the rules in cardRules, combined with writesDocuments, decide who may
 * open, add or delete. Deletion goes through useChange: the user is asked, the server deletes, and
 * then the row is taken out of the cached history, which redraws the section without waiting for a
 * refetch.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { vanishes } from "@/core/taken";
import { openFile } from "@/media/documents";
import { ARCHIVE_FILE_LABELS, REPAIR_MEDIA_KINDS } from "@/model/requests/archiveKinds";
import { requestPath } from "@/model/requests/requestLinks";
import { dots, unbroken } from "@/model/text/texts";
import { RepairMediaSection, WifiOnlySwitch } from "@/requests/repairMedia/RepairMediaSection";
import { ReplacedUnitsView } from "@/requests/replaced/ReplacedUnitsView";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { StatusPill } from "@/ui/StatusPill";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { equipmentHistory } from "./cardQueries";
import { historyCaption, isDeletable, isOpenable, isOwnFile, isOwnRepair, spentParts } from "./cardRules";
import type { EquipmentHistoryRow } from "./historyRecords";
import type { MachineView } from "./machineView";

/** The machine's requests and the repairs from before it came to the platform. */
export function HistorySection({ machine, history, user, writesDocuments }: MachineView) {
  const { text } = useTheme();
  const queries = useQueryClient();
  // The company mode can be left out here: it sets only the refetch interval and is no part of the
  // key. The result is the same cache entry that the screen reads.
  const { queryKey } = equipmentHistory(machine.id);
  // One change object serves all rows, and run passes the chosen row on to the question, the
  // sending and the check.
  const remove = useChange<EquipmentHistoryRow>({
    ask: ({ number }) => ({
      title: "Удалить ремонт до КАЛВОР?",
      text: `${number} и его файлы удалятся из истории машины`,
      yes: "Удалить",
      destructive: true,
    }),
    // The cache is edited only after the DELETE has resolved, so a rejected request leaves the row
    // in place. Only requests is filtered; topParts and externalRepairs stay as they were loaded.
    // With no cached history the updater returns undefined and nothing is written.
    send: async ({ id }) => {
      await api(at("past-repairs", id), { method: "DELETE" });
      // The history is read with one try, which may fail.
      queries.setQueryData(
        queryKey,
        (known) => known && { ...known, requests: known.requests.filter((row) => row.id !== id) },
      );
    },
    taken: ({ id }) => vanishes(equipmentHistory(machine.id), ({ requests }) => requests, id),
    refused: ["Не удалено", "Проверьте связь"],
  });
  const rows = history?.requests ?? [];
  // Used twice: per row as canAdd, and over all rows to show the Wi-Fi switch once when at least
  // one row takes files. A cancelled request takes none, and its media section isn't drawn at all.
  // For a viewer who isn't an engineer isOwnRepair is true, so writesDocuments and the status
  // decide.
  const mayAddTo = (row: EquipmentHistoryRow) =>
    writesDocuments && row.status !== "CANCELLED" && isOwnRepair(row, user);
  return (
    <Section title={`История работ · ${rows.length}`}>
      {rows.length === 0 && <Text style={text.secondary}>Заявок по машине ещё не было.</Text>}
      {rows.some(mayAddTo) && <WifiOnlySwitch />}
      <Entries of={rows}>
        {(row) => (
          <>
            <HistoryHead row={row} isOpenable={isOpenable(row, user)} />
            {row.replacedUnits && <ReplacedUnitsView items={row.replacedUnits} />}
            {row.unitExpertise && <Row label="Заключение экспертизы" value={row.unitExpertise.conclusion} />}
            <Lines
              of={[
                row.engineerReport,
                row.parts.length > 0 && { text: spentParts(row.parts), kind: "secondary" },
                ...papersOf(row).map((file) => ({
                  text: dots(ARCHIVE_FILE_LABELS[file.kind], file.name),
                  // openFile gets the path with its API prefix written out, while the api call
                  // above passes the bare result of at.
                  press: () => openFile(`/api/v1${at("archive-files", file.id, "file")}`, file),
                })),
              ]}
            />
            {row.status !== "CANCELLED" && (
              <RepairMediaSection
                requestId={row.id}
                files={row.archiveFiles}
                photos
                isOfMany
                canAdd={mayAddTo(row)}
                canDelete={(file) => writesDocuments && isOwnFile(file, user)}
                record={equipmentHistory(machine.id)}
                filesOf={({ requests }) => requests.find(({ id }) => id === row.id)?.archiveFiles ?? []}
              />
            )}
            {writesDocuments && isDeletable(row, user) && (
              <Lines of={[{ text: "Удалить запись", tone: "crit", press: () => remove.run(row) }]} />
            )}
          </>
        )}
      </Entries>
    </Section>
  );
}

/**
 * Files of the media kinds are left out here because RepairMediaSection receives the row's
 * archiveFiles itself. What remains becomes pressable text lines, labelled by kind and name.
 */
const papersOf = ({ archiveFiles }: EquipmentHistoryRow) =>
  archiveFiles.filter(({ kind }) => !REPAIR_MEDIA_KINDS.includes(kind));

/**
 * The whole head is one link. When the row may not be opened the press is disabled, the same is
 * told to assistive technology, and the number loses its link colour. A repair from before the
 * platform carries a frame with that mark in place of a status pill.
 */
function HistoryHead({ row, isOpenable: opens }: { row: EquipmentHistoryRow; isOpenable: boolean }) {
  const { colors, text } = useTheme();
  return (
    <Pressable
      role="link"
      aria-disabled={!opens}
      disabled={!opens}
      onPress={() => router.push(requestPath(row.id))}
      style={({ pressed }) => [styles.head, pressed && { backgroundColor: colors.iron }]}
    >
      <View style={styles.top}>
        <Text style={[text.mono, { color: opens ? colors.blazeText : colors.smoke }]}>{row.number}</Text>
        {row.importedAt ? (
          <Text style={[text.caption, styles.frame, { borderColor: colors.plate }]}>до КАЛВОР</Text>
        ) : (
          <StatusPill status={row.status} />
        )}
      </View>
      <Text style={text.body}>{row.title}</Text>
      <Text style={text.caption}>{unbroken(historyCaption(row))}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  head: { minHeight: TAP_SIZE, gap: spacing.xs },
  // A long status stands below the number where large letters leave it no room beside.
  top: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    justifyContent: "space-between",
    gap: spacing.sm,
  },
  frame: { paddingHorizontal: spacing.xs, borderWidth: 1, borderRadius: radius.sm },
});
