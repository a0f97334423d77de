import { sampleId } from "../sampleId";

const PARTS = ["Фильтр", "Подшипник", "Ремень", "Уплотнение", "Датчик", "Рукав", "Палец", "Втулка"];
const SIZES = ["малый", "средний", "усиленный", "северный"];
/** Of so many the factory has too few. */
const LOW = 300;

/** A company's large catalog, with what its main warehouse has of each part. */
export const factoryStock = () =>
  Array.from({ length: 2000 }, (_, index) => ({
    id: sampleId("factoryPart", index + 1),
    name: `${PARTS[index % PARTS.length]} ${SIZES[index % SIZES.length]} ${index + 1}`,
    article: `ГР-${String(index + 1).padStart(4, "0")}`,
    unit: "шт",
    minQuantity: 4,
    quantity: index < LOW ? index % 4 : 20,
  }));
