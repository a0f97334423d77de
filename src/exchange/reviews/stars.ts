/** ★★★☆☆ */
export const stars = (n: number): string => "★★★★★☆☆☆☆☆".slice(5 - n, 10 - n);
