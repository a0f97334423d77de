/*
 * Shows one customer's message with the actions open to it. While it is new, a request can be
 * created from it, also as a follow-up to an earlier repair, or it can be dismissed; afterwards
 * the outcome takes the place of those two buttons. Creating only leads to the request form, while
 * dismissing is sent to the server from here. Attaching depends on canAttach, not on whether the
 * message is new.
 */
import { router } from "expo-router";
import { StyleSheet, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { tell } from "@/device/dialogs";
import { PhotoStrip } from "@/media/PhotoStrip";
import type { Intake } from "@/model/requests/intakes";
import { formatDateTime } from "@/model/time/dates";
import { ChangeButton } from "@/ui/ChangeButton";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { AttachOperatorReport } from "./AttachOperatorReport";
import { intakeMachine, isNew, messageLines, outcomeLine, senderLines } from "./intakeRules";
import { handled } from "./queries";
import { REPEAT_ACTION_CHOICES } from "./repeatActions";

/** A customer's message, and what may be made of it. */
export function IntakeCard({ intake }: { intake: Intake }) {
  const { colors } = useTheme();
  const { id, createdAt, photos, previousRepair, canAttach, possibleMatch } = intake;
  const open = isNew(intake);
  // With large text the two buttons are stacked and lose their flex shares, which in a column
  // would divide height instead of width.
  const isLarge = useLargeText();
  // Saves nothing by itself: the form learns of the message by its id in the route. For a plain
  // request repeatAction is absent from the params, not sent empty.
  const create = (more: { repeatAction?: string } = {}) =>
    router.push({ pathname: "/request/new", params: { intake: id, ...more } });
  return (
    <View
      testID={`intake-${id}`}
      style={[styles.card, { backgroundColor: colors.steel, borderColor: open ? colors.blaze : colors.iron }]}
    >
      <Lines
        of={[
          {
            text: intakeMachine(intake),
            kind: "heading",
            value: { text: formatDateTime(createdAt), kind: "mono" },
          },
        ]}
      />
      <Lines of={messageLines(intake)} />
      {open &&
        previousRepair &&
        REPEAT_ACTION_CHOICES.map(({ value, label }) => (
          <PrimaryButton
            key={value}
            secondary
            title={label}
            onPress={() => create({ repeatAction: value })}
          />
        ))}
      <Lines of={senderLines(intake)} />
      {photos.length > 0 && <PhotoStrip photos={photos} label="Фото заказчика" size={84} />}
      {open ? (
        <View style={isLarge ? styles.column : styles.pair}>
          <View style={!isLarge && styles.wide}>
            <PrimaryButton title="Создать заявку" onPress={() => create()} />
          </View>
          <View style={!isLarge && styles.narrow}>
            <Dismiss intake={intake} />
          </View>
        </View>
      ) : (
        <Lines of={[outcomeLine(intake)]} />
      )}
      {canAttach && <AttachOperatorReport intakeId={id} possibleMatch={possibleMatch} />}
    </View>
  );
}

/**
 * The question quotes at most 80 characters of the description, enough to recognise the message
 * without filling the dialog. The change counts as taken once the intake's status reads DISMISSED.
 * On failure an ApiError brings its own message, and anything else is told as a lost connection.
 */
function Dismiss({ intake: { id, name, description } }: { intake: Intake }) {
  return (
    <ChangeButton<unknown>
      secondary
      title="Не наше"
      ask={() => ({
        title: "Не наше обращение?",
        text: `${name}: ${description.slice(0, 80)}`,
        yes: "Не наше",
        destructive: true,
      })}
      send={() => api(at("intakes", id, "dismiss"), { method: "POST", body: { reason: null } })}
      taken={() => handled(id, ({ status }) => status === "DISMISSED")}
      refused={(failure, title) => tell(title, failure instanceof ApiError ? failure.message : "Нет связи")}
    />
  );
}

/**
 * wide and narrow split what the gap leaves of the row 3 to 2: of 250 points, 150 and 100.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.md, padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
  column: { gap: spacing.md },
  pair: { flexDirection: "row", gap: spacing.md },
  // So that each label keeps to one line.
  wide: { flex: 3 },
  narrow: { flex: 2 },
});
