namespace KalnMeta;

/// <summary>What live events change about battles and experience.</summary>
public interface IModifierProgression
{
    /// <returns>None when there are none.</returns>
    List<AModifier>? GetActiveModifiers(params List<IFilter> filters);

    /// <inheritdoc cref="GetActiveModifiers"/>
    List<T>? GetActiveModifiers<T>(params List<IFilter> filters) where T : AModifier;

    /// <summary>To be called by an event that has changed its own modifiers.</summary>
    void OnModifiersChanged();
}
