/*
 * A normal melee attack by the owner sets off a second attack on the units from GetTargets, and
 * public methods let other code read its targets, damage profile and average damage.
 */
namespace KalnBattle;

/// <summary>The owner's melee attacks also hit all enemies next to both owner and target.</summary>
public class MassiveReapingTalonsAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Intersects two sets: if A and B stand beside the caster, and B and C beside the target, B is
    /// hit.
    /// </summary>
    public ITargetsSelector GetTargets() =>
        DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true) & DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true);

    public new DamageProfileType? GetDamageProfile() => base.GetDamageProfile();
    public IAmountFormula GetAverageDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster & DSL.IsMeleeAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Caster, GetTargets(), GetDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
