/*
 * Checks ordinary campaigns: starting, winning, losing and raiding battles, paying for them, and
 * opening chests and further campaigns. The constructor builds a standard campaign c with two
 * battles and an elite campaign e that waits for c, and joins them to fakes which write into
 * _told, _rolled and their call lists. Before its battles can be played a campaign has to be
 * unlocked, here by CHEAT_UnlockCampaign, and its pending locations marked as reached. Win then
 * completes a location and clears _told, so what a test finds there later comes from its own
 * steps.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class CampaignProgressionTests
{
    private const int Cost = 6;

    private readonly List<string> _told = [];
    private readonly TestLog _log = new();
    private readonly Purse _purse = new() { ["raidTicket"] = 1 };
    private readonly CampaignsProgressionData _data = new();
    private readonly CampaignBattlesConfig _elite;
    private readonly CampaignProgressions _campaigns;
    private readonly Fake<IHeroReleaseEventProgression> _newHero = Fake<IHeroReleaseEventProgression>.New();
    private readonly ICampaignProgression _campaign, _locked;
    private readonly Fake<IGameServices> _account = Fake<IGameServices>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<IFeatureUnlocker> _seen = Fake<IFeatureUnlocker>.New();
    private readonly Fake<IFeatureUnlocker> _features = Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedCampaignBattleTokens), _ => true).On(nameof(IFeatureUnlocker.HasUnlockedRaids), _ => true);
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    /// <summary>
    /// One string for each processing of battle loot, with the names of the tables joined by
    /// spaces, so "b s" stands for base loot and the first star.
    /// </summary>
    private readonly List<string> _rolled = [];
    private readonly List<(bool IsFirstWin, int Location)> _ended = [];
    /// <summary>
    /// Twice Cost, so one battle and one raid use up the 12 exactly.
    /// </summary>
    private int _stamina = 2 * Cost;
    private Error? _refusal;

    public CampaignProgressionTests()
    {
        CampaignConfigDto NewBattle() => new() { boardId = "b", staminaCost = Cost, maxAttempts = 2, units = [], playerTeams = [], loot = new() { Base = ["b"], star1 = "s", rewardEvenIfLost = "l" } };
        // Two battles with at most three stars each give 6 stars, so chest y needs a perfect
        // campaign and chest x any two stars.
        CampaignBattlesConfig first = new() { id = "c", lastPlayableLevel = 2, battles = [NewBattle(), NewBattle()], starChests = [[new() { stars = 2, chestId = "x" }, new() { stars = 6, chestId = "y" }]] };
        _elite = new() { id = "e", lastPlayableLevel = 1, battles = [NewBattle()], unlockConditions = new() { completedCampaigns = [new() { campaignType = CampaignType.Standard, campaignId = "c" }] } };

        // Spend deducts even when too little is left. A start or raid that skips CanSpend would
        // show up as a changed _stamina.
        Fake<IStaminaProgression> stamina = Fake<IStaminaProgression>.New()
            .On(nameof(IStaminaProgression.CanSpend), arguments => _stamina >= (int)arguments[0]!)
            .On(nameof(IStaminaProgression.Spend), arguments => (_stamina -= (int)arguments[0]!) >= 0);
        // Answers before the call returns, and copes with callers that pass no callback. The
        // fourth argument is recorded to show the source set for the battle.
        Fake<IGameEventService> events = Fake<IGameEventService>.New().On(nameof(IGameEventService.StartCampaignLocation), arguments =>
        {
            (arguments[^1] as EventCallback)?.Invoke(_refusal);
            return Tell($"start {arguments[3]}");
        });
        // Grants an upgrade u that the loot calculated by the client lacks, which must lead to a
        // discrepancy in the log.
        events.On(nameof(IGameEventService.RaidCampaignLocation), arguments =>
        {
            (arguments[^1] as EventCallback<RaidCampaignLocationResponseDto>)?.Invoke(new() { rewards = [Reward.ForUpgrade("u", 1)] }, null);
            return Tell(nameof(IGameEventService.RaidCampaignLocation));
        });
        foreach (string name in (string[])[nameof(IGameEventService.ClaimCampaignStarsChest), nameof(IGameEventService.UnlockCampaign),
            nameof(IGameEventService.CompleteCampaignLocation), nameof(IGameEventService.FailCampaignLocation)])
        {
            events.On(name, _ => Tell(name));
        }
        Fake<IQuestEventHandler> quests = Fake<IQuestEventHandler>.New().On(nameof(IQuestEventHandler.LocationRaided), _ => Tell("quests"))
            .On(nameof(IQuestEventHandler.BattleEnded), arguments => Tell($"{arguments[1]}"));
        Fake<IQuestEvents> changes = Fake<IQuestEvents>.New().On(nameof(IQuestEvents.ClaimQuestChanges), _ =>
        {
            Tell("claim");
            return new List<QuestChangeDto>();
        });
        Fake<IProductProgression> products = Fake<IProductProgression>.New().On(nameof(IProductProgression.GetChestLootResult), arguments =>
        {
            Tell($"chest {((ChestId)arguments[1]!).GetStringValue()}");
            return LootResult.Empty();
        });
        CampaignProgressions campaigns = _campaigns = new(
            _data, new() { [CampaignType.Standard] = [first], [CampaignType.Elite] = [_elite] }, new(),
            BattleServices.Quiet with
            {
                Loot = Fake<ILootProgression>.New().On(nameof(ILootProgression.ProcessBattleRewardsLocally), arguments =>
                {
                    _rolled.Add(string.Join(' ', ((List<Loot>)arguments[2]!).Select(loot => loot.Table)));
                    return LootResult.Empty();
                }).Object,
                Products = products.Object, Resources = _purse.Fake.Object, Units = _units.Object, BattlePass = _pass.Object, Reconciliation = _reconciliation.Object,
            },
            MetaServices.Quiet with { Logger = _log, Server = events.Object, Quests = quests.Object, QuestChanges = changes.Object, Account = _account.Object }, stamina.Object,
            _features.Object, _newHero.Object, new TutorialStatusTool(_seen.Object),
            shouldCheckForDiscrepancies: true);
        (_campaign, _locked) = (campaigns.GetFunnelCampaign(), campaigns.GetCampaign(CampaignType.Elite, "e")!);
    }

    private object? Tell(string what)
    {
        _told.Add(what);
        return null;
    }

    /// <summary>The first victory of a battle brings what only it brings.</summary>
    private void Remember()
    {
        if (_campaigns.GetLastCampaignBattleData(CampaignType.Standard) is { } last) _ended.Add((last.isFirstWin, last.locationIndex));
    }

    /// <summary>
    /// Completes a location twice with the same end object and expects one set of side effects but
    /// a clearing of the reconciliation data each time. Marking the pending locations as reached
    /// makes the next one playable, and the last clearing of _told leaves it empty for the caller.
    /// </summary>
    private void Win(int location, int stars = 3, bool lightning = false)
    {
        BattleEnd end = new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["h"] = 5 });
        // It pays once, however often somebody says that it is over.
        _told.Clear();
        for (int i = 0; i < 2; i++)
        {
            _campaign.CompleteLocation(end, location, stars, lightning, 0, 0);
            Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), _reconciliation.Calls[^1].Operation);
        }
        Assert.Equal(["Win", "claim", nameof(IGameEventService.CompleteCampaignLocation)], _told);
        Remember();
        _campaign.MarkAllPendingLocationsAsReached();
        _told.Clear();
    }

    [Fact]
    public void OnlyDevelopersPlayWhatIsNotOutYet()
    {
        // The list now holds three battles while lastPlayableLevel is 2, so the third counts in
        // cheat mode alone.
        _campaign.GetCampaignBattles().Add(_campaign.GetCampaignBattle(0)!);
        Assert.Equal(2, _campaign.GetNumberOfLocations());
        _features.On(nameof(IFeatureUnlocker.IsCheatModeEnabled), _ => true);
        Assert.Equal(3, _campaign.GetNumberOfLocations());
    }

    [Fact]
    public void ABattleTellsOnceWhatItTeaches()
    {
        _campaign.GetCampaignBattle(0)!.tutorials = new() { ["start"] = "aim" };
        // Battle 0 has a tutorial for start and none for end, and battle 1 has none at all. Both
        // gaps give an empty string, not null.
        Assert.Equal(["aim", "", ""], new[] { (0, "start"), (0, "end"), (1, "start") }.Select(at => _campaign.GetTutorialToTrigger(at.Item1, at.Item2)));
        _campaign.MarkTutorialAsDisabled("aim");
        Assert.Equal("", _campaign.GetTutorialToTrigger(0, "start"));
        // Undoes the disabling first, so that the empty answer below can come from HasSeenTutorial
        // and nothing else.
        _campaign.ResetDisabledTutorials();
        _seen.On(nameof(IFeatureUnlocker.HasSeenTutorial), _ => true);
        Assert.Equal("", _campaign.GetTutorialToTrigger(0, "start"));
    }

    [Fact]
    public void BattlesCountForANewHero()
    {
        _newHero.On(nameof(IHeroReleaseEventProgression.GetActiveLiveEventComponent), arguments =>
        {
            arguments[0] = new HeroReleaseEventModuleData
            {
                scorePointConfig = new()
                {
                    campaignScorePointsDifficultyMultiplier = 10, campaignScorePointsLightningVictoryDifficultyMultiplier = 5, campaignScorePointsStaminaMultiplier = 2,
                    campaignScorePointsMainUnitsDeadMultiplier = 3,
                },
            };
            return true;
        }).On(nameof(IHeroReleaseEventProgression.AddScorePoints), arguments => new LootReward { Reward = Reward.ForResource(ResourceType.scorePoints, (int)arguments[0]!) });
        var statistics = Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetAmountOfMainUnitsDeadOfPlayer), _ => 1);
        Assert.True(_campaign.CHEAT_UnlockCampaign());
        _campaign.MarkAllPendingLocationsAsReached();
        LootResult result = _campaign.CompleteLocation(new(new(), statistics.Object, [], [], []), 0, 3, true, difficultyIndex: 1, enemyPower: 0);
        // Difficulty index 1 counts as 2, so the parts are 20 for difficulty, 10 for lightning and
        // 12 for energy, less 3 for the fallen main unit: 39.
        Assert.Equal(10 * 2 + 5 * 2 + 2 * Cost - 3, Assert.Single(result.Rewards).Reward!.Amount);
        // Raids count as the best that the player has done there, and nobody falls in them.
        _campaign.GetCampaignBattle(0)!.loot!.chanceOf = "c";
        // The difficulty factor is 1 here, so 12 for energy, 10 and 5 make 27. The 5 is there
        // because of the lightning victory above.
        Assert.Equal(2 * Cost + 10 + 5, Assert.Single(_campaign.RaidLocation(0)!.Rewards).Reward!.Amount);
        Assert.Equal("b Campaign0#c", _rolled[^1]);
    }

    [Fact]
    public void BattlesTeachAndTheFirstTryGivesSomethingEvenIfItIsLost()
    {
        _campaign.CHEAT_UnlockCampaign();
        _campaign.MarkAllPendingLocationsAsReached();
        BattleEnd lost = new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["h"] = 5 });
        _told.Clear();
        // The second round reports the same defeat again: it clears the reconciliation data once
        // more but adds nothing to _told.
        for (int i = 0; i < 2; i++)
        {
            _reconciliation.Calls.Clear();
            _campaign.FailLocation(lost, 0, isSurrender: false);
            // Otherwise the next start would report it once more.
            Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), Assert.Single(_reconciliation.Calls).Operation);
        }
        Assert.Equal(["Fail", "claim", nameof(IGameEventService.FailCampaignLocation)], _told);
        Remember();
        Win(0, lightning: true);
        Win(0, stars: 1);
        Win(1);
        // The defeat already gave l, so the first victory at battle 0 lacks it. The repeated
        // victory brings no new star, and battle 1, won at the first try, gives all three.
        Assert.Equal(["l", "b s", "b", "b s l"], _rolled);
        Assert.Equal([(false, 0), (true, 0), (false, 0), (true, 1)], _ended);
        Assert.Equal((3, true, false), (_campaign.GetStarsOfLocation(0), _campaign.HasLightningVictory(0), _campaign.HasLightningVictory(1)));
        // One defeat and three victories, each reported twice, teach the hero four times. The
        // battle pass counts the three victories.
        Assert.Equal(Enumerable.Repeat("h 5", 4), _units.Calls.Where(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Select(call => $"{call.Arguments[0]} {call.Arguments[1]}"));
        Assert.Equal(Enumerable.Repeat(nameof(IBattlePassProgression.AddScorePointsForVictory), 3), _pass.Calls.Select(call => call.Operation));
    }

    /// <summary>Whoever wins as well as before has had all of it.</summary>
    [Theory]
    [InlineData(0, 1, "1"), InlineData(0, 3, "1 20 300"), InlineData(1, 2, "20"), InlineData(2, 3, "300")]
    [InlineData(1, 1, ""), InlineData(2, 2, ""), InlineData(3, 3, ""), InlineData(3, 1, "")]
    public void EachStarAndEachMedalPaysOnce(int before, int now, string expected)
    {
        // From 1 to 2 pays 20, from 0 to 3 pays 1 + 20 + 300 = 321. The digits differ in place, so
        // a sum reveals which levels were paid.
        List<Loot> stars = [], medals = [];
        // Here the new level comes before the old one, while GetPointsGained below takes the old
        // one first.
        new CampaignLevelLootConfigDto { star1 = "1", star2 = "20", star3 = "300" }.AddRewardedStarRewards(stars, now, before);
        new CampaignEventMasteryLootDto { bronzeMedal = "1", silverMedal = "20", goldMedal = "300" }.AddRewardedMasteryRewards(medals, now, before);
        Assert.Equal((expected, expected), (string.Join(' ', stars.Select(loot => loot.Table)), string.Join(' ', medals.Select(loot => loot.Table))));
        CampaignEventBattleScoreBreakdown points = CampaignEventsPointsCalculator.GetPointsGained(
            CampaignEventDifficultyMode.Standard, false, false, false, before, now, before, now,
            new() { standardNormal = new() { star1 = 1, star2 = 20, star3 = 300, bronze = 1, silver = 20, gold = 300 } }, 0, _log);
        // Dropping empty entries turns an empty expectation into the sum 0; int.Parse would throw
        // on an empty string.
        int sum = expected.Split(' ', StringSplitOptions.RemoveEmptyEntries).Sum(int.Parse);
        Assert.Equal((sum, sum), (points.pointsFromStars, points.pointsFromMastery));
    }

    [Fact]
    public void BattlesAndRaidsArePaidFor()
    {
        List<bool> answers = [];
        // The campaign is still locked, so there is no battle data, and the callback gets false.
        Assert.Null(_campaign.StartLocation(0, 0, ["h"], answers.Add));
        Assert.True(_campaign.CHEAT_UnlockCampaign());
        _campaign.MarkAllPendingLocationsAsReached();
        _campaign.SetWhereToFindSourceForNextBattle(WhereToFindSource.Upgrades);
        _told.Clear();
        // Battle 1 has not been won, so a raid gives null. A raid refused for want of attempts, as
        // further down, gives an empty result instead.
        Assert.Null(_campaign.RaidLocation(1));
        Assert.NotNull(_campaign.StartLocation(0, 0, ["h"], answers.Add));
        Assert.Equal([false, true], answers);
        Assert.Equal(["start WhereToFind"], _told);
        // It is reported even if the game ends in it, and the heroes stand there the next time.
        Assert.Equal(nameof(IBattleReconciliationProgression.StartBattle), Assert.Single(_reconciliation.Calls).Operation);
        Assert.Equal("c_0", _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.SetBattleLineupLocally)).Arguments[0]);
        Assert.Equal((Cost, 2), (_stamina, _campaign.GetTokenProgression(0)!.GetCurrentAmount()));

        // An attempt is only used by a victory.
        Win(0);
        Assert.Equal((1, 2), (_campaign.GetTokenProgression(0)!.GetCurrentAmount(), _campaign.GetTokenProgression(1)!.GetCurrentAmount()));
        Assert.NotNull(_campaign.RaidLocation(0));
        Assert.Equal(["quests", "claim", nameof(IGameEventService.RaidCampaignLocation)], _told);
        Assert.Contains("Error Reward: u from server was not present in client!", _log.Lines);
        Assert.Equal(("b", nameof(IBattlePassProgression.AddScorePointsForRaid)), (_rolled[^1], _pass.Calls[^1].Operation));
        // The raid takes the last 6 energy, the one ticket and the second attempt.
        Assert.Equal((0, 0, 0), (_stamina, _purse["raidTicket"], _campaign.GetTokenProgression(0)!.GetCurrentAmount()));

        (_stamina, _purse["raidTicket"]) = (Cost, 1);
        // Energy and a ticket are back, so the used up attempts alone are the reason for both
        // refusals, and neither may cost anything.
        Assert.Null(_campaign.StartLocation(0, 0, ["h"], null));
        Assert.Empty(_campaign.RaidLocation(0)!.Rewards);
        Assert.Equal((Cost, 1), (_stamina, _purse["raidTicket"]));

        Win(1);
        // Taken after the victory, which rolls loot itself. From here on the energy and then the
        // ticket fall short by one, and no further roll may happen.
        int rolled = _rolled.Count;
        (_stamina, _purse["raidTicket"]) = (Cost - 1, 1);
        Assert.Null(_campaign.StartLocation(1, 0, ["h"], null));
        _campaign.RaidLocation(1);
        (_stamina, _purse["raidTicket"]) = (Cost, 0);
        _campaign.RaidLocation(1);
        Assert.Equal(rolled, _rolled.Count);

        // What the server refuses may have cost nothing.
        Assert.Empty(_account.Calls);
        // A refused start answers false and asks for one sync of the game state, which brings the
        // client back in line with the server.
        _refusal = new();
        _campaign.StartLocation(1, 0, ["h"], answers.Add);
        Assert.Equal((false, nameof(IGameServices.SyncGameState)), (answers[^1], _account.Calls.Single().Operation));
    }

    [Fact]
    public void StarsOpenChestsAndCampaigns()
    {
        _campaign.CHEAT_UnlockCampaign();
        _campaign.MarkAllPendingLocationsAsReached();
        Win(0, stars: 1);
        Assert.Null(_campaign.ClaimStarChestForPart(0));
        Win(0, stars: 2);
        Assert.Equal((true, false), (_campaign.RecentlyUnlocked, _campaign.IsRaidEnabledForLocation(0)));
        Assert.NotNull(_campaign.ClaimStarChestForPart(0));
        // The next chest, y, asks for 6 stars, so there is nothing to claim yet.
        Assert.Null(_campaign.ClaimStarChestForPart(0));
        Assert.Equal(["chest x", "claim", nameof(IGameEventService.ClaimCampaignStarsChest)], _told);

        Win(0);
        Assert.True(_campaign.IsRaidEnabledForLocation(0));

        Assert.False(_locked.UnlockCampaign());
        Win(1);
        // 3 + 3 stars reach the 6 of chest y. Win has emptied _told, so the chest is its first
        // entry.
        Assert.NotNull(_campaign.ClaimStarChestForPart(0));
        Assert.Equal("chest y", _told[0]);
        Assert.Same(_locked, Assert.Single(_campaigns.GetPendingUnlockCampaignProgressions()!));
        Assert.Same(_locked, _campaigns.GetLinkedCampaign(CampaignType.Standard, "c"));
        Assert.Same(_campaign, _campaigns.GetLinkedCampaign(CampaignType.Elite, "e"));
        // Completing c does not suffice when a unit condition fails, and the hero asked for here
        // is not unlocked.
        _elite.unlockConditions!.requiredUnits = new() { unlockedUnitIds = ["nobody"] };
        Assert.False(_locked.UnlockCampaign());
        _elite.unlockConditions.requiredUnits = new() { allowedFactions = ["Reds"], minUnitsFromAllowedFactions = 2 };
        string[] factions = ["Reds", "Blues"];
        // The lambda reads factions on each call, so assigning a new array changes the army. It
        // also builds a new pooled list each time, since the reader may dispose of the one it got.
        _units.On(nameof(IUnitProgression.GetAllUnits), _ => ListPool<IUnitModel>.GetDisposable(factions.Select(
            faction => Fake<IUnitModel>.New().On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = faction }).Object)));
        Assert.False(_locked.HasPendingUnlock());
        // Two Reds meet the minimum of 2, where one did not. The Blues do not count.
        factions = ["Reds", "Blues", "Reds"];
        Assert.True(_locked.HasPendingUnlock());
        _elite.unlockConditions.requiredUnits = null;
        Assert.True(_locked.UnlockCampaign());
        // Unlocking works once: a second call returns false. With nothing left to unlock the
        // pending list is null, not empty.
        Assert.False(_locked.IsLocked() || _locked.UnlockCampaign());
        Assert.Null(_campaigns.GetPendingUnlockCampaignProgressions());
    }

    [Fact]
    public void TheMapOpensWhereThePlayerFoughtLast()
    {
        _campaign.CHEAT_UnlockCampaign();
        _campaign.MarkAllPendingLocationsAsReached();
        Win(0);
        _campaigns.SetLastPlayedCampaign(CampaignType.Standard, "c");
        Assert.Equal(("c", 0), (_campaigns.GetLastPlayedCampaignId(CampaignType.Standard), _campaigns.GetLastCampaignBattleData(CampaignType.Standard)?.locationIndex));
        // Playing e replaces the last played campaign, so the battle remembered for the standard
        // type is gone.
        _campaigns.SetLastPlayedCampaign(CampaignType.Elite, "e");
        Assert.Equal(("e", null), (_campaigns.GetLastPlayedCampaignId(CampaignType.Elite), _campaigns.GetLastCampaignBattleData(CampaignType.Standard)));
    }
}
