/*
 * Runs a hero reset as two server requests, each behind a blocking message. ResetUnit first asks
 * for a preview, whose answer opens the summary popup; accepting that leads to a confirmation
 * popup, and only confirming there sends the reset. WaitForAnswer guards both requests: the answer
 * and the timeout compete to end the waiting, and only the first goes on. A successful reset
 * claims the returned rewards, shows the success popup and refreshes the pages.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// Resets a hero and returns what was spent on it. The server decides what that is, and the player sees a preview first.
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Each request has its own wait of this length, so one reset can block the game twice, for up
    /// to 5 seconds each time.
    /// </summary>
    private const float GameEventTimeoutInSeconds = 5;

    public void ResetUnit(string unitId, Action? onCancelAction, Action? onTimeoutAction, Action? onConfirmAction, bool isCheat)
    {
        // The caller's cancel and timeout actions are held back during the preview. Cancel is
        // first wired to the confirmation popup, and timeout to the reset request.
        Self.PreviewResetUnit(unitId, null!, null!, Confirm);

        // The star level is worked out from the base progression index in the preview, so the text
        // follows the server's answer.
        void Confirm(DelayedRewardsInboxItemUnitResetContext preview) => ShowGenericMessagePopup(
            KalnLocalization.UnitReset.UnitReset_Confirmation_Popup_Title,
            text => KalnLocalization.UnitReset.UnitReset_Confirmation_Popup_Description(
                text, unitId, preview.rarity, menus.Player.UnitProgression.GetStarLevelForProgressionIndex(preview.baseProgressionIndex, unitId), preview.eventUnit),
            null, GenericMessagePopup.ButtonConfig.TappableRedButton(null, KalnLocalization.Ui.Button_Cancel, () =>
            {
                CloseGenericMessagePopup();
                onCancelAction?.Invoke();
            }),
            GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_Confirm, () =>
            {
                CloseGenericMessagePopup();
                Reset();
            }).Irrevocably(), null, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);

        void Reset()
        {
            // The waiting starts before the request is sent, so that end exists whenever one of
            // the handlers runs.
            var end = WaitForAnswer(onTimeoutAction, "UI/UnitReset_Connection_Message_Timeout");
            menus.Player.UnitProgression.ResetUnit(unitId, HandleOnFinished, HandleOnRefused, isCheat);

            void HandleOnRefused(UnitResetError error)
            {
                if (end())
                    ShowSimpleMessagePopup(
                        text => KalnLocalization.UnitReset.UnitResetError(text, error, unitId, menus.Player.UnitProgression.GetUnit(unitId).GetProperties().FactionId), onCancelAction);
            }

            void HandleOnFinished(DelayedRewardsInboxItem? item)
            {
                // Without an answer the pages may already show the hero as reset, so they are filled anew.
                if (item == null) menus.Refresh();
                // After the timeout message a late item is neither claimed nor announced here.
                if (!end()) return;
                if (item == null)
                {
                    Self.ShowMessagePopup("UI/UnitReset_Connection_Message_Server_Error", onCancelAction!, false);
                    return;
                }
                // Claiming comes before the refreshes below, so the pages are redrawn after the
                // rewards are taken.
                menus.Player.productsProgression.ClaimDelayedRewards(new(item));
                ShowUnitResetSuccessPopup();
                menus.heroProgressionInfo.Try(popup => popup.AnimateHide());
                menus.Refresh();
                Self.RefreshHDS();
                onConfirmAction?.Invoke();
            }
        }
    }

    public void PreviewResetUnit(string unitId, Action? onCancelAction, Action? onTimeoutAction, Action<DelayedRewardsInboxItemUnitResetContext>? onConfirmAction)
    {
        var end = WaitForAnswer(onTimeoutAction, "UI/UnitReset_Preview_Timeout");
        menus.Player.UnitProgression.FetchResetUnitPreview(unitId, (rewards, context) =>
        {
            // The waiting must be ended even when the answer is an error, or the blocking message
            // would stay until the timeout.
            if (!end()) return;
            if (rewards == null || context == null) Self.ShowMessagePopup("UI/UnitReset_Connection_Message_Server_Error", null, false);
            else ShowUnitResetSummaryPopup(new() { rewards = rewards.ConvertAll(Reward.ForRewardDto), context = context }, isPreview: true, () => onConfirmAction?.Invoke(context));
        });
    }

    /// <summary>Shows nothing for rewards that do not come from a reset.</summary>
    public void ShowUnitResetSummaryPopup(DelayedRewards delayedRewards, bool isPreview, Action? onConfirmAction)
    {
        if (delayedRewards.context is not DelayedRewardsInboxItemUnitResetContext context) return;
        var popup = menus.unitResetSummary.Get()!;
        popup.Show(new(delayedRewards, context, menus.Player.UnitProgression.GetStarLevelForProgressionIndex(context.baseProgressionIndex, context.unitId!), () =>
        {
            // With an empty reward list the tap does nothing and the popup stays open. As
            // ResetUnit goes on only from this callback, a reset that returns nothing is not sent.
            if (delayedRewards.rewards.Count == 0) return;
            popup.AnimateHide();
            onConfirmAction?.Invoke();
        }));
    }

    public void ShowUnitResetSuccessPopup() => ShowGenericMessagePopup(
        KalnLocalization.UnitReset.UnitReset_Summary_Popup_Title, KalnLocalization.UnitReset.UnitReset_Summary_Popup_Description, null, null,
        GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.UnitReset.UnitReset_Summary_Popup_Button_Continue, CloseGenericMessagePopup), null, null, null,
        new(0, 1, 0), showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);

    /// <summary>Blocks the game until the server answers, or until a few seconds have passed.</summary>
    /// <returns>Ends the waiting. It returns true only for the first call, so an answer after the timeout is ignored.</returns>
    private Func<bool> WaitForAnswer(Action? onTimeout, string timeoutText)
    {
        var isOver = false;
        // Declared before the tween is made, because End, which the tween calls, also destroys it.
        Tween? timeout = null;
        menus.messagePopup.Get()!.Show("UI/RovarUzaRudido_ConnectingToServer", ok: false, blocking: true);
        timeout = Tween.Pause(GameEventTimeoutInSeconds).OnDone(() =>
        {
            // End runs first, since it hides the connecting message before the timeout message
            // appears.
            if (End()) Self.ShowMessagePopup(timeoutText, onTimeout!, false);
        });
        return End;

        bool End()
        {
            // An answer after 3 seconds gets true and destroys the tween. If the tween ends first,
            // at 5 seconds, an answer at 6 gets false and its handler stops.
            if (isOver) return false;
            isOver = true;
            timeout?.Destroy();
            menus.messagePopup.Get()!.ImmediatelyHide();
            return true;
        }
    }
}
