/*
 * Provides quests, daily login bonuses and achievements whose state a test sets by hand. The
 * models hold plain fields and work out a few answers from them, such as a quest's status from its
 * tasks. The quest progression passes calls on to optional delegates and falls back to empty or
 * zero answers where none is set. Claiming a bonus changes no state, so a test has to change the
 * related answers itself.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

public class TestQuestModel : TestDouble<IQuestModel>
{
    /// <summary>
    /// Feeds both Name and the localization key, so the two stay in step.
    /// </summary>
    public QuestName _QuestName;
    public string? _VisualId;
    /// <summary>
    /// With no tasks there is nothing left to complete, so a new model counts as finished but not
    /// claimed. Add one incomplete task to get a running quest, or set _QuestStatus, which
    /// overrides the tasks.
    /// </summary>
    public List<QuestTask> _Tasks = [];
    public List<PossibleReward> _Rewards = [];
    public QuestStatus? _QuestStatus;
    public Func<QuestId, List<IQuestModel>?>? _GetReplacementsIfPossible;
    public Func<QuestId, DateTime>? _GetDateForNewQuest;
    public Func<QuestReplaceability> _CanReplace = () => QuestReplaceability.Possible;
    public Func<int> _GetXpRewardAmount = () => 5;
    public Func<bool> _IsLaundryList = () => false;
    public DateTime? _GetValidUntil;
    public bool _WasSeenByQuestScreen;

    /// <summary>
    /// Passed to the delegates for replacements and dates, so set it before a call if a delegate
    /// depends on the id.
    /// </summary>
    public QuestId Id { get; set; }

    public QuestName Name() => _QuestName;
    public string GetLocalizationKey() => $"Quests/{_QuestName.GetStringValue()}_name";

    /// <summary>Returns the set status, or else the one that follows from the tasks.</summary>
    public QuestStatus Status() => _QuestStatus ?? (_Tasks.Exists(it => !it.IsCompleted()) ? QuestStatus.Running : QuestStatus.FinishedButNotClaimed);
    /// <summary>
    /// Tests for null, not for content: an empty list still counts as having replacements, while a
    /// missing delegate or a null list doesn't.
    /// </summary>
    public bool HasReplacements() => _GetReplacementsIfPossible?.Invoke(Id) != null;
    public DateTime? GetDateForNewQuest() => _GetDateForNewQuest?.Invoke(Id);
    public ChestId? GetLaundryListChestId() => new ChestId("");
    public int GetPositionOfQuestInQuestChain() => 1;
    public int GetTotalQuestChainLength() => 1;
    public bool IsStillValid() => true;
    /// <summary>
    /// Records the call for a test to check. Nothing in the class sets the flag back.
    /// </summary>
    public void MarkAsSeenByQuestScreen() => _WasSeenByQuestScreen = true;
}

[Refuses("DoInitialFetchOfState FetchQuests GetQuestModelsByQuestGroup GetQuestModelsByQuestGroups GetLiveEventQuestModels GetLocalizationKey GetQuestByName AddQuest CanReplaceQuest "
    + "ReplaceQuest HasReplacementsForQuest WasNewQuestSeenByQuestScreen CheatReplaceQuest CheatAddQuest CheatAddCustomQuest CheatRemoveQuest CheatListQuestNames CheatClearQuests "
    + "CheatSetQuestTaskProgress")]
public class TestQuestProgression : TestDouble<IQuestProgression>
{
    /// <summary>
    /// Many delegates here are null at first, and the methods that use them then fall back to a
    /// neutral value. GetRegularQuestModels, for one, gives a new empty list.
    /// </summary>
    public Func<List<IQuestModel>>? _GetQuestModels;
    public Func<QuestId, IQuestModel>? _GetQuestModel;
    public Func<QuestId, QuestStatus>? _GetQuestStatus;
    public Func<QuestId, LootResult?>? _ClaimQuest;
    public Func<QuestId, List<PossibleReward>>? _GetQuestRewards;
    public Func<QuestId, string>? _GetQuestIconId;
    public Func<QuestId, DateTime>? _GetDateForNewQuest;
    public Func<Level>? _GetQuestLevel;
    public Func<int>? _GetQuestXpForCurrentLevel, _GetXpNeededForLevelUp, _GetNumberOfFinishedQuests, _GetNumberOfNewQuests, _GetQuestXp;
    public Func<ChestId>? _GetChestIdForNextQuestLevelUp;
    public Func<IChestTiers>? _GetChestTiers;
    public Func<bool> _HasPendingQuestLevelUp = () => false;
    public Func<bool>? _IsQuestFeatureUnlocked;
    public Func<LootResult?>? _ClaimPendingQuestLevelUp;
    public Func<IDailyLoginBonusModel?> _GetDailyLoginBonusModel = () => null;
    public Func<Timestamp<Milliseconds, Server>?> _GetDateForNextDailyLoginBonusDay = () => null;

    public bool DidCheckForDailyLoginBonusInThisSession { get; set; }

    public StateOfInitialLoading GetStateOfInitialLoading() => new(true, LoadingState.IsDone);
    public XpLevelWithChestDto? GetQuestLevel(int index) => null;
    public List<IQuestModel> GetRegularQuestModels() => _GetQuestModels?.Invoke() ?? [];
    public int GetNumberOfFinishedRegularQuests() => _GetNumberOfFinishedQuests?.Invoke() ?? 0;
    public int GetNumberOfNewRegularQuestsForGreenDot() => _GetNumberOfNewQuests?.Invoke() ?? 0;
    /// <summary>
    /// Subtracts the current XP from the needed XP, so 40 and 15 give 25. If either delegate is
    /// missing the result is null, and it turns negative when the current XP is higher.
    /// </summary>
    public int? GetXpMissingForLevelUp() => _GetXpNeededForLevelUp?.Invoke() - _GetQuestXpForCurrentLevel?.Invoke();
    public QuestName GetQuestName() => new("Quest Name");
    public string? GetQuestGroup(QuestId _) => null;
    /// <summary>
    /// Only the overload that takes a quest id has an answer. Code under test that looks up a group
    /// by name ends in this exception.
    /// </summary>
    public string? GetQuestGroup(QuestName _) => throw new NotImplementedException();
    public ChestId? GetLaundryListReward() => new ChestId(null);

    /// <summary>
    /// Gives 1 XP and empty loot on each call. CanDailyLoginBonusBeClaimedToday stays true
    /// afterwards, so a bonus can be claimed repeatedly.
    /// </summary>
    public LootResult ClaimDailyLoginBonus(out int questXp)
    {
        questXp = 1;
        return LootResult.Empty();
    }

    /// <summary>
    /// Midnight at the start of tomorrow in local time, so the time left depends on when the test
    /// runs.
    /// </summary>
    public DateTime? GetDateForNextDailyLoginBonusWeek() => DateTime.Today.AddDays(1);
    public int? GetIndexOfClaimableDailyLoginBonus() => 0;
    public string GetDailyLoginBonusIconId() => "";
    public bool CanDailyLoginBonusBeClaimedToday() => true;
    public int GetPositionOfQuestInQuestChain() => 1;
    public int GetTotalQuestChainLength() => 1;
}

public class TestQuestQuickLinksWidgetUtil : TestDouble<IQuestQuickLinksWidgetUtil>;

public class TestAchievementMilestoneModel : TestDouble<IAchievementMilestoneModel>
{
    public int _GetNeededProgress, _GetCurrentProgress = 10, _GetMilestoneIndex;
    public AchievementTaskId _Id;
    public bool _IsRewardClaimable, _IsClaimed;
    public PossibleReward? _GetReward;

    public AchievementTaskId TaskId => _Id;
}

public class TestAchievementModel : TestDouble<IAchievementModel>
{
    public AchievementId _Id;
    public int _GetAmountOfAllMilestones = 3, _GetCurrentMilestoneIndex, _GetAmountOfClaimedMilestones;
    /// <summary>
    /// Each achievement creates its own milestone, so changing one doesn't affect another. The
    /// needed progress of 40 lies above the milestone's default progress of 10, which leaves it
    /// incomplete.
    /// </summary>
    public TestAchievementMilestoneModel _GetCurrentMilestone = New<TestAchievementMilestoneModel>(it => it._GetNeededProgress = 40);
    /// <summary>
    /// Independent of _GetCurrentMilestone and of the count of 3 above. A test that walks through
    /// the milestones has to fill this list and match the other fields to it.
    /// </summary>
    public List<IAchievementMilestoneModel> _GetMilestones = [];

    /// <summary>
    /// The field keeps the double's own type so that tests can set its values, while callers get
    /// the interface through Object.
    /// </summary>
    public IAchievementMilestoneModel GetCurrentMilestone() => _GetCurrentMilestone.Object;
    /// <summary>
    /// Fills the amount from the current progress, not from the needed one, and reads it anew on
    /// each call.
    /// </summary>
    public Dictionary<string, AchievementTaskTarget> GetDescriptionLocalizationParameters() => new() { ["amount"] = new() { Amount = GetCurrentMilestone().GetCurrentProgress() } };
}

[Refuses("GetCurrentProgress GetAmountOfClaimedMilestones GetAmountOfAllMilestones GetCurrentMilestoneIndex GetCurrentMilestone GetMilestones GetNeededProgress GetReward "
    + "HasClaimedReward ClaimReward GetDescriptionLocalizationParameters")]
public class TestAchievementProgression : TestDouble<IAchievementProgression>
{
    public List<IAchievementModel> _GetAllAchievements = [];
}

public class TestWelcomeBackProgression : TestDouble<IWelcomeBackProgression>;
