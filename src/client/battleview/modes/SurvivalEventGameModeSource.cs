/*
 * Sets up a survival battle, chooses the unit model that applies at each moment, and reports start
 * and result to the event's progression. The battle configuration receives GetPlayerUnitModel as a
 * callback, so units can be resolved at a given rarity. InitInternal stores the match state and
 * queries that the model lookup and the scores read later. The start event fills Battle, and a
 * finished or surrendered running match goes through Finish, which reports it and then clears
 * Battle. Without a live event ID, neither start nor result is reported.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle of a survival event. Waves follow each other, the heroes rise in rarity with each cleared wave, and all their actions count for the score.</summary>
public sealed partial class SurvivalEventGameModeSource(GameModeServices services, SurvivalBattleData battleData) : AGameModeSource(services), IGameModeHud
{
    /// <summary>The line-up of the arena, which is proposed to new players.</summary>
    private const string UsualLineup = "pvp";

    /// <summary>
    /// Null until InitInternal has run. GetUnitModel reads it with null checks, because models can
    /// be requested before the battle exists.
    /// </summary>
    private IMatchState _state = null!;
    private IBattleStatisticQuery _battleStatisticQuery = null!;
    private IVisualBattleQuery _visualBattleQuery = null!;
    private WavesBattleQuery _wavesBattleQuery = null!;
    private IStateMachineActions _stateMachineActions = null!;
    /// <summary>
    /// Set when either kind of tutorial is returned, so that no story tutorial follows during the
    /// lifetime of this object.
    /// </summary>
    private bool _hasSeenTutorial;

    private SurvivalEventModuleData.SurvivalConfigDto Config => battleData.SurvivalBattleConfigDto;
    /// <summary>
    /// An ID without rarity. Line-up entries carry a rarity, so they are compared with it through
    /// their PureId.
    /// </summary>
    private string? FeaturedHero => Config.featuredHeroId;
    private ILiveEventsSurvivalModuleProgression Progression => Player.LiveEventsSurvivalModuleProgression;

    public override string Name => "Survival";
    /// <summary>
    /// Null in a battle without an event, and also when the progression has no survival
    /// configuration for the event's ID.
    /// </summary>
    protected override LiveEventId? VisibleEvent => battleData.LiveEventId is { } id && Progression.GetSurvivalConfig(id) != null ? id : null;
    public override GameMode BattleGameMode => GameMode.Survival;
    public override float? DelayAfterSpawningUnitsOfTurn => 0.3f;
    public override bool ShouldRecordSimulationRequests => false;
    public override bool IsRetryFromPauseMenuEnabled => false;
    public override bool CanRetryConsideringCostsAndOtherRequirements() => false;
    public override int MinUnitsNeededToStartBattle => 1;
    public override string GetBoardId() => battleData.BattleSetConfig.boardId;

    public override GameModeOptions Options
    {
        get
        {
            var options = OptionsOfPaidTurns;
            (options.ShouldLoadRarityTransformation, options.ShouldLoadSurvivalPickUnit, options.DraftingHudCtaText) = (true, true, KalnLocalization.Survival.Draft_CTA);
            // The promise holds because a surrender of a running match goes through Finish, which
            // passes the scores reached so far to the progression.
            options.SurrenderWarning = "UI/PauseMenu_PointsStay";
            return options;
        }
    }

    // The units

    public override List<string> GetUnlockedUnits() => battleData.UnlockedUnits;
    public override int AmountOfUnlockedUnits => battleData.UnlockedUnits.Count;

    /// <summary>Proposes the last line-up, always with the event's hero at his highest rarity. Without a line-up the strongest units are proposed.</summary>
    public override string[] GetBattleLineup(int lineupIndex)
    {
        // An empty line-up saved for this hero counts as none and leads to the arena's line-up. If
        // that is missing too, the empty array makes the next step choose by power.
        var saved = Units.GetBattleLineup(Progression.GetLineupKey(FeaturedHero)) is { Length: > 0 } last ? last : Units.GetBattleLineup(UsualLineup) ?? [];
        List<string> lineup =
            [.. saved.Length > 0 ? saved : battleData.AllowedUnits.Where(id => id != FeaturedHero).OrderByDescending(id => Units.GetPowerForUnit(id)).Take(lineupIndex - 1)];
        // The search ignores rarity, so the hero is found under whichever rarity he was saved. He
        // keeps his place: found at index 2, he is removed and inserted again at 2. If he is
        // missing, FindIndex gives -1, which Math.Max turns into 0, so he comes first.
        var place = lineup.FindIndex(id => UnitConfigId.CreateFromString(id).PureId == FeaturedHero);
        if (place >= 0) lineup.RemoveAt(place);
        lineup.Insert(Math.Max(0, place), new UnitConfigId(FeaturedHero!, Rarity.Legendary, isBorrowed: false).ToConfigId());
        return [.. lineup];
    }

    public override bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reasonNotToStartMatch)
    {
        // The hero counts at any rarity, since only the PureId is compared. A non-null reason
        // means that the match may not start.
        reasonNotToStartMatch = units.Exists(id => UnitConfigId.CreateFromString(id).PureId == FeaturedHero) ? null : new() { survival = new() { HeroIdNeeded = FeaturedHero } };
        return reasonNotToStartMatch != null;
    }

    /// <summary>
    /// CappedUnits holds only units whose own rarity is above the start rarity; a unit without a
    /// known rarity counts as Common. With a start at Common, a Legendary unit is shown capped and
    /// a Common one is left out. HeroAtStart combines the hero's model at the start rarity with the
    /// ID that GetUnitModel gives him, so that it matches his line-up entry.
    /// </summary>
    protected override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal() => new()
    {
        survival = new()
        {
            HeroId = FeaturedHero, StartRarity = Config.startRarity, AllowedUnitIds = battleData.AllowedUnits, UnitsOfWrongFaction = [.. battleData.UnlockedUnits.Except(battleData.AllowedUnits)],
            CappedUnits = battleData.AllowedUnits.Where(id => id != FeaturedHero && (GetUnitModel(id, false).GetRarity()?.ToRarity() ?? Rarity.Common) > Config.startRarity)
                .ToDictionary(id => id, id => (IUnitModel)new UnitModelCappedAtProgressionIndex(Units, Units.GetUnitOfAnyKind(id), Config.startRarity, includeRarityInUnitId: false)),
            HeroAtStart = new ListedAs(GetEventUnitModel(Config.startRarity), GetUnitModel(FeaturedHero, false).UnitId),
        },
    };

    /// <summary>A unit with another ID. The line-up stores the event's hero under the ID of his highest rarity.</summary>
    private sealed class ListedAs(IUnitModel unit, UnitConfigId id) : AWrapperUnitModel(unit)
    {
        public override UnitConfigId UnitId => id;
    }

    /// <summary>During the battle the player's units have the rarity that the waves have given them. Before it they have their own.</summary>
    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false)
    {
        var id = UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
        // The rarity of enemies and summoned units doesn't change.
        if (id != FeaturedHero && (Units.IsNpcConfig(id) || Units.IsSummon(id))) return Units.GetUnitOfAnyKind(unitId!);
        // The current rarity applies to the player's units in a running match, or whenever a view
        // asks for it, provided that a human player exists. Enemy units skip this step.
        if (!isPvpEnemyUnit && (isForUnitView || _state?.IsMatchRunning() == true) && _state?.GetPlayer(PlayerType.Human) is { } player)
            return GetPlayerUnitModel(id, player.GetComponent<PlayerComponent>().CurrentRarity, maxedOut: false);
        // A null rarity leaves a unit as the player owns it. The event's hero is Legendary here,
        // in agreement with the ID that GetBattleLineup inserts.
        return GetPlayerUnitModel(id, id == FeaturedHero ? Rarity.Legendary : null, maxedOut: false);
    }

    /// <summary>
    /// The event's hero has his own rules and ignores maxedOut. For others, a null rarity returns
    /// the unit unchanged; a known one either raises it to the maximum for that rarity or caps the
    /// player's own progress there.
    /// </summary>
    private IUnitModel GetPlayerUnitModel(string unitId, Rarity? rarity, bool maxedOut)
    {
        var id = UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
        if (id == FeaturedHero) return GetEventUnitModel(rarity);
        if (rarity is not { } known) return Units.GetUnitOfAnyKind(id);
        return maxedOut ? GetMaxedOutUnit(id, known) : new UnitModelCappedAtProgressionIndex(Units, Units.GetUnitOfAnyKind(id), known, includeRarityInUnitId: true);
    }

    /// <summary>Creates the event's hero. He is lent to players who don't own him, and improved for those who do.</summary>
    private IUnitModel GetEventUnitModel(Rarity? rarity)
    {
        var isNpc = Units.IsNpcConfig(FeaturedHero!);
        // Only a request without a rarity can return the player's own hero, with his real
        // progress. A request with a rarity continues below even if he is unlocked.
        if (rarity == null && !isNpc && Units.GetLockedType(FeaturedHero!) == UnitLockedType.Unlocked) return Units.GetUnit(FeaturedHero!);
        // Without a requested rarity, a hero who is locked or an NPC appears at the event's start
        // rarity.
        var known = rarity ?? Config.startRarity;
        if (!isNpc) return GetMaxedOutUnit(FeaturedHero, known);
        // Only NPC heroes get here. Their level is the rarity's numeric value plus one, so value 2
        // gives level 3. Missing and empty overrides are both passed on as null.
        var stats = battleData.FeaturedHeroStatOverrides?.GetValueOrDefault(known);
        return new UnitModelWithOverride(
            Units.GetNpcUnit(FeaturedHero!, (UnitLevel)((int)known + 1)), progressionIndex: null, Units, includeRarityInUnitId: rarity != null, lockedType: UnitLockedType.Unlocked,
            statOverrides: stats is not { Count: > 0 } ? null : [.. stats.Select(stat => new UnitModelWithOverride.StatOverride(stat.Key, stat.Value))]);
    }

    private UnitModelWithOverride GetMaxedOutUnit(string? unitId, Rarity rarity)
    {
        // Rank and ability level are derived from this same index, so all three belong to the
        // highest progress that the rarity permits.
        var index = Units.GetMaxProgressionLevelForRarity(rarity.ToUnitRarity(), unitId!);
        return new(
            Units.GetUnit(unitId!), index, Units, Units.GetMaxRankForProgressionIndex(index, unitId!), Units.GetMaxAbilityLevelForProgressionIndex(index, unitId!), includeRarityInUnitId: true,
            UnitLockedType.Unlocked, automaticItemLevel: AutomaticItemLevel.MaxedOut);
    }

    // The course of the battle

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => CreateBuilder().GetSurvivalConfig(
        Config, battleData.BattleSetConfig, Config.startRarity, battleData.ReinforcementShieldPct, battleData.FeaturedHeroBoostPct, battleData.AllowedUnits, GetPlayerUnitModel,
        GetEnvironmentAbilities(), null);

    protected override void InitInternal(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView)
    {
        (_state, _battleStatisticQuery, _visualBattleQuery) = (state, battleStatisticQuery, visualBattleQuery);
        BeginTracking(runner);
    }

    protected override void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId)
    {
        Battle!.LineupIndex = lineupIndex;
        // Line-up IDs can contain a level, which is removed before the lookup. Battle must already
        // exist here.
        Battle.SetHeroes(unitIds.ConvertAll(id => Units.GetUnitOfAnyKind(UnitNamingConventions.GetUnitIdWithoutLevel(id))));
        Battle.SetBattleStartTime();
        // A developer's test isn't reported to the server.
        if (battleData.LiveEventId == null) return;
        Progression.StartBattle(battleData.LiveEventId, Battle, LeaveIfRefused());
    }

    /// <summary>Returns at most one tutorial: first that of the event, later one of those that tell its story.</summary>
    public override string TryTriggerStartTutorial()
    {
        if (Config.battleTutorialId is { Length: > 0 } first && !Player.FeatureUnlocker.HasSeenTutorial(first))
        {
            _hasSeenTutorial = true;
            Services.Tutorials?.MarkTutorialAsShown(first);
            return first;
        }
        // An empty string means that no tutorial starts.
        if (_hasSeenTutorial || Config.battleTutorialRandomIds is not { Count: > 0 } others) return "";
        _hasSeenTutorial = true;
        // The unsigned cast keeps the index in range when the random number is negative: -1
        // becomes 4294967295, which with four entries gives index 3. A signed remainder would be
        // -1 and the access would throw.
        return others[(int)((uint)Seeds.Next() % (uint)others.Count)];
    }

    public override void Dispose()
    {
        base.Dispose();
        HudMenu.Try(hud => hud.Dispose());
    }

    // The end of the battle

    public override ReplayScoreData GetReplayScoreData()
    {
        // The total is queried separately and not summed from these parts.
        var scores = GetScores();
        return new()
        {
            SurvivalScore = new() { total = _battleStatisticQuery.GetHumanPlayerScore(), kills = scores.kills, damage = scores.damage, waves = scores.waves, skipTurns = scores.skipTurns },
        };
    }

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle) => Finish(playerEndReason, battle);

    /// <summary>Reports a surrender. The score until then counts.</summary>
    public override Action HandleBattleSurrender(FinishedBattle battle) =>
        battle.State.IsMatchRunning() ? Finish(BattleEndReason.Surrender, battle with { IsCheat = false }) : battle.View.EndBattleAndGoToMeta;

    /// <summary>
    /// Enemies that flee count as kills: 300 points for kills and 50 for fleeing give 350.
    /// </summary>
    private SurvivalScoreBreakdownDto GetScores() => new()
    {
        kills = Score(ScoreEventType.Kill) + Score(ScoreEventType.Flee), damage = Score(ScoreEventType.Damage), waves = Score(ScoreEventType.CompleteWave), skipTurns = Score(ScoreEventType.SkipTurns),
    };

    private int Score(ScoreEventType type) => _battleStatisticQuery.GetHumanPlayerScoreByType(type);

    private Action Finish(BattleEndReason reason, FinishedBattle battle)
    {
        // The wave state is treated as a cheated victory only if the player won by a cheat. A
        // cheated defeat keeps the waves as they were played.
        var waves = _wavesBattleQuery.GetFinalState(isCheatedVictory: reason == BattleEndReason.PlayerWon && battle.IsCheat);
        UpdateHeroDetailsFromWavesBattleState(waves);
        // Must precede CompleteBattle, which needs results.End. The XP afterwards is filled in
        // only once the progression has processed the battle.
        var results = Describe(battle, calculateXp: true, isAgainstWaves: true);
        // Any reason other than a win by either side, such as a surrender, becomes a retreat.
        var outcome = reason switch { BattleEndReason.PlayerWon => BattleOutcome.Win, BattleEndReason.EnemyWon => BattleOutcome.Fail, _ => BattleOutcome.Retreat };
        // A surrender without any heroes is taken as one before deployment.
        var isBeforeDeployment = reason == BattleEndReason.Surrender && battle.Heroes.Count == 0;
        // Holds zero-based positions of defeated waves: if the first two of three are defeated,
        // the list is 0, 1.
        List<int> completed = [.. waves.Waves.Index().Where(wave => wave.Item.IsDefeated).Select(wave => wave.Index)];
        var loot = battleData.LiveEventId is not { } liveEvent ? LootResult.Empty() : Progression.CompleteBattle(
            results.End, outcome, isBeforeDeployment, liveEvent, battleData.BattleSetConfig, completed, waves, _waveTrackingData, _heroTrackingData, GetScores());
        Battle = null;
        results.ShowXpAfter(Units);
        // The player may not own the event's hero yet.
        results.ShowAsFought(id => id == FeaturedHero && !Units.HasUnitUnlocked(id) ? GetUnitModel(id, false, isForUnitView: true) : null);
        // Heroes that the player doesn't own have no earlier XP of his to show, so the value is
        // reset.
        foreach (var lent in results.Units.Heroes.Where(hero => !Units.HasUnitUnlocked(hero.UnitId))) lent.XpBefore = default;
        // The progression has been updated before this action is returned, so the action only
        // shows the result. The score is read when it runs.
        return () => BattleMenus.ShowSurvivalBattleEndScreen(
            battleData.LiveEventId, results.Units, loot, battleData.LastHighScore, battle.Statistics.GetHumanPlayerScore(), _scoreUIBreakdown, battle.View.EndBattleAndGoToMeta,
            battle.View.OnBattleRetryAfterVictory, CanRetryConsideringCostsAndOtherRequirements(), results.Modifiers);
    }
}
