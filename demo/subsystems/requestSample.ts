/*
 * Holds the service requests with which the demo starts, written as short entries instead of full
 * records. People are named by e-mail and machines by a short code, and times are hours relative
 * to the start of the server, so the data looks current whenever it runs. The stock sample and the
 * tests pick requests out of the demo by title, status and engineer, so those three are more than
 * decoration. The entries cover drafts, running works, finished, closed and cancelled ones.
 */
import type { CustomerRating } from "@/model/exchange/customerRating";
import type { RequestClaim } from "@/model/requests/claims";
import type { ReplacedUnit } from "@/model/requests/replacedUnits";
import type { Priority, RequestStatus, RequestType } from "@/model/requests/requestCodes";
import type { RequestPart } from "@/model/requests/requestDetail";
import { DEMO_ENGINEER_EMAIL, DEMO_OPERATOR_EMAIL } from "@/platform/account/demoAccounts";
import type { NewAddition } from "./additionRecord";

/**
 * What an entry leaves out falls to the code that builds the record from it. The optional fields
 * describe special situations, such as a refusal, an outside contractor or an addition that waits
 * for a signature.
 */
export interface SampleRequest {
  /**
   * Several requests may name the same machine: "Э-14" stands in four entries. It therefore does
   * not identify a request.
   */
  machine: string;
  /**
   * The stock sample looks up "Заменить стартер мини-экскаватора" by its exact title and reads the
   * id of what it finds at once. Changing that title here alone would make the sample fail.
   */
  title: string;
  description: string;
  /**
   * Also takes part in the check for required photos, so another type may change what an engineer
   * has to photograph before he can complete the works.
   */
  type: RequestType;
  priority?: Priority;
  /**
   * Has to agree with the engineer. In this list the drafts, the cancelled request and the one
   * handed outside name none; the others do.
   */
  status: RequestStatus;
  /** Whose work it is, by e-mail. */
  engineer?: string;
  /** Who reported it, by e-mail; the dispatcher when left out. */
  author?: string;
  /** Hours from the start of the server; negative: already late. */
  due?: number;
  /** Hours since it was created. */
  age: number;
  /** By their names. */
  workTypes?: string[];
  /**
   * The person is given by e-mail, like the engineer. The entry that uses it names no engineer,
   * which matches the decline step: it clears the assignee and notes who refused and why.
   */
  declined?: { by: string; reason: string };
  /** Works found on site, for which the customer has not signed yet. By its engineer, unless a name is given. */
  addition?: Omit<NewAddition, "createdBy"> & { createdBy?: string };
  /** Handed to a contractor outside the platform. */
  outside?: boolean;
  /** Of a repair under the maker's warranty. */
  claim?: RequestClaim;
  replacedUnits?: ReplacedUnit[];
  /** What its engineer has reported, where that matters elsewhere. */
  report?: {
    hours: number;
    /**
     * A name, a quantity and a unit are enough for a line. Any other field of a part can be added
     * where an entry depends on it.
     */
    parts: (Pick<RequestPart, "name" | "quantity" | "unit"> & Partial<RequestPart>)[];
  };
  /** What the customer gave for the finished works. */
  rating?: Pick<CustomerRating, "score" | "comment">;
  /** The number of the pass with which the site lets in. */
  pass?: string;
}

/**
 * The stock tests sign in with this address and expect to find both an ASSIGNED and an ON_OBJECT
 * request under it.
 */
const ORLOV = "engineer@service.example.com";
/**
 * Stands both as an engineer and as the one who declined a request.
 */
const ZUEV = "engineer2@service.example.com";
const ERSHOV = "owner@solo.example.com";
const BARSUKOV = "engineer@fleet.example.com";

/**
 * Order and status matter beyond the looks: the stock sample takes the first two assigned requests
 * of one company, and the tests take the first hit of a filtered list, so moving an entry may give
 * them another request. Age and due are read together: age 30 with due -2 means created 30 hours
 * before the start and planned for 28 hours later, thus two hours late already. With age 3 and due
 * 4 there are seven hours between creation and deadline.
 */
export const REQUESTS: SampleRequest[] = [
  {
    machine: "Э-14",
    title: "Течёт гидроцилиндр стрелы",
    description: "Масло капает со штока, за смену уходит около пяти литров. Машина стоит у южного забоя.",
    type: "BREAKDOWN",
    priority: "HIGH",
    status: "ASSIGNED",
    engineer: ORLOV,
    due: 4,
    age: 3,
    workTypes: ["Ремонт гидравлики"],
  },
  {
    machine: "П-21",
    title: "ТО-500 погрузчика",
    description: "Плановое обслуживание по моточасам. Масло и фильтры на складе карьера.",
    type: "MAINTENANCE",
    status: "ASSIGNED",
    engineer: ORLOV,
    due: 28,
    age: 20,
    workTypes: ["ТО-500"],
  },
  {
    machine: "К-07",
    title: "Не поднимает стрелу крана",
    description: "После дождя стрела поднимается рывками, на панели горит ошибка гидравлики.",
    type: "BREAKDOWN",
    priority: "CRITICAL",
    status: "IN_PROGRESS",
    engineer: ORLOV,
    due: 2,
    age: 130,
  },
  {
    machine: "Б-03",
    title: "Греется двигатель бульдозера",
    description: "Температура растёт до красной зоны через час работы. Радиатор чистили на прошлой неделе.",
    type: "DIAGNOSTICS",
    status: "ON_OBJECT",
    engineer: ORLOV,
    due: -2,
    age: 30,
    pass: "418",
    workTypes: ["ТО-500", "Ремонт гидравлики"],
    addition: {
      reason: "Потрескались патрубки радиатора",
      lines: [
        { kind: "WORK", name: "Замена патрубков", hours: 1.5, rate: 2500, total: null },
        {
          kind: "PART",
          name: "Патрубок",
          article: "Т16-077",
          quantity: 2,
          unit: "шт",
          price: 1840,
          total: null,
        },
      ],
    },
  },
  {
    machine: "Э-02",
    title: "Заменить стартер мини-экскаватора",
    description: "Стартер щёлкает, но не крутит. Новый стартер у кладовщика.",
    type: "REPAIR",
    status: "COMPLETED_BY_ENGINEER",
    engineer: ORLOV,
    due: -5,
    age: 50,
  },
  {
    machine: "Э-02",
    title: "Скрипит поворотная платформа",
    description: "Скрип при повороте с нагрузкой.",
    type: "REPAIR",
    priority: "LOW",
    status: "ASSIGNED",
    engineer: ZUEV,
    due: 50,
    age: 34,
  },
  {
    machine: "П-21",
    title: "Отказ насоса рулевого управления",
    description: "Руль тяжёлый, насос воет. Машина на гарантии.",
    type: "WARRANTY",
    priority: "HIGH",
    status: "IN_PROGRESS",
    engineer: ZUEV,
    due: 6,
    age: 26,
  },
  {
    machine: "Э-14",
    title: "Порван рукав высокого давления",
    description: "Рукав на ковше лопнул, площадка залита маслом.",
    type: "BREAKDOWN",
    priority: "CRITICAL",
    status: "DRAFT",
    due: 5,
    age: 1,
  },
  {
    machine: "К-07",
    title: "Проверить тормоз лебёдки",
    description: "Груз проседает на пять сантиметров после остановки.",
    type: "DIAGNOSTICS",
    priority: "HIGH",
    status: "DRAFT",
    age: 12,
    declined: { by: ZUEV, reason: "Нет стенда для проверки тормоза, нужен крановый механик" },
  },
  {
    machine: "Б-03",
    title: "Заменить башмаки гусеницы",
    description: "Три башмака слева треснули.",
    type: "REPAIR",
    status: "CLOSED",
    engineer: ORLOV,
    due: -160,
    age: 200,
    rating: { score: 5, comment: "Приехали в тот же день" },
  },
  {
    machine: "Э-14",
    title: "ТО-250 экскаватора",
    description: "Плановое обслуживание.",
    type: "MAINTENANCE",
    status: "CANCELLED",
    due: -100,
    age: 150,
  },
  {
    machine: "П-21",
    title: "Горит лампа давления масла",
    description: "Лампа загорается на холостом ходу.",
    type: "DIAGNOSTICS",
    status: "ASSIGNED",
    engineer: DEMO_ENGINEER_EMAIL,
    due: 5,
    age: 4,
  },
  {
    machine: "Э-14",
    title: "Замена зубьев ковша",
    description: "Зубья сточены, коронки на складе карьера.",
    type: "REPAIR",
    status: "ON_OBJECT",
    engineer: DEMO_ENGINEER_EMAIL,
    due: 2,
    age: 10,
  },
  {
    machine: "ТР-1",
    title: "Не включается задний мост",
    description: "Блокировка не срабатывает с весны.",
    type: "REPAIR",
    status: "DRAFT",
    due: 24,
    age: 5,
  },
  {
    machine: "ЭП-5",
    title: "Подтекает стрела погрузчика",
    description: "Масло под нижним пальцем стрелы.",
    type: "REPAIR",
    priority: "HIGH",
    status: "IN_PROGRESS",
    engineer: ERSHOV,
    due: 3,
    age: 20,
  },
  {
    machine: "ТР-1",
    title: "ТО перед посевной",
    description: "Масло, фильтры, ремни.",
    type: "MAINTENANCE",
    status: "COMPLETED_BY_ENGINEER",
    engineer: ERSHOV,
    due: -10,
    age: 60,
  },
  {
    machine: "БЛ-101",
    title: "Стук в заднем мосту",
    description: "Стук при разгоне с грузом, рейсы остановлены.",
    type: "BREAKDOWN",
    priority: "CRITICAL",
    status: "ASSIGNED",
    engineer: BARSUKOV,
    author: "operator@fleet.example.com",
    due: 3,
    age: 2,
  },
  {
    machine: "БЛ-102",
    title: "Не держит стояночный тормоз",
    description: "На уклоне самосвал скатывается с затянутым тормозом.",
    type: "BREAKDOWN",
    priority: "HIGH",
    status: "IN_PROGRESS",
    engineer: BARSUKOV,
    author: DEMO_OPERATOR_EMAIL,
    due: -3,
    age: 34,
  },
  {
    machine: "БЛ-201",
    title: "Ремонт поворотного редуктора",
    description: "Редуктор отдан на ремонт по договору, подрядчик приедет со своим краном.",
    type: "REPAIR",
    priority: "HIGH",
    status: "ASSIGNED",
    due: 4,
    age: 30,
    outside: true,
    addition: {
      reason: "Разбит подшипник опоры",
      createdBy: "Корнев Илья Фёдорович",
      send: true,
      lines: [{ kind: "WORK", name: "Замена подшипника опоры", hours: 5, rate: 3100, total: null }],
    },
  },
  {
    machine: "БЛ-301",
    title: "Течь радиатора",
    description: "Антифриз уходит за две смены.",
    type: "REPAIR",
    status: "CLOSED",
    engineer: BARSUKOV,
    due: -220,
    age: 260,
  },
];
