namespace KalnBattle;

/// <summary>Gives normal attacks more damage and critical hits. Several such effects add up.</summary>
public sealed class WarHowl_ExtraDamage_UnstoppableEffect() : UnstoppableEffect(ActiveAbilityType.WarHowl)
{
    public override bool AlwaysCreateOneEntityPerEffect => true;

    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacks & IsNormalAttack) with { AbilityOrEffect = null };

    protected override EffectBonus? AttackCritChance => Plus(
        Variable(Var.extraCritChance),
        OwnerAttacks & IsNormalAttack & DSL.AmountIsGreaterThanZero(DSL.StatAmount(DSL.Caster, StatType.CriticalChance)));
}
