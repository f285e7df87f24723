/*
 * Swaps damage and hit count for configured values while the triggering ability is OptimizedGait,
 * and otherwise falls back to the base formulas.
 */
namespace KalnBattle;

/// <summary>Uses the configured damage when it joins the attack of another unit.</summary>
public sealed class OptimizedGait_NormalAttackAbility : Brem_NormalAttackAbility
{
    private AbilityTrigger JoinsAttack => DSL.TriggeringAbilityIs(TriggeredAbilityType.OptimizedGait);

    protected override bool UseDamageSpread() => false;

    /// <summary>
    /// The condition is part of the formula, so one ability object serves both cases.
    /// </summary>
    public override IAmountFormula AttackAmount(AbilityState abilityState) =>
        DSL.ConditionalAmount(JoinsAttack, MinMaxDamage(abilityState), base.AttackAmount(abilityState));

    protected override IAmountFormula AttackHits(AbilityState abilityState, WeaponProfile attackWeapon) =>
        DSL.ConditionalAmount(JoinsAttack, DSL.Direct(GetHits()), base.AttackHits(abilityState, attackWeapon));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        if (FindAttackWeapon(entities) is not { } weapon) return;
        // With onlyActive false, an effect that is present but inactive also selects the special
        // attack.
        ExecuteWithWeapon(abilityState, entities, weapon, useSpecial: entities.Caster.HasEffect(State, EffectType.CordClaw_AdditionHits, onlyActive: false));
    }
}
