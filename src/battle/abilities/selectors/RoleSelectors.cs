#nullable disable annotations // a role may be empty
using KalnCore;

namespace KalnBattle;

// Selectors of the entities that an event names. Those of one entity select it even when it is absent.

public sealed class ActorSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => [entities.Actor];
}

public sealed class CasterSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => [entities.Caster];
}

public sealed class OwnerSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => [entities.Owner];
}

public class TargetSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => [entities.Target];
}

public sealed class EffectSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => [entities.Effect];
}

public sealed class ActiveTargetSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => [entities.ActiveTarget ?? entities.Target];
}

public sealed class PreviousActiveTargetSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        entities.PreviousActiveTarget != null ? [entities.PreviousActiveTarget] : [];
}

/// <summary>The caster's tiles as the event tells them, else those that it stands on.</summary>
public sealed class CasterTileSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        entities.CasterTiles != null ? [.. entities.CasterTiles]
        : entities.CasterTile != null ? [entities.CasterTile]
        : entities.Caster?.GetTiles(State) ?? [];
}

/// <summary>The caster's tiles, only as the event tells them.</summary>
public sealed class CasterBossPlatformSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => entities.CasterTiles ?? [];
}

/// <summary>The target's tiles as the event tells them, else those that it stands on.</summary>
public sealed class TargetTilesSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        entities.TargetTiles ?? (entities.TargetTile != null ? [entities.TargetTile] : entities.Target?.GetTiles(State) ?? []);
}

/// <summary>The player whose turn it is.</summary>
public sealed class CurrentPlayerSelector(IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => State.GetCurrentPlayer() is { } player ? [player] : [];
}
