import type { ComponentProps, ReactNode } from "react";
import { Loaded } from "./Loaded";
import { Screen } from "./Screen";
import { Spinner } from "./Spinner";

interface Props<T> extends Pick<ComponentProps<typeof Loaded<T>>, "of"> {
  /** Below the message while there is no record. */
  below?: ReactNode;
  children(record: T): ReactNode;
}

/** For a record that brings a screen of its own, such as a `FormScreen`: waits for it, or says why it is not there. */
export function RecordScreen<T>({ of: query, below, children }: Props<T>) {
  if (query.data !== undefined) return children(query.data);
  return (
    <Screen>
      <Loaded of={query} wait={<Spinner />} missing="Не удалось загрузить. Проверьте связь" retry="Повторить">
        {() => null}
      </Loaded>
      {below}
    </Screen>
  );
}
