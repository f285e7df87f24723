using Engine;

namespace KalnClient;

/// <summary>What a tap on something tells about it.</summary>
public sealed class Explanation : Behaviour
{
    internal Action<DynamicTooltipDefinition> Write = null!;

    internal void Show()
    {
        DynamicTooltipDefinition rows = new();
        Write(rows);
        if (!rows.IsEmpty) GetInParents<IWidgetOwner>(inactive: true)?.TooltipManager?.ShowDynamicTooltip(SceneObject, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }
}

public static class ExplanationExtensions
{
    /// <summary>A tap explains it: what it is, and what it is good for. Both are terms with the same parameters.</summary>
    public static T Explain<T>(this T it, string title, string text = "", params (string Name, object? Value)[] parameters) where T : Component => it.Explain(rows =>
    {
        rows.AddTitle(label => label.Show(title, parameters));
        if (text != "") rows.AddSeparator().AddDescription(label => label.Show(text, parameters));
    });

    /// <inheritdoc cref="Explain{T}(T, string, string, ValueTuple{string, object}[])"/>
    /// <param name="write">Adds the rows when somebody taps, from what is shown by then; none for nothing to tell. A later call takes the place of an earlier one.</param>
    public static T Explain<T>(this T it, Action<DynamicTooltipDefinition> write) where T : Component
    {
        if (it.Get<Explanation>() is { } explanation) explanation.Write = write;
        else
        {
            explanation = it.SceneObject.Add<Explanation>();
            explanation.Write = write;
            it.Tap(explanation.Show);
        }
        return it;
    }
}
