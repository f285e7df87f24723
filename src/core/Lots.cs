using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace KalnCore;

/// <summary>Draws by names, not by places in a list: whatever is added to the list changes only the draws that it wins.</summary>
public static class Lots
{
    /// <summary>The smallest one wins.</summary>
    /// <param name="purpose">What the draw is for, such as a player's day.</param>
    public static ulong Of(string purpose, string? name) => BinaryPrimitives.ReadUInt64LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes($"{purpose}/{name}")));

    /// <returns>None of an empty list.</returns>
    public static T? Draw<T>(this IEnumerable<T> from, string purpose, Func<T, string?> getName) => from.MinBy(it => Of(purpose, getName(it)));
}
