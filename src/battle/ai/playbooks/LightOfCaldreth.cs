/*
 * Combines a multi-hit damage prediction for the target with a bonus for the living units of the
 * caster's original player that have full health.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to use the ability while many friends have full health.</summary>
public sealed class LightOfCaldrethPlaybook() : ComparablePlaybook<LightOfCaldrethAbility>(ActiveAbilityType.LightOfCaldreth)
{
    /// <summary>
    /// Only exactly 100 percent counts, so a unit at 99 adds nothing. Three full units give three
    /// times the configured weight, and a caster without an original player gives zero.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        caster.GetOriginalPlayer(State) is { } player
            ? Query.GetAllAliveUnits(player.Id).Count(unit => unit.GetStat(StatType.Health, StatPart.CurrentPct) == 100)
                * GetUtilityValue("LightOfCaldreth_FullHealthFriendlyUnits")
            : Fix64.Zero;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(), Ability.GetDamageProfile());
}
