/*
 * Scores a grenade by its hits on the target and by a splash for the enemies around it.
 * MakeDamagePredictions lists the damage events, while CalculateCustomUtility skips isolated
 * targets and scales the splash by the number of neighbours. Both use Splash and GetDamage, so a
 * change there affects both.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the grenade only on targets with adjacent enemies. Each of them adds to the utility.</summary>
public sealed class PlasmaGrenadePlaybook() : ComparablePlaybook<PlasmaGrenadeAbility>(ActiveAbilityType.PlasmaGrenade)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
        // Each selected unit adds one more set of splash events; if none is selected, only the
        // main hits remain.
        foreach (var _ in Ability.GetOtherTargets().SelectUniqueUnits(new AbilityEntities(owner: caster, target: target)))
            events.AddRange(Splash(caster, casterPosition, target, abilityState));
        return events;
    }

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        int neighbours = Query.GetAdjacentEnemies(target, caster.GetCurrentOwnerEntityId()).Count;
        if (neighbours == 0) return BaseUtility.SKIP;
        var splash = Fix64.Zero;
        foreach (var damage in Splash(caster, casterPosition, target, abilityState)) splash += CalculateUtilityFromDamageEvent(damage, caster, casterPosition);
        // Three neighbours and a splash utility of 10 give 30. A splash worth exactly nothing is
        // skipped, even if the main hits would do damage.
        return splash == Fix64.Zero ? BaseUtility.SKIP : neighbours * splash;
    }

    /// <summary>
    /// Differs from the main prediction only in the number of hits, which comes from GetHits2.
    /// </summary>
    private List<ProbableDamageEvent> Splash(IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, GetDamage(abilityState), Ability.GetHits2(), Ability.GetDamageProfile());

    private IAmountFormula GetDamage(AbilityState abilityState) => DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState));
}
