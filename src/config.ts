// Everything that differs between deployments. Each value can be set in the build's environment (or a file
// `.env.local`); what is not set works with the sample servers that `npm start` brings along.
const env: Record<string, string | undefined> = import.meta.env ?? {}

/** Where the web site stands, which carries the sample servers too. */
const site = env.VITE_SITE_URL ?? globalThis.location?.origin ?? 'http://localhost:5173'

export const config = {
  courseUrl: env.VITE_COURSE_URL ?? `${site}/sample/course`,
  userUrl: env.VITE_USER_URL ?? `${site}/sample/user`,
  dataUrl: env.VITE_DATA_URL ?? `${site}/sample/data`,
  mallUrl: env.VITE_MALL_URL ?? `${site}/sample/mall`,
  searchUrl: env.VITE_SEARCH_URL ?? `${site}/sample/search`,
  /** Prefix of share links: this address followed by a page's path. */
  shareUrl: env.VITE_SHARE_URL ?? `${site}/`,
  /** The web site's WeChat sign-in page. */
  wxUrl: env.VITE_WX_URL ?? `${site}/pages/login/wxLogin`,

  /** Identifies this client to the user server when it asks for an app key. */
  clientSecret: env.VITE_CLIENT_SECRET ?? '5d1c0f7a92be4836a1f0c7d4e8b93f62',
  /** Goes into the signature of order cancellations. */
  signingSalt: env.VITE_SIGNING_SALT ?? 'sample-salt-0001',
  /** Enciphers identifiers in links; the web site's links use the same key. */
  identifierKey: env.VITE_IDENTIFIER_KEY ?? 'qmvtkoyh2615',
  /** Enciphers the knowledge base's requests and replies: 32 bytes in Base64. */
  knowledgeKey: env.VITE_KNOWLEDGE_KEY ?? 'c2FtcGxlLWtub3dsZWRnZS1rZXktMzItYnl0ZXMtLS0=',

  /** Opens the phone app from its web pages. */
  callAppProtocol: env.VITE_APP_PROTOCOL ?? 'redade',
  callAppPackage: env.VITE_APP_PACKAGE ?? 'io.redade',
}
