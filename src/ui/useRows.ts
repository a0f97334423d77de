import { useState, useSyncExternalStore } from "react";
import { type FormRows, formRows } from "./formRows";
import { useRule } from "./useRule";

/** The rows of a form. Like `useForm` it never draws anew: `useRowKeys` tells which rows there are. */
export function useRows<Row extends object>(first: readonly Row[]): FormRows<Row> {
  const [rows] = useState(() => formRows(first));
  return rows;
}

/** Draws anew when a row comes or goes. */
export function useRowKeys<Row extends object>(form: FormRows<Row>): string[] {
  const keys = useRule(form, ({ rows }) => rows.map(({ key }) => key).join(" "));
  return keys ? keys.split(" ") : [];
}

/** All rows as they stand: whoever reads them draws anew with every key typed in one of them. */
export const useAllRows = <Row extends object>(form: FormRows<Row>) =>
  useSyncExternalStore(form.subscribe, () => form.get().rows);
