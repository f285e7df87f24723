/*
 * Checks the test doubles that stand in for the game's services. TestDouble.New makes a double,
 * lets an optional action set its fields, and Object gives it out as the service. Calls are
 * answered by the double's own methods, by a field named like the operation with a leading
 * underscore, or by a default, and some are refused with NotImplementedException. One test
 * compares each double with its service by reflection; the others fix the answers themselves, so
 * whoever changes a default in a double has to change the numbers here too.
 */
using System.Reflection;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public class TestDoublesTests
{
    /// <summary>
    /// Collected by reflection, so a new double is covered without being listed. Only names are
    /// passed on, and the test finds the type again with Single, so a double's name must be unique
    /// among all types of its assembly.
    /// </summary>
    public static TheoryData<string> Doubles => [.. typeof(TestDouble).Assembly.GetTypes().Where(it => it.IsSubclassOf(typeof(TestDouble)) && !it.IsAbstract).Select(it => it.Name)];

    /// <summary>Otherwise an operation would be answered that was meant to be refused.</summary>
    [Theory, MemberData(nameof(Doubles))]
    public void EachRefusesOnlyWhatItsServiceHas(string name)
    {
        var type = typeof(TestDouble).Assembly.GetTypes().Single(it => it.Name == name);
        // New is generic, so it has to be closed over the type at run time. The inner null is its
        // setup action; the array around it is needed because Invoke expects a list of arguments.
        Assert.NotNull(typeof(TestDouble).GetMethod(nameof(TestDouble.New))!.MakeGenericMethod(type).Invoke(null, [null]));
        var service = TestDouble.GetInterface(type);
        // GetMethods on an interface leaves out what it inherits, so the methods of its base
        // interfaces are gathered as well.
        var operations = service.GetInterfaces().Append(service).SelectMany(it => it.GetMethods()).ToList();
        // RefusesAttribute.All is no operation, but it may stand in the attribute, so it has to
        // count as known.
        var known = operations.Select(it => it.Name).Append(RefusesAttribute.All).ToHashSet();
        Assert.Empty((type.GetCustomAttribute<RefusesAttribute>()?.Operations ?? []).Except(known));
        // A property may be given by its plain name, since the interface lists only its getter:
        // Name is accepted if there is a get_Name.
        Assert.DoesNotContain(type.GetCustomAttribute<AnswersNoneAttribute>()?.Operations ?? [], it => !known.Contains(it) && !known.Contains($"get_{it}"));
        // A field of another type would only be noticed by whoever sets it.
        foreach (var operation in operations.Where(it => !it.IsGenericMethod && type.GetMethods().All(own => own.Name != it.Name)))
        {
            // A field belongs to an operation by name alone, so TryGet would be answered from
            // _TryGet. An operation without such a field is passed over, as are those for which
            // the double has a method of the same name.
            if (type.GetField($"_{operation.Name}")?.FieldType is not { } field) continue;
            // A field holds either a delegate that is called with the operation's arguments or the
            // answer itself. In the second case call stays null and there are no parameters to
            // compare.
            var call = typeof(Delegate).IsAssignableFrom(field) ? field.GetMethod("Invoke") : null;
            // Zip stops at the shorter list, so only parameters that both have are compared. The
            // field must accept what the operation passes: a delegate that takes object fits a
            // string argument, but not the other way round.
            Assert.All(call?.GetParameters().Zip(operation.GetParameters()) ?? [], it => Assert.True(it.First.ParameterType.IsAssignableFrom(it.Second.ParameterType), $"{operation.Name}: {it.Second.Name}"));
            if (operation.ReturnType == typeof(void)) continue;
            var answer = call?.ReturnType ?? field;
            // Nullable is taken off both sides, so that a field of type int? may answer for an
            // int, which IsAssignableFrom alone would reject.
            Assert.True((Nullable.GetUnderlyingType(operation.ReturnType) ?? operation.ReturnType).IsAssignableFrom(Nullable.GetUnderlyingType(answer) ?? answer), operation.Name);
        }
    }

    [Fact]
    public void TracksAnswerFromTheirFieldsOrARule()
    {
        var waves = TestDouble.New<TestWavesProgression>();
        var service = waves.Object;
        Assert.Equal((100, 25, 3, 20), (service.GetXpNeededForLevelUp(), service.GetXpOfCurrentLevel(), service.GetCurrentLevel().GetValue(), service.GetXpGainedFromLastCompletedLocation()));
        service.ClearXpGainedFromLastCompletedLocation();
        Assert.Equal(0, service.GetXpGainedFromLastCompletedLocation());
        var all = service.IterateOverAllIndices().ToList();
        // The last number runs fastest and has 7 values, then the third with 3. Index 7 is
        // therefore the first step of the third and 7 × 3 = 21 the first step of the second; 945 /
        // 21 leaves 45 pairs for the first two.
        Assert.Equal((945, (0, 0, 1, 0), (0, 1, 0, 0)), (all.Count, all[7], all[21]));
        Assert.Same(service.GetBattleTokenProgression(), service.GetBattleTokenProgression());
        Assert.Equal((null, null), (service.GetFeaturedHeroId(), service.GetChestIdForNextQuestLevelUp()));
        // Refused rather than answered with something made up, so a scene that comes to need these
        // fails at once.
        Assert.Throws<NotImplementedException>(service.GetConfig);
        Assert.Throws<NotImplementedException>(() => service.CheatToState(new KalnCore.Level(1), 0));
        IUnitModel? honoured = null;
        // Set after Object was taken and heard all the same, so a double can still be changed
        // while its service is in use.
        waves._ClaimRewardsOfHonorYourHeroes = (unit, _) => honoured = unit;
        var hero = TestDouble.New<TestUnitModel>(it => it.Id = "somebody").Object;
        service.ClaimRewardsOfHonorYourHeroes(hero, null);
        Assert.Same(hero, honoured);

        var beach = TestDouble.New<TestTreasureBeachProgression>().Object;
        var others = beach.GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(1);
        Assert.Equal(("sarmaAlmoric", "vethruRancivor", 10), (others[0], others[^1], others.Count));
        Assert.Throws<IndexOutOfRangeException>(() => beach.GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(3));
        // The double remembers the track, and the alliance follows from it.
        beach.SetLastSelectedTrack(2);
        Assert.Equal("Chaos", beach.GetGrandAllianceIdOfLastSelectedTrack());
        // Unlike the waves above, the beach makes a new token progression for each call. Whoever
        // wants to follow one has to hold on to it.
        Assert.NotSame(beach.GetBattleTokenProgression(), beach.GetBattleTokenProgression());
        Assert.Throws<ArgumentOutOfRangeException>(() => beach.GetCurrentTier(0));
    }

    /// <summary>Whoever asks for more than who plays needs a server.</summary>
    [Fact]
    public void SomebodyIsLoggedInWithoutAServer()
    {
        var client = TestDouble.New<TestClientApi>().Object;
        // Subscribing has to work although the event must not be raised here; if it were, this
        // would fail the test.
        client.onConnectCompleted += _ => Assert.Fail("Nobody connects.");
        Assert.Equal(("userId", true, false), (client.GetLoginUser().userId, client.IsConnected(), client.WasLastGameEventError()));
        // The real ConnectionService asks the client for something the double refuses. Scenes that
        // only need to be online or offline set _IsOnline on TestConnectionService instead.
        Assert.Throws<NotImplementedException>(() => new ConnectionService(client).IsOnline());
        Assert.False(TestDouble.New<TestConnectionService>(it => it._IsOnline = () => false).Object.IsOnline());
    }

    [Fact]
    public void HeroesAndMachinesAreToldApart()
    {
        var hero = TestDouble.New<TestUnitModel>(it => it.Id = "hero").Object;
        var machine = TestDouble.New<TestUnitModel>(it => (it.Id, it._IsMachineOfWar) = ("machine", () => true)).Object;
        Dictionary<string, int> places = new() { ["machine"] = 3 };
        // The index comes straight from the dictionary, so an id that is missing there, like
        // "hero", gets 0 and no exception.
        var doubled = TestDouble.New<TestUnitProgression>(it => (it.AllUnits, it._GetUnit, it._GetIndex) = ([hero, machine], id => id == "hero" ? hero : machine, places.GetValueOrDefault));
        var units = doubled.Object;
        // The lists are disposable and belong to the caller, hence the using. The hero sets no
        // _IsMachineOfWar and so counts as no machine.
        using (var all = units.GetAllUnitsAndMachines()) Assert.Equal([hero, machine], all);
        using (var heroes = units.GetAllUnits()) Assert.Equal([hero], heroes);
        Assert.Equal((true, false), (units.IsMachineOfWar("machine"), units.IsMachineOfWar("hero")));
        Assert.Equal((3, 0), (units.GetIndex("machine"), units.GetIndex("hero")));
        Assert.Equal((2, 1), (units.ProgressionLevelNeededToUnlockSecondaryAbility(false), units.ProgressionLevelNeededToUnlockSecondaryAbility(true)));
        // An index outside the range gives a rarity too and no error: -3 is Common and 9 is
        // Legendary.
        Assert.Equal((UnitRarity.Common, UnitRarity.Rare, UnitRarity.Legendary), (units.GetRarityForProgressionIndex(-3, ""), units.GetRarityForProgressionIndex(2, ""), units.GetRarityForProgressionIndex(9, "")));
        Assert.Equal((1, 5, OperationRequirements.MissingDependencies), (hero.GetLevel(), hero.GetUpgradeStat(7), hero.CanAbilityBeUpgraded(false)));
        // One step with one cost, and the shards asked for are named after the unit's own id.
        Assert.Equal(new ResourceAmount(ResourceCategory.Shards, "hero", 200), Assert.Single(Assert.Single(hero.GetUnitProgressionChangeOrUnlockCosts()!)));
    }

    [Theory]
    [InlineData(-1, null, null)]
    [InlineData(0, false, 0)]
    [InlineData(2, true, 2)]
    public void TheCampaignMayLimitItsWins(int left, bool? canWin, int? amount)
    {
        // A negative number means no limit, and then there is no token progression at all: the
        // null runs through each ?. into both expected values. Spending takes nothing away here,
        // so 2 stays 2 and 0 does not fall below zero.
        var tokens = TestCampaignTokenProgression.CreateMockedCampaignTokenProgression(left);
        tokens?.SpendDefaultAmount();
        Assert.Equal((canWin, amount), (tokens?.CanSpendDefaultAmount(), tokens?.GetCurrentAmount()));
    }

    /// <summary>Some have several operations, and some of those do nothing.</summary>
    [Fact]
    public void WaysThroughTheGameAreToldToTheirFields()
    {
        List<string> told = [];
        var commands = TestDouble.New<TestViewCommandExecutor>(it =>
        {
            (it._ToStore, it._ToCampaign, it._ToCollection) = (() => told.Add("store"), () => told.Add("campaign"), () => told.Add("heroes"));
            it._ShowChestUnlock3 = (id, _, _, _) => told.Add($"{id}");
            // Answers for ShowGuildDetailsPopup below, although the field bears a longer name;
            // _ToCollection likewise hears ToHeroCollectionTab.
            it._ShowGuildDetailsPopupForSuggestedGuild = told.Add;
        }).Object;
        // Two overloads are called but "store" is told once, so only one of them reaches the
        // field. ToHome below is accepted and tells nothing.
        commands.ToStoreTab(true);
        commands.ToStoreTab("elsewhere");
        commands.ToCampaign(true, CampaignType.Standard);
        commands.ToHeroCollectionTab("hero");
        commands.ShowChestUnlock(new ChestId("chest"), [], default);
        commands.ShowGuildDetailsPopup("guild");
        commands.ToHome(true);
        Assert.Equal(["store", "campaign", "heroes", $"{new ChestId("chest")}", "guild"], told);
        Assert.True(commands.GoToGuildsFromQuestQuickLinksPopup());
        Assert.Throws<NotImplementedException>(commands.OpenDiscord);
    }

    /// <summary>By a rule of their own, in the arguments, and for each type that is asked for.</summary>
    [Fact]
    public void SomeAnswersFollowFromWhatWasAsked()
    {
        var books = TestDouble.New<TestConsumableProgression>().Object;
        Assert.Equal(10, books.GetAmountOfBook("first"));
        // Takes one book from the 10, and 3 more then make 12. The second book was not asked about
        // before it was added to, and it holds just its 3.
        books.ConsumeXpBookLocally("first");
        books.AddXpBookLocally("first", 3);
        books.AddXpBookLocally("second", 3);
        Assert.Equal([("first", 12), ("second", 3)], books.GetAllXpBooks().Select(it => (it.Id, it.GetAmount())));

        var quest = TestDouble.New<TestQuestModel>(it => it._QuestName = new("name"));
        Assert.Equal((QuestStatus.FinishedButNotClaimed, "Quests/name_name"), (quest.Object.Status(), quest.Object.GetLocalizationKey()));
        // The status is worked out from the tasks at each call: without any the quest counts as
        // finished, and with this unfinished one it is running again.
        quest._Tasks = [new(1, 5, "", QuestTaskType.ApplyUpgrades, null, null)];
        Assert.Equal(QuestStatus.Running, quest.Object.Status());
        Assert.NotNull(TestDouble.New<TestQuestProgression>().Object.ClaimDailyLoginBonus(out var xp));
        Assert.Equal(1, xp);

        var events = TestDouble.New<TestLiveEventsProgression>();
        using Engine.World world = new(new(100, 100));
        for (var i = 0; i < 3; i++) events.AddDoubleGoldEvent();
        Assert.All(events.Object.GetAllCurrentlyActiveModulesOfType<GameModeExtraRewardEventModuleData>(), it => Assert.InRange(it.rewards.resource!.bonusPercentage, 25, 225));
        // Events are found by the type of their module, so the three gold events do not show up
        // when hero releases are asked for.
        Assert.Equal((3, 0), (events.Object.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<GameModeExtraRewardEventModuleData>().Count, events.Object.GetAllCurrentlyActiveModulesOfType<HeroReleaseEventModuleData>().Count));

        var improvements = TestDouble.New<TestImprovementCalculator>(it => (it._GetUnitState, it._HasPendingQuestRewards) = (_ => ImprovementState.Green(3), () => true)).Object;
        // _GetUnitState answers only the question about a unit. An upgrade of that hero is asked
        // for through another overload and has nothing to show.
        Assert.Equal((ImprovementState.Green(3), ImprovementState.None, ImprovementState.Green(1)), (improvements.GetForUnit("hero"), improvements.GetForUnit("upgrade", "hero"), improvements.GetForInbox()));
        // Pending rewards are told through the out value alone and leave the state at None.
        Assert.Equal((ImprovementState.None, true), (improvements.GetForQuests(out var hasRewards), hasRewards));
        Assert.Throws<InvalidOperationException>(TestDouble.New<TestWhereToFindUtil>().Object.BuildRewardLocationCache);

        var release = TestDouble.New<TestHeroReleaseEventEventProgression>().Object;
        Assert.True(release.GetActiveLiveEvent(out var liveEvent, out var module));
        Assert.Equal(("hre", "mirelVindrel", UnitAffinity.Red), (liveEvent!.liveEventId.GetStringValue(), module!.unlockableHero.heroId, release.GetUnlockableUnitAffinity()));
        Assert.Null(release.GetPeriodRewardForPosition(4));
        // Lane -1 gives 3, as many as lanes 0 and 1 have together.
        Assert.Equal([2, 1, 3], new[] { 0, 1, -1 }.Select(lane => TestDouble.New<TestLegendaryEventProgression>().Object.GetEncountersForLane(lane).Count));

        var hero = TestDouble.New<TestUnitModel>(it => it.Id = "hero").Object;
        var elders = TestDouble.New<TestElderShopProgression>(it => it._GetEligibleUnitsAndExcessShards = [new(hero, new(ResourceCategory.Shards, "hero", 3))]).Object;
        // Five are sold though only 3 are held: what is left stops at 0, the gain is 10 all the
        // same, and the hero is no longer listed as having excess shards.
        var (left, gained) = elders.SellShards("hero", 5);
        Assert.Equal((0, 10, 0), (left.Amount, gained.Amount, elders.GetAmountOfEligibleUnitsWithExcessShards()));
        var news = TestDouble.New<TestNewsfeedManager>().Object;
        news.ForceDownload(() => Assert.Fail("There are no news."));
        Assert.Equal((0, 0, "", null), (news.GetBlogPosts().Count, news.GetHeadlines().Count, news.GetBaseResourcesPath(), news.GetBlogPost("some")));
        // 40 and 41 lie on the two sides of a limit: 40 is still Common and 41 already Uncommon.
        Assert.Equal([Rarity.Common, Rarity.Uncommon, Rarity.Legendary],
            new[] { 40, 41, 251 }.Select(amount => TestDouble.New<TestProductProgression>().GetRarityForSummoningPortalShardAmount(amount)));
        var network = TestDouble.New<TestSyncNetwork>().Object;
        (long At, string? Match)? began = null;
        // Has to be subscribed before PlayerReady, which starts the game within the call, at time
        // 0 and with an empty match.
        network.OnStartGameReceived += (at, match) => began = (at, match);
        network.PlayerReady();
        Assert.Equal((true, (0, "")), (network.IsConnected(), began));
        var guild = TestDouble.New<TestGuildProgression>().Object;
        List<DisplayableGuild> found = [];
        // The callback runs during the call, so the list is filled when the next line reads it.
        guild.ListGuilds(null, false, false, null, found.AddRange);
        Assert.Equal((5, 3, GuildMemberRole.Leader), (found[0].MembersAmount, found.Count, guild.GetMyGuildMember()!.role));
        Assert.Throws<KeyNotFoundException>(() => guild.GetCachedGuild("nobody's"));
        Assert.Null(TestDouble.New<TestTieredProgressRewardsProgression>().Object.GetModels(default!));
        var boss = TestDouble.New<TestGuildBossProgression>().Object;
        Assert.Equal((0, null, false), (boss.GetPlayerContributions().Count, boss.GetActiveBossUnitModifiers(), boss.IsParagoth("boss")));
        var legendary = TestDouble.New<TestLegendaryEventProgression>().Object;
        // Only that there is no current event matters here, so any kind of exception will do.
        Assert.ThrowsAny<Exception>(() => legendary.GetCurrentLiveEventId());
        // What pages ask that scenes open.
        var units = TestDouble.New<TestUnitProgression>(it => (it._IsPendingUnlock, it._GetIdsOfAllLockedAndUnlockedReleasedUnits) = (id => id == "hero", ["hero"])).Object;
        // The ids come from the field for released units, which also answers this wider question
        // and its two flags.
        Assert.Equal((true, false, 1), (units.IsPendingUnlock("hero"), units.IsPendingUnlock("other"), units.GetIdsOfAllLockedAndUnlockedUnits(true, true).Count));
        Assert.Equal(("", 4, 0, 0), (legendary.GenerateUIEventId(), TestDouble.New<TestInboxProgression>().Object.GetUserInboxItems().Count(),
            TestDouble.New<TestSummoningPortalEventProgression>().Object.GetVisibleSummoningPortalEvents().Count, TestDouble.New<TestLegendaryEventEncounterModel>().Object.GetBattleConfig().waves.Count));
    }

    /// <summary>A page or sheet that has another name by now would no longer be found.</summary>
    [Fact]
    public void EachSceneThatTestersKnowIsInTheGallery() => Assert.Equal([], TestScenes.Names.Where(name => TestScenes.Find(name) == null));
}
