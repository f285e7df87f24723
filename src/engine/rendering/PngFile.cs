/*
 * Encodes a pixel array as a complete PNG in memory. Write leaves out alpha when every pixel is
 * opaque, filters and compresses the rows, and passes each block to Chunk, which frames it with
 * its length and a checksum from Sum. Chunks must go out as header, data, end.
 */
using System.Buffers.Binary;
using System.IO.Compression;

namespace Engine;

/// <summary>Pictures as PNG. Pixels are red, green, blue, alpha, in rows from the bottom up.</summary>
internal static class PngFile
{
    /// <summary>
    /// Holds eight bit steps worked out ahead for each byte value, so Sum needs one lookup per
    /// byte.
    /// </summary>
    private static readonly uint[] _sums = [.. Enumerable.Range(0, 256).Select(i =>
    {
        uint sum = (uint)i;
        for (int bit = 0; bit < 8; bit++)
            sum = (sum & 1) != 0 ? sum >> 1 ^ 0xEDB88320 : sum >> 1;
        return sum;
    })];

    public static byte[] Write(byte[] pixels, int width, int height)
    {
        bool opaque = true;
        for (int i = 3; i < pixels.Length && opaque; i += 4)
            opaque = pixels[i] == 255;
        var file = new MemoryStream();
        file.Write([0x89, (byte)'P', (byte)'N', (byte)'G', 13, 10, 26, 10]);
        var head = new byte[13];
        BinaryPrimitives.WriteInt32BigEndian(head, width);
        BinaryPrimitives.WriteInt32BigEndian(head.AsSpan(4), height);
        (head[8], head[9]) = (8, (byte)(opaque ? 2 : 6));
        Chunk(file, "IHDR"u8, head);
        var packed = new MemoryStream();
        // Disposing writes out the last compressed bytes, so it must come before packed is read;
        // true keeps packed open.
        using (var zip = new ZLibStream(packed, CompressionLevel.Fastest, true))
        {
            // Each row stores its difference from the one above, which packs better.
            int size = opaque ? 3 : 4;
            byte[] row = new byte[width * size], above = new byte[width * size], line = new byte[width * size + 1];
            line[0] = 2;
            // PNG wants the top row first, so this starts at the last one. The swap reuses both
            // buffers; above starts as zeros for the top row.
            for (int y = height - 1; y >= 0; y--, (row, above) = (above, row))
            {
                for (int x = 0; x < width; x++)
                    pixels.AsSpan((y * width + x) * 4, size).CopyTo(row.AsSpan(x * size));
                // Differences wrap: 10 below 250 gives 16, and 250 + 16 wraps back to 10.
                for (int i = 0; i < row.Length; i++)
                    line[i + 1] = (byte)(row[i] - above[i]);
                zip.Write(line);
            }
        }
        Chunk(file, "IDAT"u8, packed.ToArray());
        Chunk(file, "IEND"u8, []);
        return file.ToArray();
    }

    private static void Chunk(Stream file, ReadOnlySpan<byte> kind, ReadOnlySpan<byte> data)
    {
        Span<byte> number = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(number, data.Length);
        file.Write(number);
        file.Write(kind);
        file.Write(data);
        // The checksum runs on from kind into data but leaves out the length.
        BinaryPrimitives.WriteUInt32BigEndian(number, ~Sum(data, Sum(kind, uint.MaxValue)));
        file.Write(number);
    }

    private static uint Sum(ReadOnlySpan<byte> data, uint sum)
    {
        foreach (byte b in data)
            sum = _sums[(byte)(sum ^ b)] ^ sum >> 8;
        return sum;
    }
}
