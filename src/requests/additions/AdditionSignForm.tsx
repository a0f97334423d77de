/*
 * Shows the customer's representative the reason, the lines and the sum, and collects a signed
 * answer. One flag, `agrees`, switches the whole form between consent and refusal: it changes the
 * button, adds the reason field and restarts the signature. The typed texts, that flag and the
 * drawn path are put together by `additionSignature` and handed to `sign`, which belongs to the
 * parent. The parent also hears when drawing starts and stops.
 */
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { SignaturePad } from "@/media/SignaturePad";
import { formatRub } from "@/model/money/roubles";
import type { AdditionLine } from "@/model/requests/additions";
import { type SignaturePath, signatureError } from "@/model/requests/signatures";
import { ErrorText } from "@/ui/ErrorText";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import type { NewAdditionLine } from "./additionForm";
import { lineDetail } from "./additionRules";
import { type AdditionSignature, additionSignature } from "./additionSignature";

interface Props {
  /** What was found. */
  reason: string;
  /**
   * Lines the server has and lines just typed are shown alike, so the form also serves an addition
   * that has not been sent yet.
   */
  lines: readonly (AdditionLine | NewAdditionLine)[];
  /**
   * Null while there is no sum to show. The summary then says that the cost follows the
   * contractor's rates, instead of printing a zero.
   */
  total: number | null;
  sign: Change<AdditionSignature>;
  /** Whether a finger is on the pad: the screen must not scroll then. */
  onDrawing(drawing: boolean): void;
}

/** What the customer's representative reads on the engineer's phone, and signs or refuses. */
export function AdditionSignForm({ reason, lines, total, sign, onDrawing }: Props) {
  const { colors, text } = useTheme();
  // The name and position survive a change of answer, since the form is shared by both. The reason
  // is required only for a refusal.
  const form = useForm({ name: "", position: "", reason: "" });
  const [agrees, setAgrees] = useState(true);
  // Null until something is drawn, which by itself keeps "подпись" among the things still lacking.
  const [path, setPath] = useState<SignaturePath | null>(null);
  // The error text for a path that is drawn but not good enough. It is shown under the pad and
  // also counts as a lacking signature; an untouched pad shows no error.
  const dot = path && signatureError(path);
  // Used in both directions by the button below the form. The pad has the answer as its key, so
  // the same flip that clears the path here also remounts the pad. Without that key the old
  // strokes could stay visible while the form holds no signature.
  const answer = (agree: boolean) => {
    setAgrees(agree);
    // A signature stands for the answer under which it was drawn.
    setPath(null);
  };
  return (
    <>
      <View style={[styles.summary, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
        <Lines of={[{ text: "Что вскрылось", kind: "caption" }, reason]} />
        {lines.map((line, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two lines may be alike
          <Text key={index} style={text.body}>
            {line.name} <Text style={text.caption}>· {lineDetail(line)}</Text>
          </Text>
        ))}
        <Lines
          of={
            total === null
              ? ["Стоимость — по тарифам исполнителя, будет в акте"]
              : [
                  { text: "Сумма дополнительных работ", kind: "caption" },
                  { text: formatRub(total), kind: "heading" },
                ]
          }
        />
      </View>
      <Form
        of={form}
        body={(typed) => additionSignature(typed, agrees, path)}
        lacks={({ name, position, reason }) => [
          tooShort(name, 3, "ФИО представителя"),
          tooShort(position, 2, "должность"),
          !agrees && tooShort(reason, 3, "причина отказа"),
          (!path || !!dot) && "подпись",
        ]}
        change={sign}
        save={agrees ? "Согласен — подписать" : "Отказаться от дополнения"}
      >
        <FormField
          of={form}
          name="name"
          label="ФИО представителя заказчика"
          placeholder="Лобанов Пётр Сергеевич"
        />
        <FormField of={form} name="position" label="Должность" placeholder="Механик участка" />
        {!agrees && (
          <FormField
            of={form}
            name="reason"
            label="Почему не согласен"
            placeholder="Дорого, сделаем своими силами"
            multiline
          />
        )}
        <Group>
          <Text style={text.caption}>Подпись</Text>
          <SignaturePad key={String(agrees)} onChange={setPath} onActive={onDrawing} />
          {dot && <ErrorText text={dot} />}
        </Group>
      </Form>
      <PrimaryButton
        secondary
        title={agrees ? "Не согласен" : "Назад"}
        disabled={sign.busy}
        onPress={() => answer(!agrees)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  summary: {
    gap: spacing.sm,
    padding: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
