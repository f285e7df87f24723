using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace KalnMeta;

/// <summary>Turns a text into a non-negative number that is the same on every device.</summary>
public static class TrackingHash
{
    public static long GetHashForTracking(string value) =>
        (long)(BinaryPrimitives.ReadUInt64BigEndian(MD5.HashData(Encoding.ASCII.GetBytes(value))) >> 1);
}
