namespace KalnBattle;

// Selectors of whole populations: of units, by whose they are, their state or their kind.

/// <summary>Selects units as they are: the unit operations do not filter them by whether they can be targeted.</summary>
public sealed class AllAliveUnitsSelector(IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    public override bool ReturnsOnlyUnits => true;
    public override bool ReturnsOnlyUnique => true;

    public override List<IEntity> Select(in AbilityEntities entities = default) => query.GetAllAliveUnits();
}

/// <summary>The units that the player whose turn it is owns at present.</summary>
public sealed class CurrentTurnUnitsSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        State.GetCurrentPlayer() is { } player ? State.Get(player.GetComponent<PlayerComponent>().CurrentlyOwnedUnitIds) : [];
}
