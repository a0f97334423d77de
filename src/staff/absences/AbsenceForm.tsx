/*
 * Holds the form for an engineer's time off in three uses: an engineer asks for his own, someone
 * enters it for him, or an existing one is changed or deleted. The typed texts become a body
 * through `absenceBody`, `edits` reduces it to what has changed, and `save` picks the call. A
 * newly entered absence leads on to the requests of its days if the user may reassign them.
 * Otherwise a message is shown and the form is left.
 */
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { appears, hasKept, taken, vanishes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { ABSENCE_KIND_LABELS, ABSENCE_KINDS } from "@/model/staff/absenceKinds";
import type { Absence } from "@/model/staff/absences";
import { formatDateInput } from "@/model/time/dateInput";
import { ChangeButton } from "@/ui/ChangeButton";
import { DateField } from "@/ui/DateField";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { ABSENCE_COMMENT_MAX, absenceLabel } from "../absenceRules";
import { type AbsenceBody, absenceBody, endProblem, startProblem } from "./absenceBody";
import { ABSENCE_CHANGED, absencesOf } from "./absenceQueries";
import { absenceInWords } from "./absenceTexts";
import { useCanReassign, useOpenAbsenceReassign } from "./useOpenAbsenceReassign";

interface Props {
  /**
   * Whose absence it is. It also picks the list to check, and is sent only when someone enters a
   * new absence without asking for it.
   */
  userId: string;
  /** The absence to change; nothing for a new one. */
  absence: Absence | null;
  /** An engineer asks for his own. */
  isRequest: boolean;
}

const REFUSED = ["Не сохранено", "Проверьте связь"] as const;

/**
 * The form works on texts, so stored days are turned into the format of the date fields. A new
 * absence starts as a vacation with empty days.
 */
const textsOf = (absence: Absence | null) => ({
  kind: absence?.kind ?? "VACATION",
  startsOn: absence ? formatDateInput(absence.startsOn) : "",
  endsOn: absence ? formatDateInput(absence.endsOn) : "",
  comment: absence?.comment ?? "",
});
/**
 * Sends a stored absence through the same conversion as the typed one, so that the two differ only
 * where the user changed something and not in their format.
 */
const sentIn = (absence: Absence | null | undefined) => absence && absenceBody(textsOf(absence));

export function AbsenceForm({ userId, absence, isRequest }: Props) {
  const { text } = useTheme();
  const openReassign = useOpenAbsenceReassign();
  const canReassign = useCanReassign();
  const leave = useLeave();
  const { user } = useSession();
  // Picks between the list of one's own absences and that of another engineer, which are separate
  // queries.
  const isOwn = user?.id === userId;
  // An owner gets no caption below the fields, since it speaks of a dispatcher and of assigning
  // engineers.
  const worksAlone = user?.role === "OWNER";
  const form = useForm(textsOf(absence));
  const kind = useRule(form, (typed) => typed.kind);

  const list = absencesOf(userId, isOwn);

  // Compares what the form was opened with to what the list holds now. The two days are tied
  // together because a period is valid only as a pair: a new first day may lie after the old last
  // day.
  const edits = useEdits({
    record: list,
    shown: sentIn(absence),
    // For a new absence there is no id to find, so the result is undefined.
    bodyIn: (all) => sentIn(all.find(({ id }) => id === absence?.id)),
    together: [["startsOn", "endsOn"]],
  });
  const save = useChange({
    // The order matters: a request is checked first and goes to the user's own address without a
    // user id. Next comes the change of an existing absence, and what is left is a new one entered
    // for `userId`. Both calls that create something carry the key, so that a repeated send
    // doesn't make a second absence.
    send: (body: Partial<AbsenceBody>, { key, user }): Promise<Absence> => {
      if (isRequest) return api(at("absences", "my"), { method: "POST", body, idempotencyKey: key });
      if (absence)
        return edits.send(body, (whole) =>
          api(at("absences", absence.id), { method: "PATCH", body: whole, user }),
        );
      return api(at("absences"), { method: "POST", body: { userId, ...body }, idempotencyKey: key });
    },
    // An existing absence is looked up by its id. A new one has no id known here until the answer
    // comes, so it is recognised by the fields that were sent.
    taken: (body) =>
      absence
        ? taken(list, (all) => all.find((one) => one.id === absence.id && hasKept(one, body)))
        : appears(
            "absence",
            list,
            (all) => all,
            (one) => hasKept(one, body),
          ),
    refresh: ABSENCE_CHANGED,
    fields: ["startsOn", "endsOn", "comment"],
    refused: REFUSED,
    done: async (saved) => {
      // Requests and changes of an existing absence skip the reassignment and go straight to the
      // message.
      const isNew = !absence && !isRequest;
      // The requests of these days take the form's place, unless the user has left it meanwhile.
      if (isNew && canReassign && (await openReassign(saved.id, "replace")) === "opened") return;
      // Only the first letter is made small, because the words go on after a colon. The other
      // message is lowered as a whole: "В отпуске до 30.10" becomes "Сохранено: в отпуске до
      // 30.10".
      const asked = absenceInWords(saved);
      tell(
        isRequest
          ? `Запрос отправлен: ${asked.charAt(0).toLowerCase()}${asked.slice(1)}. Диспетчер подтвердит`
          : `Сохранено: ${absenceLabel(saved).toLowerCase()}`,
      );
      // Reached only when the reassignment hasn't taken the form's place, since that case has
      // returned above.
      leave();
    },
  });

  return (
    <FormScreen
      of={form}
      body={(typed) => edits.changed(absenceBody(typed))}
      lacks={({ startsOn, endsOn }) => [
        !startsOn.trim() && "первый день",
        !endsOn.trim() && "последний день",
      ]}
      // Until the requests of these days have been read, or the screen is closed.
      change={{ ...save, busy: save.busy || save.ok }}
      save={isRequest ? "Отправить диспетчеру" : "Сохранить"}
    >
      <Group gap="sm">
        <Text style={text.secondary}>Вид</Text>
        {ABSENCE_KINDS.map((offered) => (
          <OptionRow
            key={offered}
            title={ABSENCE_KIND_LABELS[offered]}
            selected={offered === kind}
            onPress={() => form.fill({ kind: offered })}
          />
        ))}
      </Group>
      <DateField of={form} name="startsOn" label="С" placeholder="20.10.2026" error={startProblem} />
      <DateField
        of={form}
        name="endsOn"
        label="По (включительно)"
        placeholder="30.10.2026"
        error={endProblem}
      />
      <FormField
        of={form}
        name="comment"
        label="Комментарий — необязательно"
        maxLength={ABSENCE_COMMENT_MAX}
      />
      {worksAlone || (
        <Text style={text.caption}>
          {isRequest
            ? "Запрос уйдёт диспетчеру. Пока он не подтвердил, заявки вам назначают как обычно; отозвать запрос можно в «Моих отпусках»."
            : "В эти дни инженер в подсказке назначения внизу с предупреждением, его открытые заявки — на «Сегодня» к переназначению."}
        </Text>
      )}
      {absence && (
        <ChangeButton
          secondary
          title="Удалить"
          disabled={save.busy}
          ask={() => ({
            title: "Удалить отсутствие?",
            text: absenceInWords(absence),
            yes: "Удалить",
            destructive: true,
          })}
          send={() => api(at("absences", absence.id), { method: "DELETE" })}
          taken={() => vanishes(list, (all) => all, absence.id)}
          refresh={ABSENCE_CHANGED}
          refused={REFUSED}
          done={() => {
            // The absence is gone, so the form has nothing left to edit and closes after the
            // message.
            tell("Отсутствие удалено");
            leave();
          }}
        />
      )}
    </FormScreen>
  );
}
