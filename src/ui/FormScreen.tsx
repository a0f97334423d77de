/*
 * Lays out a form as scrolling fields over a fixed bar. Whatever props remain after
 * `scrollEnabled` and `children` go to `useFormButtons`: its `save` is drawn in the bar, its
 * `others` at the end of the scrolled content. `form.change.fields` is handed down through
 * `FieldErrors`.
 */
import type { ComponentProps } from "react";
import { StyleSheet, View } from "react-native";
import { type FormProps, useFormButtons } from "./Form";
import { FieldErrors } from "./fieldErrorsContext";
import { useRoomForTyping } from "./keyboard";
import { Screen } from "./Screen";
import { spacing, useTheme } from "./theme";

type Props<Values, Body> = FormProps<Values, Body> & Pick<ComponentProps<typeof Screen>, "scrollEnabled">;

/** A form that fills a screen. The button that sends it stays in sight below the fields. */
export function FormScreen<Values, Body>({ scrollEnabled, children, ...form }: Props<Values, Body>) {
  const { colors } = useTheme();
  // Last in the bar's styles, so a property it sets wins over the same one in `styles.bar`.
  const room = useRoomForTyping();
  const { save, others } = useFormButtons(form);
  // Asked of the props: with none of the three, no empty view takes a place after the fields.
  const hasOthers = form.other || form.cancel || form.back;
  return (
    <FieldErrors value={form.change.fields}>
      <View style={styles.screen}>
        <Screen scrollEnabled={scrollEnabled}>
          {children}
          {hasOthers && <View style={styles.others}>{others}</View>}
        </Screen>
        <View style={[styles.bar, { backgroundColor: colors.steel, borderTopColor: colors.plate }, room]}>
          {save}
        </View>
      </View>
    </FieldErrors>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  // Next to the bar, also below a short form.
  others: { gap: spacing.lg, marginTop: "auto" },
  bar: { gap: spacing.sm, padding: spacing.lg, borderTopWidth: 1 },
});
