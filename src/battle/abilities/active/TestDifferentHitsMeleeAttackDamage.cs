namespace KalnBattle;

/// <summary>Attacks once, with a hit of 10 and one of 5.</summary>
public sealed class TestDifferentHitsMeleeAttackDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    protected override AbilityBehaviour CreateAttack() => DSL.Attack(Hit(10) + Hit(5));

    private AbilityBehaviour Hit(int damage) =>
        DSL.AttackDamage(DSL.Caster, DSL.Target, DSL.Direct(damage), DSL.Direct(DamageProfileType.Physical), DSL.One, AbilityType);
}
