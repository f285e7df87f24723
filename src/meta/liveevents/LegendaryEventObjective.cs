namespace KalnMeta;

/// <summary>An objective of one battle of a legendary event, and whether the player has reached it.</summary>
public sealed class LegendaryEventObjective
{
    public bool IsCompleted;

    /// <summary>In the battle that is just over.</summary>
    public bool WasJustCompleted;
    public BattleObjective Objective = null!;
}
