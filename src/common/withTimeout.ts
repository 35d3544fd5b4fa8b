/** Settles as `work` does; when that takes longer than `ms`, fails with `message`, and a late result is ignored. */
export function withTimeout<T>(work: Promise<T>, ms: number, message: string): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), ms)
    work.finally(() => clearTimeout(timer)).then(resolve, reject)
  })
}
