/** The web page where an own supplier answers a price request without an account, and how long it can be opened. */
export const supplierLinkPath = (token: string): string => `/q/${token}`;
export const SUPPLIER_LINK_DAYS = 180;

/** The web page where a shop uploads its price list, and how long it can be opened. */
export const shopPriceLinkPath = (token: string): string => `/p/${token}`;
export const SHOP_PRICE_LINK_DAYS = 30;

/** Users type the carrier's name as they like. */
const CARRIERS: [name: RegExp, tracking: string][] = [
  [/сдэк|cdek/i, "https://www.cdek.ru/ru/tracking"],
  [/пэк|pecom/i, "https://pecom.ru/services-are/order-status/"],
  [/(?<![а-яё])кит(?![а-яё])|tk-kit/i, "https://tk-kit.ru/"],
  [/байкал/i, "https://www.baikalsr.ru/tools/tracking/"],
];

/** The page where the carrier tells where a shipment is. */
export function carrierTrackingUrl(carrier: string): string | null {
  return CARRIERS.find(([name]) => name.test(carrier))?.[1] ?? null;
}
