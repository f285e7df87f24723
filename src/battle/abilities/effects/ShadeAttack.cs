namespace KalnBattle;

/// <summary>A shade strikes first with the strength of the unit that cast it.</summary>
public sealed class ShadeAttack_InitialStatEffect() : FirstAttackStatEffect(StatType.Attack, StatType.CriticalChance, StatType.CriticalDamage)
{
    protected override int GetModification(IEntity owner, StatType stat) => owner.GetParentUnit(State)?.GetStat(stat, StatPart.Current) ?? 0;
}

/// <summary>Its own counts for nothing then.</summary>
public sealed class ShadeAttack_ResetInitialDmgEffect() : FirstAttackStatEffect(StatType.Attack)
{
    protected override int GetModification(IEntity owner, StatType stat) => -owner.GetStat(stat, StatPart.Initial);
}
