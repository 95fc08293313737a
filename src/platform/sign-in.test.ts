import type { SocialLoginPlugin } from '@capgo/capacitor-social-login'
import { expect, it, vi } from 'vitest'
import { signInWithApple } from './sign-in'

const socialLogin = vi.hoisted(() => ({ initialize: vi.fn<SocialLoginPlugin['initialize']>(), login: vi.fn(), logout: vi.fn<SocialLoginPlugin['logout']>() }))
vi.mock('./device', () => ({ isPhoneApp: true }))
vi.mock('@capacitor/core', () => ({ registerPlugin: () => socialLogin }))

it('asks an iPhone for the Apple id, and keeps no proof of it there', async () => {
  socialLogin.login.mockResolvedValueOnce({ provider: 'apple', result: { accessToken: null, idToken: 'proof', profile: { user: '000123.abc', email: null, givenName: null, familyName: null } } })
  socialLogin.logout.mockRejectedValueOnce(new Error('Not logged in; Cannot logout'))
  expect(await signInWithApple()).toBe('000123.abc')
  expect(socialLogin.initialize).toHaveBeenCalledWith({ apple: { redirectUrl: '' } })
  expect(socialLogin.login).toHaveBeenCalledWith({ provider: 'apple', options: { scopes: [] } })
  expect(socialLogin.logout).toHaveBeenCalledWith({ provider: 'apple' })

  vi.spyOn(console, 'warn').mockImplementation(() => {})
  socialLogin.login.mockRejectedValueOnce(new Error('AuthorizationError error 1001.'))
  expect(await signInWithApple()).toBeUndefined()
})
