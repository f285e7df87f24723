/*
 * Turns an entity into text for people to read. An entity has no stored kind, so each method tests
 * for components in a fixed order and the first one found decides the form of the text.
 * ToDetailedString adds what only the match state knows and falls back to ToString, which ends
 * with the bare id.
 */
namespace KalnBattle;

public sealed partial class Entity
{
    /// <summary>
    /// Anything but a tile, a unit or a player gets the full text of ToString.
    /// </summary>
    public string ToShortString()
    {
        if (this.TryGetComponent(out PositionComponent? position)) return $"Tile({Id} {position.Column}/{position.Row})";
        if (this.TryGetComponent(out UnitComponent? unit)) return $"Unit({Id} {unit.Id})";
        if (this.TryGetComponent(out PlayerComponent? player)) return $"Player(\"{player.Name}\", Type: {player.Type})";
        return ToString();
    }

    public override string ToString()
    {
        if (this.TryGetComponent(out MatchComponent? match)) return $"[Match Stage: \"{match.Stage}\", {Need<TurnComponent>()}]";
        if (this.TryGetComponent(out PositionComponent? position)) return $"[Tile {Id}, @{position.Column}/{position.Row}]";
        if (this.TryGetComponent(out UnitComponent? unit))
        {
            // A unit must have a HealthComponent to be printed; otherwise Need throws, with the id
            // alone in its message.
            var health = Need<HealthComponent>();
            return $"[Unit {Id}, unitId: {unit.Id}, hp: {health.RemainingValue}/{health.CurrentMaximumValue}({health.InitialValue})]";
        }
        if (this.TryGetComponent(out MachineComponent? machine)) return $"[Unit {Id}, unitId: {machine.Id})]";
        if (this.TryGetComponent(out UnitFootComponent? foot)) return $"[UnitFoot {Id}, unitId: {foot.UnitId}, tileId: {foot.TileId}]";
        if (this.TryGetComponent(out PlayerComponent? player))
            return $"[Player \"{player.Name}\" {Id}, id:{(int)player.PlayerId}, units: {player.UnitIds.ToStringIncludingContent()}, Type: {player.Type}]";
        if (this.TryGetComponent(out EffectComponent? effect)) return $"[Effect {Id}, {effect.GetPropertiesString()}]";
        return $"[Entity {Id}]";
    }

    /// <summary>The component, or an error without this entity's text. The usual error contains the text and would call <see cref="ToString"/> again, endlessly.</summary>
    private T Need<T>() where T : BaseComponent =>
        this.TryGetComponent(out T? component) ? component : throw new InvalidOperationException($"[Entity {Id}] has no {typeof(T).Name}");

    /// <summary>As <see cref="ToString"/>, with the tiles that a unit stands on.</summary>
    public string ToDetailedString(IMatchState state)
    {
        if (this.TryGetComponent(out UnitComponent? unit))
        {
            // The tiles come in the order of the unit's feet; a unit on no tile gets an empty
            // list.
            var tiles = this.GetTiles(state).ConvertAll(tile => $"@{tile.GetCoordinates().Column}/{tile.GetCoordinates().Row}");
            return $"[Entity {Id} Unit, UnitId: {unit.Id}, {tiles.ToStringIncludingContent()}]";
        }
        // The nested calls end quickly: the unit takes the branch above and the tile falls through
        // to ToString. If the state lacks either one, the foot is printed by ToString with the two
        // raw ids.
        if (this.TryGetComponent(out UnitFootComponent? foot) && state.Get(foot.UnitId) is Entity footUnit && state.Get(foot.TileId) is Entity footTile)
            return $"[Entity {Id} UnitFoot, unit: {footUnit.ToDetailedString(state)}, tile: {footTile.ToDetailedString(state)}]";
        return ToString();
    }
}
