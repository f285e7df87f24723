/*
 * Sums the missing health of the units that a subclass selects through HealTargets, and offers one
 * action on the caster's tile for the total. A subclass can give single units more weight through
 * GetExtraUtility.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of playbooks that heal several units. Together they must lack at least 90 percent of one unit's health.</summary>
public abstract class HealAroundPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>
    /// Health counts as a share from 0 to 1, so units at 40 and 70 percent give 0.6 + 0.3 = 0.9
    /// without extra utility.
    /// </summary>
    private static readonly Fix64 _minSumMissingHealthPercentage = (Fix64)9 / 10;

    protected abstract ITargetsSelector HealTargets { get; }
    protected virtual Fix64 GetExtraUtility(IEntity healed) => Fix64.Zero;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, owner: caster, casterTile: casterPosition.MainTile);
        var sum = Fix64.Zero;
        foreach (var unit in HealTargets.SelectUniqueUnits(context))
            sum += 1 - unit.GetComponent<HealthComponent>().RemainingPercentage() + GetExtraUtility(unit);
        return GenerateBucket(casterPosition, casterPosition.MainTile, sum, _minSumMissingHealthPercentage);
    }
}
