/*
 * Answers questions about an entity by testing its components and following ids through the match
 * state. Ownership leads from the entity, or from the unit of a foot, to a player entity and its
 * PlayerComponent, which holds the player id and team. Tiles are found through a unit's feet, of
 * which the first decides the main tile. Effects are looked up from two sides:
 * EffectsOwnedComponent lists what an entity owns, and an effect's TargetIds lists what it covers.
 * Many lookups answer a missing link with null, NO_ENTITY or an empty list, but those that use
 * GetComponent throw when the component is absent.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnBattle;

/// <summary>Reads of any entity what rules need to know: its kind, its owner, its tiles and its effects.</summary>
public static partial class EntityExtensions
{
    /// <summary>
    /// Accepts null and answers false, so the result of a state lookup can be tested directly;
    /// after true, the compiler knows that the entity is not null.
    /// </summary>
    public static bool IsUnit([NotNullWhen(true)] this IEntity? entity) => entity != null && entity.HasComponent<UnitComponent>();
    public static bool IsTile([NotNullWhen(true)] this IEntity? entity) => entity != null && entity.HasComponent<TileComponent>();
    public static bool IsMachine([NotNullWhen(true)] this IEntity? entity) => entity != null && entity.HasComponent<MachineComponent>();
    public static bool IsPlayer([NotNullWhen(true)] this IEntity? entity) => entity != null && entity.HasComponent<PlayerComponent>();
    public static bool IsUnitFoot(this IEntity entity) => entity.HasComponent<UnitFootComponent>();

    public static bool IsEnvironmentAbility([NotNullWhen(true)] this IEntity? entity) =>
        entity != null && entity.TryGetComponent(out EntityComponent? component) && component.Type == EntityType.EnvironmentAbility;

    public static bool IsMachinePlatform([NotNullWhen(true)] this IEntity? entity) =>
        entity != null && entity.HasComponent<MachinePlatformComponent>();

    /// <summary>Whether it is a unit or a machine.</summary>
    public static bool IsActor([NotNullWhen(true)] this IEntity? entity) => entity.IsUnit() || entity.IsMachine();

    /// <summary>
    /// Without a type, an entity with an EffectComponent is enough.
    /// </summary>
    public static bool IsEffect(this IEntity entity, EffectType? effectType = null) =>
        entity.TryGetComponent(out EffectComponent? effect) && (effectType == null || effect.EffectType == effectType);

    /// <summary>
    /// NO_ENTITY when the entity has no OwnerComponent. The original and the current owner are
    /// stored apart and can differ.
    /// </summary>
    public static EntityId GetOriginalOwnerEntityId(this IEntity entity) =>
        entity.TryGetComponent(out OwnerComponent? owner) ? owner.OriginalPlayerEntityId : EntityId.NO_ENTITY;

    public static EntityId GetCurrentOwnerEntityId(this IEntity entity) =>
        entity.TryGetComponent(out OwnerComponent? owner) ? owner.CurrentPlayerEntityId : EntityId.NO_ENTITY;

    public static IEntity? GetOriginalOwnerEntity(this IEntity entity, IMatchState state) => state.Get(entity.GetOriginalOwnerEntityId());
    public static IEntity? GetCurrentOwnerEntity(this IEntity entity, IMatchState state) => state.Get(entity.GetCurrentOwnerEntityId());

    /// <summary>
    /// A player is its own player and null stays null. Tiles, actors and environment abilities
    /// carry their owner themselves; anything else, such as a foot, is resolved through its unit.
    /// </summary>
    public static IEntity? GetOriginalPlayer(this IEntity? entity, IMatchState state)
    {
        if (entity == null || entity.IsPlayer()) return entity;
        if (entity.IsTile() || entity.IsActor() || entity.IsEnvironmentAbility()) return entity.GetOriginalOwnerEntity(state);
        return entity.GetUnit(state)?.GetOriginalOwnerEntity(state);
    }

    /// <summary>
    /// Unlike GetOriginalPlayer, this sends only feet through their unit. Other entities, effects
    /// included, must have an OwnerComponent of their own for a player to be found.
    /// </summary>
    public static IEntity? GetCurrentPlayer(this IEntity? entity, IMatchState state)
    {
        if (entity == null || entity.IsPlayer()) return entity;
        if (entity.IsUnitFoot()) return entity.GetUnit(state)?.GetCurrentOwnerEntity(state);
        return entity.GetCurrentOwnerEntity(state);
    }

    /// <summary>
    /// Null for null and for an entity that is not a player, so it can end a chain of lookups
    /// without further checks.
    /// </summary>
    public static PlayerComponent? GetPlayerComponent(this IEntity? entity) =>
        entity != null && entity.TryGetComponent(out PlayerComponent? player) ? player : null;

    public static PlayerComponent? GetOriginalPlayerComponent(this IEntity? entity, IMatchState state) =>
        entity.GetOriginalPlayer(state).GetPlayerComponent();

    public static PlayerComponent? GetCurrentPlayerComponent(this IEntity? entity, IMatchState state) =>
        entity.GetCurrentPlayer(state).GetPlayerComponent();

    /// <summary>The id of the entity's first player; -1 when it has none.</summary>
    public static PlayerId GetOriginalPlayerId(this IEntity? entity, IMatchState state) =>
        entity.GetOriginalPlayerComponent(state)?.PlayerId ?? (PlayerId)(-1);

    /// <inheritdoc cref="GetOriginalPlayerId"/>
    public static PlayerId GetCurrentPlayerId(this IEntity? entity, IMatchState state) =>
        entity.GetCurrentPlayerComponent(state)?.PlayerId ?? (PlayerId)(-1);

    /// <summary>As <see cref="GetOriginalPlayerId"/>, but the environment's id where there is no player.</summary>
    public static PlayerId GetOriginalPlayerIdOrEnviromnent(this IEntity? entity, IMatchState state) =>
        (entity.GetOriginalPlayerComponent(state) ?? state.GetPlayerOfType(PlayerType.Environment).GetPlayerComponent())?.PlayerId
        ?? (PlayerId)(-1);

    /// <summary>The team of the entity's first player; the environment when it has none.</summary>
    public static TeamId GetOriginalTeamId(this IEntity? entity, IMatchState state) =>
        entity.GetOriginalPlayerComponent(state)?.TeamId ?? TeamId.Environment;

    /// <inheritdoc cref="GetOriginalTeamId"/>
    public static TeamId GetCurrentTeamId(this IEntity? entity, IMatchState state) =>
        entity.GetCurrentPlayerComponent(state)?.TeamId ?? TeamId.Environment;

    /// <summary>The entity must have a player.</summary>
    public static bool CurrentOwnerIsEnvironment(this IEntity entity, IMatchState state) =>
        entity.GetCurrentPlayerComponent(state)!.Type == PlayerType.Environment;

    public static bool GetUnitFoot(this IEntity entity, [NotNullWhen(true)] out UnitFootComponent? foot) => entity.TryGetComponent(out foot);

    /// <summary>
    /// Gives the tile of a foot, the tile of a unit's first foot, or the tile itself. A unit
    /// without feet, and an entity of another kind, give NO_ENTITY. The order of the feet therefore
    /// matters: changing which one is first changes the main tile.
    /// </summary>
    public static EntityId GetMainTileId(this IEntity? entity, IMatchState state)
    {
        if (entity == null) return EntityId.NO_ENTITY;
        if (entity.GetUnitFoot(out var foot)) return foot.TileId;
        if (entity.TryGetComponent(out UnitComponent? unit)) return unit.Feet.Count == 0 ? EntityId.NO_ENTITY : TileIdOfFoot(unit.Feet[0], state);
        return entity.IsTile() ? entity.Id : EntityId.NO_ENTITY;
    }

    public static IEntity? GetMainTile(this IEntity? entity, IMatchState state) => state.Get(entity.GetMainTileId(state));

    /// <summary>A new list: the tiles that a unit covers in the order of its feet, the tile of a foot, or the tile itself.</summary>
    public static List<EntityId> GetTileIds(this IEntity entity, IMatchState state)
    {
        var tileIds = new List<EntityId>();
        if (entity.TryGetComponent(out UnitComponent? unit))
        {
            // A foot that is missing or on no tile is skipped, so the list can be shorter than the
            // feet and an index in it need not match a foot's.
            foreach (var footId in unit.Feet)
                if (TileIdOfFoot(footId, state) is not EntityId.NO_ENTITY and var tileId)
                    tileIds.Add(tileId);
        }
        else if (entity.TryGetComponent(out UnitFootComponent? foot))
        {
            tileIds.Add(foot.TileId);
        }
        else if (entity.IsTile())
        {
            tileIds.Add(entity.Id);
        }
        return tileIds;
    }

    /// <inheritdoc cref="GetTileIds"/>
    public static List<IEntity> GetTiles(this IEntity entity, IMatchState state)
    {
        // Most units stand on a single tile.
        var tiles = new List<IEntity>(entity.TryGetComponent(out UnitComponent? unit) ? unit.Feet.Count : 1);
        entity.AddTilesTo(tiles, state);
        return tiles;
    }

    /// <summary>The tiles of <see cref="GetTiles"/>, without a new list.</summary>
    public static void AddTilesTo(this IEntity entity, List<IEntity> tiles, IMatchState state)
    {
        // Adds to what the list already holds and does not clear it. An entity that is not a unit
        // adds its main tile, if it has one.
        if (entity.TryGetComponent(out UnitComponent? unit))
        {
            foreach (var footId in unit.Feet)
                if (state.Get(TileIdOfFoot(footId, state)) is { } tile)
                    tiles.Add(tile);
        }
        else if (entity.GetMainTile(state) is { } tile)
        {
            tiles.Add(tile);
        }
    }

    public static UnitPosition GetUnitPosition(this IEntity unit, IMatchState state) => new(unit.GetTiles(state));

    /// <summary>The position from which an actor uses abilities. Machines stand on no tile.</summary>
    public static UnitPosition GetActingPosition(this IEntity actor, IMatchState state) => actor.IsMachine() ? UnitPosition.NullPosition() : actor.GetUnitPosition(state);

    /// <summary>Whether the position is the unit's own, however its tiles are ordered.</summary>
    public static bool IsAt(this IEntity unit, UnitPosition position, IMatchState state)
    {
        // The list is borrowed from a pool and given up when the method returns, so the position
        // built on it is used for this comparison only and must not be kept.
        using var tiles = ListPool<IEntity>.GetDisposable();
        unit.AddTilesTo(tiles, state);
        return position.Equals(new UnitPosition(tiles));
    }

    /// <summary>The entity must stand on a tile.</summary>
    public static AxialCoordinate GetPosition(this IEntity entity, IMatchState state)
    {
        var tile = entity.GetMainTile(state);
        // The main tile depends on the first foot alone. If that foot has no tile but the second
        // has, the second foot's tile gives the position; only a unit with no tile at all causes
        // the error.
        if (tile == null)
        {
            var tiles = entity.GetTiles(state);
            tile = tiles.Count > 0 ? tiles[0] : throw new ArgumentOutOfRangeException(nameof(entity), entity, "It stands on no tile");
        }
        return tile.GetComponent<PositionComponent>().Coordinate;
    }

    /// <summary>
    /// The tile must have a PositionComponent.
    /// </summary>
    public static Position TileToPosition(this IEntity tile)
    {
        var position = tile.GetComponent<PositionComponent>();
        return new(position.Column, position.Row);
    }

    /// <summary>
    /// Null when no earlier position is recorded for this turn. The unit must have a
    /// MovementComponent, so this cannot be asked of a tile.
    /// </summary>
    public static UnitPosition? GetPreviousPositionThisTurn(this IEntity unit, IMatchState state) =>
        unit.GetComponent<MovementComponent>().PreviousPositionThisTurn?.ToUnitPosition(state);

    /// <summary>The tiles that the unit would cover with its main tile there. The list ends before the first tile that would lie off the board.</summary>
    public static UnitPosition GetUnitPositionAtTile(this IEntity unit, IEntity toTile, IMatchState state)
    {
        // A unit with fewer than two feet needs no offsets, so its own position is not read and it
        // may stand on no tile yet. A larger unit must already be on the board, because its shape
        // is taken from where it stands.
        if (unit.GetFeetCount() < 2) return new(toTile);
        var main = unit.GetPosition(state).ToCubeCoordinate();
        var target = toTile.GetCoordinates().ToCubeCoordinate();
        var tiles = new List<IEntity>();
        foreach (var tile in unit.GetTiles(state))
        {
            // The offset points from the tile back to the main tile, so subtracting it moves the
            // target the same way as the tile lies from the main one. Along one axis, with the
            // main tile at 2, the other at 3 and the target at 7, the offset is -1 and the covered
            // tile is 7 - (-1) = 8.
            var offset = main - tile.GetCoordinates().ToCubeCoordinate();
            // Stopping here leaves fewer tiles than the unit covers now. A unit of two feet whose
            // second tile would be off the board gets a position of one tile, so callers must
            // compare the size before they place it.
            if (state.GetTileAt((target - offset).ToAxialCoordinate()) is not { } covered) break;
            tiles.Add(covered);
        }
        return new(tiles);
    }

    /// <summary>
    /// Keeps the order of the given tiles and holds equal positions once. Positions cut short at
    /// the edge of the board are included.
    /// </summary>
    public static OrderedSet<UnitPosition> GetUnitPositionsAtTiles(this IEntity unit, IEnumerable<IEntity> tiles, IMatchState state)
    {
        var positions = new OrderedSet<UnitPosition>();
        foreach (var tile in tiles) positions.Add(unit.GetUnitPositionAtTile(tile, state));
        return positions;
    }

    /// <summary>Whether the entity owns an effect of the type.</summary>
    public static bool IsOwnerOfEffect(this IEntity entity, IMatchState state, EffectType requestedEffectType, bool onlyActive)
    {
        // The entity must have an EffectsOwnedComponent, or this throws. Ids that no longer lead
        // to an effect are passed over.
        foreach (var effectId in entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
            if (EffectOf(effectId, state) is { } effect && effect.EffectType == requestedEffectType && (effect.IsActive || !onlyActive))
                return true;
        return false;
    }

    /// <summary>Whether an active effect of the type covers the entity.</summary>
    public static bool IsTargetOfEffect(this IEntity entity, IMatchState state, EffectType requestedEffectType)
    {
        // An entity keeps no list of the effects that cover it, so all playing effects are
        // searched. The cost grows with their number, and everything in this pool must have an
        // EffectComponent.
        foreach (var playing in state.GetPool(EntityPool.PlayingEffects))
        {
            var effect = playing.GetComponent<EffectComponent>();
            if (effect.EffectType == requestedEffectType && effect.IsActive && effect.TargetIds.Contains(entity.Id)) return true;
        }
        return false;
    }

    /// <summary>
    /// The flag applies to owned effects only; an effect that merely covers the entity must be
    /// active in either case. With onlyActive false, an inactive effect counts for its owner but
    /// not for another target.
    /// </summary>
    public static bool HasEffect(this IEntity entity, IMatchState state, EffectType requestedEffectType, bool onlyActive) =>
        entity.IsOwnerOfEffect(state, requestedEffectType, onlyActive) || entity.IsTargetOfEffect(state, requestedEffectType);

    /// <summary>
    /// Each tile is asked both for effects it owns, active or not, and for active effects that
    /// cover it, so tiles need an EffectsOwnedComponent. A unit on no tile gives false.
    /// </summary>
    public static bool IsOnTileWithEffect(this IEntity unit, EffectType effectType, IMatchState state)
    {
        foreach (var tile in unit.GetTiles(state))
            if (tile.HasEffect(state, effectType, onlyActive: false))
                return true;
        return false;
    }

    public static bool IsOwnerOfOneOfEffects(this IEntity entity, IEffectsQuery query, ICollection<EffectType> effectTypes, bool onlyActive) =>
        query.IsOwnerOfOneOfEffects(entity, effectTypes, onlyActive);

    public static bool IsTargetOfOneOfEffects(this IEntity entity, IEffectsQuery query, ICollection<EffectType> effectTypes, bool onlyActive) =>
        query.IsTargetOfOneOfEffects(entity, effectTypes, onlyActive);

    /// <summary>
    /// Here the flag is passed on for both owned and covering effects, unlike in HasEffect, where
    /// it concerns ownership alone.
    /// </summary>
    public static bool HasOneOfEffects(this IEntity entity, IEffectsQuery effectsQuery, ICollection<EffectType> effectTypes, bool onlyActive) =>
        entity.IsOwnerOfOneOfEffects(effectsQuery, effectTypes, onlyActive) || entity.IsTargetOfOneOfEffects(effectsQuery, effectTypes, onlyActive);

    /// <summary>Whether the entity owns an effect, active or not, that helps it or harms it, as <paramref name="effectType"/> says.</summary>
    public static bool IsOwnerOfEffectOfType(this IEntity entity, IMatchState state, IEffectsDatabase effectsDatabase, UnitEffectType effectType) =>
        FirstOwnedEffectOfType(entity, state, effectsDatabase, effectType) != null;

    /// <summary>Whether the first helpful or harmful effect that the entity owns also covers the entity itself.</summary>
    public static bool IsTargetOfEffectOfType(this IEntity entity, IMatchState state, IEffectsDatabase effectsDatabase, UnitEffectType effectType) =>
        FirstOwnedEffectOfType(entity, state, effectsDatabase, effectType) is { } effect && effect.TargetIds.Contains(entity.Id);

    public static bool HasEffectOfType(this IEntity entity, IMatchState state, IEffectsDatabase effectsDatabase, UnitEffectType effectType) =>
        entity.IsOwnerOfEffectOfType(state, effectsDatabase, effectType) || entity.IsTargetOfEffectOfType(state, effectsDatabase, effectType);

    /// <summary>
    /// Searches in one direction: the entity must own the effect and the other must be the bonded
    /// one. To find a bond owned by the other side, swap the two. With several matches, the one
    /// added first is returned.
    /// </summary>
    public static IEntity? TryGetBondEffect(this IEntity entity, IMatchState state, EffectType requestedEffectType, IEntity bondedEntity)
    {
        foreach (var effectId in entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
            if (state.Get(effectId) is { } effect && effect.IsEffect(requestedEffectType) &&
                effect.TryGetComponent(out BondComponent? bond) && bond.BondedEntityId == bondedEntity.Id)
                return effect;
        return null;
    }

    public static bool HasBondEffect(this IEntity entity, IMatchState state, EffectType requestedEffectType, IEntity bondedEntity) =>
        entity.TryGetBondEffect(state, requestedEffectType, bondedEntity) != null;

    /// <summary>A new list of the effects that the entity owns, all or those of the type.</summary>
    public static List<IEntity> GetOwnedEffects(this IEntity entity, IMatchState state, EffectType? requestedEffectType = null)
    {
        // Because the result is separate from ActiveEffectIds, a caller can remove effects from
        // the entity while going through it; changing the id list inside a foreach over it would
        // throw.
        var effects = new List<IEntity>();
        foreach (var effectId in entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
            if (state.Get(effectId) is { } effect && effect.IsEffect(requestedEffectType))
                effects.Add(effect);
        return effects;
    }

    /// <summary>
    /// The first match in the order of ActiveEffectIds, whether active or not; later effects of the
    /// same type are not reported.
    /// </summary>
    public static IEntity? GetOwnedEffect(this IEntity entity, IMatchState state, EffectType effectType)
    {
        foreach (var effectId in entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
            if (state.Get(effectId) is { } effect && effect.IsEffect(effectType))
                return effect;
        return null;
    }

    /// <summary>A new list of the effects of the type that come from an ability or effect of the entity.</summary>
    public static List<IEntity> GetEffectsBySourceUnit(this IEntity entity, IMatchState state, EffectType effectType)
    {
        var effects = new List<IEntity>();
        // Goes through the effects of the whole state, since an effect's source and owner are
        // separate fields: one created by this entity may be listed under another owner.
        // GetOwnedEffects would miss it.
        foreach (var effect in state.GetAllWith<EffectComponent>())
            if (effect.TryGetComponent(out EffectComponent? component) && component.SourceUnitId == entity.Id && component.EffectType == effectType)
                effects.Add(effect);
        return effects;
    }

    public static EffectType? GetEffectType(this IEntity effect) => effect.TryGetComponent(out EffectComponent? component) ? component.EffectType : null;
    /// <summary>
    /// Gives 0 for an entity that is not an effect; an EffectComponent starts at level 1.
    /// </summary>
    public static int GetEffectLevel(this IEntity effect) => effect.TryGetComponent(out EffectComponent? component) ? component.Level : 0;

    /// <summary>The effect that this one is a part of.</summary>
    public static IEntity? GetParentEffect(this IEntity entity, IMatchState state) =>
        entity.TryGetComponent(out EffectComponent? effect) ? state.Get(effect.ParentEffect) : null;

    /// <summary>
    /// A missing foot, an entity that is not a foot and a foot on no tile all give NO_ENTITY, so
    /// callers need a single check.
    /// </summary>
    private static EntityId TileIdOfFoot(EntityId footId, IMatchState state) =>
        state.Get(footId) is { } foot && foot.TryGetComponent(out UnitFootComponent? component) ? component.TileId : EntityId.NO_ENTITY;

    private static EffectComponent? EffectOf(EntityId effectId, IMatchState state) =>
        state.Get(effectId) is { } effect && effect.TryGetComponent(out EffectComponent? component) ? component : null;

    /// <summary>
    /// Stops at the first match and ignores whether it is active. IsTargetOfEffectOfType looks at
    /// this one alone: if an entity owns two harmful effects and only the second covers it, the
    /// answer there is false.
    /// </summary>
    private static EffectComponent? FirstOwnedEffectOfType(IEntity entity, IMatchState state, IEffectsDatabase effectsDatabase, UnitEffectType effectType)
    {
        foreach (var effectId in entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
            if (EffectOf(effectId, state) is { } effect && effectsDatabase.GetEffect(effect.EffectType).GetUnitEffectType() == effectType)
                return effect;
        return null;
    }
}

public static class EntityListExtensions
{
    /// <summary>
    /// The ids keep the order and number of the entities, duplicates included, so an index is valid
    /// in both lists. Entries must not be null.
    /// </summary>
    public static List<EntityId> GetIds(this IReadOnlyList<IEntity> entities)
    {
        var ids = new List<EntityId>(entities.Count);
        for (var i = 0; i < entities.Count; i++) ids.Add(entities[i].Id);
        return ids;
    }
}
