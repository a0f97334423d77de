import type { ComponentProps } from "react";
import type { FormStore } from "./formStore";
import { TagField } from "./TagField";
import { readTags, tagsText } from "./tagRules";
import { useRule } from "./useRule";

interface Props<Name extends string> extends Omit<ComponentProps<typeof TagField>, "values" | "onChange"> {
  of: FormStore<Name>;
  name: Name;
}

/** Tags as a field of a form: like its texts, they follow the record until somebody touches them. */
export function FormTags<Name extends string>({ of: form, name, ...field }: Props<Name>) {
  const tags = readTags(useRule(form, (typed) => typed[name]));
  const change = (values: readonly string[]) =>
    form.fill({ [name]: tagsText(values) } as Partial<Record<Name, string>>);
  return <TagField {...field} values={tags} onChange={change} />;
}
