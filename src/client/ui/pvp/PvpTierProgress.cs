/*
 * Connects the player's arena victories with the bar that shows the season's chest tiers. Setup
 * draws the current state, and Animate moves the bar on to the victories won since. Both end in
 * HandleOnShowReward when a filled tier has an unclaimed reward. While _isAnimating is set, Setup
 * and Animate return at once, so that a refresh of the page does not disturb the moving bar.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Sets the bar of the season's chests by the player's victories.</summary>
public sealed class PvpTierProgress(
    IPvpProgression pvpProgression, IProductProgression productProgression, IPvpTierProgressBar tierProgressBar, IPvpDuelScreen pvpDuelScreen, IViewCommandExecutor viewCommandExecutor)
{
    private bool _isAnimating;

    public void Setup(CurrentProgression currentProgression)
    {
        if (_isAnimating) return;
        // A current season with at least one tier is required, as the last tier is looked up by
        // its index below.
        var season = pvpProgression.GetCurrentSeason()!;
        var tiers = season.GetLeagueTiers();
        ChestTiers chests = new();
        // A tier without a reward still adds an entry with a default id, so that the entries keep
        // the same indexes as the tiers and TierIndex fits both.
        foreach (var tier in tiers) chests.AddChestTierData(tier.reward?.chestId ?? default, null!);
        chests.TierIndex = pvpProgression.GetTierIndex(pvpProgression.GetVisibleVictories());
        tierProgressBar.Setup(
            Chest(chests.TierIndex), Chest(tiers.Count - 1), tiers.ConvertAll(tier => tier.ratingDelta), currentProgression,
            (label, victories, needed) =>
            {
                // No victories can be won until the next season, which counts anew.
                if (pvpProgression.GetSeasonCycleStep() is PvpSeasonCycleStep.Ending or PvpSeasonCycleStep.DidEnd) label.Show("UI/PVP_Screen_TierInfo_Over", ("CURRENT", victories));
                else KalnLocalization.Ui.PVP_Screen_TierInfo(label, victories, needed, season.GetMaxVictoriesInLeagueTiers());
            }, checkForFinalReward: false);
        HandleOnShowReward();

        PvpTierProgressBar.ChestReward Chest(int tier)
        {
            var chest = tiers[tier].reward?.chestId ?? default;
            return new(productProgression.GetChestType(chest), chest, chests);
        }
    }

    public void Animate(MultiLevelProgressionModel progressionModel)
    {
        if (_isAnimating) return;
        // The target is taken from the actual victories, while the test below uses the visible
        // ones, which ClaimAllVictories may have changed by then.
        var progression = progressionModel.GetCurrentProgression(pvpProgression.GetActualVictories(), includeLevelUp: false);
        if (!pvpProgression.HasUnclaimedTierUpReward()) pvpProgression.ClaimAllVictories();
        // Once the visible victories reach the season's maximum the flag stays off, and Setup is
        // not held back even if the bar moves.
        _isAnimating = pvpProgression.GetVisibleVictories() < pvpProgression.GetCurrentSeason()!.GetMaxVictoriesInLeagueTiers();
        if (tierProgressBar.AnimateProgress(progression, HandleOnAnimationFinished, HandleOnShowReward)) return;
        // The bar had nothing to move, so none of its callbacks will come. The flag is reset here,
        // and the reward is offered directly.
        _isAnimating = false;
        HandleOnShowReward();
    }

    public void StopTierProgressBarAnimation()
    {
        _isAnimating = false;
        tierProgressBar.StopAnimations();
    }

    public void Unload() => tierProgressBar.Unload();
    public void HandleOnAnimationFinished() => _isAnimating = false;

    /// <summary>
    /// Runs after Setup, after a finished animation and when there was nothing to animate. It may
    /// therefore ask repeatedly for the same reward; the command ignores requests while one is
    /// being shown.
    /// </summary>
    public void HandleOnShowReward()
    {
        if (pvpProgression.HasUnclaimedTierUpReward()) viewCommandExecutor.ShowPvpTierRewardCommand(pvpDuelScreen);
    }
}
