/** An empty `name` field takes the file's name without its ending; nothing when that is empty too. */
export function nameForForm<T extends Record<string, unknown>>(form: T, fileName: string): T | undefined {
  if (!('name' in form) || String(form.name ?? '').trim()) return form
  const name = fileName.trim().replace(/\.[^.\\/]*$/, '')
  return name ? { ...form, name } : undefined
}
