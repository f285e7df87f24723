/*
 * Builds a melee counterattack whose targets are chosen around the owner rather than taken from
 * the attacker.
 */
namespace KalnBattle;

/// <summary>Strikes back at all adjacent enemies, if the attacker is adjacent.</summary>
public sealed class BirdClawMeleeCounterAttackEffect() : Kaln_MeleeCounterAttackEffect(TriggeredAbilityType.BirdClaw)
{
    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) => AttackDamage(effect);
    protected override IAmountFormula GetDamage(IEntity effect) => GetSimpleDamage(effect);
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Enemies(DSL.Owner, DSL.AdjacentUnits(DSL.Owner, unique: true));
    /// <summary>
    /// A distant attacker provokes no response, even if other enemies stand next to the owner.
    /// </summary>
    protected override AbilityTrigger GetCustomTargetTrigger() => DSL.IsAdjacent(DSL.Caster, DSL.Owner);
}
