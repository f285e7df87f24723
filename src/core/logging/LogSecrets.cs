namespace KalnCore;

/// <summary>Removes secrets from logs, since logs are sent to others. Code that makes or receives a text with which an account can be opened names it here.</summary>
public static class LogSecrets
{
    private const string Shown = "***";
    /// <summary>The least length of a secret: a shorter one would be found in common words.</summary>
    private const int Shortest = 6;
    /// <summary>How many secrets are remembered. Each session has a new one, and old logs contain the earlier ones.</summary>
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
            // The secret is also replaced in the form that it has in addresses and in the JSON of some servers.
            if (secret.AsSpan().ContainsAny("/+=")) text = text.Replace(Uri.EscapeDataString(secret), Shown, StringComparison.Ordinal).Replace(secret.Replace("/", "\\/"), Shown, StringComparison.Ordinal);
        }
        return text;
    }
}
