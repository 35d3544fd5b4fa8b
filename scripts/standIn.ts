import { getRequestListener } from '@hono/node-server'
import type { Plugin } from 'vite'

/** Lets the stand-in server answer, at the app's own address, whatever the development server doesn't serve itself. */
export function standIn(): Plugin {
  let loaded: typeof import('../server/app') | undefined
  let current: ReturnType<typeof import('../server/app').createStandIn>

  return {
    name: 'stand-in-server',
    apply: 'serve',
    config: () => ({ appType: 'mpa' }),
    configureServer(vite) {
      const listener = getRequestListener(async (request, env) => {
        const module = await vite.ssrLoadModule('/server/app.ts') as typeof import('../server/app')
        // Edited code takes effect at once, with the records of a fresh start.
        if (module !== loaded) current = module.createStandIn()
        loaded = module
        return current.fetch(request, env)
      })
      return () => {
        vite.middlewares.use((request, response, next) => {
          if (request.url?.startsWith('/index.html')) next()
          else void listener(request, response)
        })
      }
    },
  }
}
