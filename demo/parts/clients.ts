import { part } from "../part";
import { sampleId } from "../sampleId";

export interface Client {
  id: string;
  name: string;
  contactName: string;
  phone: string;
  address: string | null;
}

const sample = (): Client[] => [
  {
    id: sampleId("client", 1),
    name: "ООО «Нерудпром Север»",
    contactName: "Панин Юрий Борисович",
    phone: "+7 900 555-02-01",
    address: "Тверь, Промышленный проезд, 4",
  },
  {
    id: sampleId("client", 2),
    name: "АО «Мостоотряд-9»",
    contactName: "Галкина Инна Павловна",
    phone: "+7 900 555-02-02",
    address: "Клин, Заводская ул., 17",
  },
  {
    id: sampleId("client", 3),
    name: "КФХ «Заречье»",
    contactName: "Сычёв Антон Маркович",
    phone: "+7 900 555-02-03",
    address: null,
  },
];

export const clients = part(sample);
