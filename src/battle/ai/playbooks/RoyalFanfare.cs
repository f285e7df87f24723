/*
 * Adds up a value for each friend in reach and proposes the cast on the caster itself if the sum
 * reaches the minimum.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when enough friends are in reach. Summoned friends count more.</summary>
public sealed class RoyalFanfarePlaybook() : Playbook<RoyalFanfareAbility>(ActiveAbilityType.RoyalFanfare)
{
    /// <summary>
    /// Two ordinary friends give 2 and fall short of 2.5; one ordinary and one summoned friend
    /// reach it exactly, and three ordinary friends give 3.
    /// </summary>
    private static readonly Fix64 _minUtility = (Fix64)25 / 10, _unitUtility = 1, _summonUtility = (Fix64)3 / 2;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The action targets the caster, so the caster has to be eligible from this position.
        if (!GetEligibleTargetsEntities(caster, casterPosition.MainTile).Contains(caster)) return new();
        var utility = Fix64.Zero;
        foreach (var friend in Ability.FriendlyTargets().SelectUniqueUnits(new AbilityEntities(owner: caster, casterTile: casterPosition.MainTile)))
            utility += friend.HasTrait(UnitTrait.Summon) ? _summonUtility : _unitUtility;
        return GenerateBucket(casterPosition, caster, utility, _minUtility);
    }
}
