namespace KalnBattle.AI;

/// <summary>A possible action of a unit: the use of an ability on a target from a position, or just a move to the position.</summary>
/// <param name="position">The position of the unit when it acts.</param>
/// <param name="target">The target of the ability; null for a move.</param>
/// <param name="abilityType">The ability that is used; None for a move.</param>
public sealed class UnitAction(UnitPosition position, IEntity? target, ActiveAbilityType abilityType)
{
    public UnitPosition Position { get; } = position;
    public IEntity? Target { get; } = target;
    public ActiveAbilityType AbilityType { get; } = abilityType;

    /// <summary>The predicted damage to the target. Only some playbooks set it.</summary>
    public DamagePredictionResult DamagePrediction { get; set; }
}
