/** Sums without the noise of binary fractions. */
export const sum = (amounts: number[]) => Number(amounts.reduce((total, amount) => total + amount, 0).toFixed(4))

/** What came into tanks, by their levels before and after. */
export const received = (fillings: { before: number; after: number }[]) => sum(fillings.map(({ before, after }) => after - before))
