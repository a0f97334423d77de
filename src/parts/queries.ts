import { at } from "@/core/at";
import { read } from "@/core/read";
import type {
  CustomerPartApproval,
  EngineerPartReceipt,
  MarketMonthSummary,
  MarketPriceListStatus,
  MarketQuote,
  MarketQuoteItem,
  PartsShopApplication,
  RepairPurchase,
} from "@/model/parts/marketRecords";
import type {
  ArticlePriceHint,
  ByArticle,
  OwnPriceHint,
  PriceHistoryEntry,
  SupplierContact,
} from "@/model/parts/priceRecords";
import type {
  PartQuote,
  PartQuoteItem,
  PurchaseCandidate,
  SupplierPromise,
} from "@/model/parts/quoteRecords";

/** A price request as its buyer sees it. */
export const partQuote = (id: string) => read<PartQuote>(["part-quotes", "one", id], at("part-quotes", id));

/** The buyer's price requests and orders that are not over. */
export const openPartQuotes = () =>
  read<PartQuoteItem[]>(["part-quotes", false], at("part-quotes"), { query: { status: "OPEN" } });

/** What suppliers have promised to make good. */
export const supplierPromises = () =>
  read<SupplierPromise[]>(["part-quotes", "promises"], at("part-quotes", "promises"));

/** Planned parts of open repairs, which one purchase can gather. */
export const purchaseCandidates = () =>
  read<PurchaseCandidate[]>(["part-quotes", "purchase-candidates"], at("part-quotes", "purchase-candidates"));

/** The buyer's own suppliers. */
export const supplierContacts = () => read<SupplierContact[]>(["supplier-contacts"], at("supplier-contacts"));

const HINTS_FRESH_MS = 60_000;

/** What sellers ask who deliver this brand to this city. */
export const marketPriceHints = (asked: { brand: string; city: string; articles: string }) =>
  read<ByArticle<ArticlePriceHint>>(
    ["part-quotes", "price-hints", asked.brand, asked.city, asked.articles],
    at("part-quotes", "price-hints"),
    { query: asked, staleTime: HINTS_FRESH_MS },
  );

/** What the buyer's own suppliers ask. */
export const ownPriceHints = (articles: string) =>
  read<ByArticle<OwnPriceHint[]>>(
    ["supplier-contacts", "price-hints", articles],
    at("supplier-contacts", "price-hints"),
    { query: { articles }, staleTime: HINTS_FRESH_MS },
  );

/** What was paid for these articles before, but for this price request itself. */
export const priceHistory = (quoteId: string, articles: string) =>
  read<ByArticle<PriceHistoryEntry[]>>(
    ["part-quotes", "price-history", quoteId, articles],
    at("part-quotes", "price-history"),
    { query: { articles, exceptQuoteId: quoteId } },
  );

/** A price request as a seller sees it. */
export const marketQuote = (id: string) =>
  read<MarketQuote>(["parts-market", "one", id], at("parts-market", id));

export type MarketScope = "open" | "mine";

/** The price requests that reach a seller, or those that he has answered. */
export const marketQuotes = (scope: MarketScope) =>
  read<MarketQuoteItem[]>(["parts-market", scope], at("parts-market"), { query: { scope } });

/** The state of the seller's own price list. */
export const marketPriceList = () =>
  read<MarketPriceListStatus>(["parts-market", "price-list"], at("parts-market", "price-list"));

export const marketSummary = () =>
  read<MarketMonthSummary>(["parts-market", "summary"], at("parts-market", "summary"));

/** The company's application to sell parts without being a dealer. */
export const partsShop = () => read<PartsShopApplication>(["parts-shop"], at("parts-shop"));

/** Parts that have come for a service request, which its engineer confirms. */
export const engineerPartReceipts = (requestId: string) =>
  read<EngineerPartReceipt[]>(
    ["engineer-part-receipts", requestId],
    at("requests", requestId, "engineer-part-receipts"),
  );

/** What was bought for a service request. */
export const repairPurchases = (requestId: string) =>
  read<RepairPurchase[]>(
    ["requests", requestId, "part-purchases"],
    at("requests", requestId, "part-purchases"),
  );

/** The parts that a contractor has found for a customer's request. */
export const partApprovals = (requestId: string) =>
  read<CustomerPartApproval[]>(
    ["requests", requestId, "part-approvals"],
    at("requests", requestId, "part-approvals"),
  );
