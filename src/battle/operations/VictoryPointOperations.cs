/*
 * Turns captured tiles and killed heroes into victory points. A capture changes the tile's owner
 * and raises a loss event for the old owner, then a gain event for the new one.
 * ProcessVictoryPointEventOperation looks up whether the match configuration counts the source and
 * asks the processor to add or remove points. The add and remove operations change the total in
 * the PlayerComponent and then publish it.
 */
namespace KalnBattle;

/// <summary>Gives a territory tile to the player of the hero that stands on it.</summary>
public sealed class VerifyTerritoryCaptureOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity tile)
    {
        // Nothing below may run in a simulation, since it changes the tile's owner and sends
        // events.
        if (State.InSimulationMode || !tile.IsTerritoryTile()) return;
        // The tile goes to the player who controls the hero now, who need not be the original
        // owner.
        if (tile.GetUnit(State) is not { } unit || !unit.HasTrait(UnitTrait.Hero) || unit.GetCurrentPlayer(State) is not { } player) return;
        var playerComponent = player.GetComponent<PlayerComponent>();
        var territory = tile.GetComponent<TileComponent>();
        // Kept in a local because the assignment below overwrites the property, while the loss
        // event needs the old value.
        var previousOwnerId = territory.TerritoryOwnedByPlayerId;
        // Without the owner comparison, a hero standing on a tile of its own player would raise
        // the gain event again at each check.
        if (playerComponent.Type == PlayerType.Environment || previousOwnerId == player.Id) return;

        // Runs before the owner changes, so abilities triggered by the capture still find the
        // previous owner on the tile.
        Processor.EvaluateAbilities(EventTriggerType.TerritoryCaptured, new AbilityEntities(actor: unit, caster: unit, target: tile, targetTile: tile));
        territory.TerritoryOwnedByPlayerId = player.Id;
        Events.Action(StepType.TerritoryCapture, tile.Id, new()
        {
            { TagKey.Player_Id, playerComponent.PlayerId.Int() },
            { TagKey.Team_Index, player.GetCurrentTeamId(State).Int() },
        });
        // A tile without an owner has nobody to take points from, so its first capture raises only
        // the gain event.
        if (previousOwnerId != EntityId.NO_ENTITY) Processor.ProcessVictoryPointEvent(new TerritoryLostVictoryPointEvent(previousOwnerId));
        Processor.ProcessVictoryPointEvent(new TerritoryGainedVictoryPointEvent(player.Id));
    }
}

/// <summary>Gives and takes victory points for events that the match counts.</summary>
public sealed class ProcessVictoryPointEventOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor), IVictoryPointEventVisitor
{
    /// <summary>
    /// Read once at construction. It is null without a battle service, and then GetPoints returns
    /// null for each source and the events have no effect.
    /// </summary>
    private readonly VictoryConfiguration? _config = services.Battle?.GetVictoryConfig();

    /// <summary>
    /// The event calls back the Visit overload for its own type.
    /// </summary>
    public void Execute(IVictoryPointEvent victoryPointEvent) => victoryPointEvent.Accept(this);

    public void Visit(TerritoryGainedVictoryPointEvent victoryPointEvent)
    {
        if (GetPoints(VictoryPointSourceType.OwnTerritoryTile) is { } points)
            Processor.AddVictoryPoints(victoryPointEvent.PlayerId, VictoryPointSourceType.OwnTerritoryTile, points);
    }

    public void Visit(TerritoryLostVictoryPointEvent victoryPointEvent)
    {
        // The configured value only serves as a switch here, because the removal request names the
        // source and no amount.
        if (GetPoints(VictoryPointSourceType.OwnTerritoryTile) != null)
            Processor.RemoveVictoryPoints(victoryPointEvent.PlayerId, VictoryPointSourceType.OwnTerritoryTile);
    }

    public void Visit(UnitKilledVictoryPointEvent victoryPointEvent)
    {
        if (victoryPointEvent.Killer == null || !victoryPointEvent.Unit.HasTrait(UnitTrait.Hero)) return;
        // The enemies are those of the hero's original owner, and the points are not shared out:
        // with 5 points and two enemies, each enemy gets 5.
        if (GetPoints(VictoryPointSourceType.KillEnemyHero) is not { } points || victoryPointEvent.Unit.GetOriginalPlayer(State) is not { } owner) return;
        // The enemies get points even for a hero that was killed by its own side.
        foreach (var enemy in State.GetEnemyPlayers(owner, includeEnvironment: false))
            Processor.AddVictoryPoints(enemy.Id, VictoryPointSourceType.KillEnemyHero, points);
    }

    /// <summary>
    /// Null means that the match does not count this source. A configured zero is different: it
    /// still leads to a request to add 0 points.
    /// </summary>
    private int? GetPoints(VictoryPointSourceType source) =>
        _config != null && _config.VictoryPointSources.TryGetValue(source, out var points) ? (int)points : null;
}

public sealed class AddVictoryPointsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(EntityId playerId, VictoryPointSourceType source, int amount)
    {
        // An unknown player id is ignored, and no event is sent.
        if (State.Get(playerId) is not { } player) return;
        var component = player.GetComponent<PlayerComponent>();
        // The limit is tested before the addition and the amount is not cut: with a maximum of 10
        // and a total of 9, an amount of 5 is passed on as 5.
        if (!CanGainPoints(component)) return;
        component.AddVictoryPoints(source, amount);
        VictoryPoints.Publish(Events, StepType.AddVictoryPoints, player);
    }

    /// <summary>
    /// Without a configured victory point condition the maximum is int.MaxValue, which in practice
    /// means no limit. If all players can lose together, computer players gain nothing. Otherwise
    /// they can collect points too, until a person reaches the maximum.
    /// </summary>
    private bool CanGainPoints(PlayerComponent player)
    {
        var config = BattleQuery?.GetVictoryConfig();
        var maximum = config != null && config.VictoryConditions.TryGetValue(VictoryConditionType.VictoryPoints, out var amount) ? (int)amount : int.MaxValue;
        // When all players can lose together, each person collects points up to the maximum. Otherwise all stop when the first person reaches it.
        if (config != null && config.LossConditions.Contains(LossConditionType.PlayersHasNoMainUnitsLeft))
            return IsPerson(player) && player.GetTotalVictoryPoints() < maximum;
        foreach (var other in State.GetPlayers())
            if (other.GetComponent<PlayerComponent>() is var component && IsPerson(component) && component.GetTotalVictoryPoints() >= maximum)
                return false;
        return true;
    }

    private static bool IsPerson(PlayerComponent player) => player.Type is PlayerType.Human or PlayerType.Network;
}

public sealed class RemoveVictoryPointsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Removal does not look at the maximum, so a player who has reached it can still lose points.
    /// </summary>
    public void Execute(EntityId playerId, VictoryPointSourceType source)
    {
        if (State.Get(playerId) is not { } player) return;
        player.GetComponent<PlayerComponent>().RemoveVictoryPoints(source);
        VictoryPoints.Publish(Events, StepType.RemoveVictoryPoints, player);
    }
}

/// <summary>
/// Shared by both operations, which must call it after their change, because the event carries the
/// new total and not the difference.
/// </summary>
internal static class VictoryPoints
{
    public static void Publish(IStreamListener events, StepType type, IEntity player)
    {
        var component = player.GetComponent<PlayerComponent>();
        events.Action(type, player.Id, new()
        {
            { TagKey.Player_Id, component.PlayerId.Int() },
            { TagKey.VictoryPointAmount, component.GetTotalVictoryPoints() },
        });
    }
}
