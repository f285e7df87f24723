/*
 * Decides character by character what may stay in a text. The selected categories are turned into
 * a cached list of valid ranges, and GetFilteredString drops what IsValid rejects against it. The
 * cache is filled when a check finds it empty and then kept, so a later change to ranges,
 * selection or latinCategory takes effect only after UpdateValidRanges.
 */
namespace KalnClient;

/// <summary>The characters that a text may have, as ranges of Unicode that can be switched on.</summary>
public sealed class UnicodeRangeSelection
{
    [Flags]
    public enum Filter { NoFilter = 0, StripNewLines = 1, StripNonAlphaNumericFromLatin = 2, StripSpaces = 4 }

    public sealed record Range(int low, int high);

    public sealed record SerializedRange(string category, int First, int Last);

    public sealed class Selection
    {
        public bool selected;
        public string category = "";
    }

    public List<SerializedRange> ranges = [];
    public List<Selection> selection = [];

    /// <summary>The category whose ranges count as Latin.</summary>
    public string latinCategory = "";
    private readonly List<Range> _validRanges = [];
    private Range? _latinRange;

    /// <summary>Replaces the ranges. New ones are not selected.</summary>
    public void SetRanges(List<SerializedRange> newRanges)
    {
        ranges = [.. newRanges];
        AddMissingCategories();
    }

    public void AddMissingCategories()
    {
        foreach (var range in ranges)
            if (!selection.Exists(it => it.category == range.category)) selection.Add(new() { category = range.category });
    }

    public void PurgeOldSelections() => selection.RemoveAll(it => !ValidCategory(it.category));
    public bool ValidCategory(string category) => ranges.Exists(it => it.category == category);
    /// <summary>
    /// Takes the first range of the category. Null if there is none, so a selection whose category
    /// has vanished adds nothing to the valid ranges.
    /// </summary>
    public Range? GetRange(string category) => ranges.Find(it => it.category == category) is { } range ? new(range.First, range.Last) : null;

    public void UpdateValidRanges()
    {
        _validRanges.Clear();
        foreach (var it in selection)
            if (it.selected && GetRange(it.category) is { } range) _validRanges.Add(range);
        UpdateLatinRange();
    }

    public void UpdateLatinRange() => _latinRange = selection.Exists(it => it.selected && it.category == latinCategory) ? GetRange(latinCategory) : null;
    public static bool IsSpace(char c) => c == ' ';

    public bool CharIsInValidRange(char c)
    {
        // Empty counts as not yet computed. The call also refreshes the Latin range, which IsValid
        // reads afterwards.
        if (_validRanges.Count == 0) UpdateValidRanges();
        return _validRanges.Exists(range => range.low <= c && c <= range.high);
    }

    /// <returns>The character, or 0 when it has to be removed.</returns>
    public char IsValid(char c, Filter filter)
    {
        if (filter.HasFlag(Filter.StripNewLines) && c is '\n' or '\r' || !CharIsInValidRange(c) || filter.HasFlag(Filter.StripSpaces) && IsSpace(c)) return '\0';
        // With Latin as 32 to 126, '!' (33) is a sign and goes, while '7' stays. A space is no
        // letter either, but only StripSpaces removes it.
        var isSign = filter.HasFlag(Filter.StripNonAlphaNumericFromLatin) && _latinRange is { } latin && latin.low <= c && c <= latin.high && !char.IsLetterOrDigit(c);
        return isSign && !IsSpace(c) ? '\0' : c;
    }

    /// <returns>Whether characters had to be removed.</returns>
    public bool GetFilteredString(string input, Filter filter, out string result)
    {
        result = string.Concat(input.Select(c => IsValid(c, filter)).Where(c => c != '\0'));
        // Characters are dropped but never replaced, so a shorter result proves a removal: "a b"
        // with StripSpaces gives "ab", 2 against 3.
        return result.Length != input.Length;
    }
}
