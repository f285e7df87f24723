/*
 * Supplies the heal targets and a bonus to the shared scoring of heals around the caster, and
 * stops early when a position offers nobody to use the ability on.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Heals friends, preferably those that can attack from their tile.</summary>
public sealed class DefendTheDivineWorkPlaybook() : HealAroundPlaybook<DefendTheDivineWorkAbility>(ActiveAbilityType.DefendTheDivineWork)
{
    protected override ITargetsSelector HealTargets => Ability.GetHealTargets();

    /// <summary>
    /// The attack is checked from the tile where the healed unit stands now, so one that would have
    /// to move first gets no bonus.
    /// </summary>
    protected override Fix64 GetExtraUtility(IEntity healed) =>
        Query.HasValidTargets(healed, healed.GetUnitPosition(State), healed.GetNormalAttackType()) ? Fix64.Half : Fix64.Zero;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GetEligibleTargetsEntities(caster, casterPosition).Count == 0 ? new() : base.EvaluateInternal(caster, casterPosition, abilityState, customUtility);
}
