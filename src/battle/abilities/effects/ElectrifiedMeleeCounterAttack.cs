/*
 * Supplies the damage, target and condition for a melee counter-attack, and leaves the rest to its
 * base.
 */
namespace KalnBattle;

/// <summary>Strikes back with magical damage at enemies that attack the owner in melee.</summary>
public sealed class ElectrifiedMeleeCounterAttackEffect() : Kaln_MeleeCounterAttackEffect(TriggeredAbilityType.Electrified)
{
    /// <summary>
    /// Uses ability damage with an explicit magical type instead of the owner's attack damage. The
    /// target is the caster of the ability that triggered it.
    /// </summary>
    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        DSL.AttackWithAbilityDamage(DSL.Owner, GetCounterAttackTargets(), GetDamage(effect), EffectType, DamageType.Magical);

    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override AbilityTrigger GetCustomTargetTrigger() => DSL.Yes;
}
