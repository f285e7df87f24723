/*
 * Carries out the commands that fill a template, with one handler for each command class. The base
 * class checks the class of a command and skips it when there is no part; only then does it pass
 * it to Apply. Except for modifiers, Apply composes the parameter into plain text through the
 * given delegate and then sets absolute values on the part, so repeating a command does not add
 * up. InitLocator has to run before the first command, because it hides the labels that text
 * commands later show.
 */
using System.Globalization;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Composes a text of the configuration by filling in its parameters.</summary>
public delegate string ComposeText(string? text, IStringReplaceParameters? parameters);

/// <summary>Base class for handlers of one class of commands. Others are refused.</summary>
public abstract class AUiComposerCommandHandler<T> : IUiComposerCommandHandler where T : class, IUiComposerCommand
{
    /// <summary>
    /// Runs for each marked part whatever its kind, so an override must check that the part
    /// concerns it.
    /// </summary>
    public virtual void InitLocator(Transform locator) { }

    /// <summary>
    /// A command without a part does nothing and logs nothing, while one of the wrong class is
    /// logged even then.
    /// </summary>
    public void ApplyCommand(IUiComposerCommand command, Transform? locator, IStringReplaceParameters? parameters, bool isReapplied, string target)
    {
        if (command is not T known) ComposerLog.Error($"Unsupported IUiComposerCommand {command.GetType().Name}");
        else if (locator != null) Apply(known, locator, parameters, isReapplied, target);
    }

    protected abstract void Apply(T command, Transform locator, IStringReplaceParameters? parameters, bool isReapplied, string target);

    protected static void LogUnreadable(string text, string? parameter) => ComposerLog.Error($"Failed to parse size from parameter {text}, original parameter was {parameter}");

    /// <returns>The number behind the prefix, whose capitals matter; null when there is none.</returns>
    protected static int? NumberAfter(string text, string prefix) =>
        text.StartsWith(prefix, StringComparison.Ordinal) && int.TryParse(text.AsSpan(prefix.Length), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
}

/// <summary>Shows texts in labels, which follow the language.</summary>
public sealed class UiComposerTextCommandHandler(ComposeText compose) : AUiComposerCommandHandler<UiComposerTextCommand>
{
    /// <summary>Hides a label until a command fills it.</summary>
    public override void InitLocator(Transform locator)
    {
        if (locator.Get<TextLabel>() != null) locator.SceneObject.SetActive(false);
    }

    /// <summary>Sets the text of a part. Can also be called after the template was composed.</summary>
    public void UpdateLocator(Transform locator, string? text, IStringReplaceParameters? parameters)
    {
        // A part without a label keeps its active state too, even for an empty text.
        if (locator.Get<TextLabel>() is not { } label) return;
        // Visibility is decided here, once. The label receives the function instead of its result,
        // so it can compose again later from the same text and parameters object.
        var isThere = Compose() != "";
        if (isThere) label.Say(Compose);
        locator.SceneObject.SetActive(isThere);

        string Compose() => TextComposition.RemoveParameters(compose(text, parameters));
    }

    protected override void Apply(UiComposerTextCommand command, Transform locator, IStringReplaceParameters? parameters, bool isReapplied, string target)
    {
        UpdateLocator(locator, command.parameter, parameters);
        // Checked here although Tell checks as well, so that the text is not composed again just
        // for a log that is off.
        if (UiComposerCommandDebug.Enabled) UiComposerCommandDebug.Tell($"Text {target} \"{TextComposition.RemoveParameters(compose(command.parameter, parameters))}\" ({command.parameter})");
    }
}

/// <summary>
/// Shows or hides a part, or picks one of its children by index. With four children, "2" shows the
/// third and hides the others, "9" hides them all, and the part's own state stays as it was.
/// </summary>
public sealed class UiComposerToggleCommandHandler(ComposeText compose) : AUiComposerCommandHandler<UiComposerToggleCommand>
{
    protected override void Apply(UiComposerToggleCommand command, Transform locator, IStringReplaceParameters? parameters, bool isReapplied, string target)
    {
        var value = TextComposition.RemoveParameters(compose(command.parameter, parameters));
        // The order matters: "false" and "0" are not empty, so the last branch would show the part
        // for both. "0" is an index, not a false.
        if (bool.TryParse(value, out var isShown)) locator.SceneObject.SetActive(isShown);
        else if (int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out var chosen))
            for (var i = 0; i < locator.ChildCount; i++) locator.Child(i).SceneObject.SetActive(i == chosen);
        else locator.SceneObject.SetActive(value != "");
        UiComposerCommandDebug.Tell($"Toggle {target} {value} ({command.parameter})");
    }
}

public sealed class UiComposerSizeCommandHandler(ComposeText compose) : AUiComposerCommandHandler<UiComposerSizeCommand>
{
    protected override void Apply(UiComposerSizeCommand command, Transform locator, IStringReplaceParameters? parameters, bool isReapplied, string target)
    {
        var text = compose(command.parameter, parameters);
        // At most one of the two is set, as the text starts with one prefix. "w=120" gives (120,
        // null); "w=120 h=40" gives neither, since the rest must be a whole number.
        var (width, height) = (NumberAfter(text, "w="), NumberAfter(text, "h="));
        if ((width ?? height) is not { } amount)
        {
            LogUnreadable(text, command.parameter);
            return;
        }
        if (locator.Get<LayoutElement>() is { } element)
        {
            if (width != null) element.MinWidth = element.PreferredWidth = amount;
            else element.MinHeight = element.PreferredHeight = amount;
        }
        // The other axis keeps its size.
        if (locator is RectTransform rect) rect.SizeDelta = width != null ? rect.SizeDelta with { X = amount } : rect.SizeDelta with { Y = amount };
        UiComposerCommandDebug.Tell($"Size {target} {text} ({command.parameter})");
    }
}

public sealed class UiComposerPadCommandHandler(ComposeText compose) : AUiComposerCommandHandler<UiComposerPadCommand>
{
    protected override void Apply(UiComposerPadCommand command, Transform locator, IStringReplaceParameters? parameters, bool isReapplied, string target)
    {
        var text = compose(command.parameter, parameters);
        // Zero counts as a number here, so "left=0" clears the left padding and is not taken as
        // missing.
        var (left, right, top, bottom) = (NumberAfter(text, "left="), NumberAfter(text, "right="), NumberAfter(text, "top="), NumberAfter(text, "bottom="));
        if ((left ?? right ?? top ?? bottom) == null)
        {
            LogUnreadable(text, command.parameter);
            return;
        }
        if (((LayoutGroup?)locator.Get<VerticalLayout>() ?? (LayoutGroup?)locator.Get<HorizontalLayout>() ?? locator.Get<GridLayout>()) is { } group)
        {
            var now = group.Padding;
            // Sides not named keep their value: "top=8" turns 4, 4, 4, 4 into 4, 4, 8, 4 in the
            // order left, right, top, bottom.
            group.Padding = new(left ?? now.Left, right ?? now.Right, top ?? now.Top, bottom ?? now.Bottom);
        }
        UiComposerCommandDebug.Tell($"Pad {target} {text} ({command.parameter})");
    }
}

/// <param name="customParser">Reads modifiers that only the game knows; null for none.</param>
public sealed class UiComposerModifierCommandHandler(ISceneObjectModifierParser? customParser) : AUiComposerCommandHandler<UiComposerModifierCommand>
{
    protected override void Apply(UiComposerModifierCommand command, Transform locator, IStringReplaceParameters? parameters, bool isReapplied, string target)
    {
        // The modifiers change the present values, so that applying them twice would add up.
        if (isReapplied) return;
        // The callback hands each term back unchanged, so unlike the other handlers this one does
        // not use a ComposeText delegate.
        var text = TextComposition.GetCompositeText(command.modifiers, parameters, static (term, _) => term);
        SceneObjectModifierParser.ParseAndApplyModifiers([locator.SceneObject], text, customParser);
        UiComposerCommandDebug.Tell($"Modifier {target} {text} ({command.modifiers})");
    }
}
