/*
 * Picks the landing tile before anything moves, strikes, pushes a unit on that tile aside,
 * displaces the target, and strikes again. FindThrowTiles supplies the candidates from the way the
 * caster's tiles touch the target, and the two forms of FindTilesAhead handle contact with one and
 * with two tiles.
 */
namespace KalnBattle;

/// <summary>Strikes the target and throws it onto a tile behind it, if possible onto another unit, which is pushed aside and hurt.</summary>
public sealed class LivingBatteringRamAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.DirectTargetAttack)
{
    private const int ThrowDistance = 2;

    public IAmountFormula GetMainAttackDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);
    public int GetMainAttackHits() => GetHits();

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The caster's tiles must be set in the entities. The alternatives count only if none of
        // the first tiles is walkable.
        var (tiles, alternatives) = FindThrowTiles(entities.Target, entities.CasterTiles!);
        var unitsFirst = DSL.SortByFormula(DSL.Get(tiles), DSL.TriggerBoolNumber(DSL.HasUnit(DSL.ActiveTarget)));
        var landing = DSL.Get(DSL.Walkable(unitsFirst).Otherwise(DSL.Walkable(DSL.Get(alternatives))).SelectTile(entities));
        // Resolved now, since after the push the landing tile would no longer lead to this unit.
        var blocker = DSL.Get(landing.SelectUnit(entities));

        var tilesBefore = DSL.Cache(DSL.Tiles(DSL.Target), matchAbilityEntities: false);
        var beside = DSL.RandomAdjacentFreeTile(landing, DSL.One);
        // Evaluated after the push. If the blocker has left, the target lands on the chosen tile;
        // if the blocker could not be moved, the target goes to a free tile beside it.
        var destination = DSL.If(DSL.HasTile(DSL.Walkable(DSL.EmptyTiles(landing))), landing, beside);
        // The cache is filled here, before the throw, and compared with the target's tiles at the
        // end. The blocker is struck only if the target has really changed its place, and it is
        // pushed only if the target can be displaced at all.
        var afterThrow =
            DSL.SetCache(tilesBefore)
            + DSL.If(DSL.CanBeDisplaced(DSL.Target), DSL.DisplaceUnit(DSL.Caster, blocker, beside, knockbackDamage: true))
            + DSL.DisplaceUnit(DSL.Caster, DSL.Target, destination, knockbackDamage: true)
            + DSL.Maybe(DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Target, DSL.TurnsFromRounds(1)), Constant(Const.stunChance))
            + SecondStrike(DSL.Target, abilityState)
            + DSL.If(!DSL.AreEquivalent(tilesBefore, DSL.Tiles(DSL.Target)), SecondStrike(blocker, abilityState));
        Execute(
            DSL.Inform(TagKey.Custom_Unit_Id, blocker)
            + DSL.Group(Strike(DSL.Target, GetMainAttackDamage(abilityState, isPrediction: false)), DSL.Target, GroupType.Ability_CustomGroup)
            + DSL.Group(afterThrow, DSL.Target, GroupType.Ability_CustomGroup),
            entities);
    }

    private (List<IEntity> Tiles, List<IEntity> Alternatives) FindThrowTiles(IEntity target, List<IEntity> casterTiles)
    {
        if (target.GetMainTile(State) is not { } targetTile) return ([], []);
        var touching = casterTiles.FindAll(tile => BattleQuery.AreEntitiesAdjacent(tile, targetTile));
        var tiles = touching.Count switch
        {
            1 => FindTilesAhead(touching[0], targetTile),
            2 => FindTilesAhead(touching[0], touching[1], targetTile),
            _ => [],
        };
        // Alternatives exist for one touching tile, or when all caster tiles but one touch the
        // target. So 2 of 3 tiles qualify and 2 of 2 do not. Both cases imply at least one
        // touching tile, which keeps the index below valid.
        var hasAlternatives = touching.Count == 1 || touching.Count > 0 && touching.Count == casterTiles.Count - 1;
        return (tiles, hasAlternatives ? BattleQuery.GetTilesBehindFilled(touching[0], targetTile, checkElevation: false) : []);
    }

    /// <summary>The tile straight behind the target, and its neighbours at the same distance from the target.</summary>
    private List<IEntity> FindTilesAhead(IEntity casterTile, IEntity targetTile)
    {
        // Keeps the direction from caster to target but sets the length to 2, so the tile lies two
        // steps beyond the target. Off the board there is none, and the list stays empty.
        var ahead = BattleQuery.GetTileInDirection(targetTile, BattleQuery.GetVector(casterTile, targetTile) with { Length = ThrowDistance });
        if (ahead == null) return [];
        List<IEntity> tiles = [ahead];
        foreach (var tile in BattleQuery.GetTilesAtDistance(targetTile, ThrowDistance))
            if (BattleQuery.AreEntitiesAdjacent(tile, ahead))
                tiles.Add(tile);
        return tiles;
    }

    /// <summary>The tiles for a caster that touches the target with two of its tiles: those between the two directions.</summary>
    private List<IEntity> FindTilesAhead(IEntity left, IEntity right, IEntity targetTile)
    {
        List<IEntity> leftLine = GetLine(left), rightLine = GetLine(right);
        // Both lines need their full length; if the board ends earlier on one side, there is no
        // throw tile between them.
        if (leftLine.Count < ThrowDistance || rightLine.Count < ThrowDistance) return [];
        IEntity behindLeft = leftLine[^1], behindRight = rightLine[^1];
        var between = new List<IEntity>(BattleQuery.GetAdjacentTiles([behindLeft, behindRight])).FindAll(tile =>
            BattleQuery.AreEntitiesAdjacent(tile, behindLeft) && BattleQuery.AreEntitiesAdjacent(tile, behindRight) && !tile.Equals(behindLeft) &&
            !tile.Equals(behindRight) && !tile.Equals(targetTile));
        // The middle must be unambiguous, so none or several common neighbours give no result.
        if (between.Count != 1) return [];

        // The middle tile comes first, then its neighbour on each side, as far as the board has
        // them: one to three tiles.
        List<IEntity> tiles = [between[0]];
        AddBeside(BattleQuery.GetVector(left, right));
        AddBeside(BattleQuery.GetVector(right, left));
        return tiles;

        List<IEntity> GetLine(IEntity from) => BattleQuery.GetTilesBehind(from, targetTile, untilBlocker: false, changePositionsPerTile: false, ThrowDistance);

        void AddBeside(KalnVector direction)
        {
            if (BattleQuery.GetTileInDirection(between[0], direction) is { } tile) tiles.Add(tile);
        }
    }
}
