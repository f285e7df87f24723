/*
 * Runs one combined behaviour on a melee target: a strike, a FixedArmor modifier on the target
 * alone, and a BattleFatigue trigger for the enemies within Const.range of it.
 */
namespace KalnBattle;

/// <summary>Lowers the armour of the target and of all enemies around it.</summary>
public sealed class HeraldOfTheApocalypseAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // includeCenter makes the target itself part of this group, and unique counts a unit on
        // several tiles once.
        var around = DSL.Enemies(DSL.Owner, DSL.SurroundingUnits(DSL.Target, Constant(Const.range), unique: true, includeCenter: true));
        Execute(
            Strike(DSL.Target, MinMaxDamage(abilityState))
            + DSL.AddStaticStatModifierEffect(
                DSL.Target, EffectType.HeraldOfTheApocalypse_ArmorReduction, StatType.FixedArmor,
                DSL.Negative(Variable(Var.armorReduction, abilityState)))
            + DSL.TriggerAbility(around, TriggeredAbilityType.BattleFatigue, DSL.Actor, DSL.Caster, DSL.Target),
            entities);
    }
}
