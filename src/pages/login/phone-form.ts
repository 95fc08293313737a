import { computed, reactive } from 'vue'
import { checkPhone } from '@/common/phone'
import { check } from '@/platform/dialogs'

/** A phone number and the code that was sent to it. */
export function usePhoneForm() {
  const model = reactive({ phone: '', code: '' })
  /** For the look of the button only: what is sent is what the checks let through. */
  const isReady = computed(() => model.phone.length === 11 && model.code.length === 6)
  const checkModel = () => checkPhone(model.phone) && check(model.code, '请输入验证码')
  return { model, isReady, checkModel }
}

export function checkConsent(isCheck: boolean) {
  return check(isCheck, '登录前请先阅读并同意相关协议')
}
