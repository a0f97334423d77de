/*
 * Turns the counts of what a company already has into the checklist it works through while setting
 * up. onboardingSteps picks the rows of the STEPS table that suit the company's mode, then calls
 * each row's hint and done with the same counts, so the caller gets texts and flags instead of
 * functions. The order of the table is the order of the result. Nothing is remembered between
 * calls: a step whose count falls back to zero is open again.
 */
import { type CompanyMode, modeHasClients } from "@/model/company/companies";
import type { RequisiteKey } from "@/model/company/requisites";
import { requisiteNames } from "../requisites/requisitesRules";

/** What a company has already. */
export interface OnboardingCounts {
  /**
   * Decides twice: which steps the company gets at all, and which wording byMode picks for the
   * hints on requests and acts.
   */
  mode: CompanyMode;
  missingRequisites: RequisiteKey[];
  engineers: number;
  engineersWithoutApp: number;
  clients: number;
  equipment: number;
  operators: number;
  equipmentWithoutOperator: number;
  sites: number;
  requests: number;
  closedRequests: number;
  profile: { brands: number; equipmentKinds: number; cities: number; inCatalog: boolean };
}

/**
 * when sees only the mode, as it settles whether the step exists for such a company. hint and done
 * see all the counts, and hint is called for finished steps too, so it needs a text for that case.
 */
interface StepRow {
  code: string;
  title: string;
  /** Where it is done. */
  to: string;
  /** Every company when left out. */
  when?(mode: CompanyMode): boolean;
  hint(counts: OnboardingCounts): string;
  done(counts: OnboardingCounts): boolean;
}

const hasEngineers = (mode: CompanyMode) => mode === "FACTORY" || mode === "SERVICE_CENTER";
/**
 * Used both to let in the two operator steps and to choose the fleet wording in byMode.
 */
const isFleet = (mode: CompanyMode) => mode === "FLEET_OWNER";

/** A hint that differs for those who work alone and for fleets. */
const byMode =
  (solo: string, fleet: string, other: string) =>
  ({ mode }: OnboardingCounts) =>
    mode === "SOLO_ENGINEER" ? solo : isFleet(mode) ? fleet : other;

/**
 * Each entry is either the words for what is lacking or false, and the filter leaves the words.
 * With brands 0, equipmentKinds 3, cities 2 and inCatalog false, the result is «марки» and
 * «включите «Показывать в каталоге»». The profile step takes both its hint and its done from this
 * list, so the two cannot disagree.
 */
const lacksOf = ({ profile }: OnboardingCounts) =>
  [
    profile.brands === 0 && "марки",
    profile.equipmentKinds === 0 && "виды техники",
    profile.cities === 0 && "города выезда",
    !profile.inCatalog && "включите «Показывать в каталоге»",
  ].filter((lack) => lack !== false);

/**
 * "as const" keeps each code and route as a literal type, while "satisfies" still checks the rows
 * against StepRow. Annotating the table as StepRow[] instead would widen the codes to string in
 * OnboardingStep as well.
 */
const STEPS = [
  {
    code: "requisites",
    title: "Заполните реквизиты",
    to: "/requisites",
    hint: ({ missingRequisites: lacks }) =>
      lacks.length > 0
        ? `Для актов не хватает: ${requisiteNames(lacks)}`
        : "Реквизиты попадут в шапку каждого акта",
    done: ({ missingRequisites }) => missingRequisites.length === 0,
  },
  {
    code: "engineers",
    title: "Добавьте инженеров",
    to: "/staff",
    when: hasEngineers,
    hint: () => "Каждому — своя учётная запись: он войдёт в приложение и увидит свои заявки",
    done: ({ engineers }) => engineers > 0,
  },
  {
    code: "app",
    title: "Инженеры поставили приложение",
    to: "/staff",
    when: hasEngineers,
    hint: ({ engineers, engineersWithoutApp }) =>
      engineers === 0
        ? "После того как заведёте инженеров: ссылка на скачивание — в сообщении «Отправьте сотруднику»"
        : `Ещё не входили из приложения: ${engineersWithoutApp}. Кто именно — колонка «Приложение» в «Пользователях»`,
    // The first condition matters for a company with no engineers: nobody lacks the app there, and
    // the second condition alone would count the step as done.
    done: ({ engineers, engineersWithoutApp }) => engineers > 0 && engineersWithoutApp === 0,
  },
  {
    code: "clients",
    title: "Добавьте клиента",
    to: "/(tabs)/clients",
    when: modeHasClients,
    hint: () => "Чья техника: заказчик попадёт в заявку и акт",
    done: ({ clients }) => clients > 0,
  },
  {
    code: "equipment",
    title: "Добавьте технику",
    to: "/request/new",
    hint: () => "Марка, модель, номер, моточасы — по ним история машины и ТО",
    done: ({ equipment }) => equipment > 0,
  },
  {
    code: "operators",
    title: "Добавьте операторов",
    to: "/staff",
    when: isFleet,
    hint: () => "Машинистам — учётную запись и их машины: о поломке и моточасах они сообщат с телефона",
    done: ({ operators }) => operators > 0,
  },
  {
    code: "machineOperators",
    title: "Закрепите машины за операторами",
    to: "/equipment",
    when: isFleet,
    // No operators comes first, since there is nobody yet to assign. After that the number of free
    // machines chooses between the instruction and the closing text.
    hint: ({ operators, equipmentWithoutOperator: free }) => {
      if (operators === 0)
        return "После того как заведёте операторов: «Техника» → машина → «Операторы» → «Закрепить»";
      return free > 0
        ? `Без оператора: ${free}. «Техника» → «Без оператора» → машина → «Закрепить оператора»`
        : "У каждой машины есть оператор: он видит её в приложении, сообщает о поломке и вносит моточасы";
    },
    // With no machines the number without an operator is zero too, so equipment and operators are
    // both asked for. For example, 5 machines, 2 operators and 1 free machine leave the step open;
    // at 0 free machines it is done.
    done: ({ equipment, operators, equipmentWithoutOperator }) =>
      equipment > 0 && operators > 0 && equipmentWithoutOperator === 0,
  },
  {
    code: "sites",
    title: "Добавьте объект",
    to: "/request/new",
    hint: () => "Где работает техника: адрес и контакт на месте",
    done: ({ sites }) => sites > 0,
  },
  {
    code: "request",
    title: "Создайте первую заявку",
    to: "/request/new",
    hint: byMode(
      "И возьмите её в работу",
      "И передайте подрядчику — из каталога исполнителей или на биржу",
      "И назначьте инженера",
    ),
    done: ({ requests }) => requests > 0,
  },
  {
    code: "act",
    title: "Проведите заявку до акта",
    to: "/(tabs)",
    hint: byMode(
      "Принять, на объекте, завершить с фото, стоимость и закрыть — акт сформируется сам",
      "Подрядчик выполнит работы и закроет своим актом — вы примете работы, и заявка закроется",
      "Инженер принимает, отмечает «На объекте» и завершает с фото; диспетчер проверяет и закрывает — акт сформируется сам",
    ),
    done: ({ closedRequests }) => closedRequests > 0,
  },
  {
    code: "profile",
    title: "Заполните профиль исполнителя",
    to: "/contractor-profile",
    when: modeHasClients,
    hint: (counts) => {
      const lacks = lacksOf(counts);
      return lacks.length === 0
        ? "Вас видно в каталоге — заказчики могут передать заявку напрямую"
        : `Заказчики ищут исполнителей по марке, технике и городу, заявки с биржи приходят по ним. Не хватает: ${lacks.join(", ")}`;
    },
    done: (counts) => lacksOf(counts).length === 0,
  },
] as const satisfies readonly StepRow[];

/** What a new company sets up, in order. */
export function onboardingSteps(counts: OnboardingCounts) {
  // The StepRow annotation is needed because rows without a when have no such property in their
  // literal types. A missing when gives undefined, which "?? true" turns into shown, while a false
  // from when stays false. For SOLO_ENGINEER this drops engineers, app, operators and
  // machineOperators.
  return STEPS.filter((step: StepRow) => step.when?.(counts.mode) ?? true).map(
    ({ code, title, to, hint, done }) => ({ code, title, to, hint: hint(counts), done: done(counts) }),
  );
}
/**
 * Taken from the function's result, so a row added to STEPS extends the union of codes and routes
 * by itself.
 */
export type OnboardingStep = ReturnType<typeof onboardingSteps>[number];
