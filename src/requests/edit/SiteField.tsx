/*
 * Lets the user choose the site of a request or go on to create one. A press only writes siteId
 * into the form's store. The request's current site is passed as the first row, so it doesn't
 * depend on the list having loaded. Unlike the machine, the site can still be changed after the
 * work is handed in.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { siteOptions } from "@/company/catalogQueries";
import { useCan } from "@/core/session";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { SiteRows } from "../CatalogRows";
import type { EditField } from "./editField";

/**
 * Loaded is here only for its spinner, failure message and retry button; it draws nothing on
 * success because the rows stand above it.
 */
export function SiteField({ form, request, clientId, openForm }: EditField & { openForm(): void }) {
  const { text } = useTheme();
  const mayAdd = useCan()("catalog:write");
  const sites = useQuery(siteOptions(clientId));
  const chosenId = useRule(form, (typed) => typed.siteId);
  return (
    <>
      <Text role="heading" style={[text.heading, { paddingTop: spacing.sm }]}>
        Объект
      </Text>
      <SiteRows
        items={sites.data ?? []}
        first={request.site}
        chosenId={chosenId}
        onPress={({ id }) => form.fill({ siteId: id })}
      />
      <Loaded of={sites} wait={<Spinner />} failed={({ message }) => message} retry="Повторить">
        {() => null}
      </Loaded>
      {mayAdd && <PrimaryButton secondary title="Новый объект с адресом" onPress={openForm} />}
    </>
  );
}
