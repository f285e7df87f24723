using KalnCore;

namespace KalnBattle.AI;

/// <summary>Pushes the target that would lose the most by its new tile. Otherwise takes the place of a target whose tile is better than any that the caster can reach.</summary>
public abstract class APushingChargePlaybook<TAbility>(ActiveAbilityType activeAbilityType) : ADisplacingPlaybook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>The utility of the best tile that the caster can reach, cached for one search.</summary>
    private Fix64? _highestTileUtility;

    public override void ResetCaches() => _highestTileUtility = null;

    protected override BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile) =>
        GetPushableTargetOnHighestUtilityTile(caster, tile) is { } best && best.TileUtility >= GetHighestTileUtilityUnitCanMoveTo(caster)
            ? GenerateAction(tile, best.Target, best.TileUtility)
            : null;

    private Fix64 GetHighestTileUtilityUnitCanMoveTo(IEntity caster)
    {
        if (_highestTileUtility is { } known) return known;
        var highest = Fix64.Zero;
        foreach (var tile in Query.GetMovableTilesFor(caster)) highest = Fix64.Max(highest, GetTileUtility(caster, tile));
        _highestTileUtility = highest;
        return highest;
    }

    private TargetWithTileUtility? GetPushableTargetOnHighestUtilityTile(IEntity caster, IEntity tile)
    {
        TargetWithTileUtility? best = null;
        foreach (var target in Query.GetValidTargets(caster, tile, ActiveAbilityType).AllTargets)
            if (GetTargetIfWillPush(caster, tile, target) is { } pushed && (best == null || pushed.TileUtility > best.Value.TileUtility)) best = pushed;
        return best;
    }

    private TargetWithTileUtility? GetTargetIfWillPush(IEntity caster, IEntity tile, IEntity target) =>
        GetPushableTiles(tile, target).Count == 0 ? null : new(target, GetTileUtility(caster, target.GetMainTile(State)!));

    private Fix64 GetTileUtility(IEntity caster, IEntity tile) => TileUtility.EvaluateAttack(UtilityAttackCase.Base(caster, tile, tile, ActiveAbilityType));
}
