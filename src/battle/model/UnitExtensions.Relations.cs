using System.Diagnostics.CodeAnalysis;

namespace KalnBattle;

public static partial class UnitExtensions
{
    /// <summary>Whether both units are of one team. An entity without a player belongs to the environment's team.</summary>
    public static bool IsFriend(
        [NotNullWhen(true)] this IEntity? unit, [NotNullWhen(true)] IEntity? other, UnitTeamSelectionType selectionType, IMatchState state) =>
        unit != null && other != null && selectionType switch
        {
            UnitTeamSelectionType.ByCurrentTeam => unit.GetCurrentTeamId(state) == other.GetCurrentTeamId(state),
            UnitTeamSelectionType.ByOriginalTeam => unit.GetOriginalTeamId(state) == other.GetOriginalTeamId(state),
            _ => false,
        };

    /// <inheritdoc cref="IsFriend(IEntity, IEntity, UnitTeamSelectionType, IMatchState)"/>
    public static bool IsFriend([NotNullWhen(true)] this IEntity? unit, [NotNullWhen(true)] IEntity? other, IMatchState state) =>
        unit.IsFriend(other, UnitTeamSelectionType.ByCurrentTeam, state);

    /// <summary>Whether the units are of different teams; false when one of them is null.</summary>
    public static bool IsEnemy(
        [NotNullWhen(true)] this IEntity? unit, [NotNullWhen(true)] IEntity? otherUnit, UnitTeamSelectionType selectionType, IMatchState state) =>
        unit != null && otherUnit != null && !unit.IsFriend(otherUnit, selectionType, state);

    /// <inheritdoc cref="IsEnemy(IEntity, IEntity, UnitTeamSelectionType, IMatchState)"/>
    public static bool IsEnemy([NotNullWhen(true)] this IEntity? unit, [NotNullWhen(true)] IEntity? otherUnit, IMatchState state) =>
        unit.IsEnemy(otherUnit, UnitTeamSelectionType.ByCurrentTeam, state);

    /// <inheritdoc cref="IsEnemy(IEntity, IEntity, UnitTeamSelectionType, IMatchState)"/>
    public static bool IsEnemy([NotNullWhen(true)] this IEntity? unit, EntityId other, IMatchState state) => unit.IsEnemy(state.Get(other), state);

    public static bool IsFriendOrHasFriendlyUnitOnIt(this IEntity? entity, IEntity? unit, IMatchState state) =>
        unit.IsUnit() && entity.GetUnit(state).IsFriend(unit, state);

    public static bool IsControlledByCurrentPlayer(this IEntity unit, IMatchState state) =>
        unit.IsActor() && unit.GetCurrentOwnerEntityId() == state.GetCurrentPlayerEntityId();

    /// <summary>Whether a human controls the unit now; false while the computer plays for the human.</summary>
    public static bool IsControlledByHumanPlayer(this IEntity unit, IMatchState state) =>
        unit.IsActor() && unit.GetCurrentPlayerComponent(state)?.Type == PlayerType.Human;

    public static bool IsOwnerOverridden(this IEntity target) => target.GetComponent<OwnerComponent>().IsOverridden();

    /// <summary>The id in the configuration; empty for an entity that is neither unit nor machine.</summary>
    public static string GetUnitId(this IEntity unit) => unit.GetBaseUnitComponent()?.Id ?? "";

    /// <inheritdoc cref="GetUnitId"/>
    public static string GetUnitIdWithoutLevel(this IEntity unit) =>
        unit.IsUnit() ? UnitNamingConventions.GetUnitIdWithoutLevel(unit.GetUnitId()) : unit.GetUnitId();

    /// <param name="unitId">Without a level.</param>
    public static bool HasUnitId(this IEntity? unit, string unitId, IMatchState state) =>
        unit.GetUnit(state) is { } found && found.GetUnitIdWithoutLevel() == unitId;

    /// <summary>The id by which the unit's look is found: its visual id, or else its unit id.</summary>
    public static string GetVisualUnitId(this IEntity unit) =>
        unit.GetBaseUnitComponent() is { VisualId.Length: > 0 } component ? component.VisualId : unit.GetUnitId();

    public static bool HasVisualUnitId(this IEntity? unit, string unitId, IMatchState state) =>
        unit.GetUnit(state) is { } found && found.GetVisualUnitId() == unitId;

    /// <summary>The id under which quests count the unit: its quest id, or else that of its look.</summary>
    public static string GetQuestUnitId(this IEntity unit) =>
        unit.GetBaseUnitComponent() is { QuestUnitId.Length: > 0 } component ? component.QuestUnitId : unit.GetVisualUnitId();

    /// <summary>A new list, empty for any entity but a unit.</summary>
    public static List<EntityId> GetUnitFeetIds(this IEntity unit) => unit.GetUnitFeetIdsNoTypeCheck();

    /// <inheritdoc cref="GetUnitFeetIds"/>
    public static List<EntityId> GetUnitFeetIdsNoTypeCheck(this IEntity unit) =>
        unit.TryGetComponent(out UnitComponent? component) ? [.. component.Feet] : [];

    /// <summary>The feet of the unit, or of the one on the tile; there must be one.</summary>
    public static List<IEntity> GetUnitFeet(this IEntity unit, IMatchState state) =>
        state.Get(unit.GetUnit(state)!.GetComponent<UnitComponent>().Feet);

    public static int GetFeetCount(this IEntity unit) =>
        unit.TryGetComponent(out UnitComponent? component) ? component.Feet.Count : 0;

    public static bool IsMultiTileUnit(this IEntity unit) => unit.IsMultiTileUnitNoTypeCheck();

    public static bool IsMultiTileUnitNoTypeCheck(this IEntity unit) =>
        unit.TryGetComponent(out UnitComponent? component) && component.Feet.Count > 1;

    /// <summary>The entity that caused the unit's latest death; null while the unit is alive.</summary>
    public static IEntity? GetKiller(this IEntity unit, IMatchState state) =>
        !unit.IsAlive(state) && unit.GetComponent<UnitComponent>().DeathCircumstances is { Count: > 0 } deaths ? state.Get(deaths[^1].Unit) : null;

    /// <summary>All entities that ever killed the unit, by ascending id. Killers that no longer exist stand first, as null.</summary>
    public static SortedSet<IEntity?> GetKillers(this IEntity unit, IMatchState state)
    {
        var killers = new SortedSet<IEntity?>();
        foreach (var death in unit.GetComponent<UnitComponent>().DeathCircumstances) killers.Add(state.Get(death.Unit));
        return killers;
    }

    /// <summary>The entity that made the unit flee; null when it has not fled.</summary>
    public static IEntity? GetFleeTriggerer(this IEntity unit, IMatchState state) =>
        unit.HasFled() && unit.GetComponent<UnitComponent>().FleeCircumstances is { Count: > 0 } flights ? state.Get(flights[^1].Unit) : null;

    /// <summary>A new list of the entities that this one created.</summary>
    public static List<IEntity> GetChildren(this IEntity unit, IMatchState state, Predicate<IEntity>? selector = null)
    {
        var children = new List<IEntity>();
        if (unit.TryGetComponent(out ParentComponent? parent))
            foreach (var childId in parent.ChildrenIds)
                if (state.Get(childId) is { } child && (selector == null || selector(child)))
                    children.Add(child);
        return children;
    }

    public static List<IEntity> GetChildrenUnits(this IEntity unit, IMatchState state) => unit.GetChildren(state, child => child.IsUnit());

    /// <param name="root">Returns the first ancestor instead of the direct parent.</param>
    public static IEntity? GetParent(this IEntity childUnit, IMatchState state, bool root)
    {
        if (!childUnit.TryGetComponent(out ChildComponent? child) || state.Get(child.ParentId) is not { } parent) return null;
        return root ? parent.GetParent(state, root) ?? parent : parent;
    }

    public static IEntity? GetParentUnit(this IEntity childUnit, IMatchState state) =>
        childUnit.GetParent(state, root: false) is { } parent && parent.IsUnit() ? parent : null;
}
