/*
 * Shows one mismatch found at the receipt of an order: its text and reason, the photo if there is
 * one, the supplier's resolution and whatever the caller adds below. It keeps no state and sends
 * nothing itself.
 */
import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { AuthImage } from "@/media/AuthImage";
import type { PartOrderLine, ReceiptDiscrepancy } from "@/model/parts/quoteRecords";
import { Lines } from "@/ui/Lines";
import { radius } from "@/ui/theme";
import { discrepancyText } from "./orderTexts";
import { SupplierResolution } from "./SupplierResolution";

interface Props {
  /** The price request's. */
  quoteId: string;
  row: ReceiptDiscrepancy;
  /** The order's. */
  lines: readonly PartOrderLine[];
  /**
   * Chooses the side for SupplierResolution and also asks for the photo as a thumb; a caller that
   * leaves it out gets the buyer's view.
   */
  seller?: boolean;
  /**
   * Only handed on to SupplierResolution, and undefined when the caller does not say.
   */
  editable?: boolean;
  /** Stands below. */
  children?: ReactNode;
}

/** Parts that did not come as ordered, and what becomes of them, for buyer and seller. */
export function Discrepancy({ quoteId, row, lines, seller = false, editable, children }: Props) {
  return (
    <>
      <Lines of={[discrepancyText(row, lines), { text: row.reason, kind: "secondary" }]} />
      {row.photoUrl && (
        <AuthImage
          url={row.photoUrl}
          thumb={seller}
          style={styles.photo}
          accessibilityLabel="Фото расхождения"
        />
      )}
      <SupplierResolution quoteId={quoteId} row={row} seller={seller} editable={editable} />
      {children}
    </>
  );
}

const styles = StyleSheet.create({ photo: { width: 144, height: 108, borderRadius: radius.md } });
