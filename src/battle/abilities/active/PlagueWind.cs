/*
 * Spreads outwards from the target in three rings, each computed from the one before. ExecuteRings
 * caches the rings and strikes them in one atomic group, with a subgroup for each ring. Variants
 * pass in their group types and call ExecuteRings with the damages they want.
 */
namespace KalnBattle;

/// <summary>Hits the target, the enemies around it, and the enemies around those. Each of these rings takes another damage.</summary>
public abstract class PlagueWind(GroupType group, GroupType first, GroupType second, GroupType third)
    : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector GetTarget() => DSL.Target;
    /// <summary>
    /// Enemies are judged from the caster's side, although the neighbours are those of the target.
    /// </summary>
    public TargetsSelector GetTargets2(ITargetsSelector target) => DSL.AdjacentEnemies(DSL.Caster, target, unique: true);

    /// <summary>
    /// The neighbours of the second ring include the target and often each other. If B and C both
    /// touch target A and each other, and D touches only B, the subtractions leave just D.
    /// </summary>
    public TargetsSelector GetTargets3(ITargetsSelector target, ITargetsSelector secondaryTargets) =>
        DSL.Unique(DSL.AdjacentEnemies(DSL.Caster, secondaryTargets, unique: true)) - target - secondaryTargets;

    // The average damages: for predictions, and for variants that draw no random damage
    public virtual IAmountFormula GetDamage1(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public virtual IAmountFormula GetDamage2(AbilityState abilityState) => MinMaxDamage2Average(abilityState);
    public virtual IAmountFormula GetDamage3(AbilityState abilityState) => MinMaxDamage3Average(abilityState);

    protected void ExecuteRings(AbilityEntities entities, IAmountFormula damage1, IAmountFormula damage2, IAmountFormula damage3)
    {
        // Caching keeps a ring unchanged when a strike kills a unit from which the next ring is
        // derived.
        var target = Fixed(GetTarget());
        var secondaryTargets = Fixed(GetTargets2(target));
        var tertiaryTargets = Fixed(GetTargets3(target, secondaryTargets));
        ExecuteAtomic(
            DSL.Group(StrikeWithAbility(target, damage1), target, first)
            & DSL.Group(StrikeWithAbility(secondaryTargets, damage2), target, second)
            & DSL.Group(StrikeWithAbility(tertiaryTargets, damage3), target, third),
            entities, group);

        TargetsSelector Fixed(TargetsSelector ring) => DSL.Cache(ring, matchAbilityEntities: false);
    }
}

public sealed class PlagueWindAbility() : PlagueWind(
    GroupType.PlagueWind_Attack, GroupType.PlagueWind_Attack1, GroupType.PlagueWind_Attack2, GroupType.PlagueWind_Attack3)
{
    /// <summary>
    /// Passes the drawn damages, not the averages from GetDamage1 to GetDamage3.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        ExecuteRings(entities, MinMaxDamage(abilityState), MinMaxDamage2(abilityState), MinMaxDamage3(abilityState));
}
