/*
 * Tests cover with one shared condition twice: on the owner for ActiveWhen, and on the attack's
 * target, who is then the owner, for the bonus.
 */
namespace KalnBattle;

/// <summary>The owner takes less damage from ranged attacks while it is in cover.</summary>
public sealed class CamoCloak_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.CamoCloak)
{
    protected override AbilityTrigger ActiveWhen => HasValidEffectTrigger(DSL.Owner);
    protected override TargetsSelector Targets => DSL.Caster;

    /// <summary>
    /// The reduction is a negative addition on the attacker's side: 3 becomes -3.
    /// </summary>
    protected override EffectBonus? AttackDamage =>
        Plus(DSL.Negative(Variable(Var.dmgReduction)), OwnerIsAttacked & HasValidEffectTrigger(DSL.Target) & DSL.IsRangedAttack());

    private AbilityTrigger HasValidEffectTrigger(TargetsSelector target) =>
        DSL.HasEffect(target, EffectType.LightCover) | DSL.IsEffectTarget(target, EffectType.BigTarget_AdjacentEffect);
}
