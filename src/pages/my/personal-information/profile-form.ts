import { ownWordsOf } from '@/common/choice'
import { today } from '@/common/time'

/** A profile while it is edited. `companyValue` and `professionalValue` are own words as typed, confirmed or not. */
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

/** The form for a profile as the user server tells it, which keeps the ids of the area to itself. */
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

/** What the user server takes back. The phone number is not changed this way. */
export function writeProfile({ img, name, realName, sex, dateCur, mobile, companyValue, professionalValue, ...rest }: ProfileForm) {
  return { ...rest, face: img, alias: name, name: realName, sex: sexes.indexOf(sex), birth: dateCur.replaceAll('.', '') }
}

/** Months are written YYYY.MM. */
export function isAhead(month: string): boolean {
  return month > today().slice(0, 7).replace('-', '.')
}

/** The month of a birth date; none when it lies ahead. */
export function birthMonth(date: string): string {
  const month = date.split('.').slice(0, 2).join('.')
  return isAhead(month) ? '' : month
}
