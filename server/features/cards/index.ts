import type { Feature } from '../../feature'
import { cardStatistics } from './cardStatistics'
import { materialCards } from './materialCards'
import { tankReceiving } from './tankReceiving'
import { cardTanks } from './tanks'

export default [cardTanks, materialCards, tankReceiving, cardStatistics] satisfies Feature[]
