import type { InjectionKey, Ref } from 'vue'

/** Whether the panel is shown on which something stands. */
export const panelKey: InjectionKey<Readonly<Ref<boolean>>> = Symbol('panel')
