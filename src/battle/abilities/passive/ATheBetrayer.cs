/*
 * Supplies subclasses with the parts of an attack by the owner: its damage, a damage profile that
 * falls back to Eviscerate, a target filter and the grouped attack itself.
 */
namespace KalnBattle;

public abstract class ATheBetrayerAbility : BaseTriggeredAbility
{
    public IAmountFormula GetAttackDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public DamageProfileType GetAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Eviscerate);
    public TargetsSelector GetValidDamageTargets(TargetsSelector selector) => DSL.UnitsWithoutTrait(selector, UnitTrait.Steppable);

    /// <summary>
    /// Attacks the target as given, so filter it with GetValidDamageTargets beforehand.
    /// </summary>
    public AbilityBehaviour GetDamageBehaviour(AbilityState abilityState, TargetsSelector target) => DSL.Group(
        DSL.AttackWithAttackDamage(DSL.Owner, target, GetAttackDamage(abilityState), GetAttackDamageProfile(), GetHits(), AbilityType), DSL.Owner,
        GroupType.Ability_Attack);
}
