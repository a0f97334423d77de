/** What only some sample requests show: the block, who sees it, and the request's title. */
export const RARE_BLOCKS: readonly (readonly [block: string, email: string, title: string])[] = [
  ["A customer's rating", "dispatcher@service.example.com", "Заменить башмаки гусеницы"],
  ["A received site pass", "engineer@service.example.com", "Греется двигатель бульдозера"],
  ["A refund to a customer", "admin@service.example.com", "Замена тормозных накладок"],
  ["A changed act, in «Реестр документов»", "admin@fleet.example.com", "Течь радиатора"],
];
