/** Who runs the platform, and acts as the agent in paid deals. */
export const PLATFORM_OPERATOR = {
  name: "ООО «КАЛВОР»",
  fullName: "Общество с ограниченной ответственностью «КАЛВОР»",
  ogrn: "1267700000017",
  inn: "7701000019",
  kpp: "770101001",
  address: "101000, г. Москва, ул. Карьерная, д. 1",
  email: "office@kalvor.example.com",
  phone: "+7 495 000-00-00",
  director: "Громов А. С.",
  bank: {
    account: "40702810100000010001",
    name: "АО «Опорный банк», г. Москва",
    bik: "049999777",
    correspondentAccount: "30101810700000000777",
  },
  arbitrationCourt: "Арбитражным судом города Москвы",
} as const;

/**
 * Taken from the constant above when the module loads, so a change of requisites there reaches
 * this line too. It carries just the name, the two registration numbers and the address; bank,
 * court and contact details are read from the object.
 */
const { name, ogrn, inn, address } = PLATFORM_OPERATOR;
export const PLATFORM_OPERATOR_LINE = `${name} (ОГРН ${ogrn}, ИНН ${inn}, адрес: ${address})`;
