namespace KalnMeta;

/// <summary>An objective of one battle of a legendary event, and whether the player has reached it.</summary>
public sealed class LegendaryEventObjective
{
    public bool IsCompleted;

    /// <summary>Whether it was reached in the battle that has just ended.</summary>
    public bool WasJustCompleted;
    public BattleObjective Objective = null!;
}
