using KalnCore;

namespace KalnMeta;

public class QuestDto
{
    public QuestName name;
    public QuestId id;
    public string? debugId;
    public Timestamp<Milliseconds, Server>? claimedAt;
    public Timestamp<Milliseconds, Server>? validUntil;
    public QuestId? predecessorId;
    public int xp;
    public string? icon;
    /// <summary>Another quest comes as soon as this one is claimed.</summary>
    public bool replaceOnClaim;
    public bool nonReplaceable;
    public int? sortPriority;
    public List<QuestTaskData> tasks = [];
    public List<string>? rewards;
    public ChestId? chestId;
    public LiveEventId? liveEventId;
    public bool locked;
}

public class QuestTaskDto
{
    public QuestTaskType type;
    /// <summary>Never above the target.</summary>
    public int amount;
    public int target;
    public string? localizationKey;
    public TaskParametersDto? taskParameters;
    public WhereToFindHintDto? whereToFindHint;
}

public class WhereToFindHintDto
{
    public string? heroId;
}

/// <summary>A quest that may follow one that was claimed.</summary>
public class AllowedSuccessorQuestDto
{
    public QuestName questName;
    public Timestamp<Milliseconds, Server>? validUntil;
}

public class DailyLoginBonusDto
{
    /// <summary>In the order in which they are claimed.</summary>
    public List<DailyLoginBonusRewardDto>? rewards;
    public int amountClaimed;
    public Timestamp<Milliseconds, Server>? claimedAt;
    public Timestamp<Milliseconds, Server> renewAt;
    public string? icon;
}

public record DailyLoginBonusRewardDto
{
    public string? reward;
    public int xp;
}

public class QuestStateDto
{
    public List<QuestData>? quests;
    public List<AllowedSuccessorQuestDto>? allowedSuccessorQuestNames;

    public override string ToString() =>
        $"(quests: {quests?.Count.ToString() ?? "null"}, allowedSuccessorQuestNames: {allowedSuccessorQuestNames?.Count.ToString() ?? "null"})";
}

public class QuestProgressionPlayerStateDto : QuestStateDto
{
    public int xp;
    public int level = 1;
    public Timestamp<Milliseconds, Server>? lastReplacedAt;
    public List<Timestamp<Milliseconds, Server>> nextQuestsSpawnAt = [];
    public DailyLoginBonusData? dailyLoginBonus;
}
