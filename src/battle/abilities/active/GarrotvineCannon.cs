/*
 * Fires one strike at the target and a second, with its own damage range and hit count, at the
 * units beside it. Both use the same configured profile and run in one atomic group.
 */
namespace KalnBattle;

/// <summary>Also hits all units next to the target.</summary>
public sealed class GarrotvineCannonAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAttackDamageOptions, TargetingRule.TargetIsNotAdjacent), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Hides the inherited method and insists on a configured profile: without one, reading Value
    /// throws.
    /// </summary>
    public new DamageProfileType GetDamageProfile() => Config.GetDamageProfile()!.Value;
    public int GetHitsMain() => GetHits();
    public int GetHitsAdjacent() => GetHits2();
    /// <summary>
    /// Friends beside the target are hit as well. The caster isn't among them, because targeting
    /// demands a target that isn't adjacent.
    /// </summary>
    public TargetsSelector GetAdjacentDamageTargets() => DSL.AdjacentUnits(DSL.Target, unique: true);
    /// <summary>
    /// The averages here and below stand beside the ranges that ExecuteBehaviour strikes with.
    /// </summary>
    public IAmountFormula GetDamageAmountMain(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula GetDamageAmountAdjacent(AbilityState abilityState) => MinMaxDamage2Average(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var profile = GetDamageProfile();
        ExecuteAtomic(
            DSL.InformWeapon(profile, isMelee: false)
            & Strike(DSL.Target, MinMaxDamage(abilityState), profile: profile)
            & Strike(GetAdjacentDamageTargets(), MinMaxDamage2(abilityState), DSL.Direct(GetHitsAdjacent()), profile),
            entities, GroupType.GarrotvineCannon_AtomicGroup);
    }
}
