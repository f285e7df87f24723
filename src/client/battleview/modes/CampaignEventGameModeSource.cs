/*
 * Supplies the board, units, restrictions, retry rules and end popups of a campaign event battle,
 * derived from the current SourceData. Loading builds the configuration from it, and
 * SendStartBattleGameEvent then fills the inherited Battle and hands it to Progression.
 * HandleVictory reports through CompleteBattle and Fail through FailBattle, and both set Battle to
 * null. Borrowed heroes are read from Battle, so the results have to be described before it is
 * cleared. Reporting happens at once, while the returned Action only opens the popup or leaves the
 * battle.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle of a campaign event. Heroes can be borrowed for it. A quick victory without them and without losses gives a better medal.</summary>
public sealed class CampaignEventGameModeSource(GameModeServices services, CampaignEventSourceData sourceData) : AGameModeSource(services), IGameModeSource
{
    private const int LeastUnits = 3, MostUnits = 5;

    /// <summary>
    /// Replaced by SetSourceData when the player moves to another battle or restarts. Config,
    /// Location and the other properties are worked out from it on each access, so they follow the
    /// change. New code must read this property, because the constructor parameter still holds the
    /// first data.
    /// </summary>
    private CampaignEventSourceData SourceData { get; set; } = sourceData;

    private ICampaignEventProgression Progression => Player.CampaignEventProgression;
    private CampaignEventBattleConfigData Config => SourceData.Config.Config;
    private CampaignEventBattleLocation Location => Config.Location;
    private bool IsExtremis => Location.DifficultyMode == CampaignEventDifficultyMode.Extremis;
    /// <summary>
    /// Adds up Enemies only. A boss is held apart in SourceData.Boss, so its power is not part of
    /// the sum. The same number goes to the deployment HUD and into the victory report.
    /// </summary>
    private int EnemyPower => SourceData.Enemies.Sum(enemy => enemy.GetPower());

    public override string Name => "CampaignEvent";
    protected override LiveEventId? VisibleEvent => Progression.GetCurrentLiveEventId();
    public override GameMode BattleGameMode => GameMode.CampaignEvent;
    public override bool SupportsMachinesOfWar => false;
    public override bool HasUnlockedMachinesOfWar => false;
    public override string GetBoardId() => Config.BoardId;
    public override int GetSpawnPointSetIndex() => Config.SpawnPointsSet;
    public override ReplayMetaData GetReplayMetaData() => new() { Mode = BattleGameMode, Data = $"{Location} {Config.CampaignBattleType}" };
    public override void NextBattle() => SetSourceData(SourceData.GetNextSourceData());
    public override void PreviousBattle() => SetSourceData(SourceData.GetPreviousSourceData());

    /// <param name="data">Null keeps the present data.</param>
    private void SetSourceData(CampaignEventSourceData? data) => SourceData = data ?? SourceData;

    public override bool IsDangerZoneAllowed => SourceData.Boss == null;
    public override bool IsRetryFromPauseMenuEnabled => SourceData.IsEventRunning();
    public override int GetRetryCost() => Config.StaminaCost;
    public override bool CanRetryConsideringCostsAndOtherRequirements() => SourceData.IsEventRunning() && SourceData.HasEnoughStaminaToPlayBattle() && SourceData.HasRemainingAttemptsToPlayBattle();
    /// <summary>
    /// The end of the event is checked first, so it wins over missing attempts. With the event
    /// running and attempts left the result is null, even if a lack of stamina is what makes the
    /// retry impossible.
    /// </summary>
    public override string? WhyNoRetry => !SourceData.IsEventRunning() ? Pieces.TermOf(KalnLocalization.LegendaryEvent.EventIsOver)
        : SourceData.HasRemainingAttemptsToPlayBattle() ? null : ShowCampaignBattlePreviewPopupCommand.WhyNoAttempt(SourceData.IsLastDay());

    /// <summary>
    /// Built anew on each access, so it matches the battle that SourceData now holds. A battle
    /// without a turn limit counts as 0 here, and HasLightningVictory is false for it because null
    /// &gt; 0 is false.
    /// </summary>
    private CampaignEventLightningVictory LightningVictory => new(Config.LightningVictory ?? 0);
    public override bool HasLightningVictory => Config.LightningVictory > 0;
    public override int? GetTurnsNeededForLightningVictory() => LightningVictory.TurnsNeeded(CurrentMatchIndex);
    public override int? GetRemainingTurnsForLightningVictory(int currentTurn) => LightningVictory.TurnsRemaining(CurrentMatchIndex, currentTurn);

    // The units

    public override int MinUnitsNeededToStartBattle => LeastUnits;
    public override int MaxUnitsPossibleToStartBattle => MostUnits;

    /// <summary>Borrowed heroes cost a medal, so the player has to choose them himself.</summary>
    bool IGameModeSource.FillUpBattleLineUp => false;
    /// <summary>
    /// Borrowable heroes count too: two available and four borrowable heroes give 6, which is
    /// enough for the minimum of 3 although the player's own heroes are not.
    /// </summary>
    public override int AmountOfUnlockedUnits => SourceData.AvailableUnits.Count + SourceData.BorrowableUnits.Count;
    /// <summary>
    /// Available heroes are listed by plain id, borrowable ones by a config id that carries the
    /// borrowed mark. GetUnitModel needs that mark to know which of the two lists to search.
    /// </summary>
    public override List<string> GetUnlockedUnits() => [.. SourceData.AvailableUnits.Select(unit => unit.Id), .. SourceData.BorrowableUnits.Select(unit => unit.UnitId.ToConfigId())];

    /// <summary>
    /// Looks the unit up in the list for its side and origin, and falls back to Units. The enemy
    /// flag is tested first, so the borrowed mark matters only for units that are not asked for as
    /// enemies.
    /// </summary>
    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false)
    {
        var id = UnitConfigId.CreateFromString(unitId!);
        // The boss is not in Enemies, so it is appended for the search. Without that, its id would
        // fall through to the general lookup below.
        IEnumerable<IUnitModel> known = isPvpEnemyUnit ? SourceData.Boss == null ? SourceData.Enemies : SourceData.Enemies.Append(SourceData.Boss) : id.IsBorrowed ? SourceData.BorrowableUnits : SourceData.AvailableUnits;
        // The lists are compared by the id without the borrowed mark, since the mark has already
        // done its work in choosing the list.
        return known.FirstOrDefault(unit => unit.Id == id.PureId) ?? Units.GetUnitOfAnyKind(id.PureId, true);
    }

    /// <summary>
    /// Only available heroes are offered to the helper, so borrowable ones are not proposed in a
    /// prepared lineup.
    /// </summary>
    public override string[] GetBattleLineup(int lineupIndex) => LineupHelper.GetCampaignEventLineup(SourceData.CampaignId, SourceData.AvailableUnits, SourceData.Restrictions, Units, lineupIndex);

    public override bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reasonNotToStartMatch)
    {
        // The borrowed mark is removed before comparing, so a borrowed hero fulfils a requirement
        // as well. If A and B are required and only a borrowed A is deployed, the list holds B.
        // Without required units the list is null, the pattern below fails and the match may
        // start.
        var missing = SourceData.Restrictions.RequiredUnits?.Except(units.Select(unit => UnitConfigId.CreateFromString(unit).PureId)).ToList();
        reasonNotToStartMatch = missing is { Count: > 0 } ? new() { campaign = new() { MissingRequiredUnits = missing } } : null;
        return reasonNotToStartMatch != null;
    }

    /// <summary>
    /// GetMedalWidgetData is passed as a delegate and not as a value, because the medal depends on
    /// how many borrowed heroes are deployed when the HUD asks. It assumes a quick victory with the
    /// most stars, so only borrowing lowers it.
    /// </summary>
    protected override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal() => new()
    {
        campaignEvent = new(
            SourceData.Restrictions, (Rarity)Config.Rarity, [.. SourceData.AvailableUnits.Where(unit => unit is UnitModelCappedAtProgressionIndex { IsCapped: true }).Select(unit => unit.Id)], GetMedalWidgetData),
        enemyPower = EnemyPower,
    };

    /// <summary>Shows the best medal that these heroes can still win.</summary>
    private MedalsWidget.ViewData GetMedalWidgetData(List<IUnitModel> deployedUnits) => new(
        CampaignEventExtensions.GetCampaignEventMedalFromMasteryLevel(
            CampaignEventProgression.GetMasteryLevel(deployedUnits.Count(unit => unit.UnitId.IsBorrowed), true, CampaignProgression.MAX_STARS, IsExtremis)), ExplainMedals);

    private void ExplainMedals(SceneObject anchor)
    {
        var points = SourceData.PointsConfig;
        var tooltip = new DynamicTooltipDefinition()
            .AddTitle(IsExtremis ? KalnLocalization.CampaignEvent.MilestoneReward_Tooltip_Header_ExtremisRewards : KalnLocalization.CampaignEvent.MilestoneReward_Tooltip_Header_StandardRewards).AddSeparator()
            .AddDescription(IsExtremis ? KalnLocalization.CampaignEvent.MilestoneReward_Tooltip_Description_Extremis : KalnLocalization.CampaignEvent.MilestoneReward_Tooltip_Description_Standard).AddSpace()
            .AddDescription(KalnLocalization.CampaignEvent.MilestoneReward_Tooltip_Subheader);
        // The inner call runs first, which puts Bronze above Silver. Extremis skips both rows and
        // shows only the Gold row added below.
        if (!IsExtremis) tooltip = Row(Row(tooltip, Medal.Bronze).AddSpace(), Medal.Silver).AddSpace();
        Services.Menus!.TooltipManager!.ShowDynamicTooltip(anchor, ArrowPosition.Down, Row(tooltip, Medal.Gold), true);

        // The parameter hides the outer variable of the same name, so the row is added to the
        // tooltip passed in. That is what allows the calls to be nested.
        DynamicTooltipDefinition Row(DynamicTooltipDefinition tooltip, Medal medal) =>
            tooltip.Add(new DynamicTooltipMedal(medal, GameMode.CampaignEvent)).AddInfo(text => KalnLocalization.CampaignEvent.MilestoneReward_Tooltip_Medal(text, medal, points));
    }

    // The course of the battle

    protected override BattleConfiguration? LoadBattleInternal(bool isRestart = false)
    {
        if (isRestart)
        {
            // A restart needs fresh data, since the last attempt may have changed what SourceData
            // describes. If there is none, null is returned before anything is replaced, and no
            // configuration is built.
            if (SourceData.GetUpdatedSourceData() is not { } updated) return null;
            SetSourceData(updated);
        }
        // Extra enemy units are looked up with the enemy flag off. They are therefore not searched
        // in Enemies, but in the player's lists and then in Units.
        return CreateBuilder().GetCampaignEventConfig(
            Config, (id, isExtraEnemyUnit) => GetUnitModel(id, isPvpEnemyUnit: !isExtraEnemyUnit), [.. SourceData.AvailableUnits, .. SourceData.BorrowableUnits], GetEnvironmentAbilities(), null);
    }

    /// <summary>
    /// Battle must already exist here. Lineup index, heroes and start time are written to it before
    /// StartBattle receives it, so that the report of the start is complete.
    /// </summary>
    protected override void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId)
    {
        Battle!.LineupIndex = lineupIndex;
        // The ids may carry the borrowed mark, and GetUnitModel turns them into the matching
        // models. The end of the battle depends on this, because it counts the borrowed heroes in
        // Battle.Units.
        Battle.SetHeroes(unitIds.ConvertAll(id => GetUnitModel(id, false)));
        Battle.SetBattleStartTime();
        Progression.StartBattle(Location, Battle, LeaveIfRefused());
    }

    /// <summary>Returns the first tutorial that is due and was not shown yet: one for the first attempt, one for any attempt before the first victory, or one for after a defeat.</summary>
    public override string TryTriggerStartTutorial()
    {
        // The method is called again after each tutorial. The event may have ended while the tutorial was open.
        if (VisibleEvent == null || Progression.GetBattle(Location, null) is not { State: var state }) return "";
        // After a defeat without a victory, won is false and lost is true: the first trigger is
        // skipped, startUntilVictory is tried, then startAfterDefeat. After a victory none of the
        // three applies and only the general tutorial at the end is left.
        var (won, lost) = (state.timesWon > 0, state.timesLost > 0);
        var tutorial = !won && !lost ? GetTutorial("startFirstBattle") : "";
        // An empty text means that there is no tutorial or that GetTutorial held back a disabled
        // one. In both cases the next trigger gets its turn.
        if (tutorial.Length == 0 && !won) tutorial = GetTutorial("startUntilVictory");
        if (tutorial.Length == 0 && lost && !won) tutorial = GetTutorial("startAfterDefeat");
        if (tutorial.Length > 0) return tutorial;
        var first = Progression.GetTutorialToTriggerForFirstBattleOpen();
        // This tutorial is marked as soon as it is handed out. The ones found by trigger are
        // returned above without being marked here.
        if (first.Length > 0) Services.Tutorials?.MarkTutorialAsShown(first);
        return first;
    }

    /// <summary>Returns the tutorial for this moment. One that was already shown in this battle is left out, even if it would appear again in the next one.</summary>
    private string GetTutorial(string trigger) =>
        Progression.GetTutorialToTrigger(Location, trigger) is var tutorial && Services.Tutorials?.IsTutorialDisabled(tutorial) == true ? "" : tutorial;

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        // Tested before the end reason, so even a victory is not reported once the event is over:
        // neither CompleteBattle nor FailBattle is called.
        if (!SourceData.IsEventRunning())
        {
            // The battle doesn't count, so the next one must not find it open.
            Player.BattleReconciliationProgression.ClearReconciliationData();
            Battle = null;
            return () => ViewCommandExecutor.ShowSimpleMessagePopup(EventIsOverAfterBattle, battle.View.EndBattleAndGoToMeta);
        }
        // A surrender is not reported here. HandleBattleSurrender makes that report through Fail.
        if (playerEndReason == BattleEndReason.Surrender) return battle.View.EndBattleAndGoToMeta;
        return playerEndReason == BattleEndReason.PlayerWon ? HandleVictory(battle, Describe(battle)) : HandleDefeat(battle, Describe(battle));
    }

    /// <summary>
    /// Extends the inherited description with the borrowed heroes. It has to run while Battle is
    /// still set, otherwise the list of borrowed heroes would be empty and they would be shown as
    /// the player's own.
    /// </summary>
    private Results Describe(FinishedBattle battle)
    {
        var results = Describe(battle, calculateXp: true);
        List<string> lent = [.. (Battle?.Units ?? []).Where(hero => hero.borrowed).Select(hero => hero.heroId!)];
        // The ids in the results lack the borrowed mark. It is put back for heroes in the list, so
        // that GetUnitModel finds the borrowed model and not an own hero with the same id.
        results.ShowAsFought(id => GetUnitModel(lent.Contains(id) ? new UnitConfigId(id, isBorrowed: true).ToConfigId() : id, false));
        // These modifiers let the end screen mark borrowed heroes.
        return results with { Modifiers = [.. results.Modifiers, .. lent.Select(id => new Modifier_BorrowedUnit(id))] };
    }

    private Action HandleVictory(FinishedBattle battle, Results results)
    {
        var isLightningVictory = ALightingVictory.IsInTime(GetRemainingTurnsForLightningVictory(battle.Statistics.GetTurnsStartedByPlayer()));
        var stars = CampaignGameModeSource.GetStarsOfBattle(battle.Statistics.GetAmountOfMainUnitsDeadOfPlayer());
        // Needs Battle for the number of borrowed heroes, so it is worked out before Battle is
        // cleared below.
        var mastery = CampaignEventProgression.GetMasteryLevel(Battle!.Units?.Count(hero => hero.borrowed) ?? 0, isLightningVictory, stars, IsExtremis);
        // Read before CompleteBattle, which can advance the rewards. The popup gets these values
        // as its starting point and reads the new ones when it opens.
        var (before, rewardBefore) = (Progression.GetTieredRewardsProgress(), Progression.GetNextPossibleChestOrDroptableReward());
        var result = Progression.CompleteBattle(
            results.End, Location, stars, isLightningVictory, cameFromWhereToFind: false, GetDifficulty(battle), SourceData.Config.LiveEventId, mastery, EnemyPower);
        Battle = null;
        results.ShowXpAfter(Units);
        // Without a reward track before the battle, both reward arguments of the popup are null.
        var hasTrack = before != null;
        return () => BattleMenus.ShowCampaignEventVictoryBattleEndPopup(
            stars, isLightningVictory, GetTurnsNeededForLightningVictory() ?? 0, results.Units, result.LootResult, !SourceData.HasRemainingAttemptsToPlayBattle(), GetRetryCost(), battle.View.EndBattleAndGoToMeta,
            battle.View.OnBattleRetryAfterVictory, results.Modifiers, Location, battle.Tutorials,
            hasTrack ? new(before!, rewardBefore, SourceData.tieredRewardTheme, SourceData.PassOfferLocaKeyName, result.ScoreBreakdown, _ => ViewCommandExecutor.ShowCampaignEventRewards(Player)) : null,
            hasTrack ? new(Progression.GetTieredRewardsProgress()!, Progression.GetNextPossibleChestOrDroptableReward(), SourceData.tieredRewardTheme) : null);
    }

    private Action HandleDefeat(FinishedBattle battle, Results results)
    {
        Fail(battle, results, isSurrender: false, hasSurrenderedBeforeDeployment: false);
        results.ShowXpAfter(Units);
        return () => BattleMenus.ShowCampaignEventDefeatBattleEndPopup(
            Location, results.Units, LootResult.Empty(), !SourceData.HasRemainingAttemptsToPlayBattle(), GetRetryCost(), battle.View.EndBattleAndGoToMeta, battle.View.OnBattleRetryAfterDefeat,
            results.Modifiers);
    }

    public override Action HandleBattleSurrender(FinishedBattle battle)
    {
        // No heroes in the finished battle means that the player gave up before deploying any. No
        // XP is calculated, and no end popup is shown.
        Fail(battle, Describe(battle, calculateXp: false), isSurrender: true, hasSurrenderedBeforeDeployment: battle.Heroes.Count == 0);
        return battle.View.EndBattleAndGoToMeta;
    }

    public override void HandleBattleRetryAfterPause(FinishedBattle battle)
    {
        // A retry from the pause menu is reported as a surrender. The report has to come before
        // the retry, because Fail clears Battle and would otherwise do so after the next attempt
        // has begun.
        Fail(battle, Describe(battle, calculateXp: false), isSurrender: true, hasSurrenderedBeforeDeployment: false);
        battle.View.OnBattleRetryAfterPause();
    }

    private void Fail(FinishedBattle battle, Results results, bool isSurrender, bool hasSurrenderedBeforeDeployment)
    {
        Progression.FailBattle(results.End, Location, cameFromWhereToFind: false, GetDifficulty(battle), isSurrender, SourceData.Config.LiveEventId, hasSurrenderedBeforeDeployment);
        Battle = null;
    }

    /// <summary>
    /// The levels are cut from the unit ids first, as the difficulty is looked up by plain ids.
    /// </summary>
    private int GetDifficulty(FinishedBattle battle) =>
        Progression.GetDifficultyIndex(Location, null, battle.Statistics.GetLineupOfPlayer().ConvertAll(UnitNamingConventions.GetUnitIdWithoutLevel));
}
