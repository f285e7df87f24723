namespace KalnMeta;

/// <summary>The changes that live events make to battles and experience.</summary>
public interface IModifierProgression
{
    /// <returns>Null when there are none.</returns>
    List<AModifier>? GetActiveModifiers(params List<IFilter> filters);

    /// <inheritdoc cref="GetActiveModifiers"/>
    List<T>? GetActiveModifiers<T>(params List<IFilter> filters) where T : AModifier;

    /// <summary>Called by an event that has changed its own modifiers.</summary>
    void OnModifiersChanged();
}
