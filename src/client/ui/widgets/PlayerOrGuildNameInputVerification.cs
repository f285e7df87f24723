using Engine;

namespace KalnClient;

/// <summary>Removes characters that are not allowed in names while the player types.</summary>
public static class PlayerOrGuildNameInputVerification
{
    /// <param name="filter">The other characters to remove, besides those that some devices cannot show.</param>
    public static void KeepToNames(this InputField field, UnicodeRangeSelection.Filter filter) => field.Changed.Add(text =>
    {
        var allowed = KalnLocalization.Validation.AllowedPlayerAndGuildNamesUnicodeRangeSelection;
        if (!allowed.GetFilteredString(text, filter, out var name)) return;
        allowed.GetFilteredString(text[..field.Caret], filter, out var beforeCaret);
        field.Text = name;
        field.Caret = beforeCaret.Length;
    });
}
