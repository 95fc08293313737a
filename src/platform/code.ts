import { check } from './dialogs'

/**
 * Code that never comes belongs to an older build than the server has. A reload fetches the latest, and keeps the open pages;
 * without a server it would lose the whole app, and the learner hears why nothing happens.
 */
export async function canReload(): Promise<boolean> {
  return check(await fetch(location.href).then(({ ok }) => ok, () => false), '网络异常请检查网络设置')
}
