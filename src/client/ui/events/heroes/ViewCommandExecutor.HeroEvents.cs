/*
 * Opens the battle previews of the two hero events, starts their battles and claims their rewards.
 * Each preview gets a callback for its start button that checks the requirements again when
 * pressed, and only then hides the popup and hands the battle to menus.Battles. The claiming
 * methods call their callback at once if there is nothing to claim and otherwise pass it on to the
 * reward sequence, so a page can wait for it before it refreshes.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// Events about one hero: the linear one with its road of battles, and the legendary one with its lanes
public sealed partial class ViewCommandExecutor
{
    private ILinearHeroEventProgression HeroRoad => menus.Player.LinearHeroEventProgression;
    private ILegendaryEventProgression Legend => menus.Player.LegendaryEventProgression;

    // The preview of a battle, also during the battle

    public void ShowLinearHeroEventBattlePreviewPopup(int tierIndex, ILinearHeroEventEncounterModel encounter, Action? onClosed)
    {
        var (popup, id, values) = (menus.linearHeroEventPreview.Get()!, encounter.GetEncounterId(), Globals.Get()?.gameConfigData?.gameConfigDto?.globalValues);
        // The smaller limit wins: 6 spawn points and a maximum of 5 units give 5. If the
        // configuration is missing, the spawn points alone decide. The difficulty and the player's
        // strength below are both calculated for this number.
        var most = Math.Min(encounter.GetSpawnPointsCount(), values?.maxUnitsPossibleForBattle ?? int.MaxValue);
        var restrictions = LinearHeroEventBattlePreviewPopup.LHEDeploymentRestrictions.Of(HeroRoad.GetDeploymentRestrictions(id), HeroRoad.GetHeroId());
        // A missing list of enemies becomes an empty one, and empty ids are left out before the
        // units are looked up.
        popup.Show(
            [.. (encounter.GetEnemyIds() ?? []).Where(it => !string.IsNullOrEmpty(it)).Select(menus.Player.UnitProgression.GetNpcUnit)], encounter.GetPossibleRewards(), encounter.GetScoreConfig()!,
            encounter.GetBattleObjectives(), encounter.GetMaxPossibleHighScore(), encounter.GetCurrentScoreLeft(), HeroRoad.GetDifficultyIndexForEncounter(id, most),
            encounter.GetAccumulatedPowerOfEnemyUnits(), HeroRoad.GetAccumulatedPowerOfStrongestPlayerUnitsIncludingEventHero(id, most), most, encounter.GetTierRarity(), encounter.GetBattleIndex(),
            restrictions, () =>
            {
                // Compares the eligible heroes with the minimum: with 2 heroes and a minimum of 3
                // a message appears and the preview stays open. Without a configuration the
                // minimum is 0 and nobody is turned away.
                var (least, there) = (values?.minUnitsNeededForBattle ?? 0, restrictions.EligibleUnitIds.Count);
                if (there < least) ShowNotEnoughUnitsOfFactions(least, there);
                else
                {
                    popup.ImmediatelyHide();
                    menus.Battles!.StartLinearHeroEventMatch(encounter);
                }
            }, HeroRoad.LoadBattleIsOnlineOnly());
        // Subscribed for one hiding only, so that a later showing of the popup does not call this
        // callback again.
        if (onClosed != null) popup.SubscribeOneShotToFinishedHiding(_ => onClosed());
    }

    public void ShowLegendaryEventBattlePreviewPopup(ILegendaryEventEncounterModel encounter)
    {
        var popup = menus.legendaryEventPreview.Get()!;
        // Start returns its outcome to the popup, which learns from it whether units or tokens
        // were lacking or the battle has begun.
        popup.ShowBattlePreviewPopup(encounter, WavesBattleQuery.GetUiWaveState(encounter.GetBattleConfig(), menus.Player.UnitProgression), Start);

        LegendaryEventBattlePreviewPopup.OnStartBattlePressedResult Start()
        {
            if (Legend.GetMissingUnitAmountToPlayLane(encounter.LaneIndex) is > 0 and var missing)
            {
                // The message wants the units that are there, not those that lack: 4 required and
                // 1 missing are passed as 4 and 3.
                ShowNotEnoughUnitsOfFactions(Legend.GetRequiredUnitAmountToPlay(), Legend.GetRequiredUnitAmountToPlay() - missing);
                return LegendaryEventBattlePreviewPopup.OnStartBattlePressedResult.NotEnoughUnits;
            }
            // Comparing with true also covers a missing stamina progression, which counts as
            // having no tokens.
            if (Legend.GetStaminaProgression()?.CanSpendDefaultAmount() != true) return LegendaryEventBattlePreviewPopup.OnStartBattlePressedResult.OutOfBattleTokens;
            popup.ImmediatelyHide();
            menus.Battles!.StartLegendaryEventMatch(encounter);
            return LegendaryEventBattlePreviewPopup.OnStartBattlePressedResult.StartBattle;
        }
    }

    /// <summary>
    /// Unlike the preview before a battle, this one adds the waves of the running battle, so it
    /// shows their present state.
    /// </summary>
    public void ShowDetailedLegendaryEventWaveInfoPopup(
        int battleIndex, int currentEnemyTurn, int currentScore, int highScore, ILegendaryEventEncounterModel encounter, WavesBattleQuery wavesBattleQuery,
        List<LegendaryEventObjective> objectives) => menus.legendaryEventPreview.Get()!.ShowInGame(
            battleIndex, currentScore, highScore, objectives, WavesBattleQuery.GetUiWaveState(encounter.GetBattleConfig(), menus.Player.UnitProgression, wavesBattleQuery.GetWavesBattleState().Waves));

    private void ShowNotEnoughUnitsOfFactions(int required, int available) => Self.ShowGenericMessagePopup(
        KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_NotEnoughUnits_Title,
        text => KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_NotEnoughUnits_Description(text, required, available), null,
        GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_OK, CloseGenericMessagePopup));

    // Rewards for points

    /// <summary>Shows the first chest that the player has reached. It is claimed when the player opens it.</summary>
    public void ClaimNextLinearHeroEventMilestone(Action onFinished)
    {
        // Takes the first claimable milestone in the order of the list, one per call. Calling back
        // even when there is none keeps the waiting page from getting stuck.
        if (HeroRoad.GetMilestones().FirstOrDefault(it => it.IsClaimable()) is not { } milestone)
        {
            onFinished?.Invoke();
            return;
        }
        var (products, chest) = (menus.Player.productsProgression, milestone.GetChestId());
        // ClaimMilestone is handed over as a method and not called here. After the chest screen
        // has hidden, onFinished goes to the sequence for pending hero unlocks, so it does not run
        // as soon as the chest is opened.
        ShowChestUnlock(
            products.GetChestType(chest), products.GetChestNameLocalizationTerm(chest), products.GetChestTier(chest), milestone.ClaimMilestone, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new()
            {
                OnOneShotFinishedHiding = _ => Self.ShowAdditionalUnlockSequencesIfNeeded(onFinished, ResourceCategory.PendingHeroUnlocks, true, true),
            });
    }

    /// <param name="eventCurrencyWidget">The counter to which the event's currency flies. All other rewards have a screen of their own.</param>
    public void ClaimLegendaryEventTierReward(ResourceBarWidget eventCurrencyWidget, Transform emitterTransform, Action onFinishedAction)
    {
        // All three must hold, since module and tiers are needed below; otherwise the caller is
        // called back without a claim.
        if (!Legend.GetVisibleLiveEventComponent(out var module) || !Legend.CanClaimScorePointReward() || Legend.GetTieredRewardEventModuleData() is not { } tiers)
        {
            onFinishedAction?.Invoke();
            return;
        }
        // Rewards that the server draws are added by the server.
        var (progress, isDrawnHere) = (menus.Player.TieredProgressRewardsProgression, false);
        // Looks at the first claimable reward before the claim starts. If the list is empty,
        // isDrawnHere stays false.
        if (progress.GetClaimableRewards(tiers.uuid) is [var next, ..]) isDrawnHere = !progress.IsRewardOnlineOnly(tiers.uuid, next);
        // The payout counter rises by 1 for a reward drawn here and by 0 for one that only the
        // server may draw, so the latter is not counted twice.
        ClaimNextTieredProgressReward(
            tiers.uuid, emitterTransform, () => module.ecBonusPayouts += isDrawnHere ? 1 : 0, _ => onFinishedAction?.Invoke(), "UI/BattlePass_Claim_InProgress", "UI/BattlePass_Claim_TooLong", "UI/BattlePass_Claim_Error");
    }
}
