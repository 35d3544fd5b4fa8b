type NetworkType = 'wifi' | 'cellular' | 'none' | 'unknown'

const load = () => import('@capacitor/network')

export async function networkType(): Promise<NetworkType> {
  // Without a network a browser can't even load the module below.
  if (!navigator.onLine) return 'none'
  const { Network } = await load()
  return (await Network.getStatus()).connectionType
}

/** Gives the function that ends the listening. */
export function onNetworkChange(heard: (type: NetworkType) => void) {
  const listener = load().then(({ Network }) =>
    Network.addListener('networkStatusChange', ({ connectionType }) => heard(connectionType)))
  return () => void listener.then(({ remove }) => remove())
}

/** The phone has a network again, or another one. */
export const onConnected = (run: () => void) => onNetworkChange(type => { if (type !== 'none') run() })
