using Engine;

namespace KalnClient;

/// <summary>What no name may hold does not even appear where it is typed.</summary>
public static class PlayerOrGuildNameInputVerification
{
    /// <param name="filter">What has to go besides characters that not everybody can see.</param>
    public static void KeepToNames(this InputField field, UnicodeRangeSelection.Filter filter) => field.Changed.Add(text =>
    {
        var allowed = KalnLocalization.Validation.AllowedPlayerAndGuildNamesUnicodeRangeSelection;
        if (!allowed.GetFilteredString(text, filter, out var name)) return;
        allowed.GetFilteredString(text[..field.Caret], filter, out var beforeCaret);
        field.Text = name;
        field.Caret = beforeCaret.Length;
    });
}
