/*
 * Describes victory point events as immutable values that a visitor tells apart without casts.
 * Accept looks the same in each struct, but the type of "this" selects a different Visit overload,
 * so a new event needs its own overload and every visitor must then implement it.
 */
namespace KalnBattle;

/// <summary>An event that gives or takes victory points.</summary>
public interface IVictoryPointEvent
{
    void Accept(IVictoryPointEventVisitor visitor);
}

public interface IVictoryPointEventVisitor
{
    void Visit(TerritoryGainedVictoryPointEvent victoryPointEvent);
    void Visit(TerritoryLostVictoryPointEvent victoryPointEvent);
    void Visit(UnitKilledVictoryPointEvent victoryPointEvent);
}

public readonly record struct TerritoryGainedVictoryPointEvent(EntityId PlayerId) : IVictoryPointEvent
{
    public void Accept(IVictoryPointEventVisitor visitor) => visitor.Visit(this);
}

public readonly record struct TerritoryLostVictoryPointEvent(EntityId PlayerId) : IVictoryPointEvent
{
    public void Accept(IVictoryPointEventVisitor visitor) => visitor.Visit(this);
}

/// <summary>
/// Killer can be null, so a visitor has to check it first.
/// </summary>
public readonly record struct UnitKilledVictoryPointEvent(IEntity Unit, IEntity? Killer) : IVictoryPointEvent
{
    public void Accept(IVictoryPointEventVisitor visitor) => visitor.Visit(this);
}
