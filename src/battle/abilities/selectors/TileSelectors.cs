namespace KalnBattle;

// Selectors of tiles, and of the units on them.

public sealed class AllTilesSelector(IMatchState state, bool onlyEmpty) : TargetsSelector(state)
{
    public override bool ReturnsOnlyTiles => true;
    public override bool ReturnsOnlyUnique => true;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var tiles = State.GetAllWith<TileComponent>();
        return onlyEmpty ? tiles.FindAll(tile => tile.IsEmpty()) : tiles;
    }
}
