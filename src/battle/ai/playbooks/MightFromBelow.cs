/*
 * Adds a bonus for the caster's position to the predicted multi-hit damage on the target.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers positions with free tiles for decoys around the caster.</summary>
public sealed class MightFromBelowPlaybook() : ComparablePlaybook<MightFromBelowAbility>(ActiveAbilityType.MightFromBelow)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());

    /// <summary>
    /// Counts the tiles where the ability could spawn something around the evaluated position, not
    /// the decoys already there. Four such tiles give four times the weight.
    /// </summary>
    protected override Fix64 CalculateCasterPositionUtility(IEntity caster, UnitPosition casterPosition, AbilityState abilityState) =>
        Ability.GetPossibleSpawnTiles().Count(new AbilityEntities(caster: caster, casterTiles: casterPosition.Tiles))
            * GetUtilityValue("MIGHTFROMBELOW_ExistingAdjacentDecoy");
}
