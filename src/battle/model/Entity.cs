/*
 * Stores an entity as an id and an array with one slot per component class, indexed by component
 * id. The extension methods read a slot and check its type; ComponentIdOf supplies the index for a
 * class without a search on each call. They cast to Entity, so another implementation of IEntity
 * would fail there.
 */
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace KalnBattle;

public sealed partial class Entity(EntityId id) : IEntity, IComparable
{
    /// <summary>The components of the entity, by component id.</summary>
    internal readonly IComponent?[] Components = new IComponent?[BaseComponent.ComponentAmount];

    public EntityId Id { get; } = id;

    /// <summary>
    /// Replaces a component with the same id, since there is one slot for each.
    /// </summary>
    public void AddComponent(IComponent component) => Components[(int)component.GetComponentId()] = component;

    public bool HasComponent(ComponentId componentId) => Components[(int)componentId] != null;

    /// <summary>
    /// A new list in ascending order of component id. The components in it are the entity's own, so
    /// changing one changes the entity.
    /// </summary>
    public List<IComponent> GetComponents()
    {
        var present = new List<IComponent>();
        foreach (var component in Components)
            if (component != null)
                present.Add(component);
        return present;
    }

    /// <summary>
    /// Empties the slots but keeps the id. Afterwards TryGetComponent returns false and
    /// GetComponent throws.
    /// </summary>
    public void Destroy() => Array.Clear(Components);

    /// <summary>
    /// Copies through each component's own Copy, which must duplicate its lists, or both entities
    /// would share them. The id stays the same, so the copy equals this entity.
    /// </summary>
    public IEntity Copy()
    {
        var copy = new Entity(Id);
        for (var i = 0; i < Components.Length; i++)
            copy.Components[i] = Components[i]?.Copy();
        return copy;
    }

    /// <summary>
    /// Makes the content match the other entity's, also emptying slots that are empty there. The id
    /// stays, and components fetched earlier no longer belong to this entity.
    /// </summary>
    internal void TakeOver(Entity other)
    {
        for (var i = 0; i < Components.Length; i++) Components[i] = other.Components[i]?.Copy();
    }

    public bool Equals(IEntity? other) => other != null && other.Id == Id;

    public override int GetHashCode() => (int)Id;

    public int CompareTo(object? obj) => obj is IEntity other ? ((int)Id).CompareTo((int)other.Id) : 0;
}

public static partial class EntityExtensions
{
    // The methods that read components are not members of IEntity because generic interface methods are looked up at run time, while these are inlined to an array access and a type comparison.

    /// <summary>The component of class <typeparamref name="T"/>; fails when the entity has none.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static T GetComponent<T>(this IEntity entity) where T : BaseComponent =>
        entity.GetComponent<T>(ComponentIdOf<T>.Value);

    /// <summary>As <see cref="GetComponent{T}(IEntity)"/>, for a <typeparamref name="T"/> that several component classes share.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static T GetComponent<T>(this IEntity entity, ComponentId componentId) where T : class, IComponent =>
        ((Entity)entity).Components[(int)componentId] as T ?? throw MissingComponent<T>(entity, componentId);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool TryGetComponent<T>(this IEntity entity, [NotNullWhen(true)] out T? component) where T : BaseComponent =>
        entity.TryGetComponent(ComponentIdOf<T>.Value, out component);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool TryGetComponent<T>(this IEntity entity, ComponentId componentId, [NotNullWhen(true)] out T? component)
        where T : class, IComponent
    {
        // The result is null both for an empty slot and for a component that is not a T.
        component = ((Entity)entity).Components[(int)componentId] as T;
        return component != null;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool HasComponent<T>(this IEntity entity) where T : BaseComponent =>
        ((Entity)entity).Components[(int)ComponentIdOf<T>.Value] != null;

    /// <summary>
    /// Kept out of line so that the inlined readers stay small. The message contains the entity's
    /// text, so ToString must not come back here for the same missing component.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static InvalidOperationException MissingComponent<T>(IEntity entity, ComponentId componentId) =>
        new($"Entity {entity} does not have a {typeof(T).Name} with the componentId {(int)componentId}");
}

/// <summary>
/// A static field of a generic class exists once per T, so the lookup by type runs once for each
/// component class.
/// </summary>
internal static class ComponentIdOf<T> where T : BaseComponent
{
    public static readonly ComponentId Value = BaseComponent.ComponentIds[typeof(T)];
}
