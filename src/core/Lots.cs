using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace KalnCore;

/// <summary>Draws an element by a hash of its name, not by its place in the list. So an element that is added later changes only the draws that it wins.</summary>
public static class Lots
{
    /// <summary>The lot of a name, which is always the same for the same purpose. The smallest lot wins.</summary>
    /// <param name="purpose">What the draw is for, such as a player's day.</param>
    public static ulong Of(string purpose, string? name) => BinaryPrimitives.ReadUInt64LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes($"{purpose}/{name}")));

    /// <returns>The element with the smallest lot; null when there are no elements.</returns>
    public static T? Draw<T>(this IEnumerable<T> from, string purpose, Func<T, string?> getName) => from.MinBy(it => Of(purpose, getName(it)));
}
