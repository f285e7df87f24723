using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The base of stand-ins for events that are always running.</summary>
[Refuses("GetLiveEventState HasLiveEventState GetCurrentLiveEventId GetSeasonTimePassed GetSeasonDurationInDays")]
public abstract class TestLiveEventBasedProgression<T, TModule> : TestDouble<T> where T : class where TModule : LiveEventProgressionDataModule, new()
{
    /// <summary>
    /// The methods below do not read these flags. With _IsLiveEventActive set to false,
    /// GetActiveLiveEvent still returns true.
    /// </summary>
    public bool _IsLiveEventVisible = true, _IsLiveEventActive = true;
    /// <summary>
    /// The new() constraint on TModule lets the base create the module itself. This runs before the
    /// constructors of the derived classes, which rely on it when they set unlockableHero.
    /// </summary>
    public TModule HeroReleaseEventComponent = new();
    /// <summary>
    /// The dates are taken from the clock once, when the instance is built, so visibleUntil lies
    /// five days after that moment. The module in components is a separate object from
    /// HeroReleaseEventComponent, so a change to one does not show in the other.
    /// </summary>
    public LiveEventProgressionData LiveEventProgressionData = new()
    {
        liveEventId = new("hre"), started = true, visibleUntil = DateTime.Now.AddDays(5), activeTimeSlot = new(DateTime.Now.AddDays(-1), DateTime.Now.AddDays(-4)),
        components = [new HeroReleaseEventModuleData { type = LiveEventModuleType.HeroReleaseEvent }],
    };

    /// <summary>For scenes only; these fields answer no operation.</summary>
    public Func<LeaderboardPeriodRewardConfigDto> _GetPeriodRewardForPosition = () => new() { position = 4, index = 4, maxPosition = 20, rewardId = "hre_reward" };
    /// <summary>
    /// May be null itself or return null. GetUnlockableUnitAffinity in the hero release class
    /// treats both cases alike and answers Red, which is therefore the result by default.
    /// </summary>
    public Func<UnitAffinity?>? _GetUnlockableUnitAffinity = () => null;

    /// <summary>
    /// Assigns the out value first and then tests it, so the result is false only if a test has set
    /// HeroReleaseEventComponent to null.
    /// </summary>
    public bool GetVisibleLiveEventComponent(out TModule? module) => (module = HeroReleaseEventComponent) != null;
    /// <summary>
    /// Visible and active are one and the same here, as this method and the next only forward to
    /// their visible counterparts.
    /// </summary>
    public bool GetActiveLiveEventComponent(out TModule? module) => GetVisibleLiveEventComponent(out module);
    public bool GetActiveLiveEvent(out LiveEventProgressionData? liveEvent, out TModule? module) => GetVisibleLiveEvent(out liveEvent, out module);

    /// <summary>
    /// Returns true even if a test has set one of the two fields to null, unlike
    /// GetVisibleLiveEventComponent, which reports a null module as false.
    /// </summary>
    public bool GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out TModule? module)
    {
        (liveEvent, module) = (LiveEventProgressionData, HeroReleaseEventComponent);
        return true;
    }

    /// <summary>
    /// Builds a new hero on each call, so the two derived classes that call it from their
    /// constructors never share one between instances.
    /// </summary>
    protected static UnlockableHeroDto CreateHero() => new() { heroId = "mirelVindrel", baseRarity = UnitRarity.Common, maxRarity = UnitRarity.Legendary };
}

/// <summary>
/// Adds the answers of a hero release event to the base: a unit, its rewards and a local
/// leaderboard in which the player holds a fixed place.
/// </summary>
[AnswersNone("GetEventChestType")]
public class TestHeroReleaseEventEventProgression : TestLiveEventBasedProgression<IHeroReleaseEventProgression, HeroReleaseEventModuleData>
{
    private const string Faction = "Mirellan";
    /// <summary>
    /// Places must not exceed the length of _names, since each place looks up its own name. An
    /// eighth place would read _names[7] and throw. OwnPlace has to lie between 1 and Places, or no
    /// row is marked as the player.
    /// </summary>
    private const int Places = 7, RatingOfEach = 100, OwnPlace = 2;

    private static readonly string[] _names = ["first", "second", "third", "fourth", "fifth", "sixth", "seventh"];

    public Func<int> _GetScorePoints = () => 0;
    /// <summary>
    /// The lambda builds a new list on each call, so a caller that adds to its result does not
    /// affect the next one.
    /// </summary>
    public Func<List<PossibleReward>> _GetMilestoneRewards = () => [];
    public Func<List<IQuestModel>> _GetQuests = () => [];
    public Func<IUnitModel?> _GetUnlockableUnit = () => null, _GetUnlockableUnitNextLevel = () => null;
    public Func<int>? _GetNextLevelShardAmount;

    /// <summary>
    /// The module already exists at this point, because the field initializers of the base have
    /// run. Only the hero needs filling in.
    /// </summary>
    public TestHeroReleaseEventEventProgression() => HeroReleaseEventComponent.unlockableHero = CreateHero();

    /// <summary>
    /// The delegate yields an int, which is widened to long here, so tests can set plain integers.
    /// </summary>
    public long GetScorePoints() => _GetScorePoints();
    public UnitAffinity? GetUnlockableUnitAffinity() => _GetUnlockableUnitAffinity?.Invoke() ?? UnitAffinity.Red;
    public int GetCurrentWeek() => 1;
    /// <summary>
    /// Answers null without reading _GetPeriodRewardForPosition of the base. Setting that field has
    /// no effect on this method.
    /// </summary>
    public LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition() => null;
    public string GetFactionId() => Faction;
    public UnitRarity? GetUnlockableUnitBaseRarity() => UnitRarity.Common;
    public SeasonRewardEventCurrencyData? GetDailyPayoutForPosition() => new(5, Faction, null, null);
    public LeaderboardTierRewardConfigDto GetTierRewardForPosition() => new() { position = 3, maxPosition = 10, chestId = new("defaultWoodChest") };
    /// <summary>
    /// The list comes from ListPool instead of being newly created, and this method does not
    /// release it again.
    /// </summary>
    public List<LeaderboardRewardScheduleData> GetUnclaimedRewards() => ListPool<LeaderboardRewardScheduleData>.Get();

    /// <summary>
    /// The task is already complete when it is returned, so awaiting it does not wait. Rows run
    /// from place 1 with rating 100 to place 7 with rating 700. Place 2 becomes userId "2",
    /// displayName "second" and the only row with isPlayer set.
    /// </summary>
    public Task<FetchResult<PvpLeaderboardDto>> GetLeaderboardAsync() => Task.FromResult(new FetchResult<PvpLeaderboardDto>(new()
    {
        heroPosition = OwnPlace, heroRating = 244,
        topPlayersLocalGroup =
            [.. Enumerable.Range(1, Places).Select(place => new PvpLeaderboardPlayerDto { position = place, rating = place * RatingOfEach, userId = $"{place}", displayName = _names[place - 1], isPlayer = place == OwnPlace })],
    }));
}

[Refuses(RefusesAttribute.All)]
public class TestHomeScreenEventProgression : TestDouble<IHomeScreenEventProgression>;

/// <summary>
/// Describes one battle of a lane. TestLegendaryEventProgression creates as many of these as the
/// lane needs.
/// </summary>
public class TestLegendaryEventEncounterModel : TestDouble<ILegendaryEventEncounterModel>
{
    /// <summary>
    /// These numbers are independent settings. Raising the progress does not lower the remaining
    /// points, so a test that needs them to agree has to set each one.
    /// </summary>
    public int _GetCurrentProgress = 10, _GetCurrentHighScore = 100, _GetMaxPossibleHighScore = 200, _GetRemainingScorePoints = 10;

    public LegendaryEventStatus GetStatus() => LegendaryEventStatus.Open;
    public BattleSetConfigDto GetBattleConfig() => new() { waves = [] };
    /// <summary>
    /// Uses the same three objectives as GetObjectivesForBattle but gives the ranged one 5 points,
    /// so the scores add up to 20 + 5 + 10 = 35.
    /// </summary>
    public List<LegendaryEventObjective> GetObjectives() => TestLegendaryEventProgression.CreateObjectives(rangedScore: 5);
}

/// <summary>
/// Serves a legendary event with lanes of encounters, using the base with a different module type.
/// The inherited field is still called HeroReleaseEventComponent, although it holds a
/// LegendaryHeroEventDataModule here.
/// </summary>
[AnswersNone("GetDisallowedFactionsForLane GetEventChestType")]
[Refuses("GetLiveEventState HasLiveEventState GetCurrentLiveEventId GetSeasonTimePassed GetSeasonDurationInDays")]
public class TestLegendaryEventProgression : TestLiveEventBasedProgression<ILegendaryEventProgression, LegendaryHeroEventDataModule>
{
    private const string Faction = "Mirellan";

    public Func<int> _GetScorePoints = () => 0;
    public Func<List<PossibleReward>> _GetMilestoneRewards = () => [];
    public Func<List<IQuestModel>> _GetQuests = () => [];
    public Func<IUnitModel?> _GetUnlockableUnit = () => null, _GetUnlockableUnitNextLevel = () => null;
    public Func<int>? _GetNextLevelShardAmount;
    public bool _HasUnlockedEncounter = true, _LoadBattleIsOnlineOnly = true;
    /// <summary>
    /// Fixed starting values that nothing here recalculates. Changing a high score, for example,
    /// leaves the remaining points and the tier limits as they are.
    /// </summary>
    public int _GetMaximumScore = 1000, _GetCurrentEncounterHighScore = 100, _GetMaxPossibleEncounterPoints = 200, _GetCurrentTierMaxScore = 100, _GetPreviousTierMaxScore = 100, _GetNumFragmentPayouts = 10,
        _GetFinalEventGoldPerLegCurrency = 25, _GetRequiredUnitAmountToPlay = 3, _GetCurrentEncounterProgress = 1, _GetRemainingEncounterScorePoints = 1, _GetTotalDays = 1, _GetFinalEventShardsPerLegShard = 1,
        _GetPreviousScorePointMilestoneRewardAmount = -1;

    public TestLegendaryEventProgression() => HeroReleaseEventComponent.unlockableHero = CreateHero();

    public string GetFactionId() => Faction;
    /// <summary>
    /// Gives the same faction as GetFactionId for the lane, so the lane and the event agree unless
    /// both methods are changed.
    /// </summary>
    public string GetLaneFactionId() => Faction;
    public string GetShopSegmentId() => "";
    public TieredProgressRewardsEventModuleData GetTieredRewardEventModuleData() => new();

    /// <summary>Returns a different number of battles for each lane.</summary>
    public List<ILegendaryEventEncounterModel> GetEncountersForLane(int laneIndex) => [.. Enumerable.Range(0, laneIndex switch { 0 => 2, 1 => 1, _ => 3 }).Select(_ => New<TestLegendaryEventEncounterModel>().Object)];
    /// <summary>
    /// The ranged objective is worth 0 here, so the list covers a completed objective without
    /// points, and the total is 20 + 0 + 10 = 30.
    /// </summary>
    public List<LegendaryEventObjective> GetObjectivesForBattle() => CreateObjectives(rangedScore: 0);

    /// <summary>
    /// Covers three states in one list: open, completed earlier, and completed just now. The list
    /// and its entries are new on each call, so callers may change them without affecting each
    /// other. Only the ranged score varies between the callers.
    /// </summary>
    internal static List<LegendaryEventObjective> CreateObjectives(int rangedScore) =>
    [
        new() { Objective = new() { ObjectiveType = BattleObjectiveType.NoDamageTakenByAnyHero, Score = 20 } },
        new() { IsCompleted = true, Objective = new() { ObjectiveType = BattleObjectiveType.HasRangedAttack, Score = rangedScore } },
        new() { IsCompleted = true, WasJustCompleted = true, Objective = new() { ObjectiveType = BattleObjectiveType.Acing, Score = 10 } },
    ];
}

/// <summary>
/// Stands in for an event of consecutive tiers. Its delegates start as null, and the methods that
/// use them turn an unset one into false or null.
/// </summary>
[AnswersNone("GetMilestones ClaimMilestone")]
[Refuses("GetTutorialId CompleteLocation GetTotalStars GetVisibleLiveEventComponent GetActiveLiveEventComponent GetActiveLiveEvent IsLiveEventVisible IsLiveEventActive GetLiveEventState "
    + "HasLiveEventState GetCurrentLiveEventId GetSeasonTimePassed GetSeasonDurationInDays")]
public class TestLinearHeroEventProgression : TestDouble<ILinearHeroEventProgression>
{
    /// <summary>
    /// Fixed parts of the score breakdown. They are not calculated from the values in
    /// GetLinearHeroEventScoreConfig, so changing that configuration does not move them.
    /// </summary>
    private const int ScoreForStars = 200, ScoreForLightning = 34;

    public Func<IReadOnlyList<ILinearHeroEventTierModel>>? _GetTiers;
    public Func<int, bool>? _IsTierUnlocked;
    public Func<string?>? _GetHeroId;
    public Func<LinearHeroEventEncounterId, Rarity>? _GetTierRarity;
    public Func<LinearHeroEventEncounterId, int>? _GetCurrentHighScore, _GetMaxPossibleHighScore, _GetCurrentStars;
    public Func<LinearHeroEventEncounterId, bool>? _HasUnlockedEncounter;
    public Func<int, ChestId>? _GetMilestoneChestId;
    public List<PossibleReward> _GetStarRewardsOfBundleBonusOffer = [], _GetGuaranteedRewardsOfBundleBonusOffer = [];
    public bool _IsMilestoneClaimable = true, _IsCurrentEventActive = true;
    public int _GetSpawnPointsCount = 5, _GetDifficultyIndexForEncounter = 100, _GetAccumulatedPowerOfEnemyUnits = 100;

    /// <summary>
    /// Comparing with true turns the null of an unset delegate into false, so every tier is locked
    /// until a test sets _IsTierUnlocked.
    /// </summary>
    public bool HasUnlockedTier(int tierIndex) => _IsTierUnlocked?.Invoke(tierIndex) == true;
    public string? GetEventHeroIdDependingOnIfUnitIsUnlocked() => _GetHeroId?.Invoke();
    public ILinearHeroEventBattleTokenProgression GetBattleTokenProgression() => New<TestLinearHeroEventBattleTokenProgression>().Object;
    public IChestTiers GetMilestoneChestTiers() => new ChestTiers();
    public string GetVisualId() => "";
    public string? GetVisualId(LiveEventConfigId _) => null;
    public LinearHeroEventScoreConfig GetLinearHeroEventScoreConfig() => new() { ScoreForEachStar = 100, ScoreForNoDamageTakenByAnyHero = 50, ScoreForLightningVictory = 50 };

    /// <summary>
    /// Ignores encounterId and stars: the stars count 200 whether one or three were won. Objectives
    /// worth 20 and 10 give 200 + 34 + 30 = 264, while a null list adds nothing and gives 234. The
    /// list is passed on as it is, so a null stays null in the breakdown.
    /// </summary>
    public LinearHeroEventScoreBreakdown GetLinearHeroEventScoreBreakdown(LinearHeroEventEncounterId encounterId, int stars, List<BattleObjective>? reachedObjectives) => new()
    {
        ScoreForStars = ScoreForStars, ScoreForBattleObjectives = reachedObjectives, ScoreForLightningVictory = ScoreForLightning,
        TotalScore = ScoreForStars + ScoreForLightning + (reachedObjectives?.Sum(it => it.Score) ?? 0),
    };
}

/// <summary>
/// Answers only the look of a seasonal event and whether its reward can be claimed. The theme and
/// the currency both belong to the anniversary, so a change to one calls for a change to the other.
/// </summary>
[Refuses("StartCurrentLiveEventIfNecessary GetSurvivalFeaturedUnitId GetEventPoints HasActiveCurrencyBonus GetEventCurrencyBonusPayouts GetTotalDays GetShopSegmentId "
    + "GetMetaTutorialId GetMaximumEventPoints GetNextEventPointMilestoneReward GetNextQuestsSpawnTimeByTimeUnit GetCurrentQuestsEndTimeByTimeUnit GetTimeUnitAmount "
    + "GetQuestGroups HasQuestGroupsForTimeUnit GetQuestModels UnlockPremiumLocally ShouldShowQuestInList GetLiveEventId GetAmountOfClaimableQuests GetPremiumOfferHeaderTerm "
    + "GetPremiumOfferProduct HasSurvivalModule HasLeaderboard GetFactionId GetUnclaimedRewards GetPeriodRewardForPosition GetPossiblePeriodRewardForPosition "
    + "GetTierRewardForPosition GetTierRewards GetLeaderboardAsync GetDailyPayoutForPosition GetTieredRewardEventModuleDataComponent GetMilestoneRewards GetTieredRewardsProgress "
    + "GetNextPossibleChestOrDroptableReward GetCurrentTierMaxEventPoints GetPreviousTierMaxEventPoints GetVisibleLiveEventComponent GetVisibleLiveEvent GetActiveLiveEventComponent "
    + "GetActiveLiveEvent IsLiveEventVisible IsLiveEventActive GetLiveEventState HasLiveEventState GetCurrentLiveEventId GetSeasonTimePassed GetSeasonDurationInDays")]
public class TestSeasonalEventProgression : TestDouble<ISeasonalEventProgression>
{
    public bool _CanClaimEventPointReward = true;

    public string GetEventTheme() => "anniversary";
    public ResourceType? GetEventCurrencyResourceType() => ResourceType.seasonalEventCurrency1yAnniversary;
}

/// <summary>
/// Forwards each question about a reward to a delegate that knows only the index. The component's
/// uuid is dropped, so index 2 gets the same answer for two different components.
/// </summary>
[Refuses("PreviousRewardNeedsToBeClaimed HasRequiredProgress GetNextRewardToClaim GetChestRewards")]
public class TestTieredProgressRewardsProgression : TestDouble<ITieredProgressRewardsProgression>
{
    /// <summary>
    /// A property without a setter, so it keeps this lambda after construction and GetModels
    /// answers null. The delegates next to it are fields and can be replaced.
    /// </summary>
    public Func<IReadOnlyList<ITieredProgressRewardModel>?> _GetModels { get; } = () => null;
    public Func<TieredProgressRewardsProgress?> _GetProgress = () => null;
    public Func<IChestTiers?> _GetMilestoneChestTiers = () => null;
    /// <summary>
    /// Both start as false, so a reward is neither claimed nor claimable until a test says
    /// otherwise.
    /// </summary>
    public Func<int, bool> _IsClaimed = _ => false, _IsClaimable = _ => false;
    public Func<int, int> _GetRequiredProgress = _ => 0;
    public Func<int, PossibleRewardStringOrChestId?> _GetRewardStringOrChestId = _ => new PossibleRewardStringOrChestId();
    public Func<int, IPossibleChestOrDroptableReward?> _GetPossibleChestOrDroptableReward = _ => null;
    public Func<int, List<LootReward>> _Claim = _ => [];

    public IReadOnlyList<ITieredProgressRewardModel>? GetModels() => _GetModels();
    public bool IsClaimed(LiveEventComponentUuid uuid, int index) => _IsClaimed(index);
    public bool IsClaimable(LiveEventComponentUuid uuid, int index) => _IsClaimable(index);
    public int GetRequiredProgress(LiveEventComponentUuid uuid, int index) => _GetRequiredProgress(index);
    public PossibleRewardStringOrChestId? GetPossibleReward(LiveEventComponentUuid uuid, int index) => _GetRewardStringOrChestId(index);
    public IPossibleChestOrDroptableReward? GetPossibleChestOrDroptableReward(LiveEventComponentUuid uuid, int index) => _GetPossibleChestOrDroptableReward(index);
    /// <summary>
    /// Drops the rewards the delegate returns. Claiming records nothing either: IsClaimed goes on
    /// answering from its own delegate, so a test that expects a change must make _Claim and
    /// _IsClaimed work on shared state.
    /// </summary>
    public void Claim(LiveEventComponentUuid uuid, int index) => _Claim(index);
}

/// <summary>
/// Represents one battle pass. TestBattlePassProgression hands out an instance only after a test
/// has put one in _GetModelOfCurrentlyActiveEvent.
/// </summary>
[Refuses("GetExtraPremiumTieredProgressRewardModels GetExtraPremiumTieredProgressLiveEventProgressionDataComponent GetAllRemainingExtraPremiumRewards GetAllExtraPremiumRewards "
    + "IsExtraPremiumAvailable HasUnlockedExtraPremium GetTimeUnitAmount GetRegularBattlePassFeaturedUnitId")]
public class TestBattlePassModel : TestDouble<IBattlePassModel>
{
    /// <summary>
    /// Internal because TestBattlePassProgression uses it too, which keeps the quest times of the
    /// model and the progression at the same distance.
    /// </summary>
    internal const int HoursToNextQuests = 8;

    public TieredProgressRewardsProgress _GetNormalTieredProgressRewardsProgress = new(), _GetPremiumTieredProgressRewardsProgress = new();
    public IChestTiers _GetNormalTieredProgressRewardsChestTiers = new ChestTiers(), _GetPremiumTieredProgressRewardsChestTiers = new ChestTiers();
    public TieredProgressRewardsEventModuleData? _GetNormalTieredProgressLiveEventProgressionDataComponent, _GetNormalPremiumProgressLiveEventProgressionDataComponent;
    public List<IQuestModel> _GetQuestModels = [];
    public bool _HasUnlockedPremium, _IsProperlyConfigured = true, _HasQuestModule = true, _ShouldShowInQuestList = true, _CanFinishBattlePassManually = true;

    /// <summary>
    /// Written out because the field behind it has a different name from this method. It returns
    /// null until a test sets that field.
    /// </summary>
    public TieredProgressRewardsEventModuleData? GetPremiumTieredProgressLiveEventProgressionDataComponent() => _GetNormalPremiumProgressLiveEventProgressionDataComponent;
    public LiveEventId GetLiveEventId() => new("test");
    public Level GetFirstUnclaimedTierLevel() => new(1);
    public Level GetLastCompletedTierLevel() => new(1);
    /// <summary>
    /// Counts from the clock at each call, so the answer moves along with time. Whoever asks again
    /// sees eight hours left each time, and the moment is never reached.
    /// </summary>
    public DateTime? GetNextQuestsSpawnTimeByTimeUnit() => DateTime.Now.AddHours(HoursToNextQuests);
    public DateTime? GetCurrentQuestsEndTimeByTimeUnit() => DateTime.Now.AddHours(HoursToNextQuests);
    public TimeSpan? GetTimeLeft() => TimeSpan.FromDays(1);
    /// <summary>
    /// Just under one minute, whereas the progression class answers 90 seconds, so the two give a
    /// countdown on either side of the minute.
    /// </summary>
    public TimeSpan? GetStarterBoosterTimeRemaining() => TimeSpan.FromSeconds(59);
}

/// <summary>
/// Stands in for the battle pass as a whole. Points from every source end in _AddScorePoints, and
/// unlocking the premium pass runs the subscribed handlers.
/// </summary>
[Refuses("AddScorePointsForPurchase GetModelOfCurrentlyVisibleEvent TryGetModelOfCurrentlyVisibleEvent HasUnlockedPremium HasUnlockedExtraPremium IsProperlyConfigured "
    + "IsExtraPremiumAvailable GetNormalTieredProgressRewardsProgress GetPremiumTieredProgressRewardsProgress GetNormalTieredProgressRewardModels "
    + "GetPremiumTieredProgressRewardModels GetExtraPremiumTieredProgressRewardModels GetNormalTieredProgressLiveEventProgressionDataComponent "
    + "GetPremiumTieredProgressLiveEventProgressionDataComponent GetExtraPremiumTieredProgressLiveEventProgressionDataComponent GetAllRemainingNormalRewards "
    + "GetAllRemainingPremiumRewards GetAllRemainingExtraPremiumRewards GetAllPremiumRewards GetAllExtraPremiumRewards GetTimeUnitAmount FinishBattlePassManually "
    + "GetRegularBattlePassFeaturedUnitId")]
public class TestBattlePassProgression : TestDouble<IBattlePassProgression>
{
    /// <summary>
    /// One place to observe points: a victory and a raid each pass 1, while quests and the cheat
    /// pass their amount unchanged, including zero or a negative number.
    /// </summary>
    public Action<int> _AddScorePoints = _ => { };
    public IBattlePassModel? _GetModelOfCurrentlyActiveEvent;
    /// <summary>
    /// Starts with an empty handler so that UnlockPremiumLocally can call it without a null check.
    /// Assigning a new delegate here discards the handlers subscribed so far.
    /// </summary>
    public Action _OnPremiumUnlocked = () => { };
    public bool _GetsPointsFromGameMode = true, _HasQuestModule = true, _CanFinishBattlePassManually = true;

    /// <summary>
    /// C# compiles an event into methods with the prefixes add_ and remove_. Spelling them out lets
    /// this class answer a subscription to OnPremiumUnlocked by those names.
    /// </summary>
    public void add_OnPremiumUnlocked(Action handler) => _OnPremiumUnlocked += handler;
    /// <summary>
    /// Delegate.Remove takes out the last matching handler and changes nothing if there is none. It
    /// returns null once no handler is left, which the empty starting handler prevents: after
    /// adding and removing A, that one remains.
    /// </summary>
    public void remove_OnPremiumUnlocked(Action handler) => _OnPremiumUnlocked = (Action)Delegate.Remove(_OnPremiumUnlocked, handler)!;
    /// <summary>
    /// Only runs the handlers. The model's _HasUnlockedPremium stays as it was, so a test that
    /// needs both must set it as well.
    /// </summary>
    public void UnlockPremiumLocally() => _OnPremiumUnlocked();
    public void AddScorePointsForVictory() => _AddScorePoints(1);
    public void AddScorePointsForRaid() => _AddScorePoints(1);
    public void AddScorePointsForQuest(int amount) => _AddScorePoints(amount);
    public void CheatAddScorePoints(LiveEventId liveEventId, int amount) => _AddScorePoints(amount);
    public IBattlePassModel? GetModelOfCurrentlyActiveEvent() => _GetModelOfCurrentlyActiveEvent;
    /// <summary>
    /// Returns false with a null model by default, as no active model is set at the start.
    /// </summary>
    public bool TryGetModelOfCurrentlyActiveEvent(out IBattlePassModel? model) => (model = GetModelOfCurrentlyActiveEvent()) != null;
    public DateTime? GetNextQuestsSpawnTimeByTimeUnit() => DateTime.Now.AddHours(TestBattlePassModel.HoursToNextQuests);
    public DateTime? GetCurrentQuestsEndTimeByTimeUnit() => DateTime.Now.AddHours(TestBattlePassModel.HoursToNextQuests);
    public TimeSpan? GetTimeLeft() => TimeSpan.FromDays(1);
    public TimeSpan? GetStarterBoosterTimeRemaining() => TimeSpan.FromSeconds(90);
}
