import type { Endpoints } from './server.ts'
import { time3 } from '../src/common/time.ts'

let lastId = 0

/** Opens a record that a later one refers back to. */
const open = () => ({ id: ++lastId })

export default {
  '/api/data/appStartPath': () => null,
  '/api/data/userLoginRecord': open,
  '/api/data/moduleRecord': open,
  '/api/data/popularityRecord': open,
  '/api/data/courseFreeViewRecord': open,
  '/api/data/courseHomeworkRecord': ({ id }) => ({ id: id || ++lastId }),
  '/api/data/courseMaterialRecord': ({ id, type, playTime }) => ({
    id: id ?? ++lastId,
    palyPauseId: type === 1 ? ++lastId : null,
    playStartTime: time3(),
    playTime: playTime ?? 0,
  }),
  '/api/data/contentViewRecord': ({ id }) => ({ id: id ?? ++lastId }),
  '/api/data/audioInfoViewRecord': ({ id }) => ({ id: id ?? ++lastId }),
  '/api/data/articleViewRecord': ({ id, articleViewRecordId }) => ({ id: id ?? articleViewRecordId ?? ++lastId }),
  '/api/data/contentCollectionRecord': () => null,
  '/api/data/contentShareRecord': () => null,
  '/api/data/userLikeRecord': () => null,
  '/api/data/userOrderRecord': () => null,
  '/api/data/userOrderPayRecord': () => null,
  '/api/data/userCommentRecord': ({ id }) => ({ id: id ?? ++lastId }),
  '/api/data/userCommentFavourRecord': () => null,
  '/api/data/cateRecord': () => null,
} satisfies Endpoints
