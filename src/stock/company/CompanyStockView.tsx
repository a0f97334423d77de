/*
 * Shows the company's stock as one scrolling list: the low rows are its items, and the buttons,
 * waiting refills and headings are its header. Those who may write also load the parts catalog,
 * which reveals shortages that the low rows cannot show. "All fine" therefore depends on one query
 * for readers and on two for writers. Pulling to refresh covers the same queries.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { runsLow } from "@/model/parts/stockRules";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { StockForecast } from "../forecast/StockForecast";
import { StockLots } from "../lots/StockLots";
import { companyParts, lowStock, pendingRefills } from "../queries";
import { useCompanyStockRights } from "../useCompanyStockRights";
import { useVehicleStock } from "../useVehicleStock";
import { LowStockRow } from "./LowStockRow";
import { PendingRefills } from "./PendingRefills";

/**
 * Any value but these two reaches StockLots as undefined. The raw value is also its key, so a link
 * with another value mounts it anew with fresh state.
 */
interface Props {
  /** Which of the suppliers' tasks a link asks for: "review" or "rework". */
  supplierTasks: string | undefined;
}

/** The company's stock: whose van waits for parts, what will be missing, and what runs low. */
export function CompanyStockView({ supplierTasks }: Props) {
  const { text } = useTheme();
  const { write } = useCompanyStockRights();
  // False until the vehicle stock has loaded, so the van's button may appear a moment later.
  const hasVan = !!useVehicleStock().stock.data?.warehouses.length;
  // PendingRefills runs the same query and shares its cache entry. It is repeated here so that the
  // list's refresh can include it.
  const refills = useQuery(pendingRefills());
  const low = useQuery(lowStock());
  // Without the write right the catalog is not requested, and it is left out of the refresh list
  // too.
  const catalog = useQuery({ ...companyParts(), enabled: write });
  // False as well while the catalog is loading or has failed, so on its own it does not prove that
  // nothing is short. The "all fine" text below is therefore drawn inside the catalog's Loaded.
  const isShort = !!catalog.data?.some(runsLow);
  // Shared by both Loaded blocks, so the low rows and the catalog wait and fail with the same
  // words.
  const unread = {
    wait: <Spinner />,
    missing: "Не удалось загрузить. Проверьте связь",
    retry: "Повторить",
  };
  const allFine = <Text style={text.secondary}>Всё выше минимума.</Text>;
  return (
    <List
      data={low.data ?? []}
      keyExtractor={({ part, warehouse }) => `${warehouse.id}/${part.id}`}
      renderItem={({ item }) => <LowStockRow row={item} />}
      // The rows are low and cheap: more of them at once spare the list a draw.
      maxToRenderPerBatch={15}
      refresh={write ? [refills, low, catalog] : [refills, low]}
      ListHeaderComponent={
        <>
          <SideBySide buttons="dense">
            {hasVan && (
              <PrimaryButton secondary title="Склад в моей машине" onPress={() => router.push("/my-stock")} />
            )}
            <PrimaryButton
              secondary
              title="Пересчёт по ячейкам"
              onPress={() => router.push("/stock-cell-counts")}
            />
            <StockForecast editable={write} />
            <StockLots
              key={supplierTasks}
              supplierTasks={
                supplierTasks === "review" || supplierTasks === "rework" ? supplierTasks : undefined
              }
            />
          </SideBySide>
          <PendingRefills write={write} />
          <Text role="heading" style={[text.label, styles.caption]}>
            Заканчивается
          </Text>
          <Loaded of={low} {...unread}>
            {(rows) => {
              // The list itself draws the rows, so the header adds nothing under its heading.
              if (rows.length > 0) return null;
              // Readers have no catalog to wait for: an empty answer is enough for them.
              if (!write) return allFine;
              // A part without any stock is in the catalog alone.
              return (
                <Loaded of={catalog} {...unread}>
                  {() => !isShort && allFine}
                </Loaded>
              );
            }}
          </Loaded>
          {write && isShort && (
            <PrimaryButton
              secondary
              title="Запросить цены по тому, что заканчивается"
              onPress={() => router.push({ pathname: "/part-quotes/new", params: { lowStock: "1" } })}
            />
          )}
        </>
      }
      ListFooterComponent={<Text style={text.caption}>Приход и перемещения — в веб-кабинете, «Склад».</Text>}
    />
  );
}

const styles = StyleSheet.create({
  caption: { paddingTop: spacing.sm },
});
