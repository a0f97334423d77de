import { type ComponentProps, useEffect, useRef, useState } from "react";
import type { TextInputInstance } from "react-native";
import { userIsBusy } from "@/device/rests";
import { Field } from "./Field";
import { useFieldError } from "./fieldErrorsContext";
import type { FormStore, Typed } from "./formStore";
import { useSeen } from "./inSight";
import { useRule } from "./useRule";

type TextOf<Name extends string> = string | undefined | ((typed: Typed<Name>) => string | undefined);

export interface FormFieldProps<Name extends string>
  extends Omit<ComponentProps<typeof Field>, "value" | "defaultValue" | "error" | "warning" | "hint"> {
  of: FormStore<Name>;
  name: NoInfer<Name>;
  /** What is wrong with the text. Without it the server's error for this name shows. */
  error?: TextOf<NoInfer<Name>>;
  /** What the user should know of the text, which is sent all the same. */
  warning?: TextOf<NoInfer<Name>>;
  hint?: TextOf<NoInfer<Name>>;
  /** Puts the text into shape at each key, such as digits alone. `before` is the text without that key. */
  shape?(typed: string, before: string): string;
}

/** A text field of a form. A key typed draws the rules whose answer it changes, and nothing else. */
export function FormField<Name extends string>({
  error,
  warning,
  hint,
  shape,
  onChangeText,
  ...props
}: FormFieldProps<Name>) {
  const { of: form, name } = props;
  const refused = useFieldError(name);
  // The server spoke of the text that it got: once that is changed, its error would mark a sound text as wrong.
  const [isMended, setMended] = useState(false);
  if (isMended && !refused) setMended(false);
  const refusal = isMended ? undefined : refused;
  const place = useSeen(refusal);
  const texts = {
    error: useRule(form, (typed) => textOf(error, typed)) || refusal,
    warning: useRule(form, (typed) => textOf(warning, typed)),
    hint: useRule(form, (typed) => textOf(hint, typed)),
  };
  const changed = (text: string) => {
    if (refused) setMended(true);
    onChangeText?.(text);
  };
  return shape ? (
    <Shaped {...props} {...texts} place={place} shape={shape} onChangeText={changed} />
  ) : (
    <Free {...props} {...texts} place={place} onChangeText={changed} />
  );
}

interface InputProps<Name extends string> extends Omit<FormFieldProps<Name>, "error" | "warning" | "hint"> {
  error: string | undefined;
  warning: string | undefined;
  hint: string | undefined;
}

function Shaped<Name extends string>({
  of: form,
  name,
  shape,
  onChangeText,
  ...field
}: InputProps<Name> & Required<Pick<FormFieldProps<Name>, "shape">>) {
  return (
    <Field
      {...field}
      value={useRule(form, (typed) => typed[name])}
      onChangeText={(typed) => {
        userIsBusy();
        const text = shape(typed, form.get()[name]);
        form.fill({ [name]: text } as Partial<Typed<Name>>);
        onChangeText?.(text);
      }}
    />
  );
}

/** The input keeps the text that is typed into it: handing it back at each key makes a cheap phone lag. */
function Free<Name extends string>({ of: form, name, onChangeText, ...field }: InputProps<Name>) {
  const [given, setGiven] = useState(() => ({ text: form.get()[name], times: 0, hasFocus: false }));
  const shown = useRef(given.text);
  const input = useRef<TextInputInstance>(null);
  useEffect(() => {
    const follow = () => {
      const text = form.get()[name];
      if (text === shown.current) return;
      shown.current = text;
      const hasFocus = input.current?.isFocused() ?? false;
      setGiven(({ times }) => ({ text, times: times + 1, hasFocus }));
    };
    follow();
    return form.subscribe(follow);
  }, [form, name]);
  return (
    <Field
      {...field}
      ref={input}
      // A text from elsewhere, such as a draft or a suggestion, comes with an input of its own.
      key={given.times}
      autoFocus={given.times > 0 ? given.hasFocus : field.autoFocus}
      defaultValue={given.text}
      onChangeText={(text) => {
        userIsBusy();
        shown.current = text;
        form.fill({ [name]: text } as Partial<Typed<Name>>);
        onChangeText?.(text);
      }}
    />
  );
}

const textOf = <Name extends string>(text: TextOf<Name>, typed: Typed<Name>) =>
  typeof text === "function" ? text(typed) : text;
