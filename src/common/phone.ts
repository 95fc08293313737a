import { check } from '@/platform/dialogs'

/** Mobile numbers of mainland China. */
export function isMobile(phone: string): boolean {
  return /^1[3-9]\d{9}$/.test(phone)
}

/** Tells what is wrong with the number that a code should go to. */
export function checkPhone(phone: string): boolean {
  return check(phone, '请输入手机号') && check(isMobile(phone), '手机号码不正确')
}

/** A number as it is typed, pasted or filled in from an address book: without spaces, dashes and the country's code. */
export function tidyPhone(text: string): string {
  return text.replace(/\D/g, '').replace(/^(?:00)?86(?=1)/, '').slice(0, 11)
}
