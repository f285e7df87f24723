/*
 * Checks which places a quest task links to, and in what order, by running
 * QuestQuickLinksWidgetUtil over fake progressions. A test first states what the player has
 * through Unlock, AddBattle and Show, which register answers on the fakes, then calls Find, which
 * builds a fresh util and joins its links into one string. Registered answers stay for the rest of
 * the test, so later assertions also see what earlier steps set up. xUnit creates a new instance
 * for each test case, so nothing carries over between them.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class QuestQuickLinksTests
{
    private readonly TestLog _log = new();
    private readonly Fake<IWhereToFindUtil> _campaigns = Fake<IWhereToFindUtil>.New();
    private readonly Fake<IFeatureUnlocker> _unlocker = Fake<IFeatureUnlocker>.New();
    private readonly Fake<IWavesProgression> _waves = Fake<IWavesProgression>.New();
    private readonly Fake<ITreasureBeachProgression> _beach = Fake<ITreasureBeachProgression>.New();
    private readonly Fake<ILinearHeroEventProgression> _linear = Fake<ILinearHeroEventProgression>.New();
    private readonly Fake<ILegendaryEventProgression> _legendary = Fake<ILegendaryEventProgression>.New();
    /// <summary>
    /// EnemiesOfAFactionAreWhereItLives depends on this faction: its GuildBoss link appears for
    /// "Vharrids" and not for "Grukks".
    /// </summary>
    private readonly Fake<IGuildBossProgression> _guildBoss = Fake<IGuildBossProgression>.New().On(nameof(IGuildBossProgression.GetBossFactionId), _ => "Vharrids");

    /// <summary>The places by the middle of their names, campaign battles by their numbers.</summary>
    private string Find(QuestTaskType type, TaskParametersDto? parameters = null, int target = 5)
    {
        // The util gets the same clock that Show counts from, so an event's offset in days means
        // the same to both.
        Fake<ITimeSource> time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => TimeManager.CurrentClientTimeUtcNoTimeTravel());
        QuestQuickLinksWidgetUtil util = new(
            _campaigns.Object, _linear.Object, _waves.Object, time.Object, _legendary.Object, _log, _unlocker.Object, Placeholder.Of<ISyncPvpProgression>(),
            _guildBoss.Object, _beach.Object, Placeholder.Of<IUnitProgression>(), Placeholder.Of<IPlayerProgression>());
        // A battle shows as its index; another source shows as the second part of its type name,
        // so a name without an underscore would throw here. Order is kept, because the tests
        // compare it.
        return string.Join(" ", util.GetWidgetData(new(0, target, "", type, parameters, null)).Select(link => link.Source() is WhereToFind_CampaignBattleLocation_Data battle
            ? $"{battle.Location.LocationIndex}" : link.Source().GetType().Name.Split('_')[1].Replace("Location", "")));
    }

    /// <summary>
    /// The string is glued to "HasUnlocked", so "Pvp" answers HasUnlockedPvp and must match that
    /// member's spelling.
    /// </summary>
    private void Unlock(params string[] features) => Array.ForEach(features, feature => _unlocker.On("HasUnlocked" + feature, _ => true));

    /// <summary>
    /// The faked method reports through the list passed as its first argument, so the battle is
    /// added there and not returned.
    /// </summary>
    private void AddBattle(string operation, int index, bool isReached = true) => _campaigns.On(operation, arguments =>
    {
        ((List<WhereToFindData>)arguments[0]!).Add(new(
            new WhereToFind_CampaignBattleLocation_Data(new() { CampaignId = "c", LocationIndex = index, IsReached = isReached, HasAttempts = true }, default), 100));
        // One helper serves methods with and without a result: those declared bool report success,
        // the others get null. The lookup goes by name when the call arrives.
        return typeof(IWhereToFindUtil).GetMethods().First(method => method.Name == operation).ReturnType == typeof(bool) ? true : null;
    });

    /// <summary>
    /// Both event interfaces are served by the one method name taken here, so GetVisibleLiveEvent
    /// must be called the same in each.
    /// </summary>
    private static void Show<T, TModule>(Fake<T> progression, int startsInDays) where T : class where TModule : LiveEventProgressionDataModule, new() => progression.On(
        nameof(ILinearHeroEventProgression.GetVisibleLiveEvent), arguments =>
        {
            DateTime start = TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(startsInDays);
            // With -1 the event began yesterday and runs until tomorrow; with 1 it is already
            // visible but starts only tomorrow.
            arguments[0] = new LiveEventProgressionData { activeTimeSlot = new(start, start.AddDays(2)), visibleUntil = start.AddDays(3) };
            arguments[1] = new TModule();
            return true;
        });

    [Fact]
    public void WhatIsOpenComesFirstAndNoBattleTwice()
    {
        AddBattle(nameof(IWhereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle), 7);
        AddBattle(nameof(IWhereToFindUtil.AddEasiestUnsolvedCampaignBattleOrLatestBattle), 7);
        AddBattle(nameof(IWhereToFindUtil.AddLatestThreeMedalBossBattleWithAttemptsLeft), 3);
        // Two operations offer battle 7, yet it is linked once, ahead of 3.
        Assert.Equal("7 3", Find(QuestTaskType.WinCampaignBattles));
        Assert.Equal("7 Waves Pvp", Find(QuestTaskType.SlayEnemies));
        Unlock("Pvp");
        // Unlocking moves Pvp from last to first; Waves, still locked, stays behind the reached
        // battle instead of vanishing.
        Assert.Equal("Pvp 7 Waves", Find(QuestTaskType.SlayEnemies));
        Assert.Equal("", Find(QuestTaskType.OpenChests));
    }

    [Fact]
    public void EnemiesOfAFactionAreWhereItLives()
    {
        Assert.Equal("Waves", Find(QuestTaskType.SlayEnemiesOfFaction, new() { factionId = "Vharrids" }));
        Unlock("GuildBoss");
        // The guild boss is linked only once unlocked, whereas Waves was listed for this faction
        // while still locked.
        Assert.Equal("GuildBoss Waves", Find(QuestTaskType.SlayEnemiesOfFaction, new() { factionId = "Vharrids" }));
        Assert.Equal("TreasureBeach Pvp", Find(QuestTaskType.SlayEnemiesOfFaction, new() { factionId = "Grukks" }));
        AddBattle(nameof(IWhereToFindUtil.AddEasiestUnsolvedCampaignBattleWithEnemiesOfFaction), 4);
        Assert.Equal("4", Find(QuestTaskType.SlayEnemiesOfFaction, new() { factionId = "Other" }));
    }

    /// <summary>
    /// With no linear event the running legendary one is linked, and with both running only the
    /// linear one. A linear event that starts tomorrow gives no link and still suppresses the
    /// legendary one.
    /// </summary>
    [Theory]
    [InlineData(null, "LegendaryEvent")]
    [InlineData(-1, "LinearHeroEvent")]
    [InlineData(1, "")]
    public void AnAnnouncedEventLeadsNowhereAndKeepsTheOtherAway(int? linearStartsInDays, string expected)
    {
        Show<ILegendaryEventProgression, LegendaryHeroEventDataModule>(_legendary, -1);
        if (linearStartsInDays is { } days) Show<ILinearHeroEventProgression, LinearHeroEventModuleData>(_linear, days);
        Assert.Equal(expected, Find(QuestTaskType.SlayEnemiesOfFactionTrait, new() { factionTrait = UnitTrait.Mounted }));
    }

    [Fact]
    public void CertainEnemiesAreSoughtWhereThePlayerCanGo()
    {
        _waves.On(nameof(IWavesProgression.HasAnyEnemyInAnyPlayableBattleMatchingFilter), arguments => arguments[0] is UnitWithQuestUnitIdFilter { UnitId: "orc" });
        // The waves do hold an "orc", but for a particular unit a locked mode is left out, unlike
        // in the faction searches above.
        Assert.Equal("", Find(QuestTaskType.SlayEnemiesOfUnitId, new() { unitId = "orc" }));
        Unlock("Waves");
        Assert.Equal("Waves", Find(QuestTaskType.SlayEnemiesOfUnitId, new() { unitId = "orc" }));
        Assert.Equal("", Find(QuestTaskType.SlayEnemiesOfUnitId, new() { unitId = "elf" }));
    }

    [Fact]
    public void AFailureCostsOnlyWhatWasStillToCome()
    {
        _campaigns.On(nameof(IWhereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle), _ => throw new InvalidOperationException());
        // The campaign lookup throws, yet the links already gathered are returned and the
        // exception does not reach the caller.
        Assert.Equal("Waves Pvp", Find(QuestTaskType.SlayEnemies));
        Assert.Equal("", Find(QuestTaskType.PlayBattlesInGameModeWithTrack, new() { gameMode = GameMode.Waves, gameModeTrack = "Nobody" }));
        // The log is not cleared in between, so the two entries are the total of both calls above.
        Assert.Equal(2, _log.Lines.Count(line => line == "Error Caught an exception in GetWidgetData"));
    }
}
