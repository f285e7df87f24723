namespace KalnBattle;

/// <summary>Gives a shade the stats of the unit that spawned it for its first attack.</summary>
public sealed class ShadeAttack_InitialStatEffect() : FirstAttackStatEffect(StatType.Attack, StatType.CriticalChance, StatType.CriticalDamage)
{
    protected override int GetModification(IEntity owner, StatType stat) => owner.GetParentUnit(State)?.GetStat(stat, StatPart.Current) ?? 0;
}

/// <summary>Removes the shade's own attack damage until its first attack is over.</summary>
public sealed class ShadeAttack_ResetInitialDmgEffect() : FirstAttackStatEffect(StatType.Attack)
{
    protected override int GetModification(IEntity owner, StatType stat) => -owner.GetStat(stat, StatPart.Initial);
}
