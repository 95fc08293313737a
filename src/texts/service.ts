import { config } from '@/config'

/** Stands in a conversation that is new, or has been quiet for long. */
export const serviceNotice = `您好，欢迎来到青穹中医！App内暂时没有在线客服。如有急事，请拨打客服电话${config.servicePhone}，服务时间为9:00-17:30。

不着急的意见和建议，可以在下方的输入框里写给我们，我们会在1-2个工作日内回复。感谢您的支持！`
