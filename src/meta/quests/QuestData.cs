using KalnCore;

namespace KalnMeta;

/// <summary>A quest with what only the client knows about it.</summary>
public class QuestData : QuestDto
{
    public bool wasReplacedByPlayer;
    public bool wasSeenByGreenDot;
    public bool wasSeenByQuestScreen;
    public Timestamp<Milliseconds, Server>? replacementTime;
}

/// <inheritdoc cref="QuestData"/>
public class QuestTaskData : QuestTaskDto
{
    /// <summary>Progress that the server has not been told.</summary>
    public int backendUnclaimedAmount;
}

public class DailyLoginBonusData : DailyLoginBonusDto;
