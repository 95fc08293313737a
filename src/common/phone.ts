import { toast } from '@/platform/dialogs'

/** Mobile numbers of mainland China. */
export function isMobile(phone: string): boolean {
  return /^1[3-9]\d{9}$/.test(phone)
}

/** Tells what is wrong with the number that a code should go to. */
export function checkPhone(phone: string): boolean {
  if (isMobile(phone))
    return true
  toast(phone ? '手机号码不正确' : '请输入手机号')
  return false
}
