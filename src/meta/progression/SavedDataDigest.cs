using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace KalnMeta;

/// <summary>
/// The first member of the saved state: a number that follows from all others, so that no damage passes for a state. States without one are as good, be they
/// older or written by hand.
/// </summary>
public static class SavedDataDigest
{
    internal const string Name = "digest";
    private const string Before = $"{{\"{Name}\":\"", After = "\",";
    private const int Digits = 39;

    /// <param name="json">An object with at least one member.</param>
    public static string Add(string json) => $"{Before}{Of(json)}{After}{json.AsSpan(1)}";

    /// <param name="json">The state without the digest.</param>
    /// <returns>Whether it is as it was written.</returns>
    public static bool Check(string text, out string json)
    {
        json = text;
        int end = Before.Length + Digits;
        // A letter of the name may be what is damaged, so that only its shape counts.
        if (text.Length <= end + After.Length || text[..2] != Before[..2] || text[(Before.Length - 3)..Before.Length] != Before[^3..] || text[end..(end + After.Length)] != After) return true;
        string digest = text[Before.Length..end];
        json = "{" + text[(end + After.Length)..];
        return digest == Of(json);
    }

    private static string Of(string json)
    {
        // All that matters is that no accident gives the same number.
        UInt128 number = 0;
        foreach (byte part in MD5.HashData(Encoding.UTF8.GetBytes(json))) number = number << 8 | part;
        return number.ToString($"D{Digits}", CultureInfo.InvariantCulture);
    }
}
