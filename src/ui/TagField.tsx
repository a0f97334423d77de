/*
 * Edits a list of tags that the caller holds, together with the text still being typed. Every
 * change goes through `change`, which remembers the tags without the typed text and reports them
 * with it, so the caller's list is up to date before anything is added. While text is typed the
 * remembered tags are shown, otherwise the caller's. Adding a tag therefore reports it once more
 * and clears the text, which lets it appear among the tags.
 */
import { useState } from "react";
import { Pressable, StyleSheet, Text, TextInput, View } from "react-native";
import { noteKeystroke } from "./keystrokes";
import { offeredTags, ownTag, withTag } from "./tagRules";
import { inputStyle, radius, spacing, TAP_SIZE, useTheme } from "./theme";
import { useLargeText } from "./useLargeText";

interface Props {
  label: string;
  values: readonly string[];
  onChange(values: string[]): void;
  /** The dictionary: typed text that means one of its entries is added in the entry's form. */
  suggestions: readonly string[];
  max: number;
  placeholder?: string;
  /** While its form is sent. What is typed goes out as one more tag, and stands there as one from then on. */
  sending: boolean;
}

/** A list of short texts, typed or picked from a dictionary. */
export function TagField({ label, values, onChange, suggestions, max, placeholder, sending }: Props) {
  const { colors, text } = useTheme();
  const isLarge = useLargeText();
  const [typed, setTyped] = useState("");
  // The tags without the typed text. It is read only while `typed` is not empty, and `change` sets
  // both together, so an older value left here does no harm.
  const [before, setBefore] = useState(values);
  const [wasSending, setWasSending] = useState(sending);
  // State is set while rendering, so React renders again before the old text can be seen beside
  // its tag. The comparison with `wasSending` lets this run once per change and keeps it from
  // looping. When sending ends, text typed meanwhile stays.
  if (sending !== wasSending) {
    setWasSending(sending);
    if (sending) setTyped("");
  }
  // What is typed belongs to the values from its first letter: a form may be sent before it is added.
  const tags = typed ? before : values;
  const blank = !typed.trim();
  const own = ownTag(typed, suggestions);
  const offered = offeredTags(typed, suggestions, tags);

  // Each call starts from the tags without the typed text, so a longer text replaces the shorter
  // one reported before. With ["a"] chosen, typing "b" and then "bc" passes ["a"] to `withTag`
  // both times, and "b" is not left behind as a tag.
  const change = (chosen: readonly string[], text: string) => {
    setBefore(chosen);
    setTyped(text);
    // Where `withTag` gives no list, the chosen tags go out alone, copied because `onChange` takes
    // an array that may be changed.
    onChange(withTag(chosen, text, suggestions, max) ?? [...chosen]);
  };
  const add = (tag: string) => {
    // The keyboard's done key gets here with a blank text too, although the button is disabled
    // then.
    if (!tag.trim()) return;
    change(tags, tag);
    // Must follow `change`, which has just set the text to the tag: the last of the two updates
    // wins, and with an empty text the caller's values are shown again.
    setTyped("");
  };

  return (
    <View style={styles.field}>
      <Text style={text.secondary}>{label}</Text>
      {tags.length > 0 && (
        <View style={styles.chips}>
          {tags.map((tag) => (
            <Pressable
              key={tag}
              role="button"
              aria-label={`Убрать «${tag}»`}
              onPress={() => {
                noteKeystroke();
                // Passes the typed text along, so that removing a tag neither clears the field nor
                // drops that text from what is reported.
                change(
                  tags.filter((other) => other !== tag),
                  typed,
                );
              }}
              style={({ pressed }) => [
                styles.tag,
                { borderColor: colors.iron, backgroundColor: pressed ? colors.iron : colors.steel },
              ]}
            >
              <Text style={[text.body, styles.shrink]}>{tag}</Text>
              <Text style={text.secondary}>×</Text>
            </Pressable>
          ))}
        </View>
      )}
      {tags.length < max && (
        <>
          <View style={[styles.entry, !isLarge && styles.row]}>
            <TextInput
              accessibilityLabel={label}
              value={typed}
              onChangeText={(text) => {
                noteKeystroke();
                change(tags, text);
              }}
              placeholder={placeholder || "Начните вводить"}
              placeholderTextColor={colors.placeholder}
              returnKeyType="done"
              blurOnSubmit={false}
              onSubmitEditing={() => add(typed)}
              style={[inputStyle(colors), !isLarge && styles.input]}
            />
            <Pressable
              role="button"
              aria-label={`Добавить: ${label}`}
              aria-disabled={blank}
              disabled={blank}
              onPress={() => add(typed)}
              style={({ pressed }) => [
                styles.add,
                { borderColor: blank ? colors.iron : colors.blaze },
                pressed && { backgroundColor: colors.iron },
              ]}
            >
              <Text style={[text.body, { color: blank ? colors.smoke : colors.blazeText }]}>Добавить</Text>
            </Pressable>
          </View>
          {!!own && <Text style={text.caption}>«{own}» нет в справочнике — добавится как ваше значение</Text>}
          {offered.length > 0 && (
            <View style={styles.chips}>
              {offered.map((entry) => (
                <Pressable
                  key={entry}
                  role="button"
                  onPress={() => {
                    noteKeystroke();
                    // The entry takes the place of the typed text: with "bo" in the field, tapping
                    // "bolt" reports "bolt" and no longer "bo".
                    add(entry);
                  }}
                  style={({ pressed }) => [
                    styles.offered,
                    { borderColor: colors.blaze },
                    pressed && { backgroundColor: colors.iron },
                  ]}
                >
                  <Text style={[text.body, { color: colors.blazeText }]}>{entry}</Text>
                </Pressable>
              ))}
            </View>
          )}
        </>
      )}
    </View>
  );
}

/**
 * Shared by the tags, the offered entries and the add button. `as const` keeps "100%" a literal,
 * since the style types do not accept just any string as a width.
 */
const chip = {
  maxWidth: "100%",
  paddingHorizontal: spacing.md,
  paddingVertical: spacing.xs,
  borderWidth: 1,
  borderRadius: radius.sm,
} as const;

const styles = StyleSheet.create({
  field: { gap: spacing.xs },
  chips: { flexDirection: "row", flexWrap: "wrap", gap: spacing.xs },
  tag: { ...chip, flexDirection: "row", alignItems: "center", gap: spacing.sm, minHeight: TAP_SIZE },
  shrink: { flexShrink: 1 },
  entry: { gap: spacing.sm },
  row: { flexDirection: "row" },
  // The browser would give it a width of its own.
  input: { flex: 1, minWidth: 0 },
  add: { ...chip, minHeight: TAP_SIZE, alignItems: "center", justifyContent: "center" },
  offered: { ...chip, minHeight: TAP_SIZE, justifyContent: "center" },
});
