#nullable disable annotations
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The events around one hero: the road of battles, and the legend with its lanes
public sealed partial class ViewCommandExecutor
{
    private ILinearHeroEventProgression HeroRoad => menus.Player.LinearHeroEventProgression;
    private ILegendaryEventProgression Legend => menus.Player.LegendaryEventProgression;

    public void StartLinearHeroEventMatch(ILinearHeroEventEncounterModel encounter) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_LINEAR_HERO_EVENT, new LinearHeroEventGameModeSource(menus.CreateGameModeServices(), encounter));

    public void StartLegendaryEventMatch(ILegendaryEventEncounterModel encounter) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_LEGENDARY_EVENT, new LegendaryEventGameModeSource(menus.CreateGameModeServices(), encounter));

    // Before a battle, and while it goes on

    public void ShowLinearHeroEventBattlePreviewPopup(int tierIndex, ILinearHeroEventEncounterModel encounter, Action onClosed)
    {
        var (popup, id, values) = (menus.linearHeroEventPreview.Get()!, encounter.GetEncounterId(), Globals.Get()?.gameConfigData?.gameConfigDto?.globalValues);
        var most = Math.Min(encounter.GetSpawnPointsCount(), values?.maxUnitsPossibleForBattle ?? int.MaxValue);
        var restrictions = LinearHeroEventBattlePreviewPopup.LHEDeploymentRestrictions.Of(HeroRoad.GetDeploymentRestrictions(id), HeroRoad.GetHeroId());
        popup.Show(
            [.. (encounter.GetEnemyIds() ?? []).Where(it => !string.IsNullOrEmpty(it)).Select(menus.Player.UnitProgression.GetNpcUnit)], encounter.GetPossibleRewards(), encounter.GetScoreConfig(),
            encounter.GetBattleObjectives(), encounter.GetMaxPossibleHighScore(), encounter.GetCurrentScoreLeft(), HeroRoad.GetDifficultyIndexForEncounter(id, most),
            encounter.GetAccumulatedPowerOfEnemyUnits(), HeroRoad.GetAccumulatedPowerOfStrongestPlayerUnitsIncludingEventHero(id, most), encounter.GetTierRarity(), encounter.GetBattleIndex(),
            restrictions, () =>
            {
                var (least, there) = (values?.minUnitsNeededForBattle ?? 0, restrictions.EligibleUnitIds.Count);
                if (there < least) ShowNotEnoughUnitsOfFactions(least, there);
                else
                {
                    popup.ImmediatelyHide();
                    StartLinearHeroEventMatch(encounter);
                }
            }, HeroRoad.LoadBattleIsOnlineOnly());
        if (onClosed != null) popup.SubscribeOneShotToFinishedHiding(_ => onClosed());
    }

    public void ShowLegendaryEventBattlePreviewPopup(ILegendaryEventEncounterModel encounter)
    {
        var popup = menus.legendaryEventPreview.Get()!;
        popup.ShowBattlePreviewPopup(encounter, WavesBattleQuery.GetUiWaveState(encounter.GetBattleConfig(), menus.Player.UnitProgression), Start);

        LegendaryEventBattlePreviewPopup.OnStartBattlePressedResult Start()
        {
            if (Legend.GetMissingUnitAmountToPlayLane(encounter.LaneIndex) is > 0 and var missing)
            {
                ShowNotEnoughUnitsOfFactions(Legend.GetRequiredUnitAmountToPlay(), Legend.GetRequiredUnitAmountToPlay() - missing);
                return LegendaryEventBattlePreviewPopup.OnStartBattlePressedResult.NotEnoughUnits;
            }
            if (Legend.GetStaminaProgression()?.CanSpendDefaultAmount() != true) return LegendaryEventBattlePreviewPopup.OnStartBattlePressedResult.OutOfBattleTokens;
            popup.ImmediatelyHide();
            StartLegendaryEventMatch(encounter);
            return LegendaryEventBattlePreviewPopup.OnStartBattlePressedResult.StartBattle;
        }
    }

    public void ShowDetailedLegendaryEventWaveInfoPopup(
        int battleIndex, int currentEnemyTurn, int currentScore, int highScore, ILegendaryEventEncounterModel encounter, WavesBattleQuery wavesBattleQuery,
        List<LegendaryEventObjective> objectives) => menus.legendaryEventPreview.Get()!.ShowInGame(
            battleIndex, currentScore, highScore, objectives, WavesBattleQuery.GetUiWaveState(encounter.GetBattleConfig(), menus.Player.UnitProgression, wavesBattleQuery.GetWavesBattleState().Waves));

    private void ShowNotEnoughUnitsOfFactions(int required, int available) => Self.ShowGenericMessagePopup(
        KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_NotEnoughUnits_Title,
        text => KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_NotEnoughUnits_Description(text, required, available), null,
        GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_OK, CloseGenericMessagePopup));

    // After it

    public void ShowLinearHeroEventBattleEnd(
        LinearHeroEventEncounterId encounterId, List<UnitEndResult> unitsResults, LootResult rewards, int stars, bool didWin, bool hasLightningVictory,
        int? turnsNeededForLightningVictory, LinearHeroEventBattleEndScore score, Action onClose, Action onRetry, List<AModifier> modifiers) =>
        menus.linearHeroEventBattleEnd.Get()!.Show(
            encounterId, unitsResults, rewards, stars, didWin, hasLightningVictory, turnsNeededForLightningVictory, score, onClose, onRetry, modifiers);

    public void ShowLegendaryEventBattleEnd(
        ILegendaryEventEncounterModel legendaryEventEncounterModel, BattleEndReason playerEndReason, List<WaveState> waveStates, LegendaryEventCompleteLocationBreakdown breakdown,
        List<UnitEndResult> unitsResults, List<LegendaryEventObjective> objectives, LootResult rewards, Action onScreenClosed, List<AModifier> modifiers) =>
        menus.legendaryEventBattleEnd.Get()!.Show(objectives, breakdown, playerEndReason, unitsResults, waveStates, onScreenClosed, modifiers);

    // What the points open

    /// <summary>The chest is claimed when the player opens it.</summary>
    public void ClaimNextLinearHeroEventMilestone(Action onFinished)
    {
        if (HeroRoad.GetMilestones().FirstOrDefault(it => it.IsClaimable()) is not { } milestone)
        {
            onFinished?.Invoke();
            return;
        }
        var (products, chest) = (menus.Player.productsProgression, milestone.GetChestId());
        ShowChestUnlock(
            products.GetChestType(chest), products.GetChestNameLocalizationTerm(chest), products.GetChestTier(chest), milestone.ClaimMilestone, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new()
            {
                OnOneShotFinishedHiding = _ => Self.ShowAdditionalUnlockSequencesIfNeeded(onFinished, ResourceCategory.PendingHeroUnlocks, true, true),
            });
    }

    /// <param name="eventCurrencyWidget">Where it is seen, the event's currency flies there; all else is shown by itself.</param>
    public void ClaimLegendaryEventTierReward(ResourceBarWidget eventCurrencyWidget, Transform emitterTransform, Action onFinishedAction)
    {
        if (!Legend.GetVisibleLiveEventComponent(out var module) || !Legend.CanClaimScorePointReward() || Legend.GetTieredRewardEventModuleData() is not { } tiers)
        {
            onFinishedAction?.Invoke();
            return;
        }
        ClaimNextTieredProgressReward(
            tiers.uuid, emitterTransform, () => module.ecBonusPayouts++, _ => onFinishedAction?.Invoke(), "UI/BattlePass_Claim_InProgress", "UI/BattlePass_Claim_TooLong", "UI/BattlePass_Claim_Error");
    }
}

public sealed partial class MenuSystems
{
    public IMenu<LinearHeroEventBattleEndScreen> linearHeroEventBattleEnd => field ??= new Menu<LinearHeroEventBattleEndScreen>(screen =>
    {
        screen.Init(this);
        screen.Init(
            Player.LinearHeroEventProgression.GetBattleTokenProgression(), Player.FeatureUnlocker, Player.LinearHeroEventProgression, Player.LiveEventsProgression, Player.HeroReleaseEventProgression,
            Player.BattlePassProgression, Player.adsProgression);
    });

    public IMenu<LegendaryEventBattleEndScreen> legendaryEventBattleEnd => field ??= new Menu<LegendaryEventBattleEndScreen>(screen =>
    {
        screen.Init(this);
        screen.Init(Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.LegendaryEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker);
    });
}
