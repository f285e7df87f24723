/*
 * Answers the questions of the quest progression with invented quests, so that chosen states can
 * be seen at will. A question arrives by its method name at a scenario's Answer, which replies to
 * the experience questions itself and passes the rest to the base class. The base class asks the
 * scenario for its quests anew each time. On a claim it lets the scenario move on first and then
 * pays out through the player's real loot progression. Quests have to be built with GetQuestModel,
 * because it records the rewards that a claim looks up.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A series of made-up quests in place of the player's own ones. Their rewards are really given.</summary>
public abstract class QuestScenario(UserProgression player)
{
    /// <summary>
    /// The player's real quests serve as patterns. There must be at least one, since GetQuestModel
    /// picks among them with a remainder by their count.
    /// </summary>
    private readonly List<IQuestModel> _like = player.questProgression.GetRegularQuestModels();
    /// <summary>
    /// Entries are never removed, so the count also numbers the next id, and a quest that has been
    /// replaced can still be paid out.
    /// </summary>
    private readonly Dictionary<QuestId, List<Reward>> _rewards = [];

    protected Level _questLevel;
    protected ChestId _nextChestId = DrawChest();

    /// <summary>The seconds since the start of the scenario.</summary>
    protected float Seconds => Clock.Now - _began;
    private readonly float _began = Clock.Now;

    /// <summary>Returns the result of an operation of the page's quest progression; null to call the real progression.</summary>
    public virtual object? Answer(string question, object?[] arguments) => question switch
    {
        nameof(IQuestProgression.GetRegularQuestModels) => GetQuestModels(),
        nameof(IQuestProgression.GetQuestLevel) => _questLevel,
        nameof(IQuestProgression.GetChestIdForNextQuestLevelUp) => _nextChestId,
        nameof(IQuestProgression.HasPendingQuestLevelUp) => false,
        nameof(IQuestProgression.ClaimPendingQuestLevelUp) => Answers.None,
        nameof(IQuestProgression.ClaimQuest) => ClaimQuest((QuestId)arguments[0]!),
        _ => null,
    };

    protected abstract List<IQuestModel> GetQuestModels();
    protected abstract void HandleOnQuestClaimed();

    /// <summary>Returns any chest that has a picture.</summary>
    protected static ChestId DrawChest()
    {
        // A chest without entries passes too, as TrueForAll holds for an empty list. At least one
        // chest must remain, since one is picked by index.
        string[] all = [.. MenuPage.Content.Config.loot.chests.Where(it => it.Value.TrueForAll(chest => !string.IsNullOrEmpty(chest.type))).Select(it => it.Key)];
        return new(all[Rng.Range(0, all.Length)]);
    }

    /// <param name="change">Further answers of this quest.</param>
    protected IQuestModel GetQuestModel(QuestStatus status, DateTime? nextAt = null, int rewards = 2, Func<string, object?>? change = null)
    {
        // With three real quests, the fourth invented one becomes story3 and takes the first real
        // one as its pattern, as 3 % 3 is 0.
        var (id, like) = (new QuestId($"story{_rewards.Count}"), _like[_rewards.Count % _like.Count]);
        var given = _rewards[id] = [.. RewardsPage.DrawThings(rewards)];
        // Only a finished quest gets full progress; in the other states, Claimed included, a goal
        // of 10 is shown as 5 of 10.
        var tasks = like.Tasks().ConvertAll(it => new QuestTask(
            status == QuestStatus.FinishedButNotClaimed ? it.MaxProgress() : it.MaxProgress() / 2, it.MaxProgress(), it.DescriptionLocalizationKey(), it.TaskType(), it.TaskParameters(), it.WhereToFindHint));
        // The further answers go first, and only null passes a question on, so a false counts as
        // an answer. Answers.None stands for a missing date because null would mean that there is
        // no answer here. Id is a property, hence the get_ of its getter.
        return Answers.Create((question, _) => change?.Invoke(question) ?? question switch
        {
            "get_" + nameof(IQuestModel.Id) => id,
            nameof(IQuestModel.Status) => status,
            nameof(IQuestModel.Tasks) => tasks,
            nameof(IQuestModel.Rewards) => given.ConvertAll(it => new PossibleReward { Reward = it }),
            nameof(IQuestModel.GetDateForNewQuest) => nextAt ?? Answers.None,
            nameof(IQuestModel.CanReplace) => QuestReplaceability.Never,
            nameof(IQuestModel.HasReplacements) or nameof(IQuestModel.HasPendingQuestLevelUp) or nameof(IQuestModel.IsLaundryList) => false,
            nameof(IQuestModel.WasSeenByQuestScreen) => true,
            nameof(IQuestModel.MarkAsSeenByQuestScreen) => Answers.None,
            _ => null,
        }, () => like);
    }

    protected LootResult Give(IEnumerable<Reward> rewards) => player.LootProgression.ProcessRewardsLocally([.. rewards], LootSource.Base, null, applyBonuses: false);

    private LootResult ClaimQuest(QuestId id)
    {
        // The scenario may replace the claimed quest here, which does no harm because the rewards
        // are found by id. An id that GetQuestModel did not make throws at that lookup, after the
        // scenario has moved on.
        HandleOnQuestClaimed();
        return Give(_rewards[id]);
    }
}

/// <summary>Shows a quest in every state. After some seconds, new ones replace those that were collected.</summary>
public sealed class AllQuestTypesScenario : QuestScenario
{
    public const float SecondsBeforeQuestsRefresh = 3;

    private const int XpNeeded = 15, XpShown = 10, MostXp = 5, SecondsToNext = 10;

    private readonly List<IQuestModel> _quests;
    private int _currentQuestXp = 3;

    public AllQuestTypesScenario(UserProgression player) : base(player)
    {
        _questLevel = new(3);
        var nextAt = TimeManager.ServerTimeUtc().AddSeconds(SecondsToNext);
        _quests =
        [
            .. from status in (QuestStatus[])[QuestStatus.Running, QuestStatus.Claimed, QuestStatus.FinishedButNotClaimed, QuestStatus.BeingReplacedByPlayer, QuestStatus.ClaimedAndWaitingToBeReplaced]
               select GetQuestModel(status, nextAt),
        ];
    }

    public override object? Answer(string question, object?[] arguments) => question switch
    {
        nameof(IQuestProgression.GetQuestXp) => _currentQuestXp,
        nameof(IQuestProgression.GetQuestXpForCurrentLevel) => XpShown,
        nameof(IQuestProgression.GetXpNeededForLevelUp) => XpNeeded,
        _ => base.Answer(question, arguments),
    };

    /// <summary>Collected quests are replaced later, after their time is over.</summary>
    protected override List<IQuestModel> GetQuestModels()
    {
        // The condition fails at once during the first three seconds, so nothing is swapped then.
        // Later a running quest takes the same place in the list, which keeps the order of the
        // others.
        for (var i = 0; Seconds > SecondsBeforeQuestsRefresh && i < _quests.Count; i++)
            if (QuestListWidget.IsBeingReplaced(_quests[i])) _quests[i] = GetQuestModel(QuestStatus.Running);
        return [.. _quests];
    }

    protected override void HandleOnQuestClaimed()
    {
        // From 3, two claims give 4 and 5. The third would give 6, so the experience falls to 0,
        // the level rises from 3 to 4 and another chest is drawn.
        if (++_currentQuestXp > MostXp) (_currentQuestXp, _questLevel, _nextChestId) = (0, new(_questLevel.GetValue() + 1), DrawChest());
    }
}

/// <summary>Shows one quest that is always completed. Every second one fills the chest.</summary>
public sealed class ClaimableQuestScenario : QuestScenario
{
    /// <summary>
    /// Two claims of 20 reach the 40 needed. XpTold is only what the quest reports as its reward;
    /// it is not added.
    /// </summary>
    private const int XpNeeded = 40, XpOfClaim = 20, XpTold = 30, Goal = 14, Rewards = 3;

    private int _currentXp;
    private IQuestModel _questModel;

    public ClaimableQuestScenario(UserProgression player) : base(player)
    {
        _questLevel = new(1);
        _questModel = NewQuestModel();
    }

    /// <summary>
    /// Nothing caps the experience: a third claim before the chest is opened gives 60, which still
    /// counts as full.
    /// </summary>
    private bool IsFull => _currentXp >= XpNeeded;

    public override object? Answer(string question, object?[] arguments) => question switch
    {
        nameof(IQuestProgression.GetQuestXp) or nameof(IQuestProgression.GetQuestXpForCurrentLevel) => _currentXp,
        nameof(IQuestProgression.GetXpNeededForLevelUp) => XpNeeded,
        nameof(IQuestProgression.HasPendingQuestLevelUp) => IsFull,
        nameof(IQuestProgression.ClaimPendingQuestLevelUp) when IsFull => OpenChest(),
        _ => base.Answer(question, arguments),
    };

    protected override List<IQuestModel> GetQuestModels() => [_questModel];

    protected override void HandleOnQuestClaimed()
    {
        _currentXp += XpOfClaim;
        _questModel = NewQuestModel();
    }

    /// <summary>
    /// Sets the experience to 0, whatever it had beyond 40, and then gives three things that are
    /// drawn independently of the chest's id.
    /// </summary>
    private LootResult OpenChest()
    {
        (_currentXp, _nextChestId) = (0, DrawChest());
        return Give(RewardsPage.DrawThings(Rewards));
    }

    /// <summary>
    /// IsFull is read when the quest is asked, not when it is built, so a quest made before a claim
    /// also reports the state after it.
    /// </summary>
    private IQuestModel NewQuestModel() => GetQuestModel(QuestStatus.FinishedButNotClaimed, rewards: Rewards, change: question => question switch
    {
        nameof(IQuestModel.GetXpRewardAmount) => XpTold,
        nameof(IQuestModel.HasPendingQuestLevelUp) => IsFull,
        nameof(IQuestModel.Tasks) => new List<QuestTask> { new(Goal, Goal, "OpenChests_description", QuestTaskType.OpenChests, null, null) },
        _ => null,
    });
}

/// <summary>Shows the first quest of a new player. Three others follow some seconds after it was collected.</summary>
public sealed class IntroQuestScenario : QuestScenario
{
    private const int XpNeeded = 15, XpShown = 10, Next = 3;
    private const float SecondsToNext = 7;

    private readonly List<IQuestModel> _introQuest, _waiting, _next;
    private float? _claimedAt;

    public IntroQuestScenario(UserProgression player) : base(player)
    {
        _questLevel = new(2);
        _introQuest = [GetQuestModel(QuestStatus.FinishedButNotClaimed)];
        _waiting = [GetQuestModel(QuestStatus.ClaimedAndWaitingToBeReplaced, TimeManager.ServerTimeUtc().Date.AddHours(1))];
        _next = [.. Enumerable.Range(0, Next).Select(_ => GetQuestModel(QuestStatus.Running))];
    }

    public override object? Answer(string question, object?[] arguments) => question switch
    {
        nameof(IQuestProgression.GetQuestXp) => 0,
        nameof(IQuestProgression.GetQuestXpForCurrentLevel) => XpShown,
        nameof(IQuestProgression.GetXpNeededForLevelUp) => XpNeeded,
        _ => base.Answer(question, arguments),
    };

    /// <summary>
    /// After a claim at second 5, the waiting quest is shown up to and including second 12, and the
    /// three running ones from then on.
    /// </summary>
    protected override List<IQuestModel> GetQuestModels() => [.. _claimedAt is not { } claimed ? _introQuest : Seconds - claimed <= SecondsToNext ? _waiting : _next];

    /// <summary>
    /// Keeps the time of the first claim, so that a later one cannot start the wait again.
    /// </summary>
    protected override void HandleOnQuestClaimed() => _claimedAt ??= Seconds;
}
