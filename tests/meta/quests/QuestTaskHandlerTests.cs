/*
 * Checks how far battles, raids, claims and other events move the amount of a quest task, for the
 * handlers that QuestTaskHandlerCollection gives out. Task builds the task data, For binds it to
 * the handler of its type, and the test then raises an event or calls InitializeQuestTaskAmount
 * and reads the amount back from the same task object. EndBattle wraps that path for the end of a
 * battle. What the player owns and what happened in battle comes from fakes shared within one
 * test, some of which read local variables that the test changes between two checks.
 */
using System.Runtime.CompilerServices;
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class QuestTaskHandlerTests
{
    private readonly TestLog _log = new();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IGuildProgression> _guild = Fake<IGuildProgression>.New();
    private readonly Fake<ICampaignProgressions> _campaigns = Fake<ICampaignProgressions>.New();
    private readonly Fake<IBattleStatisticQuery> _statistics = Fake<IBattleStatisticQuery>.New();
    private readonly QuestTaskHandlerCollection _handlers;

    public QuestTaskHandlerTests()
    {
        // The units differ in just what the lineup and enemy tests need: "strongA" shares the
        // faction of "a" but has no affinity set, "other" shares only its colour, and the two
        // machines of war belong to a faction of their own.
        Dictionary<string, UnitProperties> properties = new()
        {
            ["a"] = new() { FactionId = "f", Affinity = UnitAffinity.Red }, ["strongA"] = new() { FactionId = "f" }, ["b"] = new() { FactionId = "f", Affinity = UnitAffinity.Blue },
            ["other"] = new() { FactionId = "g", Affinity = UnitAffinity.Red }, ["machine"] = new() { FactionId = "m", Affinity = UnitAffinity.Red, IsMachineOfWar = true },
            ["blueMachine"] = new() { FactionId = "m", Affinity = UnitAffinity.Blue, IsMachineOfWar = true },
        };
        // An id missing from the table has no properties, which is how the tests express an
        // unknown unit. "strongA" reports "a" as its quest unit, so slaying it also serves a quest
        // for "a"; other ids stand for themselves.
        _units.On(nameof(IUnitProgression.GetPropertiesForUnit), arguments => properties.TryGetValue((string)arguments[0]!, out UnitProperties found) ? found : (UnitProperties?)null)
            .On(nameof(IUnitProgression.GetQuestUnitId), arguments => arguments[0] is "strongA" ? "a" : arguments[0]);
        // The claimed power level of 4 is what a HavePowerLevel task starts from in
        // ProgressionEventsCountWhatTheyShould.
        _handlers = new(_units.Object, _guild.Object, Fake<IPlayerProgression>.New().On(nameof(IPlayerProgression.GetClaimedPowerLevel), _ => new Level(4)).Object, _units.Object, _campaigns.Object,
            Placeholder.Of<IBattlePassProgression>(), _log);
    }

    /// <summary>
    /// The target of 100 lies above the amounts expected in these tests, so reaching it plays no
    /// part in them.
    /// </summary>
    private static QuestTaskData Task(QuestTaskType type, TaskParametersDto? parameters = null, int amount = 0) => new() { type = type, target = 100, amount = amount, taskParameters = parameters };

    /// <summary>
    /// Use ties the handler to this very object, so callers keep their reference and read the
    /// amount from it afterwards. A type without a handler fails here with a null reference.
    /// </summary>
    private AQuestTaskHandler For(QuestTaskData task) => _handlers.GetTaskHandler(task.type)!.Use(task);

    /// <summary>
    /// Each call starts a new task at 0, so the result is what this one battle added, and repeated
    /// calls do not sum up.
    /// </summary>
    private int EndBattle(QuestTaskType type, TaskParametersDto? parameters = null, GameMode mode = GameMode.Campaign, BattleOutcome outcome = BattleOutcome.Win, int? track = null)
    {
        QuestTaskData task = Task(type, parameters);
        For(task).BattleEnded(mode, outcome, false, _statistics.Object, track);
        return task.amount;
    }

    /// <summary>Whoever writes a quest finds out what its task lacks, and nothing moves by mistake.</summary>
    [Fact]
    public void TasksThatMissAParameterAreReported()
    {
        // Each int count declared by the interface answers 7, so a handler that reads such a count
        // has something to add.
        foreach (string count in typeof(IBattleStatisticQuery).GetMethods().Where(method => method.ReturnType == typeof(int)).Select(method => method.Name)) _statistics.On(count, _ => 7);
        TaskParametersDto all = new()
        {
            unitClass = UnitClass.WAR, color = UnitAffinity.Red, damageType = DamageType.Physical, damageProfileType = default(DamageProfileType), heroId = "a", unitId = "a",
            factionId = "f", factionTrait = UnitTrait.Chaos, trait = UnitTrait.Hero, gameMode = GameMode.Campaign, gameModes = [GameMode.Campaign], gameModeTrack = "Dominion",
            campaignId = "c", campaignType = CampaignType.Standard,
        };
        // The battle of this test moves none of these, even with all parameters.
        HashSet<QuestTaskType> ofOtherBattles =
        [
            QuestTaskType.WinBattlesWithHero, QuestTaskType.WinBattlesWithFactionLineup, QuestTaskType.WinBattlesWithColorLineup, QuestTaskType.WinBattlesWithFactionTraitLineup,
            QuestTaskType.WinBattlesWithoutDamageProfile, QuestTaskType.WinBattlesWithoutTrait, QuestTaskType.PlayBattlesInGameModeWithTrack,
        ];
        // Going through the whole enum means a newly added type is tested at once: without a
        // handler it fails in For unless it is exempted below.
        foreach (QuestTaskType type in Enum.GetValues<QuestTaskType>())
        {
            if (type is QuestTaskType.Unknown or QuestTaskType.CompleteBattlePassQuests)
            {
                Assert.Null(_handlers.GetTaskHandler(type));
                continue;
            }
            // The log is shared by all types, so it is emptied before each run to tie the messages
            // to that run alone.
            _log.Lines.Clear();
            // The list of modes is given but empty, so this run covers an empty list while the
            // other parameters are missing altogether.
            int without = EndBattle(type, new() { gameModes = [] });
            // A task may move without parameters only if nothing was logged; one that complains
            // must stay at 0.
            Assert.True(without == 0 || _log.Lines.Count == 0, $"{type} moved without what it needs");
            // Leaving out the first letter matches both "Parameter" and "parameter".
            bool isReported = _log.Lines.Exists(line => line.Contains("arameter"));
            _log.Lines.Clear();
            int with = EndBattle(type, all);
            Assert.DoesNotContain(_log.Lines, line => line.Contains("arameter"));
            // If the amount differs between the runs, say 0 without and 7 with parameters, the
            // type depends on them and must have said so. Types this battle cannot move give 0
            // both times and would slip through, so they are listed by hand; a new type of that
            // kind belongs in ofOtherBattles.
            if (with != without || ofOtherBattles.Contains(type)) Assert.True(isReported, $"{type} stands still without a word");
        }
    }

    /// <summary>
    /// Playing counts a defeat but not a retreat, while damage counts even then. An elite campaign
    /// victory serves WinCampaignBattles. Rows that leave out the last value run on track 4, which
    /// fits "Dominion"; the same lost Waves battle on track 1 gives 0.
    /// </summary>
    [Theory]
    [InlineData(QuestTaskType.WinCampaignBattles, GameMode.EliteCampaign, BattleOutcome.Win, 1)]
    [InlineData(QuestTaskType.WinCampaignBattles, GameMode.EliteCampaign, BattleOutcome.Fail, 0)]
    [InlineData(QuestTaskType.WinCampaignBattles, GameMode.PvP, BattleOutcome.Win, 0)]
    [InlineData(QuestTaskType.PlayPvpBattles, GameMode.PvP, BattleOutcome.Fail, 1)]
    [InlineData(QuestTaskType.PlayPvpBattles, GameMode.PvP, BattleOutcome.Retreat, 0)]
    [InlineData(QuestTaskType.PlayPvpBattles, GameMode.Campaign, BattleOutcome.Win, 0)]
    [InlineData(QuestTaskType.PlayBattlesInGameMode, GameMode.Waves, BattleOutcome.Fail, 1)]
    [InlineData(QuestTaskType.PlayBattlesInGameMode, GameMode.Waves, BattleOutcome.Retreat, 0)]
    [InlineData(QuestTaskType.PlayBattlesInGameMode, GameMode.Campaign, BattleOutcome.Win, 0)]
    [InlineData(QuestTaskType.PlayBattlesInGameModeWithTrack, GameMode.Waves, BattleOutcome.Fail, 1)]
    [InlineData(QuestTaskType.PlayBattlesInGameModeWithTrack, GameMode.Waves, BattleOutcome.Retreat, 0)]
    [InlineData(QuestTaskType.PlayBattlesInGameModeWithTrack, GameMode.Waves, BattleOutcome.Fail, 0, 1)]
    [InlineData(QuestTaskType.PlayBattlesInGameModeWithTrack, GameMode.Campaign, BattleOutcome.Fail, 0)]
    [InlineData(QuestTaskType.DealDamage, GameMode.PvP, BattleOutcome.Retreat, 30)]
    [InlineData(QuestTaskType.DealDamageInGameModes, GameMode.PvP, BattleOutcome.Win, 0)]
    [InlineData(QuestTaskType.DealDamageInGameModes, GameMode.Waves, BattleOutcome.Win, 30)]
    public void BattlesCountByModeAndOutcome(QuestTaskType type, GameMode mode, BattleOutcome outcome, int expected, int track = 4)
    {
        _statistics.On(nameof(IBattleStatisticQuery.GetTotalDamageDealtByUnitsAndMachines), _ => 30);
        // One set of parameters serves all rows, and each handler takes what it needs: gameMode
        // for a single mode, gameModes for the damage list.
        TaskParametersDto parameters = new() { gameMode = GameMode.Waves, gameModes = [GameMode.Waves], gameModeTrack = "Dominion" };
        Assert.Equal(expected, EndBattle(type, parameters, mode, outcome, track));
    }

    /// <summary>
    /// Each type is tried three times: a victory that meets the condition gives 1, a defeat under
    /// the same condition gives 0, and so does a victory that breaks it.
    /// </summary>
    [Theory]
    [InlineData(QuestTaskType.WinBattlesWithoutTrait)]
    [InlineData(QuestTaskType.WinBattlesWithoutDamageProfile)]
    [InlineData(QuestTaskType.WinBattlesWithoutUsingSummons)]
    [InlineData(QuestTaskType.WinBattlesWithHero)]
    [InlineData(QuestTaskType.WinBattlesWithFactionLineup)]
    public void AVictoryCountsUnderItsCondition(QuestTaskType type)
    {
        // The fakes below read this variable when they are called, so setting it to 1 later
        // changes their answers without registering them again.
        int spoilt = 0;
        // With 0 no forbidden unit or summon was used; with 1 there was one, which is enough to
        // spoil the victory.
        foreach (string count in new[] { "GetAmountOfUnitsAndMachinesDeployed", "GetAmountOfSummonedUnitsAndMachinesOfPlayer" }) _statistics.On(count, _ => spoilt);
        // Some battles say at which level or rarity heroes fight.
        _statistics.On("GetAliveMainUnitIdsOfPlayer", _ => new List<string> { spoilt == 0 ? "a:Common" : "other" }).On("GetLineupOfPlayer", _ => new List<string> { spoilt == 0 ? "a" : "other" });
        // "a" is both the wanted hero and a member of faction "f", and "other" is neither, so one
        // swap in the lineup breaks the hero and the faction condition alike.
        TaskParametersDto parameters = new() { heroId = "a", factionId = "f", trait = UnitTrait.Hero, damageProfileType = default(DamageProfileType) };
        Assert.Equal((1, 0), (EndBattle(type, parameters), EndBattle(type, parameters, outcome: BattleOutcome.Fail)));
        spoilt = 1;
        Assert.Equal(0, EndBattle(type, parameters));
    }

    /// <summary>
    /// Machines of war are passed over for the faction but not for the colour: "a" with
    /// "blueMachine" is a lineup of "f" but not a red one. A unit without properties spoils both,
    /// and an empty lineup fulfils neither, although no member breaks the rule.
    /// </summary>
    [Theory]
    [InlineData(1, 1, "a", "b", "machine")]
    [InlineData(1, 0, "a", "blueMachine")]
    [InlineData(0, 1, "a", "other")]
    [InlineData(0, 0, "a", "b", "other")]
    [InlineData(0, 0, "a", "nobody")]
    [InlineData(0, 0)]
    public void LineupsMustMatchAsAWhole(int expected, int expectedRed, params string[] lineup)
    {
        _statistics.On(nameof(IBattleStatisticQuery.GetLineupOfPlayer), _ => lineup.ToList());
        Assert.Equal(expected, EndBattle(QuestTaskType.WinBattlesWithFactionLineup, new() { factionId = "f" }));
        // "b" is blue, so a lineup containing it expects 0 here whatever its row says; the 1 in
        // the first row therefore has no effect.
        Assert.Equal(lineup.Contains("b") ? 0 : expectedRed, EndBattle(QuestTaskType.WinBattlesWithColorLineup, new() { color = UnitAffinity.Red }));
    }

    [Fact]
    public void DefeatedEnemiesCountByWhatTheyWere()
    {
        // An id may carry a suffix after a colon, which must not hinder the lookup of its unit.
        // "unknown" has no properties and is the one entry that never counts.
        _statistics.On(nameof(IBattleStatisticQuery.GetIdsOfDefeatedUnits), _ => new List<string> { "a:3", "strongA:4", "b:1", "other", "unknown" });
        // Four of the five entries have properties: "a:3", "strongA:4", "b:1" and "other".
        Assert.Equal(4, EndBattle(QuestTaskType.SlayEnemies));
        // "other" belongs to "g", which leaves three.
        Assert.Equal(3, EndBattle(QuestTaskType.SlayEnemiesOfFaction, new() { factionId = "f" }));
        // "a:3" matches directly and "strongA:4" through its quest unit id, which makes two.
        Assert.Equal(2, EndBattle(QuestTaskType.SlayEnemiesOfUnitId, new() { unitId = "a" }));
        _statistics.On(nameof(IBattleStatisticQuery.GetAmountOfUnitsDefeatedByUnitsAndMachines), _ => 5).On(nameof(IBattleStatisticQuery.GetAmountOfUnitsDefeatedByRangedAttacks), _ => 2);
        // Melee kills are found by subtraction: 5 defeated in all less 2 by ranged attacks gives
        // 3.
        Assert.Equal(3, EndBattle(QuestTaskType.SlayEnemiesWithMeleeAttacks));
        // Without a filter only the unknown "x" is dropped. Suffixes, order and repeated units
        // survive, so each defeat stays a separate entry.
        Assert.Equal(["a:3", "a:4", "b:1"], AQuestTaskHandler.FilterUnits(["a:3", "a:4", "b:1", "x"], _units.Object, null));
    }

    /// <summary>
    /// An ordinary raid counts for campaign victories and raids but not for lightning victories.
    /// </summary>
    [Fact]
    public void RaidsCountAsVictories()
    {
        (QuestTaskType Type, GameMode Mode, int Expected)[] cases =
        [
            (QuestTaskType.WinCampaignBattles, default, 1), (QuestTaskType.RaidBattles, default, 1), (QuestTaskType.WinLightningVictories, default, 0),
            (QuestTaskType.PlayBattlesInGameMode, GameMode.MirrorCampaign, 1), (QuestTaskType.PlayBattlesInGameMode, GameMode.PvP, 0),
        ];
        foreach (var (type, mode, expected) in cases)
        {
            // The mode goes into the task, while the raid below is in Campaign each time. A task
            // for MirrorCampaign therefore accepts a Campaign raid, and one for PvP does not.
            QuestTaskData task = Task(type, new() { gameMode = mode });
            For(task).LocationRaided(GameMode.Campaign, 0, [], isLightningRaid: false);
            Assert.Equal(expected, task.amount);
        }
    }

    [Fact]
    public void WhatThePlayerHasCounts()
    {
        // The first three units belong to "f" and the last to "g", whose high levels must not
        // count.
        Fake<IUnitModel>[] units = [Unit(5, 3), Unit(2, 1), Unit(9, 5, isMachine: true), Unit(9, 9, faction: "g")];
        _units.On(nameof(IUnitProgression.GetUnlockedUnitsAndMachines), _ => units.Select(unit => unit.Object).ToList());
        QuestTaskData level = Task(QuestTaskType.HaveHeroOfFactionAtLevel, new() { factionId = "f", level = new(5) }),
            ability = Task(QuestTaskType.HaveHeroOfFactionAtAbilityLevel, new() { factionId = "f", level = new(3) }),
            better = Task(QuestTaskType.HaveHeroOfFactionAtLevel, new() { factionId = "f", level = new(5) }, amount: 4);
        // Initializing counts what the player already has, without any event.
        foreach (QuestTaskData task in new[] { level, ability, better }) For(task).InitializeQuestTaskAmount();
        // Level 5 is reached by the first unit and the machine, giving 2. Ability level 3 is
        // reached by both as well, but the machine is not counted there, giving 1. The third task
        // finds 2 too, yet keeps its 4, so progress once made does not shrink.
        Assert.Equal((2, 1, 4), (level.amount, ability.amount, better.amount));

        // Nine battles are open, of which the last was not won; later all are.
        var state = CampaignLockedState.UnlockedOngoing;
        // The lambda reads state on each call, so the assignment further down changes what the
        // same campaign reports.
        var campaign = Fake<ICampaignProgression>.New().On(nameof(ICampaignProgression.GetLastLocationIndexReached), _ => 8).On(nameof(ICampaignProgression.GetCampaignLockedState), _ => state);
        // The campaign id is the second argument, and for ids other than "c" there is no campaign.
        _campaigns.On(nameof(ICampaignProgressions.GetCampaign), arguments => (string)arguments[1]! == "c" ? campaign.Object : null);
        // Locations are numbered from 0, so index 8 means eight battles lie before the last open
        // one.
        Assert.Equal(8, EndBattle(QuestTaskType.BeatLevelOfCampaign, new() { campaignId = "c", campaignType = CampaignType.Standard }));
        state = CampaignLockedState.UnlockedFinished;
        // The index is still 8, so only the locked state tells that the last battle is won too: 8
        // + 1 = 9.
        Assert.Equal(9, EndBattle(QuestTaskType.BeatLevelOfCampaign, new() { campaignId = "c", campaignType = CampaignType.Standard }));
        QuestTaskData gone = Task(QuestTaskType.BeatLevelOfCampaign, new() { campaignId = "d", campaignType = CampaignType.Standard }, amount: 5);
        For(gone).InitializeQuestTaskAmount();
        // A campaign that cannot be found resets the amount from 5 to 0, unlike the hero task
        // above, which kept its higher value.
        Assert.Equal(0, gone.amount);

        // The primary ability stays at level 1, so the secondary one alone decides whether a unit
        // reaches the ability level.
        static Fake<IUnitModel> Unit(int level, int ability, string faction = "f", bool isMachine = false) => Fake<IUnitModel>.New()
            .On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = faction, IsMachineOfWar = isMachine })
            .On(nameof(IUnitModel.GetXp), _ => new UnitXp { CurrentLevel = new(level) })
            .On(nameof(IUnitModel.GetSecondaryAbility), _ => new UnitAbility { Level = new(Math.Max(1, ability)) }).On(nameof(IUnitModel.GetPrimaryAbility), _ => new UnitAbility { Level = new(1) });
    }

    /// <summary>
    /// Each row raises one event on a new task. Of the rewards, shards count as loot while gold,
    /// quest XP, drop tables and reward points do not. A claimed quest counts by its mission type,
    /// and with no mission type it adds nothing. A hero's id must match in case, so "HERO" does not
    /// serve a quest for "hero".
    /// </summary>
    [Fact]
    public void ProgressionEventsCountWhatTheyShould()
    {
        // This unit has exactly the level, rank and ability level of 3 that the tasks ask for, so
        // reaching a value is enough. Only its primary ability is at 3, which shows that one of
        // the two suffices.
        _units.On(nameof(IUnitProgression.GetUnlockedUnitsAndMachines), _ => new List<IUnitModel>
        {
            Fake<IUnitModel>.New().On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = "f" }).On(nameof(IUnitModel.GetRank), _ => 3).On(nameof(IUnitModel.GetXp), _ => new UnitXp { CurrentLevel = new(3) })
                .On(nameof(IUnitModel.GetPrimaryAbility), _ => new UnitAbility { Level = new(3) }).On(nameof(IUnitModel.GetSecondaryAbility), _ => new UnitAbility { Level = new(1) }).Object,
        });
        (QuestTaskType Type, string? Mission, Action<IQuestEventHandler> Event, int Expected)[] cases =
        [
            (QuestTaskType.CollectPiecesOfLoot, null, handler => handler.RewardApplied(Reward.ForResource(ResourceType.gold, 5), 5), 0),
            (QuestTaskType.CollectPiecesOfLoot, null, handler => handler.RewardApplied(Reward.ForResource(ResourceCategory.Shards, "a", 5), 5), 5),
            (QuestTaskType.CompleteQuestOfType, "Normal", handler => handler.QuestClaimed(QuestOwnerType.Player, true), 1),
            (QuestTaskType.CompleteQuestOfType, "BattlePass", handler => handler.QuestClaimed(QuestOwnerType.Guild, true), 1),
            (QuestTaskType.CompleteQuestOfType, "Guild", handler => handler.QuestClaimed(QuestOwnerType.Player, true), 0),
            (QuestTaskType.CompleteQuestOfType, "Guild", handler => handler.QuestClaimed(QuestOwnerType.Guild, false), 1),
            (QuestTaskType.CompleteQuestOfType, "Normal", handler => handler.QuestClaimed(QuestOwnerType.Guild, false), 0),
            (QuestTaskType.WinLightningVictories, null, handler => handler.LocationRaided(GameMode.Campaign, 0, [], isLightningRaid: true), 1),
            (QuestTaskType.CollectPiecesOfLoot, null, handler => handler.RewardApplied(Reward.ForQuestXp(5), 5), 0),
            (QuestTaskType.CollectPiecesOfLoot, null, handler => handler.RewardApplied(Reward.ForDropTable("choice", 2), 2), 0),
            (QuestTaskType.CollectPiecesOfLoot, null, handler => handler.RewardApplied(Reward.ForTieredRewardPoints("season", 5), 5), 0),
            (QuestTaskType.CompleteQuestOfType, null, handler => handler.QuestClaimed(QuestOwnerType.Player, true), 0),
            (QuestTaskType.CompletePersonalQuests, null, handler => handler.QuestClaimed(QuestOwnerType.Guild, false), 0),
            (QuestTaskType.CompletePersonalQuests, null, handler => handler.QuestClaimed(QuestOwnerType.Player, false), 1),
            (QuestTaskType.SpendStamina, null, handler => handler.StaminaUsed(6, Placeholder.Of<IAbstractStaminaProgression>()), 0),
            (QuestTaskType.SpendStamina, null, handler => handler.StaminaUsed(6, (StaminaProgression)RuntimeHelpers.GetUninitializedObject(typeof(StaminaProgression))), 6),
            (QuestTaskType.UnlockUnit, null, handler => handler.HeroUnlocked("HERO"), 0),
            (QuestTaskType.UnlockUnit, null, handler => handler.HeroUnlocked("hero"), 1),
            (QuestTaskType.UpgradeAbility, null, handler => handler.UpgradedAnAbility(), 1),
            (QuestTaskType.UseRequisitionOrders, null, handler => handler.UseRequisitionOrders(3), 3),
            (QuestTaskType.ThrowGuildBomb, null, handler => handler.GuildBombUsed(), 1),
            (QuestTaskType.GainGoldFromGuildGifts, null, handler => handler.GuildDonatedToGiftRequest(40), 40),
            (QuestTaskType.ClaimLoginBonus, null, handler => handler.ClaimedLoginBonus(), 1),
            (QuestTaskType.JoinGuild, null, handler => handler.JoinedGuild(), 1),
            (QuestTaskType.HavePowerLevel, null, handler => handler.ClaimedPowerLevelChanged(new(7)), 7),
            (QuestTaskType.HavePowerLevel, null, handler => ((AQuestTaskHandler)handler).InitializeQuestTaskAmount(), 4),
            (QuestTaskType.HaveHeroOfFactionAtLevel, null, handler => handler.HeroXpLevelChanged(), 1),
            (QuestTaskType.HaveHeroOfFactionAtRank, null, handler => handler.HeroRankChanged(), 1),
            (QuestTaskType.HaveHeroOfFactionAtAbilityLevel, null, handler => handler.UpgradedAnAbility(), 1),
        ];
        // Stamina counts only if it comes from a StaminaProgression. The row for it creates one
        // without running its constructor, so the handler can rely on its type but not on its
        // contents.
        foreach (var (type, mission, tell, expected) in cases)
        {
            // All rows share these parameters apart from the mission type, so a new row for a type
            // that needs another parameter must add it here.
            QuestTaskData task = Task(type, new() { missionType = mission, heroId = "hero", factionId = "f", level = new(3), rank = 3 });
            tell(For(task));
            // Type and mission stand on both sides only so that a failure names its row.
            Assert.Equal((type, mission, expected), (type, mission, task.amount));
        }
    }

    /// <summary>Whoever has done it already need not do it again.</summary>
    [Theory]
    [InlineData(QuestTaskType.JoinGuild)]
    [InlineData(QuestTaskType.UnlockUnit)]
    [InlineData(QuestTaskType.HaveHeroOfFactionAtRank)]
    public void WhatIsDoneCountsFromTheBeginning(QuestTaskType type)
    {
        // The fakes read this variable on each call, so one registration describes the player
        // before and after the deed.
        bool isDone = false;
        _guild.On(nameof(IGuildProgression.IsInGuild), _ => isDone);
        // Before the deed the unit has rank 2, one short of the 3 the task asks for; afterwards it
        // has exactly 3.
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), arguments => isDone && (string)arguments[0]! == "a").On(nameof(IUnitProgression.GetUnlockedUnitsAndMachines), _ => new List<IUnitModel>
        {
            Fake<IUnitModel>.New().On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = "f" }).On(nameof(IUnitModel.GetRank), _ => isDone ? 3 : 2).Object,
        });
        // The first pass expects 0 with nothing done. The loop step then sets isDone along with
        // expected, so the second pass expects 1.
        for (int expected = 0; expected < 2; expected++, isDone = true)
        {
            // A new task in each pass starts at 0, so the 1 comes from initializing alone and not
            // from an earlier pass.
            QuestTaskData task = Task(type, new() { heroId = "a", factionId = "f", rank = 3 });
            For(task).InitializeQuestTaskAmount();
            Assert.Equal(expected, task.amount);
        }
    }
}
