/*
 * Strengthens the owner's normal melee attacks through two separate effects, one for damage and
 * one for hits.
 */
namespace KalnBattle;

public sealed class Hurrok_ExtraDamageEffect() : BonusEffect(ActiveAbilityType.Hurrok)
{
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), IsNormalAttack & OwnerAttacksInMelee, by: DSL.Effect) with { AbilityOrEffect = null };
}

public sealed class Hurrok_ExtraHitsEffect() : BonusEffect(ActiveAbilityType.Hurrok)
{
    /// <summary>
    /// Repeats the condition of the damage effect, so change both together.
    /// </summary>
    protected override EffectBonus? AttackHits => EffectBonus.ForAddition(IsNormalAttack & OwnerAttacksInMelee, Constant(Const.extraHit), DSL.Effect, null);
}
