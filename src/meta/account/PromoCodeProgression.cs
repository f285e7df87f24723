/*
 * Sends a promotion code to the server and hands the outcome to the caller's callback. An item
 * that comes with the answer is put into the inbox first.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Promotion codes. What a code brings comes to the inbox.</summary>
public interface IPromoCodeProgression
{
    void Redeem(string code, Action<RedeemPromoCodeResult, PromoCodeUserInboxItem?> onFinish);
}

public class PromoCodeProgression(IGameEventService gameEventService, IKalnLogger logger, IInboxProgression inboxProgression) : IPromoCodeProgression
{
    public void Redeem(string code, Action<RedeemPromoCodeResult, PromoCodeUserInboxItem?> onFinish) => gameEventService.RedeemPromoCode(code, (answer, error) =>
    {
        // An answer that is missing without an error counts as a failure too, as there is no
        // result to pass on.
        if (error != null || answer == null)
        {
            logger.Log(
                "PromoCodeProgression.Redeem: REDEEM_PROMO_CODE GameEvent Error", LogLevel.Error, StackDict.New("dto", answer, "error", error));
            onFinish(RedeemPromoCodeResult.Error, null);
            return;
        }
        // Done before onFinish, so that the inbox has been told of the item when the callback
        // runs.
        if (answer.inboxItem != null) inboxProgression.AddInboxItemLocallyIfNotExistent(answer.inboxItem);
        onFinish(answer.result, answer.inboxItem);
    });
}
