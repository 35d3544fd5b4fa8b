import DoIUse from 'doiuse/lib/DoIUse.js'

/** Lengths in rpx: 750 of them are the width of the app's column. */
const rpx = {
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (declaration.value.includes('rpx')) {
      declaration.value = declaration.value.replace(/(-?[\d.]+)rpx\b/g, 'calc(var(--rpx) * $1)')
    }
  },
}

/** Features that only refine: a page still works and looks right on a phone that lacks them. */
const refinements = [
  'css-containment', 'css-content-visibility', 'css-focus-visible', 'css-overscroll-behavior', 'css-resize', 'css-scrollbar',
  'text-size-adjust',
]

const hasFallback = ({ type, prop, parent }) => type === 'decl' && parent.nodes.filter(node => node.prop === prop).length > 1

const checker = new DoIUse({
  ignore: refinements,
  ignoreFiles: ['**/node_modules/**'],
  onFeatureUsage({ featureData, usage }) {
    if (featureData.missing && !hasFallback(usage)) throw usage.error(`${featureData.title}: unknown to ${featureData.missing}`)
  },
})

/** Stops at styles of our own that the oldest phones named in package.json don't understand. */
const oldPhones = {
  postcssPlugin: 'old-phones',
  // Its own warnings would also name what those phones understand in part.
  Once: root => checker.postcss(root, { warn() {} }),
}

export default { plugins: [oldPhones, rpx] }
