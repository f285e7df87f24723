/*
 * Strikes the target and up to two randomly picked units behind it, with the same damage formula
 * and profile, in one atomic group. The execution reads the public getters for damage, candidates
 * and limit, so a change to one of them changes the attack too.
 */
namespace KalnBattle;

/// <summary>Also hits two units behind the target.</summary>
public sealed class PlasmaCannonAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;
    public IAmountFormula GetDamageFormula(AbilityState abilityState) => MinMaxDamage(abilityState);
    public int GetAttackHits() => GetHits();
    /// <summary>
    /// Behind is measured from the caster's tiles through the target. No filter for enemies is
    /// applied here.
    /// </summary>
    public TargetsSelector GetValidSecondaryTargetsSelector() => DSL.UnitsDirectlyBehind(DSL.CasterTiles, DSL.Target);
    public int GetMaxSecondaryTargets() => 2;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var profile = GetDamageProfileOrDefault(DamageProfileType.Plasma);
        var behind = DSL.PickRandomly(GetValidSecondaryTargetsSelector(), GetMaxSecondaryTargets(), includeTaunt: true);
        ExecuteAtomic(
            Strike(DSL.Target, GetDamageFormula(abilityState), profile: profile) & Strike(behind, GetDamageFormula(abilityState), profile: profile),
            entities, GroupType.Ability_AtomicGroup);
    }
}
