/*
 * Counts each friendly summon as 1 plus its missing health share and asks for 2.5 in all. Two
 * summons therefore pass only if they lack half a health bar together, such as 0.2 + 0.3.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability with three summoned units on the board, or with two badly wounded ones.</summary>
public sealed class KillCommandPlaybook() : Playbook<KillCommandAbility>(ActiveAbilityType.KillCommand)
{
    private static readonly Fix64 _minUtility = (Fix64)25 / 10;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The utility counts summons and not targets, so a position without an eligible target
        // must be ruled out first.
        if (GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count == 0) return new();
        var utility = Fix64.Zero;
        foreach (var summon in Ability.FriendlySummonsOnBoard().SelectUniqueUnits(new AbilityEntities(caster: caster)))
            utility += 1 + summon.GetComponent<HealthComponent>().MissingPercentage();
        return GenerateBucket(casterPosition, caster, utility, _minUtility);
    }
}
