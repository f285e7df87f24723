using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;

namespace KalnCore;

/// <summary>Packs and unpacks gzip data. Invalid data throws.</summary>
public static class ZipUtil
{
    private const int LongestText = 32 << 20;

    /// <summary>The gzip stream of an empty content: the platform's compressor would write nothing at all, which no reader accepts.</summary>
    private static readonly byte[] _emptyGzip = [0x1F, 0x8B, 8, 0, 0, 0, 0, 0, 0, 0xFF, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0];

    /// <summary>Without this switch the platform accepts a stream that was cut off.</summary>
    static ZipUtil() => AppContext.SetSwitch("System.IO.Compression.UseStrictValidation", true);

    public static byte[] GzipCompress(string unzipped)
    {
        if (unzipped.Length == 0) return [.. _emptyGzip];
        var output = new MemoryStream();
        using (var gzip = new GZipStream(output, CompressionLevel.Optimal)) gzip.Write(Encoding.UTF8.GetBytes(unzipped));
        return output.ToArray();
    }

    /// <exception cref="InvalidDataException">Nothing that the game writes is so long: it was made to fill the memory.</exception>
    public static string GzipDecompress(byte[]? compressed)
    {
        if (compressed == null) return "";
        using var reader = new StreamReader(Open(compressed), Encoding.UTF8);
        StringBuilder text = new();
        var buffer = new char[1 << 16];
        while (reader.Read(buffer) is > 0 and var count)
        {
            if (text.Length + count > LongestText) throw new InvalidDataException("The text is too long.");
            text.Append(buffer, 0, count);
        }
        return text.ToString();
    }

    public static void GzipDecompressToFile(string filename, byte[] compressed)
    {
        AtomicFile.Write(filename, stream =>
        {
            using var gzip = Open(compressed);
            gzip.CopyTo(stream);
        });
    }

    public static bool SeemsToBeGzipContent(byte[]? content) => content is [0x1F, 0x8B, ..];

    private static GZipStream Open(byte[] compressed) => new(new MemoryStream(compressed), CompressionMode.Decompress);
}

/// <summary>Digests as 32 upper-case hexadecimal digits. They tell texts apart; they protect nothing.</summary>
public static class Md5
{
    public static string CreateMd5(string input) => CreateMd5(Encoding.UTF8.GetBytes(input));

    /// <summary>Every character outside ASCII counts as "?".</summary>
    public static string CreateMd5Ascii(string input) => CreateMd5(Encoding.ASCII.GetBytes(input));
    public static string CreateMd5(byte[] inputBytes) => Convert.ToHexString(MD5.HashData(inputBytes));
}
