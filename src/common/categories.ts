import { listOf } from './reply'

export interface Category { cateId: number, cateName: string }

const all: Category = { cateId: -1, cateName: '全部' }

/** The categories as learners choose among them. */
export const withAll = (categories: readonly Category[] | null): Category[] => [all, ...listOf(categories)]

/** The category as lists are asked for it. */
export const categoryId = ({ cateId } = all) => cateId === all.cateId ? '' : cateId
