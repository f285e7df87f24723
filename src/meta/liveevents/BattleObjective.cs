namespace KalnMeta;

/// <summary>A goal in a battle beside the victory, and the points for it.</summary>
public class BattleObjective : IEquatable<BattleObjective>
{
    public BattleObjectiveType ObjectiveType;
    public string? ObjectiveTarget;
    public int Score;

    /// <summary>Whether the goal is to avoid something.</summary>
    public bool IsNegated() => ObjectiveType is BattleObjectiveType.NotTrait or BattleObjectiveType.NotDamageType or BattleObjectiveType.HasNoRangedAttack
        or BattleObjectiveType.UseNoSummons or BattleObjectiveType.DoNoHealOrRepair or BattleObjectiveType.NotFaction;

    public bool Equals(BattleObjective? other) =>
        other != null && ObjectiveType == other.ObjectiveType && ObjectiveTarget == other.ObjectiveTarget && Score == other.Score;

    public override bool Equals(object? obj) => Equals(obj as BattleObjective);
    public override int GetHashCode() => HashCode.Combine(ObjectiveType, ObjectiveTarget, Score);
}
