using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A small story that the quests of a made-up player live through, whatever the real ones do. What is won is really given.</summary>
public abstract class QuestScenario(UserProgression player)
{
    private const int RewardsOfClaim = 2;

    private readonly List<IQuestModel> _like = player.questProgression.GetRegularQuestModels();
    private int _made;

    protected Level _questLevel;
    protected ChestId? _nextChestId = player.questProgression.GetChestIdForNextQuestLevelUp();

    /// <summary>Since the story began.</summary>
    protected float Seconds => Clock.Now - _began;
    private readonly float _began = Clock.Now;

    /// <summary>What the page asks the progression. None leaves it to the real one.</summary>
    public virtual object? Answer(string question) => question switch
    {
        nameof(IQuestProgression.GetRegularQuestModels) => GetQuestModels(),
        nameof(IQuestProgression.GetQuestLevel) => _questLevel,
        nameof(IQuestProgression.GetChestIdForNextQuestLevelUp) => _nextChestId,
        nameof(IQuestProgression.HasPendingQuestLevelUp) => false,
        nameof(IQuestProgression.ClaimPendingQuestLevelUp) => Answers.None,
        nameof(IQuestProgression.ClaimQuest) => ClaimQuest(),
        _ => null,
    };

    protected abstract List<IQuestModel> GetQuestModels();
    protected abstract LootResult ClaimQuest();

    /// <param name="change">Answers of this quest alone.</param>
    protected IQuestModel GetQuestModel(QuestStatus status, DateTime? nextAt = null, Func<string, object?>? change = null)
    {
        var (id, like) = (new QuestId($"story{_made}"), _like[_made++ % _like.Count]);
        return Answers.Create((question, _) => change?.Invoke(question) ?? question switch
        {
            "get_" + nameof(IQuestModel.Id) => id,
            nameof(IQuestModel.Status) => status,
            nameof(IQuestModel.GetDateForNewQuest) => nextAt ?? Answers.None,
            nameof(IQuestModel.CanReplace) => QuestReplaceability.Never,
            nameof(IQuestModel.HasReplacements) or nameof(IQuestModel.HasPendingQuestLevelUp) or nameof(IQuestModel.IsLaundryList) => false,
            nameof(IQuestModel.WasSeenByQuestScreen) => true,
            nameof(IQuestModel.MarkAsSeenByQuestScreen) => Answers.None,
            _ => null,
        }, () => like);
    }

    protected LootResult Give(int rewards = RewardsOfClaim) => player.LootProgression.ProcessRewardsLocally([.. RewardsPage.DrawThings(rewards)], LootSource.Base, null, applyBonuses: false);
}

/// <summary>A quest in every state. After some seconds others stand in the places that wait for them.</summary>
public sealed class AllQuestTypesScenario : QuestScenario
{
    public const float SecondsBeforeQuestsRefresh = 3;

    private const int XpNeeded = 15, XpShown = 10, MostXp = 5, SecondsToNext = 10;

    private readonly List<IQuestModel> _questsWhileReplacing, _questsAfterReplacing;
    private int _currentQuestXp = 3;

    public AllQuestTypesScenario(UserProgression player) : base(player)
    {
        _questLevel = new(3);
        var nextAt = TimeManager.ServerTimeUtc().AddSeconds(SecondsToNext);
        _questsWhileReplacing =
        [
            .. from status in (QuestStatus[])[QuestStatus.Running, QuestStatus.Claimed, QuestStatus.FinishedButNotClaimed, QuestStatus.BeingReplacedByPlayer, QuestStatus.ClaimedAndWaitingToBeReplaced]
               select GetQuestModel(status, nextAt),
        ];
        _questsAfterReplacing = _questsWhileReplacing.ConvertAll(it => QuestListWidget.IsBeingReplaced(it) ? GetQuestModel(QuestStatus.Running) : it);
    }

    public override object? Answer(string question) => question switch
    {
        nameof(IQuestProgression.GetQuestXp) => _currentQuestXp,
        nameof(IQuestProgression.GetQuestXpForCurrentLevel) => XpShown,
        nameof(IQuestProgression.GetXpNeededForLevelUp) => XpNeeded,
        _ => base.Answer(question),
    };

    protected override List<IQuestModel> GetQuestModels() => [.. Seconds > SecondsBeforeQuestsRefresh ? _questsAfterReplacing : _questsWhileReplacing];

    protected override LootResult ClaimQuest()
    {
        if (++_currentQuestXp > MostXp) (_currentQuestXp, _questLevel) = (0, new(_questLevel.GetValue() + 1));
        return Give();
    }
}

/// <summary>One quest that is always done. Every second one fills the chest.</summary>
public sealed class ClaimableQuestScenario : QuestScenario
{
    private const int XpNeeded = 40, XpOfClaim = 20, XpTold = 30, Goal = 14, RewardsOfChest = 3;

    private int _currentXp;
    private IQuestModel _questModel;

    public ClaimableQuestScenario(UserProgression player) : base(player)
    {
        _questLevel = new(1);
        _questModel = NewQuestModel();
    }

    private bool IsFull => _currentXp >= XpNeeded;

    public override object? Answer(string question) => question switch
    {
        nameof(IQuestProgression.GetQuestXp) or nameof(IQuestProgression.GetQuestXpForCurrentLevel) => _currentXp,
        nameof(IQuestProgression.GetXpNeededForLevelUp) => XpNeeded,
        nameof(IQuestProgression.HasPendingQuestLevelUp) => IsFull,
        nameof(IQuestProgression.ClaimPendingQuestLevelUp) when IsFull => OpenChest(),
        _ => base.Answer(question),
    };

    protected override List<IQuestModel> GetQuestModels() => [_questModel];

    protected override LootResult ClaimQuest()
    {
        _currentXp += XpOfClaim;
        _questModel = NewQuestModel();
        return Give();
    }

    private LootResult OpenChest()
    {
        _currentXp = 0;
        return Give(RewardsOfChest);
    }

    private IQuestModel NewQuestModel() => GetQuestModel(QuestStatus.FinishedButNotClaimed, change: question => question switch
    {
        nameof(IQuestModel.GetXpRewardAmount) => XpTold,
        nameof(IQuestModel.HasPendingQuestLevelUp) => IsFull,
        nameof(IQuestModel.Tasks) => new List<QuestTask> { new(Goal, Goal, "", QuestTaskType.OpenChests, null, null) },
        _ => null,
    });
}

/// <summary>The first quest of somebody new. Three others come some seconds after it was collected.</summary>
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

    public override object? Answer(string question) => question switch
    {
        nameof(IQuestProgression.GetQuestXp) => 0,
        nameof(IQuestProgression.GetQuestXpForCurrentLevel) => XpShown,
        nameof(IQuestProgression.GetXpNeededForLevelUp) => XpNeeded,
        _ => base.Answer(question),
    };

    protected override List<IQuestModel> GetQuestModels() => [.. _claimedAt is not { } claimed ? _introQuest : Seconds - claimed <= SecondsToNext ? _waiting : _next];

    protected override LootResult ClaimQuest()
    {
        _claimedAt ??= Seconds;
        return Give();
    }
}
