/*
 * Waits until the owner has arrived at its final tile with a damageable enemy beside it, then
 * attacks one such enemy and, if it survives, reduces its fixed armour.
 */
namespace KalnBattle;

/// <summary>After its move, the owner strikes an adjacent enemy and lowers its armour.</summary>
public sealed class ChampionOfTheFeastAbility : BaseTriggeredAbility
{
    private TargetsSelector PossibleTargets => DSL.Damageable(DSL.AdjacentEnemies(DSL.Caster, unique: true));

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(PossibleTargets);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Immune enemies are picked only when there are no others. The pick is random and
        // therefore cached: the attack, the check for survival and the armour effect must all
        // concern the same unit.
        var target = DSL.Cache(
            DSL.PickRandomly(DSL.UnitsWithoutTrait(PossibleTargets, UnitTrait.Immune), 1, includeTaunt: true)
                .Otherwise(DSL.PickRandomly(PossibleTargets, 1, includeTaunt: true)),
            matchAbilityEntities: false);
        return DSL.AttackWithAttackDamage(
                DSL.Owner, target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Power), GetHits(), AbilityType)
            + DSL.If(
                DSL.IsAlive(target),
                DSL.AddStaticStatModifierEffect(
                    target, EffectType.ChampionOfTheFeast_ReduceArmor, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction, abilityState))));
    }
}
