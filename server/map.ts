import { Hono } from 'hono'
import { distance, type Point, type Project } from './features/organisation/organisation'

const KEY = process.env.VITE_MAP_SERVICE_KEY ?? '0123456789abcdef0123456789abcdef'

/** The map draws everything a little beside its GPS position. */
const SHIFT: Point = { longitude: 0.0045, latitude: -0.0021 }

const toMap = ({ longitude, latitude }: Point): Point =>
  ({ longitude: longitude + SHIFT.longitude, latitude: latitude + SHIFT.latitude })

/** Where a phone must be to stand at a point of the map. */
export const toGps = ({ longitude, latitude }: Point): Point =>
  ({ longitude: longitude - SHIFT.longitude, latitude: latitude - SHIFT.latitude })

function readPoint(text = ''): Point {
  const [longitude = NaN, latitude = NaN] = text.split(',').map(Number)
  return { longitude, latitude }
}

/** The two requests of the map service that the app makes. Its refusals come with HTTP 200, its numbers as texts. */
export function mapService(projects: () => Project[]) {
  const refused = (info: string, infocode: string) => ({ status: '0', info, infocode })
  const found = (answer: object) => ({ status: '1', info: 'OK', infocode: '10000', ...answer })

  return new Hono()
    .use(async (c, next) => c.req.query('key') === KEY ? next() : c.json(refused('INVALID_USER_KEY', '10001')))
    .get('/v3/assistant/coordinate/convert', c => {
      const { longitude, latitude } = readPoint(c.req.query('locations'))
      if (Number.isNaN(longitude + latitude) || c.req.query('coordsys') !== 'gps') return c.json(refused('INVALID_PARAMS', '20000'))
      const point = toMap({ longitude, latitude })
      return c.json(found({ locations: `${point.longitude.toFixed(6)},${point.latitude.toFixed(6)}` }))
    })
    .get('/v3/geocode/regeo', c => {
      const point = readPoint(c.req.query('location'))
      if (Number.isNaN(point.longitude + point.latitude)) return c.json(refused('INVALID_PARAMS', '20000'))
      return c.json(found({ regeocode: addressAt(point, projects()) }))
    })
}

/** The service writes an empty list wherever it has no value, such as the city of a municipality. */
function addressAt(point: Point, projects: Project[]) {
  const project = projects.find(({ position, signRange }) => distance(position, point) <= signRange)
  const [, street = [], number = []] = project?.address.match(/^(\D+)(\d+号)?$/) ?? []
  return {
    formatted_address: `上海市嘉定区菊园新区${project ? project.address + project.name : ''}`,
    addressComponent: {
      country: '中国',
      province: '上海市',
      city: [],
      citycode: '021',
      district: '嘉定区',
      township: '菊园新区',
      streetNumber: { street, number },
      neighborhood: { name: [], type: [] },
      building: { name: [], type: [] },
    },
    pois: project ? [{ name: project.name }] : [],
  }
}
