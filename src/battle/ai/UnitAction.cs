namespace KalnBattle.AI;

/// <summary>What a unit could do: use an ability on a target from a position, or just go there.</summary>
/// <param name="position">Where the unit stands when it acts.</param>
/// <param name="target">None for a move.</param>
/// <param name="abilityType">None for a move.</param>
public sealed class UnitAction(UnitPosition position, IEntity? target, ActiveAbilityType abilityType)
{
    public UnitPosition Position { get; } = position;
    public IEntity? Target { get; } = target;
    public ActiveAbilityType AbilityType { get; } = abilityType;

    /// <summary>What the ability would do to the target, where whoever suggests the use keeps it.</summary>
    public DamagePredictionResult DamagePrediction { get; set; }
}
