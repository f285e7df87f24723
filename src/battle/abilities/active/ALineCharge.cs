using KalnCore;

namespace KalnBattle;

/// <summary>Base of charges in a straight line that push units out of the way.</summary>
public abstract class ALineChargeAbility(TargetingOptions targetingOptions, AbilityAttackType abilityAttackType)
    : AActiveAbility(targetingOptions, abilityAttackType)
{
    public const int MAX_TILES_IN_LINE = 10;

    public TargetsSelector GetAllTilesInLine() => DSL.Cache(
        DSL.First(DSL.TilesBehindInLine(DSL.CasterTile, DSL.Target, new(untilBlocker: true, changePositionPerTile: true)), MAX_TILES_IN_LINE));

    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => GetTilesOnTheWay(GetAllTilesInLine, caster, casterTile, targetTiles);

    public AbilityTrigger CanContinue(ITargetsSelector nextTile)
    {
        var unit = DSL.Units(nextTile, unique: true);
        return DSL.HasUnit(unit) & DSL.CanBeDisplaced(unit) | DSL.IsCanAddUnit(nextTile);
    }

    /// <returns>Whether the caster could move to the tile.</returns>
    public bool Move(IEntity caster, IEntity tile)
    {
        if (!tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) return false;
        Execute(DSL.InvalidateCaches() & DSL.MoveUnit(DSL.Get(caster), DSL.Get(tile)), new());
        return true;
    }

    /// <summary>Pushes the unit on the tile out of the way, to the side if there is room. A unit that can't be pushed anywhere swaps places with the caster.</summary>
    /// <returns>Whether the units swapped places.</returns>
    public bool Push(IEntity targetTile, AbilityEntities entities, IVectorFormula startVector)
    {
        if (targetTile.IsEmptyOrSteppable(State) || targetTile.GetUnit(State) is not { } unit || !unit.IsDisplaceable()) return false;
        var tile = DSL.Get(targetTile);
        var candidates = DSL.Randomize(Towards(RelativeDirection.ForwardRight) + Towards(RelativeDirection.ForwardLeft))
            + DSL.Randomize(Towards(RelativeDirection.BackwardRight) + Towards(RelativeDirection.BackwardLeft)) + Towards(RelativeDirection.Forward);
        if ((candidates & DSL.CanAddUnit(DSL.AdjacentTiles(tile))).SelectFirst(entities) is { } free)
        {
            Execute(DSL.PushToPrioritizedTiles(DSL.Caster, DSL.Get(unit), DSL.Get(free), knockbackDamage: true), entities);
            return false;
        }
        if (!CanChangePlaces(unit)) return false;
        Execute(DSL.SwitchPosition(DSL.Caster, DSL.Get(unit)), entities);
        return true;

        TargetsSelector Towards(RelativeDirection direction) =>
            DSL.TilesInPath(new(tile, startVector, [new() { Direction = direction, AddToPath = true }], IncludeStartTile: false));
    }

    protected virtual bool CanChangePlaces(IEntity unit) => true;
}
