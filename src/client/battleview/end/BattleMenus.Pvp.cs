/*
 * Reports the end of an arena or friendly battle to the campaign menu, if there is one, and then
 * opens the shared result screen in the matching form.
 */
using KalnMeta;

namespace KalnClient;

// What follows the battles of the arena and friendly matches
public sealed partial class BattleMenus
{
    public void ShowPvpBattleEnd(
        bool didWin, (List<UnitEndResult>, UnitEndResult?) unitsResults, BattleEndScreen.PvpBattleEndResult battleEndResult, Action onScreenClosed,
        List<AModifier> modifiers)
    {
        // Only a victory within a running season is added as unclaimed, and this happens before
        // the screen opens, so it doesn't depend on how the player leaves it.
        if (didWin && battleEndResult.IsSeasonStillRunning) Player.pvpProgression.AddUnclaimedVictory();
        menus.Campaign?.HandleBattleEnded();
        kalnBattleEnd.Get()!.ShowPvp(didWin, unitsResults, battleEndResult, onScreenClosed, modifiers);
    }

    public void ShowFriendlyBattleEnd(
        bool didWin, (List<UnitEndResult>, UnitEndResult?) unitsResults, AvatarData opponentAvatar, string opponentName, string opponentUserId, Action onRetry,
        Action onScreenClosed, bool showRetry, bool loadNewMapOnRetry, List<AModifier> modifiers)
    {
        menus.Campaign?.HandleBattleEnded();
        kalnBattleEnd.Get()!.ShowFriendly(
            didWin, unitsResults, opponentAvatar, opponentName, opponentUserId, onRetry, onScreenClosed, showRetry, loadNewMapOnRetry, modifiers);
    }
}
