/*
 * Takes profile, hits and damage from the triggered ability that fires the shot, and scores
 * targets other than machines by these averages. A machine gets either the highest integer, which
 * puts it ahead, or 1, which just meets the minimum.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to shoot at a machine half of the time, and otherwise chooses the target by damage.</summary>
public sealed class HeavyRailRiflePlaybook() : Playbook<HeavyRailRifleAbility>(ActiveAbilityType.HeavyRailRifle)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // First() throws if the database holds no such triggered ability.
        var shot = AbilitiesDatabase.GetTriggered(TriggeredAbilityType.HeavyRailRifle_Attack).OfType<HeavyRailRifle_AttackAbility>().First();
        var profile = shot.GetAttackUnitDamageProfile();
        int hits = shot.GetAttackUnitHits().CalculateAverage(default);
        int damage = shot.GetBaseUnitDamageAmount(abilityState).CalculateAverage(default);
        return ScoreTargets(
            caster, casterPosition,
            context => !context.Target.IsMachine() ? CalculateUtilityFromDamageEvent(context, damage, profile, hits)
                : ShouldPreferMachine() ? int.MaxValue : 1,
            minUtility: 1, fromWholePosition: true);
    }

    /// <summary>
    /// The toss is made anew at each call, so two machines can get different scores in one
    /// evaluation.
    /// </summary>
    private bool ShouldPreferMachine() => Random.NextBool(50);
}
