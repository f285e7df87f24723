/*
 * On an attack against a unit, takes a percentage of the total damage, multiplies it by the
 * effect's level and gives it to the owner as a repair or a heal.
 */
namespace KalnBattle;

/// <summary>Heals the owner by a share of the damage that it and its drones deal. The share grows with the effect's level.</summary>
public sealed class LifeStealEffect() : BaseEffect(TriggeredAbilityType.EnhancementLifeSteal)
{
    /// <summary>
    /// A drone's attack counts only if the drone's parent is the owner, so another unit's drones do
    /// not heal it.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.Attack) & DSL.IsUnit(DSL.Target)
        & (DSL.OwnerIsCaster
            | DSL.AreEqual(DSL.ParentAbility, ActiveAbilityType.RK36SniperDroneSquadAttack) & DSL.AreEqual(DSL.Parent(DSL.Caster), DSL.Owner));

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        var share = DSL.PercentageOf(DSL.TotalDamage, Constant(Const.hpPct));
        // With hpPct 10, 50 total damage and level 2, the share is 5 and the amount 10.
        var amount = DSL.Multiply(share, DSL.EffectLevel(DSL.Entity(effect)));
        var repair = DSL.Repair(
            DSL.Owner, DSL.Owner, amount, TriggeredAbilityType.EnhancementLifeSteal, new() { Scope = HealScope.UnitMember, RemoveEffects = false });
        var heal = DSL.Heal(DSL.Owner, DSL.Owner, amount, new() { Scope = HealScope.UnitMember, RemoveEffects = false });
        // If the share is not above zero, neither the healing nor the Inform runs.
        return DSL.If(
            DSL.AmountIsGreaterThanZero(share), DSL.If(DSL.IsRepairable(DSL.Owner), repair, heal) & DSL.Inform(TagKey.Target_Id, DSL.Target));
    }
}
