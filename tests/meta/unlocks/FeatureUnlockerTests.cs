/*
 * Checks which features, offers and client locks are open to a player, and how a campaign records
 * stars, chests and loot. The constructor builds a config, a real campaign registry over in-memory
 * progress, and an unlocker that gets that registry along with fakes. Tests move the player on
 * with Win, or give a fake a new answer, and then ask the unlocker or the registry. Several fakes
 * answer through lambdas that read a field when called, so a test can change the player's
 * situation after the unlocker is built. xUnit makes a new instance for each test and each
 * InlineData row, so no progress carries over.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

/// <summary>A campaign of 30 battles, of which 16 come with the game.</summary>
public class FeatureUnlockerTests
{
    /// <summary>
    /// The registry works on this same object, so progress written here by Win is what the
    /// campaigns report.
    /// </summary>
    private readonly CampaignsProgressionData _campaigns = new();
    private readonly PlayerProgressionData _player = new();
    private readonly Fake<IPlayerProgression> _progression = Fake<IPlayerProgression>.New();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly GameConfigDto _config;
    private readonly CampaignProgressions _registry;
    private readonly FeatureUnlocker _unlocker;
    /// <summary>
    /// The inner general object must exist from the start, because tests set single dates on it.
    /// </summary>
    private readonly GlobalConfigDto _global = new() { general = new() };
    /// <summary>
    /// At 99 the war stays closed to the level 3 player of the constructor. Tests about the war
    /// lower it before they ask.
    /// </summary>
    private int _levelForWar = 99;
    /// <summary>
    /// Null means that the player is in no guild, which is also what the fake then returns.
    /// </summary>
    private GuildState? _guild;
    /// <summary>
    /// Called through a lambda in Create, so replacing it also changes what an existing unlocker
    /// sees.
    /// </summary>
    private Func<ShopProductPlacementMap<ShopProduct>> _getProducts = () => new();
    private readonly Fake<ILiveEventsProgression> _liveEvents = Fake<ILiveEventsProgression>.New();

    public FeatureUnlockerTests()
    {
        // One dictionary stands behind all these requirements. A test that wants another level
        // must assign a new dictionary, since editing this one would move every feature that
        // shares it.
        Dictionary<string, int> three = new() { ["PowerLevel"] = 3 };
        // The first part has chests at 5 and 40 stars. With three stars for a battle, two battles
        // that count give 6 stars and so reach only the first chest.
        CampaignBattlesConfig first = new()
        {
            id = "c1", lastPlayableLevel = 30, battles = [.. Enumerable.Range(0, 30).Select(_ => new CampaignConfigDto())],
            starChests = [[new() { stars = 5, chestId = "a" }, new() { stars = 40, chestId = "b" }]],
        };
        _config = new()
        {
            battles = new() { campaigns = new() { [CampaignType.Standard] = [first], [CampaignType.Elite] = [new() { id = "e1", lastPlayableLevel = 8 }] } },
            globalValues = new()
            {
                nrOfIntroLevels = 3, maxPowerLevelBeforeDownloadingDLC = 4, pvpUnlockRequirements = three, treasureBeachUnlockRequirements = three,
                heroReleaseEventUnlockRequirements = three, legendaryEventUnlockRequirements = three, linearHeroEventUnlockRequirements = three,
                seasonalEventUnlockRequirements = three, guildsUnlockRequirements = three, questsUnlockRequirements = three, wavesUnlockRequirements = three,
                inventoryUnlockRequirements = three, achievementsUnlockRequirements = three, synchronousPvpUnlockRequirements = three,
                rateUs = new() { minLevel = new(2), minStars = 3 },
            },
        };
        // Comes before Create, which hands the registry to the unlocker. The registry wants an
        // unlocker in turn, and a placeholder breaks that circle.
        _registry = new(
            _campaigns, _config.battles.campaigns, _config.globalValues, BattleServices.Quiet with { Loot = _loot.Object, Units = _units.Object },
            MetaServices.Quiet with { Server = _events.Object, Quests = _quests.Object }, Placeholder.Of<IStaminaProgression>(),
            Placeholder.Of<IFeatureUnlocker>(), Placeholder.Of<IHeroReleaseEventProgression>(), Placeholder.Of<ITutorialStatus>());
        _progression.On(nameof(IPlayerProgression.GetClaimedPowerLevel), _ => new Level(3));
        _unlocker = Create();
    }

    /// <summary>
    /// Each call takes the current config and the same player data, but new UnlockProgressionData.
    /// Tests that replace unlock requirements call it again afterwards. The product fake turns a
    /// filter name into a filter with that name as its only tag, and gives null for "unknown".
    /// </summary>
    private FeatureUnlocker Create() => new(
        _config, _global,
        TestFeatures.With(
            _registry, _progression.Object, _units.Object,
            Fake<ILinearHeroEventProgression>.New().On(nameof(ILinearHeroEventProgression.GetVisibleLiveEvent), _ => true).Object,
            Fake<IBattlePassProgression>.New().On(
                nameof(IBattlePassProgression.GetModelOfCurrentlyVisibleEvent),
                _ => Fake<IBattlePassModel>.New().On(nameof(IBattlePassModel.HasUnlockedPremium), _ => true).Object)
                .On(nameof(IBattlePassProgression.GetModelOfEvent), _ => Placeholder.Of<IBattlePassModel>()).Object,
            Fake<IProductProgression>.New().On(
                nameof(IProductProgression.GetFiltersConfig), arguments => arguments[0] is "unknown" ? null : ProductProgression.GetFilters([new() { tags = [(string)arguments[0]!] }]))
                .On(nameof(IProductProgression.GetVisibleProducts), _ => _getProducts()).Object,
            Fake<IGuildWarProgression>.New().On(nameof(IGuildWarProgression.GetGuildWarEligibilityConfig), _ => new GuildWarEligibilityDto { minPowerLevel = _levelForWar, minGuildLevel = 3 }).Object,
            Fake<IGuildProgression>.New().On(nameof(IGuildProgression.GetCurrentGuildState), _ => _guild).On(nameof(IGuildProgression.IsGuildSuspended), _ => _guild?.IsSuspended == true).Object,
            _liveEvents.Object),
        MetaServices.Quiet with { Server = _events.Object }, 15, Placeholder.Of<IFeatureUnlockerSettings>(), _player, new UnlockProgressionData(),
        Fake<ICampaignProgressionSettings>.New().On(nameof(ICampaignProgressionSettings.ShouldShowTutorials), _ => true).Object, "DESKTOP");

    private ICampaignProgressionData Campaign => _campaigns.data[CampaignType.Standard]["c1"];

    /// <summary>Wins battles with all stars and sees the next one.</summary>
    private void Win(int battles)
    {
        // Only a locked campaign needs its first battle added. Later calls carry on from where the
        // last one stopped, so Win(14) and then Win(1) make 15 victories, and Win(0) merely opens
        // the first battle.
        if (_registry.GetFunnelCampaign().IsLocked()) Campaign.AddLevelAndMarkAsUnreached(false);
        for (int i = 0; i < battles; i++)
        {
            // The next index is one past the newest battle, so subtracting 1 finds the battle
            // still to be won. It gets its stars before the following battle is added, or they
            // would land on the wrong one.
            Campaign.GetLevel(Campaign.GetNextLocationIndex() - 1).SetStars(3);
            Campaign.AddLevelAndMarkAsUnreached(false);
        }
        // Battles are added as unreached. Without this step the newest one would not count as the
        // place where the player is.
        Campaign.MarkLastLevelAsReached();
    }

    [Fact]
    public void FeaturesOpenWithPowerAndTheFirstCampaign()
    {
        Win(14);
        Assert.True(_unlocker.HasUnlockedQuests());
        // A chain of "or" inside Assert.False demands that every single one is closed. The power
        // level is already 3 here, so what these features still lack is the fifteenth victory.
        Assert.False(_unlocker.HasUnlockedPvp() || _unlocker.HasUnlockedInbox() || _unlocker.HasUnlockedMerchant("merchant") || _unlocker.CanClaimPowerLevelUp(new(5)) || _unlocker.CanShowEndOfTutorialPopup());
        Assert.True(_unlocker.CanClaimPowerLevelUp(new(4)));
        Win(1);
        Assert.True(_unlocker.HasUnlockedPvp() && _unlocker.HasUnlockedInbox() && _unlocker.HasUnlockedMerchant("merchant") && _unlocker.CanClaimPowerLevelUp(new(5)) && _unlocker.CanShowEndOfTutorialPopup());
        Assert.True(_unlocker.HasUnlockedCampaignBattleTokens());
        Assert.False(_unlocker.HasUnlockedGuildWar());
        Assert.True(_unlocker.IsAtFirstLevelAfterLastCampaignLevelIncludedInClient());

        // A later answer for the same operation replaces the earlier one. The campaign stays as
        // far as it was, which shows that the battles alone are not enough.
        _progression.On(nameof(IPlayerProgression.GetClaimedPowerLevel), _ => new Level(2));
        Assert.False(_unlocker.HasUnlockedPvp() || _unlocker.HasUnlockedQuests());
        Assert.False(_unlocker.HasUnlockedMachinesOfWar() && _unlocker.HasUnlockedForge());
    }

    /// <summary>Whoever has come as far as one of them must not find the next one open as well.</summary>
    [Fact]
    public void EachFeatureOpensAtItsOwnPowerLevel()
    {
        (Action<GlobalValuesDTO, Dictionary<string, int>> Ask, Func<FeatureUnlocker, bool> IsOpen)[] features =
        [
            ((values, level) => values.questsUnlockRequirements = level, it => it.HasUnlockedQuests()),
            ((values, level) => values.pvpUnlockRequirements = level, it => it.HasUnlockedPvp()),
            ((values, level) => values.guildsUnlockRequirements = level, it => it.HasUnlockedGuilds() && it.HasUnlockedGuildBoss()),
            ((values, level) => values.wavesUnlockRequirements = level, it => it.HasUnlockedWaves()),
            ((values, level) => values.treasureBeachUnlockRequirements = level, it => it.HasUnlockedTreasureBeach()),
            ((values, level) => values.heroReleaseEventUnlockRequirements = level, it => it.HasUnlockedHeroReleaseEvent()),
            ((values, level) => values.legendaryEventUnlockRequirements = level, it => it.HasUnlockedLegendaryEvent()),
            ((values, level) => values.linearHeroEventUnlockRequirements = level, it => it.HasUnlockedLinearHeroEvent()),
            ((values, level) => values.seasonalEventUnlockRequirements = level, it => it.HasUnlockedSeasonalEvent()),
            ((values, level) => values.synchronousPvpUnlockRequirements = level, it => it.HasUnlockedSyncPvp()),
            ((values, level) => values.machinesOfWarEventUnlockRequirements = level, it => it.HasUnlockedMowEvent()),
            ((values, level) => values.machinesOfWarUnlockRequirements = level, it => it.HasUnlockedMachinesOfWar()),
            ((values, level) => values.inventoryUnlockRequirements = level, it => it.HasUnlockedInventory() && it.HasUnlockedForge()),
            ((values, level) => values.achievementsUnlockRequirements = level, it => it.HasUnlockedAchievements()),
            ((values, level) => values.powerLevelRequirement = new() { ["Raid"] = new(level["PowerLevel"]), ["BattlePass"] = new(level["PowerLevel"] + 1) }, it => it.HasUnlockedRaids()),
            ((_, _) => { }, it => it.HasUnlockedBattlePass()),
        ];
        // Achievements gets its flag here as well as a power level below.
        _config.globalValues.enabledFeatures = [Feature.Achievements];
        // Index 0 opens at level 2, index 1 at level 3, and so on. Raids, at index 14, gets 16,
        // and its entry also sets the battle pass to 17, just what index 15 needs. The two must
        // therefore stay neighbours, in this order, at the end of the list.
        foreach (var (i, feature) in features.Index()) feature.Ask(_config.globalValues, new() { ["PowerLevel"] = i + 2 });
        Win(15);
        var unlocker = Create();
        // Runs from level 1, where nothing is open, to 17, where all 16 are.
        for (int level = 1; level <= features.Length + 1; level++)
        {
            _progression.On(nameof(IPlayerProgression.GetClaimedPowerLevel), _ => new Level(level));
            // At level 4 the open indices must be exactly 0, 1 and 2. Comparing the whole list
            // catches a feature that opens too early as well as one that opens too late.
            Assert.Equal(Enumerable.Range(0, level - 1), features.Index().Where(feature => feature.Item.IsOpen(unlocker)).Select(feature => feature.Index));
        }
    }

    /// <summary>
    /// The player has power level 3. The first row meets every condition, and each row after it
    /// breaks one: the war needs level 4, or starts at 1 instead of 0, or guilds themselves need
    /// level 4.
    /// </summary>
    [Theory]
    [InlineData(3, 0, 3, true)]
    [InlineData(4, 0, 3, false)]
    [InlineData(3, 1, 3, false)] // not before its time
    [InlineData(3, 0, 4, false)] // without guilds
    public void GuildsGoToWarFromAPowerLevelOn(int needed, long enabledAt, int neededForGuilds, bool expected)
    {
        (_levelForWar, _global.general.enableGuildWarAt) = (needed, new(enabledAt));
        _config.globalValues.guildsUnlockRequirements = new() { ["PowerLevel"] = neededForGuilds };
        Win(15);
        Assert.Equal(expected, Create().HasUnlockedGuildWar());
    }

    /// <summary>Nobody is asked for an opinion after a defeat, or twice.</summary>
    [Fact]
    public void OnlyWhoeverHasJustWonWellMayRateTheGame()
    {
        Win(14);
        foreach (var (won, stars, mayRate) in ((bool, int, bool)[])[(false, 3, false), (true, 2, false), (true, 3, true)])
        {
            Campaign.SetLastCampaignBattleData(new() { won = won, stars = stars });
            Assert.Equal(mayRate, _unlocker.IsAllowedToRateTheGame());
        }
        // The last battle is still a victory with three stars, so the mark alone turns the answer
        // to no.
        _unlocker.TryMark(Seen.RateUs);
        Assert.False(_unlocker.IsAllowedToRateTheGame());

        // What the server switches on holds at once.
        Win(2);
        Assert.False(_unlocker.HasUnlockedCrossPromotion() || _unlocker.IosShouldQuitOnUncaughtException());
        // The list is replaced in the config that the unlocker already holds, and no new unlocker
        // is made. A copy taken at construction would fail here.
        _config.globalValues.enabledFeatures = [Feature.CrossPromotion, Feature.IosShouldQuitOnUncaughtException];
        Assert.True(_unlocker.HasUnlockedCrossPromotion() && _unlocker.IosShouldQuitOnUncaughtException());
    }

    [Fact]
    public void WhatWasSeenIsToldOnce()
    {
        _unlocker.TryMark(Seen.LiveEvent, ["e"]);
        _unlocker.TryMark(Seen.LiveEvent, ["e"]);
        Assert.True(_unlocker.Has(Seen.LiveEvent, ["e"]));
        // The arguments belong to what is remembered: having seen event "e" says nothing about the
        // mark without arguments.
        Assert.False(_unlocker.Has(Seen.LiveEvent));
        // Single looks at all calls to the server fake, not only those for marks. So the second
        // TryMark must stay silent, and so must the constructor.
        Assert.Equal("F8_e", Assert.Single(_events.Calls).Arguments[0]);
        Assert.False(_unlocker.HasSeenTutorial("t"));
        _unlocker.MarkTutorialAsSeen("t");
        Assert.True(_unlocker.HasSeenTutorial("t"));
    }

    /// <summary>Each of them alone; a player with premium, one hero and an event for a new hero.</summary>
    [Fact]
    public void LocksAskForAllTheirConditions()
    {
        // The same words serve as unit, platform and filter names, so that "hero" fits the units
        // but not the platform, and "DESKTOP" the other way round.
        _units.On(nameof(IUnitProgression.GetUnlockedUnitIds), _ => new List<string> { "hero" });
        // A lock without conditions is open. A condition set to false asks for the opposite, so
        // ActiveHRE = false passes while no such event runs. A platform filter that has no config
        // does not close the lock.
        ClientLockConfigDto[] open =
        [
            new(), new() { PowerLevel = 3 }, new() { ActiveLHE = true }, new() { ActiveHRE = false }, new() { IsPremiumBPPlayer = true }, new() { IsFreeBPPlayer = false, IsExtraPremiumBPPlayer = false },
            new() { UnlockedCharactersFilter = "hero" }, new() { PlatformsFilter = "DESKTOP" }, new() { PlatformsFilter = "unknown" }, new() { QuillmarkIdConnected = false }, new() { ActiveSeasonalEvent = false },
        ];
        // No battle is won and there is no guild, which closes CampaignLevelReached and InGuild.
        // The player has the premium pass, so asking for a free one fails.
        ClientLockConfigDto[] closed =
        [
            new() { PowerLevel = 4 }, new() { ActiveLHE = false }, new() { IsFreeBPPlayer = true }, new() { IsExtraPremiumBPPlayer = true }, new() { UnlockedCharactersFilter = "DESKTOP" },
            new() { PlatformsFilter = "hero" }, new() { ActiveSubscriptionsFilter = "hero" }, new() { VisibleProductsFilter = "hero" }, new() { QuillmarkIdConnected = true },
            new() { SeasonalEventName = "e", ActiveSeasonalEvent = true }, new() { CampaignLevelReached = 20 }, new() { InGuild = true }, new() { ActiveHRE = true }, new() { ActiveLEG = true },
            new() { IsPremiumBPPlayer = false }, new() { IsWebStore = true },
        ];
        Assert.All(open, conditions => Assert.True(_unlocker.IsClientLockUnlocked(conditions)));
        Assert.All(closed, conditions => Assert.False(_unlocker.IsClientLockUnlocked(conditions)));

        // Whether an offer is to be seen may hang on the same.
        int asked = 0;
        // Finding the visible products asks the lock again, and that lock asks for the visible
        // products. The inner question must answer no without coming back here, or the two would
        // call each other without end.
        _getProducts = () =>
        {
            asked++;
            Assert.False(_unlocker.IsClientLockUnlocked(new() { VisibleProductsFilter = "hero" }));
            return new();
        };
        // Each outer question fetches the products once, hence 2. The list is empty, so the plain
        // lock is closed and the inverted one open. The tuple is evaluated from left to right, so
        // asked must stay last.
        Assert.Equal((false, true, 2), (_unlocker.IsClientLockUnlocked(new() { VisibleProductsFilter = "hero" }), _unlocker.IsClientLockUnlocked(new() { VisibleProductsFilter = "hero", Invert = true }), asked));
    }

    /// <summary>
    /// With one bound, the slot begins there and lasts for the duration, or with none given to the
    /// end of the event. With both, it runs from the first to the second: 1 and 3 give hours 1 to
    /// 7, which holds hour 5, while 7 and 6 give 7 to 4, which holds nothing. Without any bound
    /// nothing shows.
    /// </summary>
    [Theory]
    [InlineData(null, null, null, false)]
    [InlineData(2, null, null, true)]
    [InlineData(6, null, null, false)]
    [InlineData(2, null, 2, false)]
    [InlineData(null, 5, 2, true)]
    [InlineData(null, 7, 1, false)]
    [InlineData(1, 3, null, true)]
    [InlineData(7, 6, null, false)]
    [InlineData(8, 6, null, false)]
    public void SomethingShowsForPartOfAnEvent(int? hoursAfterStart, int? hoursBeforeEnd, int? duration, bool expected)
    {
        // Now is hour 5 of 10. In the row with 5 hours before the end and a duration of 2, the
        // slot runs from hour 5 to 7, so its very first moment counts.
        DateTime start = new(2025, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        Assert.Equal(expected, FeatureUnlocker.IsInFlexibleTimeSlot(
            start.AddHours(5), new() { start = start, end = start.AddHours(10) }, hoursAfterStart, hoursBeforeEnd, duration));
    }

    [Fact]
    public void CampaignsTellHowFarThePlayerIs()
    {
        ICampaignProgression campaign = _registry.GetFunnelCampaign();
        Assert.True(campaign.IsLocked() && campaign.IsLocationReached(0) && !campaign.HasWonLocation(0));
        Win(4);
        // Location 5 now exists but is not marked as reached. That is why the two answers below
        // differ, 4 against 5.
        Campaign.AddLevelAndMarkAsUnreached(false);
        Assert.Equal((4, 5), (campaign.GetLastLocationIndexReached(), campaign.GetLastLocationIndexReached(ignoreIfLastLevelWasMarkedAsReachedByPlayer: true)));
        Assert.True(campaign.IsAtLocation(5) && campaign.HasWonLocation(3) && !campaign.HasWonLocation(4));
        Assert.Equal(0, _registry.GetUnlockedCampaignAmount(CampaignType.Elite));
        // The three battles of the introduction give no stars for chests.
        Assert.Equal((3, false), (campaign.GetCampaignStarChestStateForPart(0).AmountOfStars, campaign.GetCampaignStarChestStateForPart(0).IsPendingClaim));
        // The newest battle is location 5, so that one gets the stars and location 4 stays
        // without. Locations 3 and 5 make 6 stars, enough for the chest at 5.
        Win(1);
        Assert.Equal(1, _registry.GetUnclaimedStarChestsAmount(CampaignType.Standard));
        Campaign.ClaimStarsForPart(0);
        Assert.Equal(0, _registry.GetUnclaimedStarChestsAmount(CampaignType.Standard));
        // Levels count from 1 and locations from 0. Location 6 is the last one reached, so level 7
        // is reached and level 8 is not.
        Assert.True(_registry.IsLocationReached(new() { campaignType = CampaignType.Standard, campaignId = "c1", level = 7 }));
        Assert.False(_registry.IsLocationReached(new() { campaignType = CampaignType.Standard, campaignId = "c1", level = 8 }));
    }

    [Fact]
    public void BattlesGiveTheirLoot()
    {
        ICampaignProgression campaign = _registry.GetFunnelCampaign();
        _config.battles.campaigns[CampaignType.Standard][0].battles[0].loot =
            new() { Base = ["b"], star1 = "s1", star2 = "s2", star3 = "s3", chanceOf = "shards_h:2%1/4", rewardEvenIfLost = "lost" };
        // The campaign is still locked, so even a battle with three stars gives nothing.
        Assert.Equal("", Play(() => Complete(3, [])));
        Win(0);
        Assert.Equal("lost", Play(Fail));
        // The consolation is paid once only.
        Assert.Equal("", Play(Fail));
        Assert.Equal("b s1 s2", Play(() => Complete(2, new() { ["h"] = 5 })));
        // Experience is granted for the one battle that brought some. These calls are not cleared
        // between battles, so Single speaks for all battles so far.
        Assert.Equal(["h", 5], _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Arguments);
        Assert.Equal(2, Campaign.GetNextLocationIndex());
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), _ => true);
        // Going from two stars to three pays only the third star's loot, while the base loot comes
        // again. The chance of shards joins in now that the units fake reports the hero as
        // unlocked.
        Assert.Equal("b s3 Campaign0#shards_h:2%1/4", Play(() => Complete(3, [])));
        Assert.Equal("b Campaign0#shards_h:2%1/4", Play(() => Complete(1, [])));
        // A worse result keeps the three stars, and winning the same battle again opens no further
        // location.
        Assert.Equal((3, 2), (campaign.GetStarsOfLocation(0), Campaign.GetNextLocationIndex()));

        // Five outcomes for six battles: the one played while the campaign was locked is not
        // reported.
        Assert.Equal(
            [BattleOutcome.Retreat, BattleOutcome.Retreat, BattleOutcome.Win, BattleOutcome.Win, BattleOutcome.Win],
            _quests.Calls.Where(call => call.Operation == nameof(IQuestEventHandler.BattleEnded)).Select(call => (BattleOutcome)call.Arguments[1]!));

        void Complete(int stars, Dictionary<string, int> xp) =>
            campaign.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], xp), 0, stars, false, 0, 0);
        void Fail() => campaign.FailLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), 0, isSurrender: true);
        // Clears the loot calls first, so that the text covers one battle only. It expects each
        // recorded call to carry its list of loot as the third argument.
        string Play(Action battle)
        {
            _loot.Calls.Clear();
            battle();
            return string.Join(' ', _loot.Calls.SelectMany(call => (List<Loot>)call.Arguments[2]!).Select(loot => loot.Table));
        }
    }

    /// <summary>
    /// War asks for guild level 3, quests and join requests do not. A suspended guild loses quests
    /// and join requests but still has access to the war. A player without a guild has both of them
    /// open, but no war.
    /// </summary>
    [Theory]
    [InlineData(0, false, false, false)] // no guild
    [InlineData(2, false, false, true)]
    [InlineData(3, false, true, true)]
    [InlineData(3, true, true, false)]
    public void AGuildTakesPartFromItsLevelOnUnlessItIsSuspended(int level, bool isSuspended, bool fights, bool hasQuests)
    {
        (_levelForWar, _guild) = (3, level == 0 ? null : new() { Level = new(level), IsSuspended = isSuspended });
        Win(15);
        FeatureUnlocker unlocker = Create();
        Assert.Equal((fights, hasQuests || level == 0, hasQuests || level == 0), (unlocker.CanAccessGuildWar(), unlocker.HasUnlockedGuildQuests(), unlocker.HasUnlockedGuildJoinRequests()));
        // These dates are changed after the unlocker was built and still count, so they are read
        // when asked.
        _global.general.enableGuildMissionsAt = _global.general.enableGuildJoinRequestsAt = _global.general.enableGuildLevelXpCreditsAndShopAt = new(long.MaxValue);
        Assert.False(unlocker.HasUnlockedGuildQuests() || unlocker.HasUnlockedGuildJoinRequests() || unlocker.HasUnlockedGuildLevelXpCreditsAndShop());
    }

    /// <summary>The player has the premium pass of now. Another event has a pass, and a time, of its own.</summary>
    [Fact]
    public void ALockMayAskForAnEventOfItsOwn()
    {
        DateTime start = default;
        // The other event starts at the earliest possible DateTime. Hour 0 has come and hour 5 has
        // not, so the clock of this test stands within its first five hours.
        _liveEvents.On(nameof(ILiveEventsProgression.GetLiveEvent), _ => new LiveEventProgressionData { activeTimeSlot = new(start, start.AddDays(2)) });
        LiveEventId other = new("other");
        // Without an event the lock looks at the pass now visible, which has premium. With one it
        // looks at that event's own model, a placeholder without premium.
        Assert.Equal((true, false), (_unlocker.IsClientLockUnlocked(new() { IsPremiumBPPlayer = true }), _unlocker.IsClientLockUnlocked(new() { IsPremiumBPPlayer = true }, other)));
        // When no event is given, the hours have nothing to count from and do not close the lock.
        Assert.Equal([true, true, false], new[] { _unlocker.IsClientLockUnlocked(new() { HoursAfterStart = 5 }), _unlocker.IsClientLockUnlocked(new() { HoursAfterStart = 0 }, other), _unlocker.IsClientLockUnlocked(new() { HoursAfterStart = 5 }, other) });
    }

    /// <summary>Heroes are placed by hand from a battle, or from a number of heroes, on.</summary>
    [Theory, InlineData(2, 4, false), InlineData(3, 0, true), InlineData(0, 5, true)]
    public void PlacingHeroesOpensWithABattleOrWithHeroes(int won, int heroes, bool expected)
    {
        // Either entry is enough. Three battles without heroes open it, as do five heroes without
        // a victory, but two battles and four heroes meet neither.
        _config.globalValues.unitDeploymentUnlockRequirements = new() { ["CampaignLevel"] = 3, ["NrOfHeroes"] = 5 };
        _units.On(nameof(IUnitProgression.AmountOfUnlockedUnits), _ => heroes);
        Win(won);
        Assert.Equal(expected, _registry.GetFunnelCampaign().IsDeploymentUnlocked(0));
    }

    [Fact]
    public void ACampaignIsFinishedWithItsLastBattleAndCompleteWithAllStars()
    {
        ICampaignProgression campaign = _registry.GetFunnelCampaign();
        Assert.Equal(CampaignLockedState.Locked, campaign.GetCampaignLockedState());
        // Win adds a battle after each victory, so 30 would go beyond the campaign. After 29 the
        // last battle, at index 29, is there without stars, and the test sets them by hand.
        Win(29);
        Assert.Equal(CampaignLockedState.UnlockedOngoing, campaign.GetCampaignLockedState());
        // One star short of the full 90 finishes the campaign but does not complete it.
        Campaign.GetLevel(29).SetStars(2);
        Assert.Equal(CampaignLockedState.UnlockedFinished, campaign.GetCampaignLockedState());
        Campaign.GetLevel(29).SetStars(3);
        Assert.Equal(CampaignLockedState.UnlockedCompleted, campaign.GetCampaignLockedState());
    }
}
