/*
 * Checks the battles of a campaign event from start to reward: stars, medals, points, raids,
 * attempts, experience and the choice of a campaign. The constructor builds one running event with
 * two standard battles and one extremis battle, and Create wires a CampaignEventProgression to
 * fakes that work on the fields of the class. Many tests play through Win, which starts and
 * completes a battle, then read the state in _module, the balances in _stamina and _purse, and the
 * order of side effects in _told. Since the state lives in _data and not in the progression, a
 * second Create behaves like a restart of the game.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class CampaignEventProgressionTests
{
    private const int Cost = 6;
    private static readonly CampaignEventBattleLocation _first = new(CampaignEventDifficultyMode.Standard, 0), _second = _first.GetNext(), _hard = new(CampaignEventDifficultyMode.Extremis, 0);

    private readonly List<string> _told = [];
    private readonly TestLog _log = new();
    private readonly Purse _purse = new() { ["raidTicket"] = 9 };
    private readonly UserProgressionData _data = new();
    private readonly CampaignEventModuleData _module;
    private readonly CampaignsConfigDto _config;
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    /// <summary>
    /// Both heroes count as unlocked, so when lent gets no experience this follows from its
    /// borrowed flag and not from the player lacking the hero.
    /// </summary>
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New().On(nameof(IUnitProgression.HasUnitUnlocked), arguments => arguments[0] is "own" or "lent");
    private readonly Fake<IBattlePassProgression> _pass = Fake<IBattlePassProgression>.New();
    private readonly Fake<IHeroReleaseEventProgression> _newHero = Fake<IHeroReleaseEventProgression>.New();
    private readonly CampaignEventProgression _events;
    private List<Loot> _rolled = [];
    private int _stamina = 9 * Cost, _begun;
    private BattleEnd? _end;

    public CampaignEventProgressionTests()
    {
        CampaignNodeDto Node(int index, CampaignBattleType type, params CampaignNodeLockDto[] locks) =>
            new() { index = index, campaignBattleId = $"b{index}", battleType = type, unlockedBy = [.. locks], loot = new() { bronzeMedal = "B", silverMedal = "S", goldMedal = "G" } };
        CampaignConfigDto Battle(int index) => new()
        {
            battleId = $"b{index}", boardId = "b", staminaCost = Cost, maxAttempts = 2, units = [], playerTeams = [], loot = new() { Base = ["base"], star1 = "s1", star2 = "s2", star3 = "s3", chanceOf = "c" },
        };
        // Battle id b0 exists in both campaigns, so a location needs its difficulty mode to be
        // unambiguous. Campaign x waits for s and for other, and the latter is not among these
        // campaigns.
        _config = new()
        {
            [CampaignType.Event] =
            [
                new() { id = "s", battles = [Battle(0), Battle(1)] },
                new() { id = "x", battles = [Battle(0)], unlockConditions = new() { completedCampaigns = [new() { campaignId = "s" }, new() { campaignId = "other" }] } },
            ],
        };
        SelectedCampaignEventDataDto campaign = new()
        {
            eventCampaignId = "e", selectedCampaignState = new(),
            selectedCampaignConfig = new()
            {
                standardCampaignId = "s", extremisCampaignId = "x", extremisBattles = [Node(0, CampaignBattleType.normal)],
                standardBattles = [Node(0, CampaignBattleType.challenge), Node(1, CampaignBattleType.normal, new CampaignNodeLockDto { index = 0, stars = 2 })],
            },
        };
        // Each source of points has its own decimal place, so a sum shows what was paid: 1 + 60
        // for the stars + 600 for the medals + 1000 for lightning is 1661.
        _module = new()
        {
            selectedCampaign = campaign, lightningRaidCost = 3,
            progressPoints = new()
            {
                standardChallenge = new() { @base = 1, star1 = 10, star2 = 20, star3 = 30, bronze = 100, silver = 200, gold = 300, lightningVictory = 1000 },
            },
        };
        _data.liveEvents.liveEvents.Add(new()
        {
            liveEventId = new("live"), liveEventConfigId = new("config"), activeTimeSlot = new(DateTime.UnixEpoch, DateTime.MaxValue), visibleUntil = DateTime.MaxValue, components = [_module],
        });
        foreach (string name in (string[])[nameof(IGameEventService.CompleteCampaignEventLocation), nameof(IGameEventService.FailCampaignEventLocation), nameof(IGameEventService.RaidCampaignEventLocation)])
        {
            _server.On(name, _ => Tell(name));
        }
        // The callback comes last among the arguments and gets no error, which means acceptance.
        // It runs before StartBattle returns, so the tests can read the answer at once.
        _server.On(nameof(IGameEventService.StartCampaignEventLocation), arguments =>
        {
            ((EventCallback)arguments[^1]!)(null);
            return null;
        });
        _events = Create();
    }

    /// <summary>
    /// Builds a progression on the shared _data, _config and fakes. Calling it again gives a fresh
    /// object that has to find everything in the stored state.
    /// </summary>
    private CampaignEventProgression Create()
    {
        Fake<ITimeSource> time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => TimeManager.CurrentClientTimeUtcNoTimeTravel());
        LiveEventsProgression liveEvents = new(_data.liveEvents, Placeholder.Of<IUserProgressionSave>(), time.Object, _server.Object, _log, null);
        // Turns each rolled entry into a reward that carries its source and nothing else, so
        // additional source data found on a reward must have been put there by the progression
        // afterwards.
        Fake<ILootProgression> loot = Fake<ILootProgression>.New().On(nameof(ILootProgression.ProcessBattleRewardsLocally), arguments =>
        {
            _rolled = (List<Loot>)arguments[2]!;
            return new LootResult { Rewards = _rolled.ConvertAll(entry => new LootReward { Source = entry.Source }) };
        });
        // The comparison comes first in Spend as well, so a refused payment leaves _stamina as it
        // was.
        Fake<IStaminaProgression> stamina = Fake<IStaminaProgression>.New()
            .On(nameof(IStaminaProgression.CanSpend), arguments => _stamina >= (int)arguments[0]!)
            .On(nameof(IStaminaProgression.Spend), arguments => _stamina >= (int)arguments[0]! && (_stamina -= (int)arguments[0]!) >= 0);
        Fake<IQuestEvents> quests = Fake<IQuestEvents>.New().On(nameof(IQuestEvents.ClaimQuestChanges), _ =>
        {
            Tell("claim");
            return new List<QuestChangeDto>();
        });
        Fake<IQuestEventHandler> handler = Fake<IQuestEventHandler>.New().On(nameof(IQuestEventHandler.BattleEnded), arguments => Tell($"{arguments[1]}"))
            .On(nameof(IQuestEventHandler.LocationRaided), _ => Tell("raided"));
        Fake<IBattleReconciliationProgression> reconciliation = Fake<IBattleReconciliationProgression>.New()
            .On(nameof(IBattleReconciliationProgression.StartBattle), _ => _begun++)
            .On(nameof(IBattleReconciliationProgression.AbortCurrentBattle), _ => Tell("abort"))
            .On(nameof(IBattleReconciliationProgression.ClearReconciliationData), _ => Tell("clear"));
        return new(
            Placeholder.Of<ITieredProgressRewardsProgression>(), liveEvents,
            MetaServices.Quiet with
            {
                State = _data, Time = time.Object, Logger = _log, Server = _server.Object, Random = new RandomGenerator(), QuestChanges = quests.Object,
                Quests = handler.Object,
            },
            _config,
            BattleServices.Quiet with { Units = _units.Object, Loot = loot.Object, Resources = _purse.Fake.Object, Reconciliation = reconciliation.Object, BattlePass = _pass.Object },
            new(), _newHero.Object, Placeholder.Of<ITutorialStatus>(), stamina.Object);
    }

    private object? Tell(string what)
    {
        _told.Add(what);
        return null;
    }

    /// <summary>
    /// Plays a battle with one own and one borrowed hero, both listed with 5 experience. The fake
    /// server answers synchronously, so the start must have been accepted and registered once
    /// before the battle is completed. The end stays in _end for a test that reports it again.
    /// </summary>
    private CampaignBattleResult Win(CampaignEventBattleLocation location, int stars, bool lightning = false, int mastery = 0)
    {
        bool? started = null;
        TempBattleData battle = new() { Units = [new("own", 1), new("lent", 1) { borrowed = true }] };
        int begun = _begun;
        _events.StartBattle(location, battle, answer => started = answer);
        Assert.Equal((true, begun + 1), (started, _begun));
        _end = new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["own"] = 5, ["lent"] = 5 });
        return _events.CompleteBattle(_end, location, stars, lightning, false, 0, new("live"), mastery, 0);
    }

    [Fact]
    public void StarsMedalsAndALightningVictoryPayOnce()
    {
        CampaignBattleResult result = Win(_first, 3, lightning: true, mastery: 3);
        Assert.Equal((1661, 1661, 1), (result.ScoreBreakdown.Sum(false), _module.GetCurrentProgress(null), _module.ecBonusPayouts));
        Assert.Equal(
            [LootSource.Base, LootSource.Star1, LootSource.Star2, LootSource.Star3, LootSource.CampaignEventMedalBronze, LootSource.CampaignEventMedalSilver, LootSource.CampaignEventMedalGold, LootSource.Chance],
            _rolled.Select(loot => loot.Source));
        Assert.Equal("Event_s_0#c", _rolled[^1].Table);
        Assert.IsType<CampaignEventAdditionalLootSourceData>(result.LootResult.Rewards[4].AdditionalLootSourceData);
        Assert.Null(result.LootResult.Rewards[3].AdditionalLootSourceData);
        // Quests hear of the victory first, then their changes are claimed, then the server is
        // told. The reconciliation data goes last, when the battle has been reported.
        Assert.Equal(["Win", "claim", nameof(IGameEventService.CompleteCampaignEventLocation), "clear"], _told);
        Assert.Equal(["own", "lent:borrowed"], (string[])_units.Calls.Single(call => call.Operation == nameof(IUnitProgression.SetBattleLineupLocally)).Arguments[1]!);
        // Reporting the same end again pays nothing. The two checks after it count the calls over
        // both reports, so experience and battle pass points were given once.
        Assert.Empty(_events.CompleteBattle(_end!, _first, 3, true, false, 0, new("live"), 3, 0).LootResult.Rewards);
        Assert.Equal("own", _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Arguments[0]);
        Assert.Equal(nameof(IBattlePassProgression.AddScorePointsForVictory), Assert.Single(_pass.Calls).Operation);

        // A weaker second victory earns the base point and nothing for its star. The stored best
        // result stays, while timesWon rises to 2.
        Assert.Equal(1, Win(_first, 1).ScoreBreakdown.Sum(false));
        Assert.Equal((3, Medal.Gold, true, 2), _events.GetBattle(_first, null)!.State is var state ? (state.Stars, state.Medal, state.LightningVictoryAchieved, state.timesWon) : default);
    }

    /// <summary>
    /// The bonus applies in the first row. In the second it belongs to another resource, and in the
    /// third it starts tomorrow.
    /// </summary>
    [Theory]
    [InlineData("config", -1, 1, 4)]
    [InlineData("other", -1, 1, 0)]
    [InlineData("config", 1, 2, 0)]
    public void ABonusCountsForThePointsOfItsEventWhileItLasts(string resource, int from, int until, int bonus)
    {
        string Day(int days) => $"{TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(days).ToMillisSince1970Long()}";
        _module.ecBonus = new() { amount = 4, rewardType = RewardType.TieredRewardPoints, resourceId = resource, validFrom = Day(from), validUntil = Day(until) };
        Assert.Equal(bonus, _events.GetRewardBonusAmount(Reward.ForTieredRewardPoints("config", 1)));
        Assert.Equal(0, _events.GetRewardBonusAmount(Reward.ForXp("config", 1)));
        // One of the two rewards matches the resource of the bonus in each row, so a running bonus
        // counts one payout and one that has not begun counts none.
        foreach (string id in new[] { "config", "other" }) _events.OnPreRewardApplied(Reward.ForTieredRewardPoints(id, 1));
        Assert.Equal(from < 0 ? 1 : 0, _module.ecBonusPayouts);
        // One star gives 1 + 10 points, and the bonus of 4 comes on top when it applies: 15 or 11.
        Assert.Equal(11 + bonus, Win(_first, 1).ScoreBreakdown.Sum(excludeBonus: false));
    }

    [Fact]
    public void BattlesOpenWithStarsAndTheHardestWithTheLastOfTheOthers()
    {
        bool IsOpen(CampaignEventBattleLocation location) => _events.GetBattle(location, null)!.State.IsUnlocked;
        Win(_first, 1);
        Assert.Equal((true, false, false), (IsOpen(_first), IsOpen(_second), IsOpen(_hard)));
        Assert.Equal("b1", _events.GetUnlockableBattles("b0", CampaignEventDifficultyMode.Standard, "e").Single().Key);
        Win(_first, 2);
        Assert.Equal((true, false), (IsOpen(_second), IsOpen(_hard)));
        Assert.Empty(_events.GetUnlockableBattles("b0", CampaignEventDifficultyMode.Standard, "e"));
        // One star in the last standard battle completes campaign s and so opens the extremis
        // battle, although other has not been completed.
        Win(_second, 1);
        Assert.True(IsOpen(_hard));
    }

    [Fact]
    public void OnlyTheEasierBattlesOfACampaignKeepItsHardestClosed()
    {
        // Removes the condition on s. The one on other remains and must not keep the battle
        // closed, since it is no part of this event.
        _config[CampaignType.Event][1].unlockConditions!.completedCampaigns!.RemoveAt(0);
        Assert.True(_events.GetBattle(_hard, null)!.State.IsUnlocked);
    }

    [Fact]
    public void RaidsArePaidForAndAttemptsOutliveARestart()
    {
        Win(_first, 3);
        CampaignEventBattleStateDto won = _module.selectedCampaign!.selectedCampaignState!.standardBattles![0];
        // Raids ask for three stars, so one star less closes them. The state object is shared with
        // the progression, which makes the change take effect directly.
        won.stars = 2;
        Assert.False(_events.IsRaidingUnlocked(_first, null));
        won.stars = 3;
        Assert.True(_events.CanRaidLocation(_first, isLightningRaid: false));
        Assert.Equal((true, false, 1, 3), (_events.IsRaidingUnlocked(_first, null), _events.IsRaidingUnlocked(_second, null), _events.GetRaidingTicketCost(false), _events.GetRaidingTicketCost(true)));
        // Refused because there was no lightning victory yet. The result is empty and both
        // balances stay: 9 tickets, and 54 - 6 = 48 energy after the battle before.
        Assert.Empty(_events.RaidLocation(_first, false, isLightningRaid: true).Rewards);
        Assert.Equal((9, 8 * Cost), (_purse["raidTicket"], _stamina));
        won.lightningVictory = true;
        // Each pair lacks one thing: 2 tickets where 3 are needed, or 5 energy where 6 are needed.
        foreach (var (tickets, energy) in new[] { (2, 8 * Cost), (9, Cost - 1) })
        {
            (_purse["raidTicket"], _stamina) = (tickets, energy);
            Assert.False(_events.CanRaidLocation(_first, isLightningRaid: true));
        }
        // The tickets are back at 9 from the last pair, so the raid leaves 9 - 3 = 6, and the
        // energy falls from 48 to 42. The stars pay nothing again and timesWon stays at 1.
        _stamina = 8 * Cost;
        Assert.Equal([LootSource.Base, LootSource.Chance], _events.RaidLocation(_first, false, isLightningRaid: true).Rewards.Select(reward => reward.Source));
        Assert.Equal((6, 7 * Cost, 1), (_purse["raidTicket"], _stamina, _events.GetBattle(_first, null)!.State.timesWon));
        Assert.Equal(nameof(IBattlePassProgression.AddScorePointsForRaid), _pass.Calls[^1].Operation);
        Assert.Single(_server.Calls, call => call.Operation == nameof(IGameEventService.RaidCampaignEventLocation));
        Assert.Single(_told, "raided");

        // One attempt went into the victory, the other into the raid.
        Assert.Equal(0, Create().GetCampaignTokenProgression(_first)!.GetCurrentAmount());
        // Stars, tickets and energy would suffice here, so the used up attempts alone stop the
        // raid.
        Assert.Empty(_events.RaidLocation(_first, false, isLightningRaid: false).Rewards);
        Assert.Equal((6, 7 * Cost), (_purse["raidTicket"], _stamina));

        // New ones are of no use when the event is over by then, though raids may go on.
        LiveEventProgressionData live = _data.liveEvents.liveEvents[0];
        // The next midnight in UTC. An event that ends right then has its last day today, one that
        // ends a day later does not. Raids go by visibleUntil instead of the end of the slot, so
        // the second case is the last day for battles alone.
        DateTime reset = TimeManager.ServerTimeUtc().Date.AddDays(1);
        foreach (var (end, visibleUntil, last) in new[] { (1, 1, (false, false)), (0, 1, (true, false)), (0, 0, (true, true)) })
        {
            (live.activeTimeSlot.end, live.visibleUntil) = (reset.AddDays(end), reset.AddDays(visibleUntil));
            ICampaignTokenProgression attempts = _events.GetCampaignTokenProgression(_first)!;
            Assert.Equal(last, (attempts.IsLastDay(forRaids: false), attempts.IsLastDay(forRaids: true)));
        }
    }

    [Fact]
    public void BattlesAndRaidsCountForANewHero()
    {
        // Writes the component into the out argument and returns true, as if a hero release event
        // were running. AddScorePoints hands back its amount as a reward, which lets the test read
        // what was calculated.
        _newHero.On(nameof(IHeroReleaseEventProgression.GetActiveLiveEventComponent), arguments =>
        {
            arguments[0] = new HeroReleaseEventModuleData { scorePointConfig = new() { campaignScorePointsStaminaMultiplier = 2, campaignScorePointsLightningVictoryDifficultyMultiplier = 9 } };
            return true;
        }).On(nameof(IHeroReleaseEventProgression.AddScorePoints), arguments => new LootReward { Reward = Reward.ForResource(ResourceType.scorePoints, (int)arguments[0]!) });
        // Energy of 6 times the multiplier 2 gives 12. The lightning multiplier of 9 adds nothing,
        // because this victory was not a lightning one.
        Assert.Equal(2 * Cost, Win(_first, 3).LootResult.Rewards[^1].Reward!.Amount);
        Assert.Equal(2 * Cost, _events.RaidLocation(_first, false, isLightningRaid: false).Rewards[^1].Reward!.Amount);
    }

    [Fact]
    public void ABattleLeftBeforeItBeganCountsForNothing()
    {
        BattleEnd end = new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["own"] = 5 });
        void Fail(bool beforeDeployment) => _events.FailBattle(
            end, _first, false, 0, isSurrender: true, new("live"), beforeDeployment);
        _events.StartBattle(_first, new(), null);
        // Aborts without reporting a defeat. The same end must still count afterwards, so the
        // abort may not mark it as dealt with.
        Fail(beforeDeployment: true);
        Assert.Equal((1, "abort", 0), (_told.Count, _told[0], _events.GetBattle(_first, null)!.State.timesLost));
        _told.Clear();
        Fail(beforeDeployment: false);
        Assert.Equal(["Retreat", "claim", nameof(IGameEventService.FailCampaignEventLocation), "clear"], _told);
        Fail(beforeDeployment: false);
        Assert.Equal(["own", 5], _units.Calls.Single(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Arguments[..2]);
        Assert.Equal(1, _events.GetBattle(_first, null)!.State.timesLost);
        // The event was there all the time.
        Assert.Empty(_log.Lines);

        // An event that has gone meanwhile leaves no battle open.
        _told.Clear();
        _module.selectedCampaign = null;
        Assert.Empty(_events.CompleteBattle(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), _first, 3, true, false, 0, new("live"), 3, 0).LootResult.Rewards);
        Assert.Equal(["clear"], _told);
    }

    [Fact]
    public void AChoiceAlwaysAnswersAndChangesOnlyWhatTheServerAccepts()
    {
        SelectedCampaignEventDataDto chosen = _module.selectedCampaign!;
        (_module.selectedCampaign, _module.campaigns) = (null, [chosen]);
        Error? error = new();
        // The lambda reads error anew on each call, so the test switches the server from refusal
        // to acceptance by setting it to null.
        _server.On(nameof(IGameEventService.SelectCampaignEvent), arguments =>
        {
            ((EventCallback<SelectCampaignEventResponseDto>)arguments[2]!)(error == null ? new() { selectedCampaign = chosen, rewards = new("{}") } : null, error);
            return null;
        });
        int answers = 0;
        _events.SelectCampaignEvent("e", () => answers++);
        Assert.Equal((1, false, "e"), (answers, _events.HasSelectedCampaign(), _events.GetSelectableCampaigns().Single()));
        error = null;
        _events.SelectCampaignEvent("e", () => answers++);
        Assert.Equal((2, "e"), (answers, _events.GetEventCampaignId()));
        Assert.Empty(_events.GetSelectableCampaigns());
        Assert.NotNull(_events.GetTieredRewardEventModuleDataComponent());
    }

    /// <summary>
    /// Each borrowed hero costs one medal level, and so does a standard victory without lightning.
    /// In extremis two stars give no medal at all, even with own heroes and lightning.
    /// </summary>
    [Theory]
    [InlineData(0, true, 3, false, 3)]
    [InlineData(1, true, 3, false, 2)]
    [InlineData(2, true, 3, false, 1)]
    [InlineData(3, true, 3, false, 0)]
    [InlineData(0, false, 3, false, 2)]
    [InlineData(0, true, 2, true, 0)]
    [InlineData(0, true, 3, true, 3)]
    public void MedalsAskForOwnHeroes(int borrowed, bool lightning, int stars, bool isExtremis, int mastery) =>
        Assert.Equal(mastery, CampaignEventProgression.GetMasteryLevel(borrowed, lightning, stars, isExtremis));

    /// <summary>The event lends copies of heroes, also of those whom the player has.</summary>
    [Theory, InlineData(false, 0), InlineData(true, 1)]
    public void WhoeverFightsBesideHisCopyLearns(bool isThere, int expected)
    {
        // The experience is keyed by the hero id, which is the same for the copy and the real one,
        // so the borrowed flag has to decide. The copy alone learns nothing; with the own hero
        // beside it, experience is granted once.
        TempBattleData battle = new() { Units = [new("own", 1) { borrowed = true }] };
        if (isThere) battle.Units.Add(new("own", 1));
        _events.FailBattle(new(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], new() { ["own"] = 5 }), _first, false, 0, isSurrender: false, new("live"), hasSurrenderedBeforeDeployment: false);
        Assert.Equal(expected, _units.Calls.Count(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)));
    }

    [Fact]
    public void WithoutEnergyNoBattleBegins()
    {
        // One energy short. The refusal has to come before anything is begun, spent or sent to the
        // server.
        _stamina = Cost - 1;
        bool? started = null;
        _events.StartBattle(_first, new(), answer => started = answer);
        Assert.Equal((false, 0, Cost - 1), (started, _begun, _stamina));
        Assert.DoesNotContain(_server.Calls, call => call.Operation == nameof(IGameEventService.StartCampaignEventLocation));
    }
}
