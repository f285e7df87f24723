/*
 * Connects one location of a campaign to the battle view, with _currentLocationIndex choosing the
 * match that nearly all members read. Loading builds the configuration, HandleStartMatch stores
 * the started battle in Battle, and the end is recorded with CompleteLocation or FailLocation.
 * HandleReported must follow that record, because it clears Battle and sets the source for the
 * next start. The handlers for victory and defeat return an Action that shows the end screens, so
 * the progress is already changed when these open.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle of a campaign. It starts without waiting for the server, and is paid for when the match starts.</summary>
/// <param name="enemyIsAiControlled">Whether the computer plays the enemy's units. If not, another person on the same device does.</param>
public sealed class CampaignGameModeSource(GameModeServices services, ICampaignProgression campaign, int locationIndex, bool enemyIsAiControlled = true) : APlayerGameModeSource(services)
{
    /// <summary>
    /// Made once for all battles of the campaign. The location index is passed with each question,
    /// so the object stays valid when the player moves to another battle.
    /// </summary>
    private readonly CampaignLightningVictory _lightningVictory = new(campaign.GetCampaignBattles());
    /// <summary>
    /// Starts as the constructor parameter and is then changed by NextBattle and PreviousBattle.
    /// Members must read this field, because the parameter keeps the first location.
    /// </summary>
    private int _currentLocationIndex = locationIndex;
    /// <summary>
    /// Set when a battle finishes and reset by each load, restarts included. It keeps
    /// TryTriggerStartTutorial from offering the deployment tutorial after the end.
    /// </summary>
    private bool _battleIsOver;

    /// <summary>
    /// Looked up on each access, so it changes with the index. The index must belong to an existing
    /// battle, since a missing one is not handled here.
    /// </summary>
    private CampaignConfigDto CurrentMatch => campaign.GetCampaignBattle(_currentLocationIndex)!;

    public override string Name => "Campaign";
    public override GameMode BattleGameMode => campaign.GameMode;
    public override int CurrentMatchIndex => _currentLocationIndex;
    public override string GetBoardId() => CurrentMatch.boardId;
    public override int GetSpawnPointSetIndex() => CurrentMatch.spawnPointsSet;
    public override ReplayMetaData GetReplayMetaData() => new() { Mode = BattleGameMode, Data = $"campaignId: {CurrentMatch.campaignId}, battleId: {CurrentMatch.battleId}" };
    /// <summary>
    /// Stays on the last battle: with 10 battles and index 9, the smaller of 10 and 9 is 9.
    /// </summary>
    public override void NextBattle() => _currentLocationIndex = Math.Min(_currentLocationIndex + 1, campaign.GetCampaignBattles().Count - 1);
    public override void PreviousBattle() => _currentLocationIndex = Math.Max(_currentLocationIndex - 1, 0);

    // The first battles teach the game
    private bool IsPastCampaignTutorial => _currentLocationIndex >= campaign.AMOUNT_OF_TUTORIAL_LEVELS;
    private bool IsFirstCampaign => campaign is { CampaignType: CampaignType.Standard, CampaignIndex: 0 };
    private UIVisibilityRequirementsDto? Requirements => Services.GameConfig.globalValues.uiVisibilityRequirements;
    /// <summary>
    /// Only the first standard campaign can hold the danger zone back, and only below the
    /// configured level. If that level is 5, index 4 hides it and index 5 allows it. Without
    /// requirements it is allowed.
    /// </summary>
    public override bool IsDangerZoneAllowed => !IsFirstCampaign || Requirements == null || _currentLocationIndex >= Requirements.dangerZoneButtonMinCampaignLevel;
    public override bool IsRetryFromPauseMenuEnabled => IsPastCampaignTutorial;
    public override bool IsSurrenderFromPauseMenuEnabled => IsPastCampaignTutorial;
    /// <summary>
    /// Unlike the danger zone, this depends on how far the player has come in the campaign and not
    /// on the battle now open. A missing requirement falls back to location 0.
    /// </summary>
    private bool ShouldShowUnitDeploymentClearButton => !IsFirstCampaign || campaign.IsLocationReached(Requirements?.deploymentClearButtonMinCampaignLevel ?? 0);

    // Costs and rewards
    public override int GetRetryCost() => CurrentMatch.staminaCost;
    public override bool CanRetryConsideringCostsAndOtherRequirements() =>
        campaign.HasStaminaToPlayCampaignBattle(_currentLocationIndex) && campaign.HasTokensToPlayCampaignBattle(_currentLocationIndex);
    /// <summary>
    /// Only a lack of tokens is explained, and only if there is enough stamina. If both are missing
    /// the result is null, although the retry is refused.
    /// </summary>
    public override string? WhyNoRetry =>
        campaign.HasStaminaToPlayCampaignBattle(_currentLocationIndex) && !campaign.HasTokensToPlayCampaignBattle(_currentLocationIndex) ? ShowCampaignBattlePreviewPopupCommand.NoTokens : null;
    public override bool HasLightningVictory => _lightningVictory.HasLightningVictory(_currentLocationIndex);
    public override int? GetTurnsNeededForLightningVictory() => _lightningVictory.TurnsNeeded(_currentLocationIndex);
    public override int? GetRemainingTurnsForLightningVictory(int currentTurn) => _lightningVictory.TurnsRemaining(_currentLocationIndex, currentTurn);

    /// <summary>The number of stars for a victory. Each lost hero costs a star, but at least one is left.</summary>
    public static int GetStarsOfBattle(int mainUnitsDead) => Math.Max(1, CampaignProgression.MAX_STARS - mainUnitsDead);

    // The units
    public override bool ShouldShowUnitDeployment => campaign.IsDeploymentUnlocked(_currentLocationIndex);

    public override List<string> GetUnlockedUnits() => LineupHelper.GetDeployableUnits(campaign, _currentLocationIndex, Units);
    public override string[] GetBattleLineup(int lineupIndex) => LineupHelper.GetCampaignLineup(campaign, _currentLocationIndex, Units, lineupIndex);

    public override bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reasonNotToStartMatch)
    {
        // Gives the required units that are not deployed: required A and B with A deployed leaves
        // B. If nothing is required the list is null, which counts as no reason against the start.
        var missing = campaign.GetBattleRestrictions(_currentLocationIndex).RequiredUnits?.Except(units).ToList();
        reasonNotToStartMatch = missing is { Count: > 0 } ? new() { campaign = new() { MissingRequiredUnits = missing } } : null;
        return reasonNotToStartMatch != null;
    }

    /// <summary>
    /// The rewards are passed as a function, so GetHeroReleaseEventData decides whether they are
    /// looked up at all.
    /// </summary>
    public override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptions() => new()
    {
        campaign = new() { Restrictions = campaign.GetBattleRestrictions(_currentLocationIndex), locationIndex = _currentLocationIndex, campaignProgression = campaign },
        ShowRemoveAllHeroesButton = ShouldShowUnitDeploymentClearButton, enemyPower = campaign.GetBattleInfo(_currentLocationIndex).EnemyPower,
        isOnlineOnly = campaign.LoadBattleIsOnlineOnly(), heroReleaseEvent = GetHeroReleaseEventData(() => campaign.GetRewardsForLocation(_currentLocationIndex)),
    };

    // The course of the battle

    public override void Init(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView)
    {
        base.Init(runner, state, matchView, battleStatisticQuery, visualBattleQuery, mainView);
        // The flag is taken from the index at this moment: battles below AMOUNT_OF_TUTORIAL_LEVELS
        // count as intro levels.
        visualBattleQuery.SetIsInCampaignIntroLevel(!IsPastCampaignTutorial);
    }

    /// <summary>
    /// Marks the coming start as one from outside a battle. After a battle, HandleReported replaces
    /// this with the matching retry source.
    /// </summary>
    public override void HandleLoadBattle() => campaign.SetBattleSourceForNextBattle(StartBattleSource.PreBattle);
    public override void StartBattle() => campaign.MarkAllPendingLocationsAsReached();

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false)
    {
        _battleIsOver = false;
        // A restart adds no start step, so several attempts in one visit count as one start in the
        // funnel.
        if (!isRestart) AddFunnelStep(CurrentMatch.funnelStepIdBattleStart);
        return CreateBuilder().GetCampaignLevelConfig(
            CurrentMatch!, id => GetUnitModel(id, false)!, GetEnvironmentAbilities(), null, null, enemyIsAiControlled ? PlayerType.AI : PlayerType.Human);
    }

    public override void HandleStartMatch(ContinueStartMatchDelegate continueMatchStart)
    {
        // This call must come first, because it yields the lineup and the units that StartLocation
        // records. The returned battle is kept in Battle until HandleReported clears it.
        var (lineupIndex, unitIds, _) = continueMatchStart();
        Battle = campaign.StartLocation(_currentLocationIndex, lineupIndex, unitIds, LeaveIfRefused());
    }

    /// <summary>Returns the first tutorial that is due and was not shown yet: one for the first attempt, one for any attempt before the first victory, or one for after a defeat.</summary>
    public override string TryTriggerStartTutorial()
    {
        // With no victory and no defeat, startFirstBattle is tried and then startUntilVictory.
        // After a defeat without a victory it is startUntilVictory and then startAfterDefeat.
        // After a victory all three are skipped.
        var (won, lost) = (campaign.GetTimesWon(_currentLocationIndex) > 0, campaign.GetTimesLost(_currentLocationIndex) > 0);
        var tutorial = !won && !lost ? GetTutorial("startFirstBattle") : "";
        if (tutorial.Length == 0 && !won) tutorial = GetTutorial("startUntilVictory");
        if (tutorial.Length == 0 && lost && !won) tutorial = GetTutorial("startAfterDefeat");
        // Returns the tutorial found above, or an empty text if the battle is over, deployment is
        // locked or there is no tutorial service.
        if (tutorial.Length > 0 || _battleIsOver || !ShouldShowUnitDeployment || Services.Tutorials is not { } shown) return tutorial;
        // CheckAndSetIfTutorialWasShown also marks the tutorial as shown. It stands last in the
        // condition so that nothing is marked unless a deployment tutorial is configured and about
        // to be returned.
        return Services.GameConfig.globalValues.tutorial?.AfterUnlockingDeploymentHUD is { Length: > 0 } deployment && !shown.CheckAndSetIfTutorialWasShown(deployment) ? deployment : "";
    }

    /// <summary>
    /// Gives an empty text if the match has no tutorial for the trigger, or if it was already shown
    /// or is disabled. Without a tutorial service nothing can be checked, so the text is empty then
    /// too.
    /// </summary>
    private string GetTutorial(string trigger) =>
        Services.Tutorials is { } shown && CurrentMatch.tutorials?.GetValueOrDefault(trigger) is { } tutorial && !shown.WasTutorialAlreadyShown(tutorial) && !shown.IsTutorialDisabled(tutorial)
            ? tutorial : "";

    private void AddFunnelStep(string? step) => Player.userFunnelProgression.AddFunnelStep(step, _currentLocationIndex, campaign.CampaignType);

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        _battleIsOver = true;
        // Leaves without a record. For a surrender, FailLocation is called from
        // HandleBattleSurrender by way of Leave.
        if (playerEndReason == BattleEndReason.Surrender) return battle.View.EndBattleAndGoToMeta;
        var results = Describe(battle, calculateXp: true);
        return playerEndReason == BattleEndReason.PlayerWon ? HandleVictory(battle, results) : HandleDefeat(battle, results);
    }

    private Action HandleVictory(FinishedBattle battle, Results results)
    {
        var match = CurrentMatch;
        // Has to be read before CompleteLocation, which records this victory. Read later, a first
        // victory would look like a repeated one, and the funnel step and the quests would be left
        // out.
        var isFirstVictory = campaign.GetTimesWon(_currentLocationIndex) == 0;
        var isLightningVictory = ALightingVictory.IsInTime(GetRemainingTurnsForLightningVictory(battle.Statistics.GetTurnsStartedByPlayer()));
        var stars = GetStarsOfBattle(battle.Statistics.GetAmountOfMainUnitsDeadOfPlayer());
        AddFunnelStep(match.funnelStepIdBattleEnd);
        if (isFirstVictory) AddFunnelStep(match.funnelStepIdBattleWon);
        var info = campaign.GetBattleInfo(_currentLocationIndex);
        // The level is cut from each unit id before the difficulty is looked up. The returned loot
        // is kept for the end screen that opens later.
        var loot = campaign.CompleteLocation(
            results.End, _currentLocationIndex, stars, isLightningVictory,
            campaign.GetDifficultyIndex(_currentLocationIndex, battle.Statistics.GetLineupOfPlayer().ConvertAll(UnitNamingConventions.GetUnitIdWithoutLevel)), info.EnemyPower);
        HandleReported(StartBattleSource.RetryAfterVictory, results);
        // Quests are added only on the first victory, so repeating the battle does not start them
        // again.
        if (isFirstVictory)
            foreach (var quest in match.GetQuestNameToStartOnFirstWin()) Player.questProgression.AddQuest(new(quest), null, null, null, questLocked: false, addLocalOnly: false);
        return () => BattleMenus.ShowBattleEndOrTutorialAfterVictory(
            battle.Tutorials, results.Units, loot, stars, isLightningVictory, GetTurnsNeededForLightningVictory(), campaign.IsInCampaignTutorial(), campaign.CampaignId,
            _currentLocationIndex, battle.View.EndBattleAndGoToMeta, battle.View.OnBattleRetryAfterVictory, campaign.CampaignType, results.Modifiers);
    }

    private Action HandleDefeat(FinishedBattle battle, Results results)
    {
        // A defeat can bring loot as well, so the result is passed on to the end screen.
        var loot = campaign.FailLocation(results.End, _currentLocationIndex, isSurrender: false);
        AddFunnelStep(CurrentMatch.funnelStepIdBattleEnd);
        HandleReported(StartBattleSource.RetryAfterDefeat, results);
        return () => BattleMenus.ShowBattleEndOrTutorialAfterDefeat(
            battle.Tutorials, results.Units, loot, campaign.IsInCampaignTutorial(), campaign.CampaignId, _currentLocationIndex, battle.View.EndBattleAndGoToMeta,
            battle.View.OnBattleRetryAfterDefeat, campaign.CampaignType, results.Modifiers);
    }

    /// <summary>Handles a surrender. If the player leaves before the match begins, he loses nothing and returns to the page where he was before.</summary>
    public override Action HandleBattleSurrender(FinishedBattle battle)
    {
        // Once the match is running, a surrender is recorded as a failed battle. Before that, the
        // code below only chooses the menu to return to and calls no FailLocation.
        if (battle.State.IsMatchRunning()) return Leave(battle, isSurrender: true, battle.View.EndBattleAndGoToMeta);
        // The target changes only if a way back is known, the player has not chosen another place
        // and no fought campaign is noted. In other cases the menu target stays as it is.
        if (Services.Menus is { WayFromBattle: not null, visualQuery: { HasChosenPlace: false, FoughtCampaign: null } places })
            places.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, KalnNavigation.KALN_BATTLE_SCREEN_CAMPAIGN, preceedMetaPopups: false);
        return battle.View.EndBattleAndGoToMeta;
    }

    /// <summary>
    /// Takes the start back only if there is a battle, End returns true and IsBelieved is set. End
    /// stands before IsBelieved in the condition, so the battle is ended even where nothing is
    /// given back.
    /// </summary>
    public override void HandleNeverFought()
    {
        // A server that calculates costs itself sends the correct amount of energy with the player's next state. For other servers the energy is given back here.
        if (Battle?.End() == true && Globals.Get().gameServices.IsBelieved) campaign.TakeBackStart(_currentLocationIndex);
    }

    /// <summary>
    /// Leave returns an Action, and the parentheses at the end run it at once. Without them the
    /// failure would be recorded but the retry would not begin.
    /// </summary>
    public override void HandleBattleRetryAfterPause(FinishedBattle battle) => Leave(battle, isSurrender: false, battle.View.OnBattleRetryAfterPause)();

    /// <summary>
    /// Records a battle that was broken off, without calculating XP. The given step is handed to
    /// the tutorial and unlock screen, so that it can follow that screen.
    /// </summary>
    private Action Leave(FinishedBattle battle, bool isSurrender, Action then)
    {
        var results = Describe(battle, calculateXp: false);
        var loot = campaign.FailLocation(results.End, _currentLocationIndex, isSurrender);
        HandleReported(isSurrender ? StartBattleSource.PreBattle : StartBattleSource.RetryAfterPause, results);
        return () => BattleMenus.ShowAfterFirstBattleTutorialAndUnlockUnitScreen(
            battle.Tutorials, wasBattleWon: false, loot.Rewards, _currentLocationIndex, campaign.CampaignType, campaign.CampaignId, new(then));
    }

    /// <summary>
    /// Shared ending of victory, defeat and broken-off battles. It comes after the campaign has
    /// recorded the result, so ShowXpAfter sees the units in their new state.
    /// </summary>
    private void HandleReported(StartBattleSource next, Results results)
    {
        Battle = null;
        campaign.SetBattleSourceForNextBattle(next);
        Player.campaignProgressions.SetLastPlayedCampaign(campaign.CampaignType, campaign.CampaignId);
        results.ShowXpAfter(Units);
    }
}
