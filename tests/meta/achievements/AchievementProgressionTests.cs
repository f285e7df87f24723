/*
 * Tests how achievements count what a player does, when they are announced and how their
 * milestones are claimed. Init turns configurations into achievements; battles, spending and the
 * player's units then move their progress. The listener records what is announced, the server and
 * loot fakes record claims, and the log shows configurations that could not be used. Rewards are
 * written as plain numbers equal to the goals, so an amount tells which milestone was paid.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta.Tests;

public class AchievementProgressionTests
{
    private readonly TestLog _log = new();
    private readonly AchievementProgressionData _data = new();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    /// <summary>
    /// Reads the reward's name as an amount of gold, so "4" pays 4. It only works with the names
    /// that Config gives.
    /// </summary>
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New().On(
        nameof(ILootProgression.CalculatePossibleReward), arguments => new PossibleReward { Reward = Reward.ForResource(ResourceType.gold, int.Parse((string)arguments[0]!)) });
    private readonly Fake<IGameEventService> _server = Fake<IGameEventService>.New();
    private readonly Fake<IFeatureUnlocker> _features = Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedAchievements), _ => true);
    private readonly Fake<IAchievementProgressListener> _listener = Fake<IAchievementProgressListener>.New();
    private readonly AchievementProgression _achievements;

    public AchievementProgressionTests()
    {
        _achievements = new(
            _log, _data, _units.Object, _loot.Object, Placeholder.Of<IUserProgressionSave>(), _server.Object, Placeholder.Of<ICampaignProgressions>(), _features.Object);
        _achievements.RegisterAchievementProgressListener(_listener.Object);
    }

    /// <summary>
    /// A null target stays null rather than becoming a JSON null, as for tasks that need none.
    /// </summary>
    private static AchievementConfigDto Config(string id, AchievementTaskId task, object? target, params int[] goals) => new()
    {
        achievementId = new(id), taskId = task, taskTarget = target == null ? null : Newtonsoft.Json.Linq.JToken.FromObject(target),
        milestones = [.. goals.Select(goal => new AchievementMilestoneConfigDto { goal = goal, reward = $"{goal}" })],
    };

    private void Win(int times = 1)
    {
        for (int i = 0; i < times; i++) _achievements.BattleEnded(GameMode.PvP, BattleOutcome.Win, false, Placeholder.Of<IBattleStatisticQuery>());
    }

    [Fact]
    public void MilestonesAreClaimedOneByOne()
    {
        AchievementId id = new("wins");
        // Both count won battles, so they share one counter and move together.
        _achievements.Init([Config("wins", AchievementTaskId.winBattles, null, 2, 4), Config("same", AchievementTaskId.winBattles, null, 100)]);
        Win();
        // One win of two is not enough, so the claim gives nothing and nobody is told.
        Assert.Null(_achievements.ClaimReward(id, isCheat: false));
        Assert.Empty(_listener.Calls);
        Win(3);
        Assert.Equal(4, _achievements.GetCurrentProgress(new AchievementId("same")));
        // Four wins reach both goals, but the listener is told once, since the first milestone was
        // still unclaimed when the second was reached.
        Assert.Equal(id, ((IAchievementModel)Assert.Single(_listener.Calls).Arguments[0]!).Id);
        // Counts achievements, not milestones: two are ready here, in one achievement.
        Assert.Equal((1, 0), (_achievements.GetAmountOfAllClaimableAchievements(), _achievements.GetCurrentMilestoneIndex(id)));

        Assert.Equal(2, _achievements.ClaimReward(id, isCheat: false)!.Amount);
        Assert.Equal(4, _achievements.ClaimReward(id, isCheat: false)!.Amount);
        Assert.Null(_achievements.ClaimReward(id, isCheat: false));
        // Even a cheat cannot claim beyond the last milestone.
        Assert.Null(_achievements.ClaimReward(id, isCheat: true));
        // The server is given the index of each claimed milestone, and the refused claims send
        // nothing.
        Assert.Equal([0, 1], _server.Calls.ConvertAll(call => (int)call.Arguments[1]!));
        Assert.Equal([2, 4], _loot.Calls.Where(call => call.Operation == nameof(ILootProgression.ApplyReward)).Select(call => ((Reward)call.Arguments[0]!).Amount));
        // When everything is claimed, the current index stays on the last milestone, 1, while the
        // number claimed is 2. Code that needs to know whether an achievement is finished cannot
        // go by the index.
        Assert.Equal((0, 1, 2), (_achievements.GetAmountOfAllClaimableAchievements(), _achievements.GetCurrentMilestoneIndex(id), _achievements.GetAmountOfClaimedMilestones(id)));
        // A cheat does pay for a goal that is not reached: 4 wins of 100.
        Assert.NotNull(_achievements.ClaimReward(new("same"), isCheat: true));
    }

    /// <summary>
    /// A lost battle counts too if no hero died and it was fought to its end. A retreat, or a
    /// battle broken off, does not count even with nobody dead.
    /// </summary>
    [Theory, InlineData(BattleOutcome.Win, 0, 1), InlineData(BattleOutcome.Win, 1, 0), InlineData(BattleOutcome.Fail, 0, 1), InlineData(BattleOutcome.Fail, 0, 0, true), InlineData(BattleOutcome.Retreat, 0, 0)]
    public void NobodySavesHeroesByRunningAway(BattleOutcome outcome, int dead, int expected, bool isBrokenOff = false)
    {
        _achievements.Init([Config("safe", AchievementTaskId.winBattlesWithoutLosingHeroes, null, 9)]);
        _achievements.BattleEnded(
            GameMode.PvP, outcome, false,
            Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetAmountOfMainUnitsDeadOfPlayer), _ => dead).On(nameof(IBattleStatisticQuery.WasBrokenOff), _ => isBrokenOff).Object);
        Assert.Equal(expected, _achievements.GetCurrentProgress(new AchievementId("safe")));
    }

    [Fact]
    public void OnlyNewsIsTold()
    {
        // Five wins are there before Init, so the goal of 2 is already reached and must not be
        // announced.
        _data.AddAmount(AchievementCounterId.wonBattles, 5);
        _achievements.Init([Config("wins", AchievementTaskId.winBattles, null, 2), Config("more", AchievementTaskId.winBattles, null, 6), Config("most", AchievementTaskId.winBattles, null, 7)]);
        _features.On(nameof(IFeatureUnlocker.HasUnlockedAchievements), _ => false);
        // The sixth win reaches the goal of 6 while achievements are locked. It can be claimed but
        // is not announced, not even later.
        Win();
        Assert.Equal(2, _achievements.GetAmountOfAllClaimableAchievements());
        _features.On(nameof(IFeatureUnlocker.HasUnlockedAchievements), _ => true);
        // The seventh win reaches the goal of 7 with the feature unlocked, and this is the only
        // one told.
        Win();
        Assert.Equal("most", ((IAchievementModel)Assert.Single(_listener.Calls).Arguments[0]!).Id.GetStringValue());
    }

    [Fact]
    public void ThePlayersHeroesCount()
    {
        // Five heroes of f, four of g and two machines of m, with ranks 0 to 10 in that order.
        List<IUnitModel> units = [.. Enumerable.Range(0, 11).Select(i => Unit(i < 5 ? "f" : i < 9 ? "g" : "m", rank: i, isMachine: i >= 9))];
        // Gives a new list at each call, so a caller that removes units from it does not change
        // the next answer.
        _units.On(nameof(IUnitProgression.GetUnlockedUnitsAndMachines), _ => units.ToList());
        _achievements.Init(
        [
            Config("heroes", AchievementTaskId.ownHeroes, null, 1), Config("ranked", AchievementTaskId.ownHeroesAtMinRank, 7, 1),
            Config("factions", AchievementTaskId.ownCompleteFactions, null, 1), Config("broken", AchievementTaskId.ownHeroesAtMinRank, null, 1),
        ]);
        // Nine units are no machines. Ranks 7 and 8 belong to heroes, while 9 and 10 are machines
        // and do not count. Only f, with five heroes, is complete. Without a rank to ask for, the
        // count stays 0 and one error is logged.
        Assert.Equal([9, 2, 1, 0], _achievements.GetAllAchievements().Select(achievement => achievement.GetCurrentMilestone().GetCurrentProgress()));
        Assert.Equal(["Error ownHeroesAtMinRank has no rank"], _log.Lines);

        static IUnitModel Unit(string faction, int rank, bool isMachine) => Fake<IUnitModel>.New()
            .On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = faction, IsMachineOfWar = isMachine }).On(nameof(IUnitModel.GetRank), _ => rank).Object;
    }

    [Fact]
    public void NewerContentHasAchievementsThatNobodyCountsHere()
    {
        // A task that this program does not know must not stop the loading; it is logged and stays
        // at 0. The rank written as 7.0 is accepted, or there would be a second error.
        _achievements.Init(JsonConvert.DeserializeObject<List<AchievementConfigDto>>("""
            [{"achievementId": "new", "taskId": "walkBackwards", "milestones": [{"goal": 1, "reward": "1"}]},
             {"achievementId": "ranked", "taskId": "ownHeroesAtMinRank", "taskTarget": 7.0, "milestones": [{"goal": 1, "reward": "1"}]}]
            """));
        Assert.Equal(0, _achievements.GetCurrentProgress(new AchievementId("new")));
        Assert.Equal(["Error Can't create achievement handler for task ID"], _log.Lines);
    }

    [Fact]
    public void SpendingCountsByResource()
    {
        _achievements.Init([Config("gold", AchievementTaskId.spendResource, "gold", 1), Config("again", AchievementTaskId.spendResource, "gold", 9),
            Config("gems", AchievementTaskId.spendResource, "gems", 9)]);
        // The resource's name picks the counter: 40 gold move both gold achievements and leave
        // gems alone.
        _achievements.ReduceResource(ResourceCategory.Global, "gold", 40);
        _achievements.ReduceResource(ResourceCategory.Global, "gems", 3);
        Assert.Equal([40, 40, 3], _achievements.GetAllAchievements().Select(achievement => achievement.GetCurrentMilestone().GetCurrentProgress()));
    }
}
