/*
 * Values a shot at an area in two parts. MakeDamagePredictions lists the hits on each unit that
 * the ability can damage, and CalculateCustomUtility adds a fixed amount for enemies in the area.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds a bonus for each enemy in the target area, whatever damage it would take.</summary>
public sealed class DaemonicOrdnancePlaybook() : ComparablePlaybook<DaemonicOrdnanceAbility>(ActiveAbilityType.DaemonicOrdnance)
{
    private const int UtilityPerEnemy = 10;

    public override bool CanHandleNullCasterTile => true;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = new List<ProbableDamageEvent>();
        // One target stands for the whole area: the predictions of all units that the selector
        // yields go into the same list, with no filter by side here.
        foreach (var unit in GetEntitiesFromSelector(Ability.GetAllDamageableTargets(), caster, casterPosition, target))
            events.AddRange(GenerateMultiHitAttackPredictions(
                caster, casterPosition, unit, Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits()));
        return events;
    }

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        int enemies = 0;
        // The loop counts tiles, not distinct units, so an enemy found on two tiles of the area
        // adds 20.
        foreach (var tile in Ability.GetTargetAreaTiles().SelectTiles(new AbilityEntities(caster: caster, target: target)))
            if (tile.GetUnit(State).IsEnemy(caster, State)) enemies++;
        return UtilityPerEnemy * enemies;
    }
}
