/** The light build of hls.js comes without types. */
declare module 'hls.js/light' {
  export { default } from 'hls.js'
}
