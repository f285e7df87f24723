using System.Globalization;
using Engine;

namespace KalnClient;

/// <summary>Fills labels in one call.</summary>
public static class LocalizeExtensions
{
    /// <summary>Shows a term with its parameters; a value that is itself a term is translated.</summary>
    public static void Show(this Localize label, string term, params ReadOnlySpan<(string Name, object Value)> parameters)
    {
        if (parameters.Length > 0)
        {
            var holder = label.Get<TermParameters>() ?? label.SceneObject.Add<TermParameters>();
            foreach (var (name, value) in parameters) holder.Set(name, Convert.ToString(value, CultureInfo.InvariantCulture) ?? "");
        }
        label.Term = term;
    }

    /// <summary>Shows a text that is the same in every language.</summary>
    public static void SetRawText(this Localize label, object text)
    {
        label.Show("RawText", ("TEXT", text));
        if (!Terms.Has("RawText")) label.Label.Text = Convert.ToString(text, CultureInfo.InvariantCulture) ?? "";
    }
}
