import { authErrorText } from '#core/account/authErrorText.ts'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'

/** Nothing when this is the password of the Tallivo account; `wrong` when it is not, or why the server could not say. */
export async function accountPasswordProblem(
  shop: ShopController,
  password: string,
  wrong: string,
): Promise<string | undefined> {
  try {
    return (await shop.account.isOwnPassword(password)) ? undefined : wrong
  } catch (error) {
    const text = say(
      'The password could not be checked. Try again.',
      'Password check nahi ho saka. Dobara koshish karein.',
    )
    return authErrorText(error, text)
  }
}
