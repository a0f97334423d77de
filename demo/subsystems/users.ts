/*
 * Turns a compact table of demo accounts into full `Person` objects and registers them as a
 * subsystem. A row holds what differs between accounts; `people` derives the rest from the row's
 * position and from the form of its email address. Other sample data refers to people by email, as
 * the visit samples do when they look up an engineer, so an address serves as a key as well as a
 * login.
 */
import type { Role } from "@/model/company/companies";
import { DEMO_ENGINEER_EMAIL, DEMO_OPERATOR_EMAIL } from "@/platform/account/demoAccounts";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { CompanyKey } from "./companies";

/** Every account signs in with this password, and confirms an unknown device with this code. */
export const PASSWORD = "karier-2026";
export const LOGIN_CODE = "123456";

/**
 * One account in the demo world. The flags are independent of `role`: a platform administrator
 * here is a MANAGER by role, and a demo account keeps the role of the person it shows.
 */
export interface Person {
  id: string;
  email: string;
  fullName: string;
  phone: string;
  role: Role;
  company: CompanyKey;
  password: string;
  /** An administrator issued the password. */
  mustChangePassword: boolean;
  /** May look at everything and change nothing. */
  demo: boolean;
  /** An administrator has blocked the account. */
  isBlocked?: boolean;
  /** Sees the platform's own figures and payments. */
  platformAdmin?: boolean;
  /** The branch of a fleet to which he is bound. */
  branchName?: string;
}

/**
 * Row order matters, because the position gives the id and the phone number. A row inserted in the
 * middle shifts both for everybody after it, so add new people at the end.
 */
const PEOPLE: [email: string, company: CompanyKey, role: Role, fullName: string, branchName?: string][] = [
  ["dispatcher@factory.example.com", "factory", "DISPATCHER", "Лапина Ольга Игоревна"],
  ["engineer@factory.example.com", "factory", "ENGINEER", "Гусев Андрей Павлович"],
  ["engineer2@factory.example.com", "factory", "ENGINEER", "Ким Виктор Алексеевич"],
  ["engineer3@factory.example.com", "factory", "ENGINEER", "Носов Юрий Данилович"],
  ["engineer4@factory.example.com", "factory", "ENGINEER", "Хасанов Ильдар Маратович"],
  ["manager@factory.example.com", "factory", "MANAGER", "Журавлёв Кирилл Олегович"],
  ["admin@factory.example.com", "factory", "ADMIN", "Сомова Вера Артёмовна"],
  ["dispatcher@service.example.com", "service", "DISPATCHER", "Белова Анна Сергеевна"],
  ["engineer@service.example.com", "service", "ENGINEER", "Орлов Игорь Викторович"],
  ["engineer2@service.example.com", "service", "ENGINEER", "Зуев Максим Ильич"],
  ["manager@service.example.com", "service", "MANAGER", "Рощин Денис Юрьевич"],
  ["admin@service.example.com", "service", "ADMIN", "Котова Марина Львовна"],
  ["owner@solo.example.com", "solo", "OWNER", "Ершов Павел Семёнович"],
  ["dispatcher@solo.example.com", "solo", "DISPATCHER", "Ершова Нина Петровна"],
  ["engineer@solo.example.com", "solo", "ENGINEER", "Чижов Роман Глебович"],
  ["manager@solo.example.com", "solo", "MANAGER", "Лисин Фёдор Ильич"],
  ["admin@solo.example.com", "solo", "ADMIN", "Бобров Егор Тарасович"],
  ["dispatcher@fleet.example.com", "fleet", "DISPATCHER", "Соколова Ирина Олеговна"],
  ["engineer@fleet.example.com", "fleet", "ENGINEER", "Барсуков Олег Никитич"],
  ["manager@fleet.example.com", "fleet", "MANAGER", "Волков Степан Андреевич"],
  ["admin@fleet.example.com", "fleet", "ADMIN", "Воронина Елена Денисовна"],
  ["operator@fleet.example.com", "fleet", "OPERATOR", "Медведев Тимур Рашидович"],
  ["new@service.example.com", "service", "ENGINEER", "Синицын Лев Аркадьевич"],
  [DEMO_ENGINEER_EMAIL, "service", "ENGINEER", "Демидов Иван Олегович"],
  [DEMO_OPERATOR_EMAIL, "fleet", "OPERATOR", "Машков Пётр Андреевич"],
  ["north@fleet.example.com", "fleet", "DISPATCHER", "Ларина Дарья Павловна", "Север"],
  ["platform@solo.example.com", "solo", "MANAGER", "Платонова Инна Сергеевна"],
  ["engineer2@fleet.example.com", "fleet", "ENGINEER", "Тихонов Роман Ильич"],
];

/**
 * Builds new objects on each call, so changing one result leaves the table and other results
 * alone. Ids count from 1 and phone endings from 10: the first row gets number 1 and 01-10, the
 * 28th gets 28 and 01-37. The flags follow from the address, so renaming "new@" or "platform@"
 * also changes what the account must or may do. `isBlocked` is left unset, which means not blocked
 * at the start.
 */
export const people = (): Person[] =>
  PEOPLE.map(([email, company, role, fullName, branchName], index) => ({
    id: sampleId("user", index + 1),
    email,
    fullName,
    phone: `+7 900 555-01-${String(index + 10)}`,
    role,
    company,
    password: PASSWORD,
    mustChangePassword: email.startsWith("new@"),
    demo: email.endsWith("@demo.example.com"),
    platformAdmin: email.startsWith("platform@"),
    branchName,
  }));

/** Everybody who can sign in. */
export const users = subsystem(people);
