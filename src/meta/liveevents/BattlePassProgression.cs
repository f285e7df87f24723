/*
 * Runs the battle pass on top of the live events: it adds score points, works out bonuses and
 * answers questions about quests, theme and time. The state lives in the event's
 * BattlePassEventModuleData, which is changed in place and then saved. Scoring goes through
 * GetActive, GetScore and AddFactors to Save, and adds nothing without an active pass. Queries
 * without an event id pick the active or the visible pass themselves, while GetPass finds the pass
 * for a given id. The lane indexes and OnPremiumUnlocked serve the reward lanes in the other part
 * of the class.
 */
using System.Diagnostics.CodeAnalysis;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc cref="IBattlePassProgression"/>
public sealed partial class BattlePassProgression(
    ILiveEventsProgression liveEventsProgression, MetaServices services, IFeatureUnlocker featureUnlocker,
    ITieredProgressRewardsProgression tieredProgressRewardsProgression, IQuestProgression questProgression, IProductProgression productProgression,
    GlobalValuesDTO globalValues) : IBattlePassProgression
{
    private const string BattlePassXp = "battlepass";

    // The indexes of the lanes in the event's module.
    private const int Normal = 0, Premium = 1, ExtraPremium = 2;

    private GlobalValuesDTO _globalValues = globalValues;

    public event Action? OnPremiumUnlocked;

    public void UpdateConfig(GlobalValuesDTO globalValues) => _globalValues = globalValues;

    // Points. The server counts them for itself.

    public void AddScorePointsForVictory(GameMode gameMode) => AddScorePoints(pass => GetScore(pass, gameMode, isRaid: false));
    public void AddScorePointsForRaid(GameMode gameMode) => AddScorePoints(pass => GetScore(pass, gameMode, isRaid: true));
    public void AddScorePointsForPurchase(int amount) => AddScorePoints(_ => amount);

    public void AddScorePointsForQuest(int amount) => AddScorePoints(pass =>
    {
        // Runs only if a pass is active, so a quest finished outside one does not raise the count.
        // The Save in AddScorePoints stores it together with the points.
        pass.ecBonusPayouts++;
        return amount;
    });

    private void AddScorePoints(Func<BattlePassEventModuleData, int> getPoints)
    {
        if (GetActive(out BattlePassEventModuleData? pass) == null) return;
        // Each factor applies to the base points and not to the sum so far: 100 points with
        // factors 1 and 2 give 100 + 100 + 200 = 400. A null, zero or negative factor adds
        // nothing.
        pass!.points += AddFactors(pass, getPoints(pass));
        Save();
    }

    /// <summary>Adds the points of all running bonuses. A factor of 1 doubles them.</summary>
    private int AddFactors(BattlePassEventModuleData pass, int points) => points + ActiveBonuses(pass).Sum(bonus => bonus.factor > 0 ? points * bonus.factor.Value : 0);

    /// <summary>
    /// Uses the same sum as the scoring, so a preview matches what would be added.
    /// </summary>
    public int GetPointsWithBonus(int points) => GetActive(out BattlePassEventModuleData? pass) == null ? points : AddFactors(pass!, points);

    /// <summary>
    /// Takes the better of victory and raid, so a mode that scores only in raids still counts: 0
    /// and 150 give 150.
    /// </summary>
    public int GetPointsByGameMode(GameMode gameMode) => GetActive(out BattlePassEventModuleData? pass) == null
        ? 0
        : Math.Max(GetScore(pass!, gameMode, isRaid: false), GetScore(pass!, gameMode, isRaid: true));
    public int GetPointsForRaid(GameMode gameMode) => GetActive(out BattlePassEventModuleData? pass) == null ? 0 : GetScore(pass!, gameMode, isRaid: true);
    public bool GetsPointsFromGameMode(GameMode gameMode) => GetPointsByGameMode(gameMode) > 0;
    /// <summary>
    /// Copies the table, so callers can change the result without touching the config. Raid points
    /// are not in it.
    /// </summary>
    public Dictionary<GameMode, int> GetPointsByGameModeAll(LiveEventId liveEventId) => new(GetPass(liveEventId) is { } pass ? GetScores(pass)?.pointsPerVictory ?? [] : []);

    private int GetScore(BattlePassEventModuleData pass, GameMode gameMode, bool isRaid) =>
        (isRaid ? GetScores(pass)?.pointsPerRaid : GetScores(pass)?.pointsPerVictory)?.GetValueOrDefault(gameMode) ?? 0;
    private BattlePassEventConfigDataDto.ScoresDto? GetScores(BattlePassEventModuleData pass) =>
        liveEventsProgression.TryGetLiveEventConfig(pass, out BattlePassEventConfigDataDto? config) ? config.scores : null;

    public int GetResourceBonusAmount(ResourceType? resourceType, string? resourceId, LootSource lootSource) => 0;
    /// <summary>
    /// Looks at the visible pass, while the scoring needs an active one. The amounts are added up:
    /// bonuses of 50, null and 20 give 70.
    /// </summary>
    public int GetXpBonusAmount(string xpId, LootSource lootSource) => xpId == BattlePassXp && lootSource == LootSource.Quest && GetVisible(out BattlePassEventModuleData? pass) != null
        ? ActiveBonuses(pass!).Sum(bonus => bonus.amount ?? 0)
        : 0;
    public void OnPreResourceApplied(ResourceType resourceType) { }

    /// <summary>
    /// OfType drops the nulls that an empty slot, missing details or a missing bonus leave behind,
    /// so IsActive is called on real bonuses only. The query is lazy, so the time is checked when
    /// it is enumerated.
    /// </summary>
    private IEnumerable<LiveEventECBonusDto> ActiveBonuses(BattlePassEventModuleData pass) =>
        (pass.ecBonuses ?? []).Select(slot => slot?.details?.ecBonus).OfType<LiveEventECBonusDto>().Where(bonus => bonus.IsActive(services.Time));

    // Which pass

    private LiveEventProgressionData? GetActive(out BattlePassEventModuleData? pass) =>
        LiveEventHelperUtil.TryGetActiveBattlePassEvent(liveEventsProgression, services.Time, out LiveEventProgressionData? liveEvent, out pass, services.Logger) ? liveEvent : null;
    private LiveEventProgressionData? GetVisible(out BattlePassEventModuleData? pass) =>
        LiveEventHelperUtil.TryGetVisibleBattlePassEvent(liveEventsProgression, services.Time, out LiveEventProgressionData? liveEvent, out pass) ? liveEvent : null;
    private BattlePassEventModuleData? GetPass(LiveEventId liveEventId) => liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<BattlePassEventModuleData>();

    public IBattlePassModel? GetModelOfCurrentlyVisibleEvent() => GetVisible(out _) is { } liveEvent ? GetModelOfEvent(liveEvent.liveEventId) : null;
    public IBattlePassModel? GetModelOfCurrentlyActiveEvent() => GetActive(out _) is { } liveEvent ? GetModelOfEvent(liveEvent.liveEventId) : null;
    /// <summary>
    /// Null means only that the feature is not unlocked. The id is not checked: an unknown event
    /// still gets a model, whose lanes are then empty.
    /// </summary>
    public IBattlePassModel? GetModelOfEvent(LiveEventId liveEventId) => featureUnlocker.HasUnlockedBattlePass() ? new BattlePassModel(liveEventId, this) : null;
    public bool TryGetModelOfCurrentlyVisibleEvent([NotNullWhen(true)] out IBattlePassModel? model) => (model = GetModelOfCurrentlyVisibleEvent()) != null;
    public bool TryGetModelOfCurrentlyActiveEvent([NotNullWhen(true)] out IBattlePassModel? model) => (model = GetModelOfCurrentlyActiveEvent()) != null;

    public BattlePassTheme GetCurrentBattlePassTheme() => GetVisible(out BattlePassEventModuleData? pass) != null ? pass!.theme : BattlePassTheme.@default;
    public int GetEventCurrencyBonusPayouts() => GetVisible(out BattlePassEventModuleData? pass) != null ? pass!.ecBonusPayouts : 0;
    public string? GetRegularBattlePassFeaturedUnitId(LiveEventId liveEventId) => GetPass(liveEventId)?.regularBattlePassFeaturedUnitId;

    // Quests

    public bool HasQuestModule(LiveEventId liveEventId) => GetPass(liveEventId)?.HasQuestModule() == true;
    public List<QuestId> GetQuests(LiveEventId liveEventId) => questProgression.GetLiveEventQuests(liveEventId);
    public List<IQuestModel> GetQuestModels(LiveEventId liveEventId) => questProgression.GetLiveEventQuestModels(liveEventId);
    public int GetAmountOfClaimableQuests(LiveEventId liveEventId) => questProgression.GetNumberOfFinishedLiveEventQuests(liveEventId);
    public bool IsQuestGroupCategory(string? groupName, QuestTimeUnit timeUnit) =>
        groupName != null && GetVisible(out BattlePassEventModuleData? pass) != null && pass!.IsQuestGroupCategory(groupName, timeUnit);
    public List<string> GetQuestGroups(LiveEventId liveEventId, QuestTimeUnit timeUnit) => GetPass(liveEventId)?.GetQuestGroups(timeUnit) ?? [];

    /// <summary>
    /// The unit is passed by its enum name, so renaming a member of QuestTimeUnit would change what
    /// the module is asked for.
    /// </summary>
    public DateTime? GetNextQuestsSpawnTimeByTimeUnit(LiveEventId liveEventId, QuestTimeUnit timeUnit) =>
        liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<QuestsEventModuleData>()?.GetNextQuestsSpawnTime(timeUnit.ToString())?.ToDateTime();
    /// <summary>
    /// Seasonal quests last as long as the event is active; those of other units end when the next
    /// ones spawn.
    /// </summary>
    public DateTime? GetCurrentQuestsEndTimeByTimeUnit(LiveEventId liveEventId, QuestTimeUnit timeUnit) => timeUnit == QuestTimeUnit.seasonal
        ? GetPass(liveEventId) == null ? null : liveEventsProgression.GetLiveEvent(liveEventId)!.activeTimeSlot.end
        : GetNextQuestsSpawnTimeByTimeUnit(liveEventId, timeUnit);

    // Time

    public bool IsStarterBattlePass(LiveEventId liveEventId) => GetPass(liveEventId)?.battlePassType == BattlePassType.STARTER;
    /// <summary>
    /// A starter pass gives null even if its event has an end time, and GetMetaTutorialId relies on
    /// this.
    /// </summary>
    public TimeSpan? GetTimeLeft(LiveEventId liveEventId) =>
        GetPass(liveEventId) is { battlePassType: not BattlePassType.STARTER } && liveEventsProgression.GetLiveEvent(liveEventId) is { } liveEvent && liveEvent.HasEndTime()
            ? liveEvent.GetTimeLeft(services.Time)
            : null;

    public (int Current, int Total) GetTimeUnitAmount(LiveEventId liveEventId, QuestTimeUnit timeUnit)
    {
        if (GetPass(liveEventId) == null) return (0, 0);
        // Must come before the last return, which would treat a seasonal unit like any other that
        // is not weekly and pass 1.
        if (timeUnit == QuestTimeUnit.seasonal) return (1, 1);
        return liveEventsProgression.GetLiveEvent(liveEventId)!.GetPeriod(services.Time, timeUnit == QuestTimeUnit.weekly ? 7 : 1);
    }

    public TimeSpan? GetStarterBoosterTimeRemaining()
    {
        if (GetVisible(out BattlePassEventModuleData? pass) == null) return null;
        // Without a running bonus that has a factor, the left side is null and so is the
        // difference. With validUntil at 14:00 and a server time of 12:30, one and a half hours
        // remain.
        return ActiveBonuses(pass!).FirstOrDefault(bonus => bonus.factor != null)?.validUntil.ToDateTimeUtcFromUnixMs() - services.Time.GetServerTimeUtcAsDateTime();
    }

    /// <summary>
    /// A null time left is taken as the sign of a starter pass. With no visible pass, the regular
    /// tutorial is chosen.
    /// </summary>
    public string? GetMetaTutorialId() => GetVisible(out _) is { } liveEvent && GetTimeLeft(liveEvent.liveEventId) == null
        ? _globalValues.tutorial.AfterOpeningStarterBattlePassScreen
        : _globalValues.tutorial.AfterOpeningBattlePassScreen;

    public void StartLiveEventIfNecessary(LiveEventId liveEventId)
    {
        if (GetPass(liveEventId) != null && liveEventsProgression.GetLiveEvent(liveEventId) is { started: false } && liveEventsProgression.IsLiveEventActiveNow(liveEventId))
        {
            liveEventsProgression.MarkLiveEventAsSeen(liveEventId);
        }
    }

    public void FinishBattlePassManually(LiveEventId liveEventId, Action? onFinish)
    {
        if (GetPass(liveEventId) != null && liveEventsProgression.GetLiveEvent(liveEventId) is { } liveEvent)
        {
            // One reading of the server time serves both values, so the pass ends and stops being
            // visible at the same moment, without waiting for the server's answer.
            DateTime now = services.Time.GetServerTimeUtcAsDateTime();
            (liveEvent.activeTimeSlot.end, liveEvent.visibleUntil) = (now, now);
        }
        // The content of the answer is ignored, and onFinish runs only once it has arrived.
        services.Server.FinishBattlePass(_ => onFinish?.Invoke());
    }

    private void Save() => services.Save.Save(UserProgressionSaveType.All);
}
