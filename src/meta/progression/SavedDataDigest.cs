using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace KalnMeta;

/// <summary>The first member of the saved state: a checksum of all others, by which damage is noticed. States without one are accepted as well, as older and hand-written states have none.</summary>
public static class SavedDataDigest
{
    internal const string Name = "digest";
    private const string Before = $"{{\"{Name}\":\"", After = "\",";
    private const int Digits = 39;

    /// <param name="json">An object with at least one member.</param>
    public static string Add(string json) => $"{Before}{Of(json)}{After}{json.AsSpan(1)}";

    /// <param name="json">The state without the digest.</param>
    /// <returns>Whether the state is undamaged.</returns>
    public static bool Check(string text, out string json)
    {
        json = text;
        int end = Before.Length + Digits;
        // The name itself may be damaged, so only its length and the marks around it are compared.
        if (text.Length <= end + After.Length || text[..2] != Before[..2] || text[(Before.Length - 3)..Before.Length] != Before[^3..] || text[end..(end + After.Length)] != After) return true;
        string digest = text[Before.Length..end];
        json = "{" + text[(end + After.Length)..];
        return digest == Of(json);
    }

    private static string Of(string json)
    {
        // Security does not matter here: the checksum only has to notice accidental damage.
        UInt128 number = 0;
        foreach (byte part in MD5.HashData(Encoding.UTF8.GetBytes(json))) number = number << 8 | part;
        return number.ToString($"D{Digits}", CultureInfo.InvariantCulture);
    }
}
