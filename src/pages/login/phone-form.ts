import { computed, reactive, watch } from 'vue'
import { checkPhone } from '@/common/phone'
import { check } from '@/platform/dialogs'
import { store } from '@/store'

/** The form with a phone number and the code sent to it. */
export function usePhoneForm() {
  const model = reactive({ phone: '', code: '' })
  /** Only highlights the button; `checkModel` decides whether the form can be sent. */
  const isReady = computed(() => model.phone.length === 11 && model.code.length === 6)
  const checkModel = () => checkPhone(model.phone) && check(model.code, '请输入验证码')
  // a session that was void at once has used up its code
  watch(() => store.token, token => token || (model.code = ''))
  return { model, isReady, checkModel }
}

export function checkConsent(isCheck: boolean) {
  return check(isCheck, '登录前请先阅读并同意相关协议')
}
