/*
 * Shows one part with its free stock per warehouse, taken from two queries that load
 * independently. The part is picked by its id from the list found by article, and the stock is
 * asked for by the id alone. Either half can appear, fail or be missing without holding back the
 * reading of the other, but the stock is drawn only under a part that was found.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { type CatalogPart, type StockRow, WAREHOUSE_KIND_LABELS } from "@/model/parts/stockRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { ErrorText } from "@/ui/ErrorText";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { companyParts, partStock } from "../queries";

/** One part of the catalog, and what is free of it in each warehouse. */
export function StockPartScreen() {
  // A missing parameter becomes an empty string, which keeps the queries that need it switched
  // off.
  const { partId = "", article = "" } = useLocalSearchParams<{ partId: string; article: string }>();
  const { text } = useTheme();
  const parts = useQuery({ ...companyParts(article), enabled: !!partId && !!article });
  const stock = useQuery({ ...partStock(partId), enabled: !!partId });
  // Without an article the query names the whole catalog, which another screen may have read.
  const found = article ? parts.data : undefined;
  // Several parts may share an article.
  const part = found?.find(({ id }) => id === partId);
  // A refetch ignores enabled, so without an article the parts query has to stay out of the
  // refresh, or it would read the whole catalog.
  return (
    <Screen refresh={article ? [parts, stock] : [stock]}>
      {(parts.isLoading || stock.isLoading) && <Spinner />}
      {(parts.isError || stock.isError) && <ErrorText text="Не удалось загрузить запчасть и остатки" />}
      {found && !part && <Text style={text.body}>Запчасть не найдена</Text>}
      {part && <Part part={part} stock={stock.data} />}
    </Screen>
  );
}

/**
 * Undefined stock is not known yet and leaves its section out, while an empty list says that there
 * is none. A warehouse with -2 available shows 0.
 */
function Part({ part, stock }: { part: CatalogPart; stock: StockRow[] | undefined }) {
  const { text } = useTheme();
  const { name, article, maker, analogs, unit } = part;
  return (
    <>
      <Section title={name}>
        <Row label="Артикул" value={article} />
        {!!maker && <Row label="Производитель" value={maker} />}
        {analogs.length > 0 && <Row label="Аналоги" value={analogs.join(", ")} />}
      </Section>
      {stock && (
        <Section title="Остатки по складам">
          {stock.length === 0 && <Text style={text.secondary}>Остатков нет</Text>}
          {stock.map(({ warehouse, available }) => (
            <Row
              key={warehouse.id}
              label={dots(warehouse.name, WAREHOUSE_KIND_LABELS[warehouse.kind])}
              value={`Свободно ${formatNumber(Math.max(0, available))} ${unit}`}
            />
          ))}
        </Section>
      )}
    </>
  );
}
