/*
 * Opens the arena's popups and carries out what the player decides in them. The battle preview and
 * the season's end return tasks that complete only through the popup's callback, so a caller can
 * wait for the player. Season and tier rewards both go through the chest screen and then through
 * further unlocks, which ThenShowUnlocks attaches to the screen's hiding. _isShowingPvpTierReward
 * keeps a second tier reward from starting before that whole chain has ended.
 */
using KalnMeta;

namespace KalnClient;

// The arena
public sealed partial class ViewCommandExecutor
{
    private bool _isShowingPvpTierReward;

    public Task<PopupResult> ShowPvpBattlePreviewPopup(PvpEncounter pvpEncounter, List<IUnitModel> enemyUnits, IUnitModel enemyMachineOfWar)
    {
        var (arena, units) = (menus.Player.pvpProgression, menus.Player.UnitProgression);
        // The enemy's machine may be missing and then adds 0.
        var power = enemyUnits.Sum(unit => unit.GetPower()) + (enemyMachineOfWar?.GetPower() ?? 0);
        // The smaller limit counts: 5 spawn points and a configured maximum of 7 give 5. Without a
        // loaded configuration only the spawn points limit the team.
        var most = Math.Min(arena.GetSpawnPoints(), Globals.Get()?.gameConfigData?.gameConfigDto?.globalValues.maxUnitsPossibleForBattle ?? int.MaxValue);
        var own = units.GetUnlockedUnitsAndMachines().GetPowerOfStrongestTeam(most);
        TaskCompletionSource<PopupResult> answer = new();
        menus.pvpBattlePreviewPopup.Get()!.Show(
            pvpEncounter, enemyUnits, enemyMachineOfWar, most, own, power, units.GetDifficultyIndexForPower(IUnitProgressionExtensions.WeighHeroes(power), own), result =>
            {
                // Only the first answer counts. A second one fails in TrySetResult and so cannot
                // start another battle.
                if (!answer.TrySetResult(result) || result != PopupResult.Accepted) return;
                menus.HideAllMenus();
                menus.Battles!.StartPvpMatch(pvpEncounter);
            }, arena.GetPossibleRewards(power), arena.LoadBattleIsOnlineOnly());
        return answer.Task;
    }

    // Seasons and their rewards

    public Task ShowPvpSeasonEndPopup() => menus.Player.pvpProgression.GetPendingSeasonEnd() is { } end ? ShowPvpSeasonEndPopup(end) : Task.CompletedTask;

    /// <returns>Completed when the chest and its rewards have been shown.</returns>
    public Task ShowPvpSeasonEndPopup(PvpClaimedSeasonEndResult seasonEndResult)
    {
        TaskCompletionSource done = new();
        // The league's change is the new index minus the previous one, so going from index 4 to 3
        // gives -1, a drop. The reward is claimed only when the player taps the button.
        menus.pvpSeasonEndPopup.Get()!.Show(
            () => ClaimSeasonReward(seasonEndResult, done), seasonEndResult.HasRewards, seasonEndResult.ChestType, seasonEndResult.ChestTier, seasonEndResult.ChestNameLocalizationTerm,
            seasonEndResult.FinalRating, seasonEndResult.FinalPosition, menus.Player.pvpProgression.GetLeagueVisualId(seasonEndResult.NewLeagueIndex),
            seasonEndResult.NewLeagueIndex - seasonEndResult.PreviousLeagueIndex, seasonEndResult.AmountOfMissedSeasons, seasonEndResult.TrophiesGained);
        return done.Task;
    }

    private void ClaimSeasonReward(PvpClaimedSeasonEndResult seasonResult, TaskCompletionSource onChestUnlockFinishedHiding)
    {
        // Claims before the chest is shown, so what the chest screen gets is loot that was already
        // granted.
        var loot = menus.Player.pvpProgression.ClaimPendingSeasonEnd(seasonResult);
        menus.Refresh();
        // Without a chest to open, the task has to be completed here, or whoever awaits the popup
        // would wait forever.
        if (!seasonResult.HasRewards || loot == null)
        {
            onChestUnlockFinishedHiding.TrySetResult();
            return;
        }
        ShowChestUnlock(
            seasonResult.ChestType, seasonResult.ChestNameLocalizationTerm ?? "", seasonResult.ChestTier, loot.Rewards, KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically,
            ThenShowUnlocks(() => onChestUnlockFinishedHiding.TrySetResult()));
    }

    public void ShowPvpTierRewardCommand(IPvpDuelScreen pvpDuelScreen)
    {
        var (arena, products) = (menus.Player.pvpProgression, menus.Player.productsProgression);
        // Leaves when a reward is already on screen or no tier is waiting. The chest's id is read
        // now, because the claim comes only later, inside the callback below.
        if (_isShowingPvpTierReward || arena.GetCurrentUnclaimedTier() is not { chestId: var chest }) return;
        _isShowingPvpTierReward = true;
        ShowChestUnlock(
            products.GetChestType(chest), products.GetChestNameLocalizationTerm(chest), products.GetChestTier(chest), () =>
            {
                var rewards = arena.ClaimTierUpReward();
                pvpDuelScreen.RefreshAll();
                return rewards;
            }, KalnChestScreen.Style.FlyInChestAndWaitForOpening, ThenShowUnlocks(() =>
            {
                // Cleared before the refresh, so that a request for the next filled tier made
                // during it is not turned away by the guard above.
                _isShowingPvpTierReward = false;
                // The page is updated, as several tiers may have been filled at once.
                pvpDuelScreen.RefreshAll();
            }));
    }

    /// <summary>
    /// The given action is handed on to the unlock sequences instead of being run when the chest
    /// screen hides, so callers finish only after those.
    /// </summary>
    private ScreenVisibilityCallbacks ThenShowUnlocks(Action? then) => new()
    {
        OnOneShotFinishedHiding = _ => Self.ShowAdditionalUnlockSequencesIfNeeded(then, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: true, checkForDraftRewards: true),
    };

    /// <summary>Shows the best players of all time, and those around the player if the player is not among them.</summary>
    public void ShowPvpHallOfFamePopup(PvpTrophyLeaderboardDto trophyLeaderboard)
    {
        // Copied into a new list, so that adding rows leaves the received data unchanged.
        List<PvpTrophyLeaderboardPlayerDto> rows = [.. trophyLeaderboard.topPlayers];
        // Positions count from 0: with 10 top players, position 9 is in the list and 10 is not.
        // For a player at 11 with neighbours from 9 to 13, only 10 to 13 are added, so nobody
        // appears twice.
        if (trophyLeaderboard.heroPosition >= rows.Count) rows.AddRange(trophyLeaderboard.localPlayers.Where(row => row.position >= trophyLeaderboard.topPlayers.Count));
        menus.pvpHallOfFamePopup.Get()!.Show(rows);
    }
}
