/*
 * Two percentage changes tied to one trait: the owner deals more damage to targets with the trait
 * Summon, and takes less from normal attacks.
 */
namespace KalnBattle;

public sealed class MartialShurrin_DmgBonusEffect() : BonusEffect(UnitTrait.MartialShurrin)
{
    protected override EffectBonus? AttackDamage =>
        PercentMore(Constant(Const.extraDmgPct), OwnerAttacks & TargetHas(UnitTrait.Summon)) with { AbilityOrEffect = EffectType };
}

public sealed class MartialShurrin_DmgReductionEffect() : BonusEffect(UnitTrait.MartialShurrin)
{
    /// <summary>
    /// Other attacks on the owner get no reduction here.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        PercentLess(Constant(Const.dmgReductionPct), OwnerIsAttacked & IsNormalAttack) with { AbilityOrEffect = EffectType };
}
