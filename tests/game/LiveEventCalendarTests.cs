/*
 * Checks live events as a player meets them over days and weeks: posters, ranked matches, daily
 * payouts, passes, and the letters that bring what was never collected. Most tests open the game
 * with Start, win the first battles and begin an event by name through MadeUpPlayer. Those about
 * leftovers then keep the state, open the game again on a later day and read the inbox. Keep has
 * to come before the game is opened again, or what was earned is not there to be found. Settle
 * lets pending service work finish, so it stands before results are read.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Live events where there is no server.</summary>
public sealed class LiveEventCalendarTests : LiveEventPlayer
{
    /// <summary>
    /// Days must lie far enough ahead for the events begun on day 0 to be over, since the letters
    /// come only then. WithoutMatches is the day for the poster test, which expects exactly one
    /// more poster once matches are unlocked.
    /// </summary>
    private const int Days = 43, WithoutMatches = 24;

    /// <summary>Events that are still locked run, too, but no poster leads there.</summary>
    [Fact]
    public void PostersShowOnlyOpenEvents()
    {
        using var world = GameWorld.Open();
        // A power level of 99 is out of reach after the first battles, so the event runs while
        // locked; the 1 set further down opens it.
        _content.Config.globalValues.synchronousPvpUnlockRequirements = new() { ["PowerLevel"] = 99 };
        Start(WithoutMatches);
        WinFirstBattles();
        MadeUpPlayer.BeginLiveEvent(_player, "duels");
        int closed = CountPosters();
        _content.Config.globalValues.synchronousPvpUnlockRequirements = new() { ["PowerLevel"] = 1 };
        Start(WithoutMatches);
        // Compares with the earlier count instead of a fixed number, because other events of that
        // day may have posters too.
        Assert.Equal(closed + 1, CountPosters());

        int CountPosters() => new PointsOfInterest(P, Placeholder.Of<IViewCommandExecutor>(), _ => true).GetEvents().Count();
    }

    [Fact]
    public void AHuntGoesOnWhenTheGameIsOpenedAgain()
    {
        Start(0);
        WinFirstBattles();
        var id = MadeUpPlayer.BeginLiveEvent(_player, "greatHunt").liveEventId;
        // Hunt returns the total of the event, not the gain of one battle. The second call must
        // therefore give twice the first, which needs both the saved points and an event that
        // still counts.
        int first = Hunt();
        _player.Keep();
        _player = new(_content, _folder);
        // The first value guards against an event that gives nothing, for which 0 would equal
        // twice 0.
        Assert.Equal((true, 2 * first), (first > 0, Hunt()));

        int Hunt()
        {
            // Reads _player anew at each call, because the test replaces it between the two; the
            // event is found again by its id.
            _player.EndBattle(1, 3, hasLightningVictory: true, [], _statistics);
            return _player.Data.liveEvents.GetLiveEvent(id)!.GetComponent<HomeScreenEventModuleData>()!.points;
        }
    }

    /// <summary>The event may begin before the player's eyes, while another one is still on show for those who have something to collect.</summary>
    [Fact]
    public void ARankedMatchTakesATokenOfTheEventThatRuns()
    {
        Start(0);
        WinFirstBattles();
        MadeUpPlayer.BeginLiveEvent(_player, "duels", 4.5);
        // Begins now, while the duels began four and a half days ago. The matches below are all
        // played under this id.
        var id = MadeUpPlayer.BeginLiveEvent(_player, "draft", 0).liveEventId;
        var matches = P.SyncPvpProgression;
        _player.Services.Settle();
        Assert.NotEmpty(matches.GetTierRewards());
        var battle = matches.LoadSyncPvpBattle();
        matches.StartSyncPvpBattle(battle, P.UnitProgression.GetUnlockedUnits()[..5], null, "match", SyncPvpMatchType.Ranked, id, null);
        // The ranked match has taken its token as it started, before its outcome is known.
        Assert.Equal(4, matches.GetStaminaProgression()!.GetCurrentAmount());
        var lost = matches.FailSyncPvpBattle(End(battle), "match", id, SyncPvpMatchType.Ranked, 4, false);
        // The task must be finished before its Result is read, which would otherwise block the
        // test.
        _player.Services.Settle();
        // The page has promised as much for a defeat in which all but one point was won.
        Assert.Equal(matches.GetMaxPossiblePointsForDefeat(), lost.Result.Data!.currentScore - lost.Result.Data.previousScore);
        // Whoever pays to play it again can win back all that it has kept from him, as the page says.
        int missed = matches.GetCurrentRedemptionPoolAmount();
        // The pool and the most that a replay can win are both 8, so a single victory can empty
        // the pool.
        Assert.Equal((8, 8), (missed, matches.GetMaxPossiblePointsForRedemption(UnitRarity.Common)));
        battle = matches.LoadSyncPvpBattle();
        matches.StartSyncPvpBattle(battle, P.UnitProgression.GetUnlockedUnits()[..5], null, "again", SyncPvpMatchType.Redemption, id, null);
        var again = matches.CompleteSyncPvpBattle(End(battle), "again", id, SyncPvpMatchType.Redemption);
        _player.Services.Settle();
        // The replay brings exactly the missed points, and the pool is then empty, so they cannot
        // be won back twice.
        Assert.Equal((missed, 0), (again.Result.Data!.currentScore - again.Result.Data.previousScore, matches.GetCurrentRedemptionPoolAmount()));
        matches.StartCurrentLiveEventIfNecessary();
        // Still 4: the replay took no token, and starting the running event again neither refills
        // nor resets them.
        Assert.Equal(4, matches.GetStaminaProgression()!.GetCurrentAmount());
        _player.Keep();
        _player = new(_content, _folder);
        matches = P.SyncPvpProgression;
        // The count also survives a restart, so it comes from the save and not from memory.
        Assert.Equal(4, matches.GetStaminaProgression()!.GetCurrentAmount());
        // In a war of factions a victory brings more to those who have most of its heroes.
        List<IUnitModel> heroes = P.UnitProgression.GetUnlockedUnits()[..5];
        // Sets every match event, so the one that runs is surely among them. The faction holds
        // just as many of the player's heroes as the partial bonus asks for, and a stranger whom
        // the player does not own, so that it is never complete.
        foreach (var config in _content.Config.liveEvents!.kalnLiveEventConfigs!.OfType<SyncPvpEventConfigDataDto>())
            (config.factionWar, config.factionWarData) = (true, new() { extraPointsForPartiallyOwnedFaction = 7, factions = [new() { factionId = "f", units = [.. heroes[..SyncPvpProgression.OWNED_UNITS_IN_FACTION_FOR_PARTIAL_BONUS].Select(hero => hero.Id), "stranger"] }] });
        battle = matches.LoadSyncPvpBattle();
        matches.StartSyncPvpBattle(battle, heroes, null, "next", SyncPvpMatchType.Ranked, id, null);
        var won = matches.CompleteSyncPvpBattle(End(battle), "next", id, SyncPvpMatchType.Ranked);
        _player.Services.Settle();
        // The 7 extra points come on top of the usual maximum for a win.
        Assert.Equal(matches.GetMaxPossiblePointsForWin(UnitRarity.Common) + 7, won.Result.Data!.currentScore - won.Result.Data.previousScore);
        // The table shows it at once.
        var table = matches.GetLeaderboardAsync();
        _player.Services.Settle();
        var rows = table.Result.Data!.localPlayers;
        // Single also makes sure that the player stands in the table once, not with an old and a
        // new score.
        Assert.Equal(won.Result.Data.currentScore, Assert.Single(rows, row => row.isPlayer).rating);
        Assert.Equal(rows.OrderByDescending(row => row.rating).Select(row => row.userId), rows.Select(row => row.userId));
        // Places follow each other without gaps from wherever the shown part begins: three rows
        // from place 41 must read 41, 42, 43.
        Assert.Equal(Enumerable.Range(rows[0].position, rows.Count), rows.Select(row => row.position));
    }

    /// <summary>In the second week each payout brings more. The last days count also for whoever comes back when the event is gone.</summary>
    [Theory, InlineData(0, 0.9, 0, 0), InlineData(1_000_000, 0.9, 4, 4), InlineData(1_000_000, 7.9, 4, 8), InlineData(1_000_000, 11.9, 2, 4)]
    public void ATableThatPaysEachDayDoesSoOnceForWhoeverHasPoints(int points, double daysAgo, int paid, int rewards)
    {
        Start(0);
        WinFirstBattles();
        string table = MadeUpPlayer.BeginLiveEvent(_player, "heroRelease", daysAgo).GetLeaderboardId()!;
        // The table is requested and settled first, so that it is there when the points are added
        // to it.
        P.leaderboardProgression.RequestLeaderboardState(table);
        _player.Services.Settle();
        P.leaderboardProgression.AddScorePointsLocally(table, points);
        _player.Keep();
        // The second visit on day 1 must pay nothing more. The jump to day 4 must also pay for the
        // days missed: four letters come from visits on only three different days.
        foreach (int day in (int[])[0, 1, 1, 4])
        {
            Start(day);
            _player.Update();
            _player.Services.Settle();
            _player.Keep();
        }
        var letters = P.InboxProgression.GetInboxItems().OfType<HreDailyRewardInboxItem>().ToList();
        // Begun 0.9 days ago, the event gives four letters with one reward each; begun 7.9 days
        // ago, four with two each; begun 11.9 days ago, only two payouts are left. The last number
        // counts different dates, so no payout may come twice.
        Assert.Equal((paid, rewards, paid), (letters.Count, letters.Sum(letter => letter.rewards!.Count), letters.DistinctBy(letter => letter.GetDateTime()).Count()));
    }

    /// <summary>What was saved grew by each event that had been there.</summary>
    [Fact]
    public void WhoNeverClosesTheGameKeepsNoOldEvents()
    {
        Start(0);
        WinFirstBattles();
        HashSet<string?> seen = [];
        for (int day = 1; day <= 30; day++)
        {
            // The shift is worked out from the real clock to the wanted day each time, so time
            // spent in the test does not add up. The same player stays open throughout; only the
            // clock moves.
            _player.Data.debug.SetTimeTravel((long)(_start.AddDays(day) - TimeManager.CurrentClientTimeUtcNoTimeTravel()).TotalSeconds, null);
            for (int i = 0; i < 5; i++) _player.Update();
            _player.Services.Settle();
            seen.UnionWith(_player.Data.liveEvents.liveEvents.Select(it => it.liveEventId.GetStringValue()));
        }
        // Shows that many events came and went during the month; without that, the next check
        // would pass on an empty calendar.
        Assert.True(seen.Count > 10);
        // The clock stands at day 30 here, so events get two days of grace after they vanish from
        // view.
        Assert.DoesNotContain(_player.Data.liveEvents.liveEvents, it => it.visibleUntil < _start.AddDays(28));
    }

    /// <summary>On the same page, and without a restart.</summary>
    [Fact]
    public void TheNextPassComesAsSoonAsThatOfBeginnersIsFinished()
    {
        Start(0);
        WinFirstBattles();
        Assert.True(P.BattlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out var starter));
        starter.FinishBattlePassManually(null);
        IBattlePassModel? next = null;
        // The next pass need not be there at once, so the player is updated while waiting. As the
        // starter would also satisfy this condition, the ids are compared at the end.
        Beside.Wait(() => P.BattlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out next), _player.Update);
        Assert.NotNull(next);
        Assert.NotEqual(starter.GetLiveEventId(), next.GetLiveEventId());
    }

    [Fact]
    public void TheChestOfATierPaysOnceHoweverOftenTheWayIsGone()
    {
        Start(0);
        WinFirstBattles();
        Play("machines", "machines", MadeUpPlayer.BeginLiveEvent(_player, "machines"));
        // Starting the first tier again must succeed and yet leave its final chest marked as
        // collected.
        P.MachinesOfWarEventProgression.StartRun(0, result => Assert.Equal(MowEventActionResult.Success, result));
        _player.Services.Settle();
        Assert.True(P.MachinesOfWarEventProgression.GetFinalBattleChestV2(0)!.BattleChest.Collected);
    }

    /// <summary>The lane was paid for, and then the player was away for weeks.</summary>
    [Fact]
    public void WhatWasEarnedInAPassAndNeverCollectedComesToTheInboxOnce()
    {
        Start(0);
        WinFirstBattles();
        var pass = MadeUpPlayer.BeginLiveEvent(_player, "battlePass");
        // With the 20 points of each of the two quests below, the pass comes to 310. Those quests
        // are completed but not claimed, so their points have to be counted when the pass is over.
        pass.GetComponent<BattlePassEventModuleData>()!.points = 270;
        P.BattlePassProgression.UnlockPremiumLocally(pass.liveEventId);
        // Each with 20 points, which lift it to a level more.
        foreach (var quest in pass.GetComponent<QuestsEventModuleData>()!.GetQuests().FindAll(it => it.name == new QuestName("passDamage") || it.name == new QuestName("passMany"))) quest.tasks.ForEach(task => task.MarkCompleted());
        // One reward is collected in time, so the letter must hold only the others.
        P.TieredProgressRewardsProgression.Claim(pass.GetComponent<TieredProgressRewardsEventModuleData>()!.uuid, 0, _ => { });
        _player.Services.Settle();
        _player.Keep();

        Start(Days);
        _player.Services.Settle();
        var letter = GetLetters().Single();
        var rewards = letter.GetConvertedRewards();
        Assert.Equal((90, 2300), (AmountOf("gems"), AmountOf("gold")));
        // Taken before the claim, so that the check sees just what the letter adds and not what
        // the player already had.
        var gems = P.resourceProgression.GetResourceAmount(ResourceType.gems);
        var given = P.InboxProgression.ClaimInboxItem(letter.id)!;
        Assert.Equal(gems + 90, P.resourceProgression.GetResourceAmount(ResourceType.gems));
        // Upgrades, books and tokens are drawn.
        Assert.DoesNotContain(given, it => it.Reward!.IsDropTable());
        // The letter promises a number of upgrades under one id; the claim gives the ones drawn,
        // whose amounts must add up to that number.
        Assert.Equal(AmountOf("upg"), given.Where(it => it.Reward!.Type == RewardType.Upgrade).Sum(it => it.Reward!.Amount));
        // Once deleted, a letter found on the next day could only be a new one for the same pass.
        P.InboxProgression.DeleteInboxItem(letter.id);
        _player.Services.Settle();
        _player.Keep();

        Start(Days + 1);
        _player.Services.Settle();
        Assert.Empty(GetLetters());

        // Single throws if the id is missing or listed twice, so equal rewards of both lanes must
        // have been added up into one entry.
        int AmountOf(string id) => rewards.Single(it => it.Id == id).Amount;
        IEnumerable<RewardedInfoUserInboxItem> GetLetters() => P.InboxProgression.GetInboxItems().OfType<RewardedInfoUserInboxItem>().Where(it => it.titleKey == "Letters/left_title");
    }

    /// <summary>Shards of a legend wait for its hero, and its coins would have been lost anyway. A place in the ranking has its chest as well.</summary>
    [Theory, InlineData("legendary", 60, "skorrOverlord 15"), InlineData("heroRelease", 160, "hreShards 15, gold 1800, xpBook 2"), InlineData("linearHero", 160, "gold 300, upg 3, xpBook 1, token 2, item 1, forge 1"), InlineData("duels", 20, "gold 1300, gems 20, xpBook 2"), InlineData("ruleDovoz", 30, "gold 400"), InlineData("welcomeBack", 0, "gems 50, raidTicket 10, gold 1000, upg 5"), InlineData("welcomeBack", 1, "summoningToken 3, gold 1000, upg 5")]
    public void WhatAnEventOpenedAndNobodyCollectedComesToTheInbox(string name, int points, string expected)
    {
        Start(0);
        WinFirstBattles();
        var liveEvent = MadeUpPlayer.BeginLiveEvent(_player, name, daysAgo: name == "heroRelease" ? 8 : 1);
        // Each kind of event keeps its points in a module of its own, so the module decides where
        // they go. The welcome event is told by its name, which leaves the hero release for the
        // last branch.
        if (liveEvent.GetComponent<LegendaryHeroEventDataModule>() is { } legend) legend.progress.points = points;
        else if (liveEvent.GetComponent<LinearHeroEventModuleData>() is { } road) road.SetCurrentHighScoreIfBetter(new("1"), points);
        else if (liveEvent.GetComponent<SyncPvpEventModuleData>() is { } matches) matches.points = points;
        else if (liveEvent.GetComponent<HomeScreenEventModuleData>() is { } home) home.points = points;
        else if (name == "welcomeBack")
        {
            // For this event, points is only a switch. With 0 the start rewards stay unclaimed and
            // the letter brings gems and raid tickets; with 1 they are claimed now, and the letter
            // has summoning tokens instead.
            if (points > 0) P.WelcomeBackProgression.ClaimStartRewards();
            foreach (var quest in liveEvent.GetComponent<QuestsEventModuleData>()!.GetQuests()) quest.tasks.ForEach(task => task.MarkCompleted());
        }
        else P.HeroReleaseEventProgression.AddScorePoints(points, GameMode.Campaign, points, points, 0, Rarity.Common);
        _player.Services.Settle();
        _player.Keep();

        Start(Days);
        _player.Services.Settle();
        // Everything left from the event must come in one letter; other letters of this type are
        // told apart by their title.
        var letter = P.InboxProgression.GetInboxItems().OfType<RewardedInfoUserInboxItem>().Single(it => it.titleKey == "Letters/left_title");
        // The order counts as well, since the rewards are compared as one text.
        Assert.Equal(expected, string.Join(", ", letter.rewards!.Select(it => $"{it.id} {it.amount}")));
        // It comes from the event, so that nobody has to guess which one it was.
        if (name is "duels" or "ruleDovoz" or "welcomeBack") Assert.Equal(name == "ruleDovoz" ? "HomeScreenEvents/HomeScreenEvent_ruleDovoz_Name" : $"LiveEvents/{name}_title", letter.senderKey);
        Assert.NotEmpty(P.InboxProgression.ClaimInboxItem(letter.id)!);
        // The 15 shards named in the letter go to the hero's own store, where they wait for the
        // next event with that hero.
        if (name == "legendary") Assert.Equal(15, P.resourceProgression.GetResourceAmount(ResourceCategory.LegendaryEventShardsInternal, "skorrOverlord"));
    }

    /// <summary>
    /// Of 47 points, 30 led to a reward and 17 are left, traded for 10 gold each, which makes 170.
    /// Exactly 30 leaves nothing over, and then no letter may come at all.
    /// </summary>
    [Theory, InlineData(47, 17), InlineData(30, 0)]
    public void PointsThatLedToNoRewardAreTradedWhenAnEventAtHomeIsOver(int points, int left)
    {
        Start(0);
        WinFirstBattles();
        MadeUpPlayer.BeginLiveEvent(_player, "siege").GetComponent<HomeScreenEventModuleData>()!.points = points;
        _player.Services.Settle();
        _player.Keep();

        Start(Days);
        _player.Services.Settle();
        // Other events at home may have ended by this day too, so only letters with this theme
        // count.
        var letters = P.InboxProgression.GetInboxItems().OfType<HomeScreenEventEndConversionInboxItem>().Where(it => it.theme == "siege").ToList();
        Assert.Equal(left == 0 ? [] : [(left, ResourceType.gold, 10 * left)], letters.ConvertAll(it => (it.leftOverPoints, it.tradeInResourceCurrency, it.rewards!.Single().amount)));
        // Claiming must pay the amount that the letter shows. For 30 points the list is empty and
        // this passes without checking anything; the line above covers that case.
        Assert.All(letters, it => Assert.Equal(10 * left, P.InboxProgression.ClaimInboxItem(it.id)!.Single().Reward!.Amount));
    }
}
