import { ownWordsOf } from '@/common/choice'
import { today } from '@/common/time'

/** The profile while it is edited. `companyValue` and `professionalValue` are the learner's own words, even before they are confirmed. */
export function emptyForm() {
  return {
    img: '',
    name: '',
    realName: '',
    sex: '',
    dateCur: '',
    mobile: '',
    province: '',
    provinceId: '',
    city: '',
    cityId: '',
    county: '',
    countyId: '',
    company: '',
    companyId: '',
    companyValue: '',
    professional: '',
    professionalId: '',
    professionalValue: '',
    treatType: '',
    treatTypeId: '',
    knowType: '',
  }
}

export type ProfileForm = ReturnType<typeof emptyForm>

const sexes = ['', '男', '女']

/** Converts the user server's reply to the form. The reply has no ids for the area. */
export function readProfile(reply: Record<string, unknown>): ProfileForm {
  const text = (field: string) => String(reply[field] ?? '')
  return {
    ...emptyForm(),
    img: text('face'),
    name: text('alias'),
    realName: text('name'),
    sex: sexes[Number(reply.sex ?? 0)] ?? '女',
    dateCur: text('formatBirth'),
    mobile: text('phone'),
    province: text('province'),
    city: text('city'),
    county: text('county'),
    company: text('company'),
    companyId: text('companyId'),
    companyValue: ownWordsOf(text('company')),
    professional: text('professional'),
    professionalId: text('professionalId'),
    professionalValue: ownWordsOf(text('professional')),
    treatType: text('treatType'),
    treatTypeId: text('treatTypeId'),
    knowType: text('knowType'),
  }
}

/** Converts the form to what the user server expects. The phone number cannot be changed here. */
export function writeProfile({ img, name, realName, sex, dateCur, mobile, companyValue, professionalValue, ...rest }: ProfileForm) {
  return { ...rest, face: img, alias: name, name: realName, sex: sexes.indexOf(sex), birth: dateCur.replaceAll('.', '') }
}

/** Months are written YYYY.MM. */
export function isAhead(month: string): boolean {
  return month > today().slice(0, 7).replace('-', '.')
}

/** The month of a birth date; empty if it is in the future. */
export function birthMonth(date: string): string {
  const month = date.split('.').slice(0, 2).join('.')
  return isAhead(month) ? '' : month
}
