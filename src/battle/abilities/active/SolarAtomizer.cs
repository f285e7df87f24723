/*
 * Gathers the vengeance levels of the friends in the caster's persistent data, turns them into one
 * effect on the caster, and marks the caster and the target tiles with pending effects. The
 * targeting check and GetTargetTiles belong together: the lines get their direction from the
 * single caster tile that the check demands.
 */
namespace KalnBattle;

/// <summary>Moves the vengeance of all friends to the caster, and aims at two parallel lines of tiles. The shot follows later.</summary>
public sealed class SolarAtomizerAbility() : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(2), RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.AllowSteppableUnit | TargetingRule.CasterHas3Tiles | TargetingRule.TargetMatchesDynamicRule),
    AbilityAttackType.Others)
{
    private const string Gathered = "AccumulatedEffectLevel";

    public TargetsSelector GetTargetTiles()
    {
        var around = DSL.AdjacentTiles(DSL.Target);
        var direction = DSL.DirectionTo(around & DSL.CasterTiles, DSL.Target);
        var touching = DSL.Count(DSL.AdjacentTiles(DSL.ActiveTarget) & DSL.CasterTiles);
        // The second line starts at the free neighbor of the target that touches the most caster
        // tiles: one that touches two goes before one that touches one.
        var side = DSL.First(DSL.SortByFormula(around - DSL.CasterTiles, touching), 1);
        var settings = new TilesBehindInLineSettings(untilBlocker: true, changePositionPerTile: true);
        // The subtraction comes last and applies to the whole sum, so no caster tile is hit by
        // either line.
        return DSL.Target + DSL.TilesBehindInLine(DSL.Target, direction, settings) + side + DSL.TilesBehindInLine(side, direction, settings) - DSL.CasterTiles;
    }

    /// <summary>Whether a line can start at the tile. It must touch exactly one tile of the caster, or the line would have no direction.</summary>
    public bool IsValidLineStartTile(IList<IEntity> casterTiles, IEntity? target)
    {
        var touching = 0;
        foreach (var tile in BattleQuery.GetAdjacentTiles(target))
            if (casterTiles.Contains(tile)) touching++;
        // A count of 0 means that the tile is apart from the caster, and 2 would give two possible
        // directions.
        return touching == 1;
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        IsValidLineStartTile(casterTiles, target) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        const EffectType vengeance = EffectType.MachineVengeance;
        var friends = DSL.Cache(DSL.EntitiesWithEffects(DSL.Friends(DSL.Caster, DSL.AllUnits()) - DSL.Caster, [vengeance]));
        var gathered = DSL.GetPersistentData(AbilityType, DSL.Caster, Gathered);
        // The order matters: levels are stored before the friends lose the effect that holds them,
        // and the store is set to zero only after the caster has received the sum, so the next
        // cast starts from nothing. Friends with levels 2 and 3 give the caster 5.
        Execute(
            DSL.AddPersistentData(AbilityType, DSL.Caster, DSL.Get(Gathered), DSL.EffectLevel(DSL.EffectFromOwner(friends, vengeance)))
            & DSL.RemoveEffect(friends, vengeance)
            & DSL.If(
                DSL.AmountIsGreater(gathered, DSL.Zero), DSL.AddEffectOrIncreaseLevel(vengeance, AbilityStateReference, DSL.Caster, DSL.Caster, gathered))
            & DSL.SetPersistentData(AbilityType, DSL.Caster, Gathered, DSL.Zero)
            & AddEffect(EffectType.SolarAtomizer_PendingAttack, DSL.Caster) & AddEffect(EffectType.SolarAtomizer_PendingTarget, GetTargetTiles()),
            entities);
    }
}
