/*
 * Shows a user's absences and offers what the viewer may do with them. The flags from the caller
 * steer it: with `editable` a row opens the form, with `request` a row that still waits for
 * confirmation can be withdrawn, and outside the own list such a row also gets the decision
 * controls. The list, the heading's count and the check after a withdrawal rest on the same query.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { vanishes } from "@/core/taken";
import { ABSENCE_KIND_LABELS } from "@/model/staff/absenceKinds";
import type { Absence } from "@/model/staff/absences";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { AbsenceDecision } from "./AbsenceDecision";
import { absencesOf } from "./absenceQueries";
import { absenceInWords, absencePeriodText } from "./absenceTexts";

interface Props {
  userId: string;
  /** The signed-in user's own list. */
  own: boolean;
  /** The viewer adds and changes absences himself. */
  editable: boolean;
  /** The viewer asks the dispatcher for his. */
  request?: boolean;
}

/**
 * The parameters pick the form's mode: an id changes that absence, `mine` asks for one, and
 * neither of them starts a new absence for the user.
 */
const openForm = (params: { userId: string; id?: string; mine?: "1" }) =>
  router.push({ pathname: "/staff/absence", params });

/** When somebody is away: his own view of it, or that of who plans the work. */
export function AbsencesSection({ userId, own, editable, request = false }: Props) {
  const { text } = useTheme();
  const absences = useQuery(absencesOf(userId, own));
  const withdraw = useChange({
    ask: (absence: Absence) => ({
      title: "Отозвать запрос?",
      text: `${absenceInWords(absence)}. Диспетчер его ещё не подтвердил`,
      yes: "Отозвать",
      no: "Оставить",
      destructive: true,
    }),
    // The DELETE goes out by id, while the question before it is worded from the whole absence,
    // which is why the row hands over the full record.
    send: ({ id }) => api(at("absences", id), { method: "DELETE" }),
    // The same query as the list on the screen; its answer is already a plain array of absences,
    // so the selector returns it unchanged for the id to be looked up in.
    taken: ({ id }) => vanishes(absencesOf(userId, own), (all) => all, id),
    refused: ["Не отозвано", "Проверьте связь"],
  });
  // Somebody who can neither add nor ask sees no section until there is something in it: loading,
  // a failed read and an empty list all end here, so no spinner or error appears. The hooks must
  // stay above this return, or their number would change between renders.
  if (own && !editable && !request && !absences.data?.length) return null;

  // `editable` wins over `request`. Without it, a row reacts to a tap when requests are allowed
  // and nobody has confirmed the absence yet; otherwise the result is undefined and the row is
  // disabled.
  const pressOf = (absence: Absence) => {
    if (editable) return () => openForm({ userId, id: absence.id });
    return request && !absence.confirmedAt ? () => withdraw.run(absence) : undefined;
  };
  // Undefined until the list has loaded, so the heading has no number to show before that.
  const count = absences.data && String(absences.data.length);
  return (
    <Section title={own ? "Мои отпуска" : dots("Отсутствия", count)}>
      <Loaded
        of={absences}
        wait={<Spinner />}
        failed="Не удалось загрузить. Проверьте связь"
        empty="Отпусков и больничных впереди нет"
      >
        {(list) => (
          <Entries of={list}>
            {(absence) => (
              <>
                <AbsenceRow absence={absence} withdrawable={request} press={pressOf(absence)} />
                {!own && !absence.confirmedAt && <AbsenceDecision absence={absence} />}
              </>
            )}
          </Entries>
        )}
      </Loaded>
      {editable && (
        <PrimaryButton
          secondary
          title="Добавить отпуск или больничный"
          onPress={() => openForm({ userId })}
        />
      )}
      {request && (
        <>
          <Text style={text.caption}>Диспетчер подтвердит — до этого заявки вам назначают как обычно.</Text>
          <PrimaryButton
            secondary
            title="Попросить отпуск или больничный"
            onPress={() => openForm({ userId, mine: "1" })}
          />
        </>
      )}
    </Section>
  );
}

interface RowProps {
  absence: Absence;
  withdrawable: boolean;
  press?(): void;
}

function AbsenceRow({ absence, withdrawable, press }: RowProps) {
  const { text, tone } = useTheme();
  const { kind, comment, confirmedAt } = absence;
  // A missing `press` turns the row off both for touch and for screen readers.
  return (
    <Tap aria-disabled={!press} disabled={!press} onPress={press} style={styles.row}>
      <Text style={text.body}>
        {ABSENCE_KIND_LABELS[kind]}
        {!confirmedAt && <Text style={tone.warn}> · ждёт подтверждения</Text>}
      </Text>
      <Text style={text.secondary}>{absencePeriodText(absence)}</Text>
      {!!comment && <Text style={text.secondary}>{comment}</Text>}
      {withdrawable && !confirmedAt && <Text style={text.caption}>Нажмите, чтобы отозвать</Text>}
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.xs },
});
