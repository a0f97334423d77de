import type { ReactNode } from "react";
import { Text } from "react-native";
import { ErrorText } from "./ErrorText";
import { PrimaryButton } from "./PrimaryButton";
import { Section } from "./Section";
import { useTheme } from "./theme";

interface Query<T> {
  data: T | undefined;
  error: Error | null;
  isLoading: boolean;
  isFetching: boolean;
  refetch(): unknown;
}

interface Props<T> {
  of: Query<T>;
  /** Draws a section's frame around whatever shows. */
  title?: string;
  /** Shown while the first fetch runs. */
  wait?: ReactNode;
  /** Shown above old data, or in its place, after a failure: a text, or the failure's own message. */
  failed?: string | ((failure: Error) => string);
  /** The same for a failed first load alone: a failed refresh of old data says nothing. */
  missing?: string | ((failure: Error) => string);
  /** The label of a button that fetches again. Where no text and no title tells what failed, the usual one stands above. */
  retry?: string;
  /** The button's label tells what failed, and needs no text above it. */
  retryTells?: boolean;
  /** Shown instead of an empty list. */
  empty?: ReactNode;
  children(data: T): ReactNode;
}

/**
 * Server data in its four states. It shows what it is given a text for and stays away otherwise; data in hand stays
 * on the screen whatever happens to its refresh.
 */
export function Loaded<T>(props: Props<T>) {
  const { of: query, title, wait, failed, missing, retry, retryTells, empty, children } = props;
  const { data, error } = query;
  const said = data === undefined ? (missing ?? failed) : failed;
  const given = error && (typeof said === "function" ? said(error) : said);
  const waiting = data === undefined && query.isLoading && wait;
  const isEmpty = Array.isArray(data) && data.length === 0;
  const isSilent = data !== undefined && !!missing && !failed;
  const again = error && !isSilent && retry;
  const message = given || (again && !title && !retryTells && FAILED);
  const content = data !== undefined && (isEmpty && empty !== undefined ? asText(empty) : children(data));
  if (!message && !again && !waiting && !content) return null;
  // Each part keeps its place, so that a message that comes or goes never restarts an open form.
  const parts = (
    <>
      {message && <ErrorText text={message} />}
      {again && (
        <PrimaryButton secondary title={again} busy={query.isFetching} onPress={() => query.refetch()} />
      )}
      {waiting && asText(waiting)}
      {content}
    </>
  );
  return title ? <Section title={title}>{parts}</Section> : parts;
}

const FAILED = "Не удалось загрузить. Проверьте связь";

function asText(node: ReactNode): ReactNode {
  return typeof node === "string" ? <Caption text={node} /> : node;
}

function Caption({ text: caption }: { text: string }) {
  const { text } = useTheme();
  return <Text style={text.secondary}>{caption}</Text>;
}
