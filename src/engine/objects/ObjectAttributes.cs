namespace Engine;

// Copies of an engine component keep its settings: the properties with a public setter that store their value themselves or in
// a private field of the same name (`Text` in `_text`), and the contents of its public lists and dictionaries.
// Copies of all other components keep the public fields that can be set. What is neither this nor marked is state and starts afresh.

/// <summary>
/// Says only that copies keep a field that they would not keep otherwise. Copies share a record with the original, unless it has marked fields: then each gets its own, whose references lead to its own parts.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SettingAttribute : Attribute;

/// <summary>Marks a settable property that belongs to an object's state: copies start with its initial value.</summary>
[AttributeUsage(AttributeTargets.Property)]
internal sealed class StateAttribute : Attribute;

/// <summary>Gives the component's object a <see cref="RectTransform"/>.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class NeedsRectAttribute : Attribute;

/// <summary><see cref="Behaviour.EngineStep"/> runs in this phase of each frame while the component is enabled.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class StepInAttribute(Phase phase) : Attribute
{
    public Phase Phase => phase;
}

/// <summary><see cref="World.Live{T}"/> lists the enabled components of this class and its subclasses.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
internal sealed class ListedAttribute : Attribute;
