namespace Engine;

/// <summary>
/// Places letters that run from right to left, and joins those that change their form, for the names of players from everywhere. Only places within a line follow the direction, not those of whole pages.
/// </summary>
internal static class Writing
{
    private const int Stretch = 0x640, Lam = 0x644, FirstLamAlef = 0xFEF5, Lost = 0x200B;

    /// <summary>The forms of letters that join their neighbours: letters with two forms join only the one before them, those with four also the one after.</summary>
    private static readonly Dictionary<int, (int First, int Count)> _forms = CreateForms();

    private static readonly int[] _alefs = [0x622, 0x623, 0x625, 0x627];
    private const string Open = "([{<«", Closed = ")]}>»";

    public static bool IsBackwards(int c) => c is >= 0x590 and < 0x900 and not (>= 0x660 and <= 0x669) and not (>= 0x6F0 and <= 0x6F9) or >= 0xFB1D and < 0xFE00 or >= 0xFE70 and < 0xFEFF;

    /// <summary>Whether a character is a vowel sign above or below a letter, which readers do not need.</summary>
    public static bool IsVowelSign(int c) =>
        c is >= 0x591 and <= 0x5BD or 0x5BF or 0x5C1 or 0x5C2 or 0x5C4 or 0x5C5 or 0x5C7 or >= 0x610 and <= 0x61A or >= 0x64B and <= 0x65F or 0x670 or >= 0x6D6 and <= 0x6DC or >= 0x6DF and <= 0x6E4;

    /// <returns>The form that the letter has between its neighbours. <see cref="IsNothing"/> for one that is part of the letter before it.</returns>
    public static int Join(List<int> text, int i)
    {
        if (!_forms.TryGetValue(text[i], out var own)) return text[i];
        var (before, after) = (Neighbour(-1), Neighbour(1));
        var isBound = own.Count > 1 && (before == Stretch || _forms.TryGetValue(before, out var last) && last.Count == 4);
        if (before == Lam && Array.IndexOf(_alefs, text[i]) >= 0) return Lost;
        if (text[i] == Lam && Array.IndexOf(_alefs, after) is >= 0 and var alef) return FirstLamAlef + 2 * alef + (isBound ? 1 : 0);
        var binds = own.Count == 4 && (after == Stretch || _forms.TryGetValue(after, out var next) && next.Count > 1);
        return own.First + (binds ? 2 : 0) + (isBound ? 1 : 0);

        int Neighbour(int step)
        {
            var at = i + step;
            while (at >= 0 && at < text.Count && IsVowelSign(text[at])) at += step;
            return at >= 0 && at < text.Count ? text[at] : 0;
        }
    }

    public static bool IsNothing(int c) => c == Lost || IsVowelSign(c);

    /// <summary>Brackets in text that runs from right to left are mirrored.</summary>
    public static int Mirror(int c) => c > 0xFF ? c : Open.Contains((char)c) ? Closed[Open.IndexOf((char)c)] : Closed.Contains((char)c) ? Open[Closed.IndexOf((char)c)] : c;

    /// <summary>Computes for each character how often its direction changes: odd levels run from right to left, and inside those only numbers and other scripts do not.</summary>
    public static void Measure(List<int> text, List<byte> levels)
    {
        levels.Clear();
        for (int first = 0, end; first < text.Count || levels.Count < text.Count; first = end + 1)
        {
            end = text.IndexOf('\n', first);
            if (end < 0) end = text.Count;
            Paragraph(text, first, end, levels);
            if (end < text.Count) levels.Add(0);
        }
    }

    private static void Paragraph(List<int> text, int first, int end, List<byte> levels)
    {
        var starts = text.FindIndex(first, end - first, static c => IsBackwards(c) || IsForwards(c));
        // The direction of a whole text is that of most of its letters: a name at the beginning does not turn a sentence round.
        var lead = 0;
        for (var i = first; i < end; i++) lead += IsBackwards(text[i]) ? 1 : IsForwards(text[i]) ? -1 : 0;
        var isBackwards = starts >= 0 && IsBackwards(text[starts]) && lead >= 0;
        var (forwards, last) = ((byte)(isBackwards ? 2 : 0), isBackwards);
        for (var i = first; i < end; i++)
        {
            var c = text[i];
            if (IsBackwards(c) || IsForwards(c)) last = IsBackwards(c);
            else if (!IsDigit(c))
            {
                // Characters without a direction follow their neighbours when both agree, and otherwise the whole text.
                var next = i;
                while (next < end && !IsBackwards(text[next]) && !IsForwards(text[next]) && !IsDigit(text[next])) next++;
                var isInNumber = next == i + 1 && next < end && i > first && IsDigit(text[i - 1]) && IsDigit(text[next]) && c is '.' or ',' or ':' or '/';
                var after = next >= end ? isBackwards : IsDigit(text[next]) ? last : IsBackwards(text[next]);
                var level = isInNumber ? levels[i - 1] : (last == after ? last : isBackwards) ? (byte)1 : forwards;
                for (; i < next; i++) levels.Add(level);
                i--;
                continue;
            }
            levels.Add(IsBackwards(c) ? (byte)1 : IsDigit(c) && last ? (byte)2 : forwards);
        }
    }

    private static bool IsDigit(int c) => c is >= '0' and <= '9' or >= 0x660 and <= 0x669 or >= 0x6F0 and <= 0x6F9;
    private static bool IsForwards(int c) => c > 0 && !IsBackwards(c) && System.Text.Rune.IsValid(c) && System.Text.Rune.IsLetter(new(c));

    private static Dictionary<int, (int, int)> CreateForms()
    {
        Dictionary<int, (int, int)> all = new()
        {
            [0x67E] = (0xFB56, 4), [0x686] = (0xFB7A, 4), [0x698] = (0xFB8A, 2), [0x6A9] = (0xFB8E, 4), [0x6AF] = (0xFB92, 4), [0x6CC] = (0xFBFC, 4), [0x679] = (0xFB66, 4),
            [0x688] = (0xFB88, 2), [0x691] = (0xFB8C, 2), [0x6BA] = (0xFB9E, 2), [0x6BE] = (0xFBAA, 4), [0x6C1] = (0xFBA6, 4), [0x6D2] = (0xFBAE, 2),
        };
        var form = 0xFE80;
        foreach (var (first, counts) in (ReadOnlySpan<(int, string)>)[(0x621, "12222424244444222244444444"), (0x641, "4444444224")])
            for (var i = 0; i < counts.Length; i++)
            {
                all[first + i] = (form, counts[i] - '0');
                form += counts[i] - '0';
            }
        return all;
    }
}
