using Engine;
using Engine.Views;

namespace KalnClient;

public static class LabelExtensions
{
    /// <summary>Shows a term in the player's language, also after the language has changed. A text that is no term is shown as it is.</summary>
    public static TextLabel Say(this TextLabel label, string text, params ReadOnlySpan<(string Name, object? Value)> parameters)
    {
        if (IsTerm(text)) label.Words().Show(text, parameters);
        else
        {
            if (label.Get<ComposedText>() is { } composed) EngineObject.DestroyNow(composed);
            // The label's Localize would bring back its own text when the language changes.
            if (label.Get<Localize>() is { } term) EngineObject.DestroyNow(term);
            label.Text = text;
        }
        return label;
    }

    /// <summary>Shows the text that a method of <see cref="KalnLocalization"/> sets.</summary>
    public static TextLabel Say(this TextLabel label, Action<Localize> text)
    {
        text(label.Words());
        return label;
    }

    /// <inheritdoc cref="Say(TextLabel, Action{Localize})"/>
    public static TextLabel Say<T>(this TextLabel label, Action<Localize, T> text, T value)
    {
        text(label.Words(), value);
        return label;
    }

    /// <inheritdoc cref="Say(TextLabel, Action{Localize})"/>
    public static TextLabel Say<T1, T2>(this TextLabel label, Action<Localize, T1, T2> text, T1 first, T2 second)
    {
        text(label.Words(), first, second);
        return label;
    }

    /// <inheritdoc cref="Say(TextLabel, Action{Localize})"/>
    public static TextLabel Say<T1, T2, T3>(this TextLabel label, Action<Localize, T1, T2, T3> text, T1 first, T2 second, T3 third)
    {
        text(label.Words(), first, second, third);
        return label;
    }

    /// <inheritdoc cref="Say(TextLabel, Action{Localize})"/>
    public static TextLabel Say<T1, T2, T3, T4>(this TextLabel label, Action<Localize, T1, T2, T3, T4> text, T1 first, T2 second, T3 third, T4 fourth)
    {
        text(label.Words(), first, second, third, fourth);
        return label;
    }

    /// <summary>The component that translates the label from now on, in place of a text that code has put together.</summary>
    public static Localize Words(this TextLabel label)
    {
        if (label.Get<ComposedText>() is { } composed) EngineObject.DestroyNow(composed);
        return label.GetOrAddComponent<Localize>();
    }

    /// <summary>Shows a text that code puts together. It is composed again when the language changes.</summary>
    public static TextLabel Say(this TextLabel label, Func<string> compose)
    {
        if (label.Get<Localize>() is { } term) EngineObject.DestroyNow(term);
        label.GetOrAddComponent<ComposedText>().Show(compose);
        return label;
    }

    private static bool IsTerm(string text) => Terms.Has(text) || text.Length > 0 && char.IsLetter(text[0]) && text.Contains('/') && !text.Contains(' ');

    /// <summary>A label for a term, anchored to one of nine points of its parent.</summary>
    public static Localize Term(string name, string style, EngineObject parent, Align corner, float x, float y, float width, float height, Align align = Align.MiddleCenter)
    {
        var label = Pieces.At(Shape.New<Localize>(name, style, parent), corner, x, y, width, height);
        (label.Label.Text, label.Label.Alignment, label.Label.Wrap) = ("", align, false);
        return label;
    }
}

/// <summary>Composes a label's text again whenever the language changes.</summary>
internal sealed class ComposedText : Behaviour
{
    private Func<string>? _compose;
    private string _language = "";

    public void Show(Func<string> compose)
    {
        _compose = compose;
        Refresh(Terms.Language);
    }

    protected override void OnEnabled()
    {
        Terms.LanguageSwitched += Refresh;
        if (_language != Terms.Language) Refresh(Terms.Language);
    }

    protected override void OnDisabled() => Terms.LanguageSwitched -= Refresh;

    private void Refresh(string language)
    {
        _language = language;
        if (_compose != null) Get<TextLabel>()!.Text = _compose();
    }
}
