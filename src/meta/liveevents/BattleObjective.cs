namespace KalnMeta;

/// <summary>What a battle asks for beside the victory, and the points for it.</summary>
public class BattleObjective
{
    public BattleObjectiveType ObjectiveType;
    public string? ObjectiveTarget;
    public int Score;
}
