/*
 * Shows the field for the hourly rate and, while the client's own rate is wanted but absent, a
 * warning with a button that fetches it again. The typed text lives in the form; the client's rate
 * comes from the query that the parent hands in.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import type { Client } from "@/model/company/clientBodies";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useRule } from "@/ui/useRule";
import { rateError, typedNumber } from "./closeForm";

export type ClientQuery = UseQueryResult<Client>;

interface Props {
  form: FormStore;
  /** What the field was filled with. */
  first: number | null;
  /** Whose rate belongs here, where the request has none of its own. */
  client: ClientQuery | null;
}

/** What an hour costs the customer. */
export function LaborRate({ form, first, client }: Props) {
  // Compares texts, so typing the first value back counts as untouched again.
  const isUntouched = useRule(form, ({ laborRate }) => laborRate === typedNumber(first));
  // A rate that somebody typed needs no warning, and a request with its own rate passes null for
  // `client`.
  const isMissing = !!client && !client.data && isUntouched;
  return (
    <Group gap="sm">
      <FormField
        of={form}
        name="laborRate"
        label="Нормо-час, ₽"
        placeholder="не тарифицировать"
        keyboardType="decimal-pad"
        error={(texts) => rateError(texts.laborRate)}
        warning={isMissing ? notLoaded(first) : undefined}
      />
      {isMissing && (
        <PrimaryButton
          secondary
          title="Повторить"
          busy={client.isFetching}
          onPress={() => void client.refetch()}
        />
      )}
    </Group>
  );
}

/**
 * With no company rate either the field is empty, so the second half is left out.
 */
const notLoaded = (companyRate: number | null) =>
  `Ставка клиента не загрузилась${companyRate === null ? "" : " — здесь ставка вашей организации"}`;
