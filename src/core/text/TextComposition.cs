/*
 * Rewrites a text in passes until a pass changes nothing. Each pass of GetCompositeText offers the
 * whole text to the translation function as a key, then expands bracketed references, then fills
 * names in braces, so that what one pass inserts is open to the next. ReplaceParameter and
 * FindClosingBracket locate the references, GetParameterizedString the names. No state is kept
 * between calls, and limits on passes, expansions and length stop texts that keep producing new
 * work.
 */
namespace KalnCore;

/// <summary>
/// Puts texts together: "[term:KEY]" stands for a translation, with values of its own in "[term:KEY&amp;NAME=VALUE]", and "{NAME}" for a value. What cannot
/// be filled stays as it was written.
/// </summary>
public static class TextComposition
{
    /// <returns>None when the term has no translation.</returns>
    public delegate string? GetTranslationFunction(string term, IStringReplaceParameters? parameters);

    /// <summary>
    /// The parked marks replace the braces around a name without a value, so that the search for
    /// '}' no longer finds it.
    /// </summary>
    private const string Term = "term:", Reference = "[" + Term, Parked = "#%", ParkedEnd = "%#";
    private const int MostPasses = 20, MostExpansions = 501, MostNames = 500, LongestText = 100_000;

    public static string GetCompositeText(string? text, IStringReplaceParameters? parameters, GetTranslationFunction getTranslationFunction)
    {
        if (string.IsNullOrEmpty(text)) return "";
        // A text that still changes in the last pass is returned as far as it got, without an
        // error.
        for (var pass = 0; pass < MostPasses; pass++)
        {
            // Null means no translation and keeps the text; an empty translation counts as a
            // result and empties it.
            var whole = GetStringWithInlinedParams(text, parameters, getTranslationFunction) ?? text;
            var result = ReplaceAllParameters(ExpandAllTerms(whole, parameters, getTranslationFunction), parameters) ?? "";
            if (result == text) break;
            text = result;
        }
        // Turns a written backslash and n into a line break only after the loop, so lookups still
        // see the written form.
        return text.Replace("\\n", "\n", StringComparison.Ordinal);
    }

    /// <summary>
    /// With b = 5 and a unknown, "{a} {b}" becomes "#%a%# {b}", then "#%a%# 5", and unparking gives
    /// "{a} 5". Each pass handles one name, wherever it occurs.
    /// </summary>
    public static string? ReplaceAllParameters(string? text, IStringReplaceParameters? parameters)
    {
        if (text is null) return null;
        var result = text;
        // Replaced again and again, because a value may contain further names; a limit ends it when a value contains its own name, as text typed by a player can.
        for (var pass = 0; ; pass++)
        {
            var next = GetParameterizedString(result, parameters);
            if (next == result) break;
            if (pass >= MostNames || next.Length > LongestText)
            {
                QMLogger.LogError("The values of a text lead to each other without end.");
                // Gives back the text as it came in, without the values filled so far.
                return text;
            }
            result = next;
        }
        return result.Replace(Parked, "{", StringComparison.Ordinal).Replace(ParkedEnd, "}", StringComparison.Ordinal);
    }

    /// <summary>The names in the text that stand for numbers. A name that occurs twice is returned twice.</summary>
    public static List<string> GetNumericParametersInString(string? text, IStringReplaceParameters? parameters)
    {
        List<string> names = [];
        if (text is null || parameters is null) return names;
        // Pairs each '}' with the nearest '{' before it. Values are not filled in first, so names
        // inside them are not seen.
        for (var end = text.IndexOf('}'); end >= 0; end = text.IndexOf('}', end + 1))
            if (end > 0 && text.LastIndexOf('{', end) is >= 0 and var start && text[(start + 1)..end] is var name && parameters.GetNumericParameterValue(name, out _)) names.Add(name);
        return names;
    }

    public static string ReplaceParameter(
        string input, string tagStart, string tagEnd, Func<string, string?> getParameterValue, bool replaceAllOccurances, bool findEndFirst) =>
        ReplaceParameter(input, tagStart, tagEnd, getParameterValue, replaceAllOccurances, findEndFirst, out _);

    public static string ReplaceParameter(
        string input, string tagStart, string tagEnd, Func<string, string?> getParameterValue, bool replaceAllOccurances, bool findEndFirst, out bool didReplace)
    {
        didReplace = false;
        if (string.IsNullOrEmpty(input)) return input;
        int start, end;
        if (findEndFirst)
        {
            // Taking the first end and the last start before it finds the innermost tag.
            end = input.IndexOf(tagEnd, StringComparison.Ordinal);
            start = end <= 0 ? -1 : input.LastIndexOf(tagStart, end - 1, StringComparison.Ordinal);
        }
        else
        {
            start = input.IndexOf(tagStart, StringComparison.Ordinal);
            // Brackets are counted so that "[term:A&x=[term:B]]" ends at its last bracket and the
            // inner reference stays part of the value of x.
            end = start < 0 ? -1 : tagEnd == "]" ? FindClosingBracket(input, start + 1) : input.IndexOf(tagEnd, start, StringComparison.Ordinal);
        }
        // Also covers a bracket that is never closed, for which FindClosingBracket returns the
        // length of the input.
        if (start < 0 || end < start + tagStart.Length || end >= input.Length) return input;
        didReplace = true;
        var inner = input[(start + tagStart.Length)..end];
        // The tag start has swallowed "term:", so it is put back; GetStringWithInlinedParams tells
        // a reference from a plain key by it.
        var value = getParameterValue(tagEnd == "]" ? Term + inner : inner) ?? "";
        return replaceAllOccurances ? input.Replace(tagStart + inner + tagEnd, value, StringComparison.Ordinal) : input[..start] + value + input[(end + tagEnd.Length)..];
    }

    /// <summary>The key in "[term:KEY]"; any other text as it is.</summary>
    public static string ExtractTerm(string sourceString) =>
        sourceString.StartsWith(Reference, StringComparison.Ordinal) && sourceString.Replace(Reference, "", StringComparison.Ordinal) is { Length: > 0 } key ? key[..^1] : sourceString;

    /// <summary>
    /// Cuts from the first '{' to the next '}', along with equal copies. Each round shortens the
    /// text, so the loop ends; a '{' without an end stays.
    /// </summary>
    public static string RemoveParameters(string sourceString)
    {
        while (sourceString.IndexOf('{') is >= 0 and var start && sourceString.IndexOf('}', start) is > 0 and var end)
            sourceString = sourceString.Replace(sourceString[start..(end + 1)], "", StringComparison.Ordinal);
        return sourceString;
    }

    private static string? GetStringWithInlinedParams(string? term, IStringReplaceParameters? parameters, GetTranslationFunction getTranslationFunction)
    {
        if (string.IsNullOrEmpty(term)) return "";
        if (!term.StartsWith(Term, StringComparison.Ordinal)) return getTranslationFunction(term, parameters);
        var key = term[Term.Length..];
        if (key.Contains('&'))
        {
            key = ParseInlineParameters(key, out var own);
            // The reference's own values come first and so win over outer ones of the same name.
            parameters = parameters is null ? own : new CompositeStringReplaceParameters(own, parameters);
        }
        // Only this call receives the reference's own values; the later filling in
        // GetCompositeText knows just the outer ones.
        return getTranslationFunction(key, parameters);
    }

    /// <summary>
    /// "KEY&amp;a=1&amp;b=x=y" gives KEY, a = "1" and b = "x=y". Pieces without a name before '='
    /// are skipped. Values are stored as texts, so a numeric lookup does not find them here.
    /// </summary>
    private static string ParseInlineParameters(string input, out StringReplaceParameters inlineParameters)
    {
        inlineParameters = new();
        var pieces = input.Split('&');
        foreach (var piece in pieces.Skip(1))
            if (piece.IndexOf('=') is > 0 and var equals) inlineParameters.AddParameter(piece[..equals], piece[(equals + 1)..]);
        return pieces[0];
    }

    /// <summary>Replaces references by their translations, up to the first one that has none. This reference and all later ones stay as written.</summary>
    private static string ExpandAllTerms(string text, IStringReplaceParameters? parameters, GetTranslationFunction getTranslationFunction)
    {
        for (var count = 0; count <= MostExpansions; count++)
        {
            var next = ReplaceNextTerm(text, parameters, getTranslationFunction);
            // No change means that no reference is left or that the first one came back as
            // written.
            if (next == text) return text;
            text = next;
        }
        QMLogger.LogError("Infinite recursion stopped in TextComposition.ExpandAllTerms.");
        // The whole text is given up here, unlike in ReplaceAllParameters, which returns its
        // input.
        return "";
    }

    /// <summary>
    /// A reference without a translation is replaced by itself, which leaves the text equal and so
    /// ends ExpandAllTerms.
    /// </summary>
    private static string ReplaceNextTerm(string sourceString, IStringReplaceParameters? parameters, GetTranslationFunction getTranslationFunction) => ReplaceParameter(
        sourceString, Reference, "]", key => GetStringWithInlinedParams(key, parameters, getTranslationFunction) ?? $"[{key}]", replaceAllOccurances: true, findEndFirst: false);

    /// <summary>
    /// Expects start just after the opening bracket, so the first ']' at depth 0 closes it.
    /// </summary>
    private static int FindClosingBracket(string str, int start)
    {
        var depth = 0;
        for (var i = start; i < str.Length; i++)
        {
            if (str[i] == '[') depth++;
            else if (str[i] == ']' && depth-- == 0) return i;
        }
        return str.Length;
    }

    private static string GetParameterizedString(string sourceString, IStringReplaceParameters? parameters)
    {
        // The innermost name goes first: with b = 1, "{a{b}}" becomes "{a1}", which the next pass
        // looks up.
        var end = sourceString.IndexOf('}');
        var start = end <= 0 ? -1 : sourceString.LastIndexOf('{', end - 1);
        if (start < 0) return sourceString;
        var name = sourceString[(start + 1)..end];
        return sourceString.Replace($"{{{name}}}", GetParameterValue(name, parameters), StringComparison.Ordinal);
    }

    /// <summary>The value of a name. A name without a value is marked, so that the next pass goes on to the name after it.</summary>
    private static string GetParameterValue(string name, IStringReplaceParameters? parameters) =>
        parameters?.GetParameterValue(name)
        ?? (name.Length > 2 && name[0] == '[' && name[^1] == ']' ? parameters?.GetParameterValue(name[1..^1]) : null)
        ?? Parked + name + ParkedEnd;
}
