/** Books without a picture get a plain cover, so that they line up with the others. */
export const coverOf = ({ photo }: { photo?: string | null }) => photo || '/static/book/cover.png'
