namespace KalnCore;

/// <summary>Logs are sent around, so nothing may get into them that opens an account. Whoever makes or receives such a text names it here.</summary>
public static class LogSecrets
{
    private const string Shown = "***";
    /// <summary>Shorter ones would be found in common words.</summary>
    private const int Shortest = 6;
    /// <summary>Sessions follow each other, and who still has the first one has an old log.</summary>
    private const int Most = 50;

    private static string[] _known = [];

    public static void Add(string? secret)
    {
        if (secret is not { Length: >= Shortest } || Array.IndexOf(_known, secret) >= 0) return;
        string[] before;
        do before = _known;
        while (Interlocked.CompareExchange(ref _known, [.. before.TakeLast(Most - 1), secret], before) != before);
    }

    public static string Hide(string text)
    {
        foreach (var secret in _known)
        {
            text = text.Replace(secret, Shown, StringComparison.Ordinal);
            // As it is written in addresses, and in the JSON of some servers.
            if (secret.AsSpan().ContainsAny("/+=")) text = text.Replace(Uri.EscapeDataString(secret), Shown, StringComparison.Ordinal).Replace(secret.Replace("/", "\\/"), Shown, StringComparison.Ordinal);
        }
        return text;
    }
}
