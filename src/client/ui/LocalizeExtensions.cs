using Engine;

namespace KalnClient;

/// <summary>Sets the term and the parameters of a label in one call.</summary>
public static class LocalizeExtensions
{
    /// <summary>Shows a term with its parameters; a value that is itself a term is translated.</summary>
    public static void Show(this Localize label, string? term, params ReadOnlySpan<(string Name, object? Value)> parameters)
    {
        if (parameters.Length > 0)
        {
            var holder = label.GetOrAddComponent<TermParameters>();
            foreach (var (name, value) in parameters) holder.Set(name, Numbers.InText(value));
        }
        label.Term = term!;
    }

    /// <summary>Sets a parameter. The label shows it with its next term, or at once with relocalize.</summary>
    public static Localize SetParameter(this Localize label, string key, string? value, bool relocalize = false)
    {
        if (label != null) label.GetOrAddComponent<TermParameters>().Set(key, value, relocalize);
        return label!;
    }

    /// <summary>Shows the first term if it has a translation, otherwise the second.</summary>
    public static Localize SetTermWithFallback(this Localize label, string key, string fallbackKey)
    {
        label.Term = KalnLocalization.HasValidTranslation(key) ? key : fallbackKey;
        return label;
    }

    /// <inheritdoc cref="SetTermWithFallback(Localize, string, string)"/>
    public static Localize SetTermWithFallback(this Localize label, string key, string fallbackKey1, string fallbackKey2) =>
        label.SetTermWithFallback(key, KalnLocalization.HasValidTranslation(fallbackKey1) ? fallbackKey1 : fallbackKey2);

    public static Localize SetTermOrNotLocalized(this Localize label, string term) => label.SetTermWithFallback(term, KalnLocalization.NotLocalized);

    /// <summary>Shows a text that is the same in every language.</summary>
    public static void SetRawText(this Localize label, object text)
    {
        label.Show("RawText", ("TEXT", text));
        if (!Terms.Has("RawText")) label.Label.Text = Numbers.InText(text);
    }
}
