/*
 * Supplies a movement range bonus whose condition is checked against the tile where the move would
 * end. The tile must touch a new enemy, and that enemy is then used to compare the tile's path
 * with those of the other free tiles around it.
 */
namespace KalnBattle;

/// <summary>Gives the owner extra movement if it leads, on the shortest way, next to an enemy that was not adjacent before.</summary>
public sealed class AdrenalGlandsEffect() : BaseEffect(TriggeredAbilityType.AdrenalGlands)
{
    protected override EffectRangeBonus? CreateRangeBonusForMovement(AbilityState abilityState, IEntity owner, IEntity effect) => new()
    {
        ExtraRange = Config.GetNumberConstant(Const.extraMovement),
        ExtraRangeCondition = tile => IsValidExtraMove(owner, tile),
    };

    private bool IsValidExtraMove(IEntity owner, IEntity movementEndTile)
    {
        var player = owner.GetCurrentOwnerEntityId();
        var enemiesNow = Query.GetAdjacentEnemies(owner, player);
        foreach (var enemy in Query.GetAdjacentEnemies(movementEndTile, player))
            if (!enemiesNow.Contains(enemy) && IsNearestTileToMoveToMeleeWithEnemy(owner, enemy, movementEndTile))
                return true;
        return false;
    }

    private bool IsNearestTileToMoveToMeleeWithEnemy(IEntity owner, IEntity enemy, IEntity tile)
    {
        // Without a path of at least one step the tile cannot qualify, and there is no length to
        // compare.
        if (Query.GetPathTo(owner, tile) is not { Count: > 0 } path) return false;
        // Only a strictly shorter path rules the tile out: of two tiles at 4 steps both pass, but
        // one at 3 steps rules out both.
        foreach (var other in Query.GetAdjacentTiles(enemy))
            if (!other.Equals(tile) && other.IsFreeTile(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false) &&
                Query.GetPathTo(owner, other) is { Count: > 0 } otherPath && otherPath.Count < path.Count)
                return false;
        return true;
    }
}
