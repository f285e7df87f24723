/*
 * Seeks the tile around the caster that is worth least, and rates the toss by the utility of the
 * blow minus the worth of that tile. GetShapeDefinition lays out the candidates, and Score
 * compares them with the tile the target stands on.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Tosses a target when one of the tiles around the caster is worse for the target than the target's own tile.</summary>
public sealed class CrushingTossPlaybook() : Playbook<CrushingTossAbility>(ActiveAbilityType.CrushingToss)
{
    private IUtility PlaceUtility => field ??= new ComposedUtility(TileUtility, GetUtility(UtilityType.AdjacentQuickSlash));

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Score(context, casterPosition, Ability.DamageAmount(abilityState)));

    private Fix64? Score(AbilityEntities context, UnitPosition casterPosition, int damage)
    {
        var (caster, target) = (context.Caster, context.Target);
        var lowest = GetValue(target.GetMainTile(State)!);
        bool isFound = false;
        foreach (var tile in Query.GetTilesFromPath(GetShapeDefinition(context.CasterTile!, target)))
        {
            // Occupied tiles drop out, except the one that the caster itself holds now. Only a
            // strictly lower value counts, so a tie with the target's own tile is no reason to
            // toss.
            if (!tile.IsEmpty() && !Equals(tile.GetUnit(State), caster) || GetValue(tile) is var value && value >= lowest) continue;
            lowest = value;
            isFound = true;
        }
        if (!isFound) return null;
        var blow = new ProbableDamageEvent(target, Query.GetAttackPrediction(caster, target, casterPosition, ActiveAbilityType, damage));
        // The worse the tile, the higher the score: a blow worth 10 and a tile worth -4 give 14.
        return CalculateUtilityFromDamageEvent(blow, caster, new UnitPosition(context.CasterTile)) - lowest;

        Fix64 GetValue(IEntity tile) => PlaceUtility.EvaluateAttack(UtilityAttackCase.Base(caster, tile, target, ActiveAbilityType));
    }

    /// <summary>
    /// The shape is turned by the vector between target and caster tile, so the candidates depend
    /// on the side on which the target stands.
    /// </summary>
    private PathDefinition GetShapeDefinition(IEntity casterTile, IEntity target) => new()
    {
        StartTile = casterTile,
        StartOrientation = Query.GetVector(target, casterTile),
        Nodes = Ability.TargetingShapeDirections,
        IncludeStartTile = false,
    };
}
