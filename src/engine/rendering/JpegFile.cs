namespace Engine;

/// <summary>Pictures as JPEG of quality 75. Pixels are red, green, blue, alpha, in rows from the bottom up.</summary>
internal static class JpegFile
{
    /// <summary>How coarsely each of the 64 frequencies is stored, row by row.</summary>
    private static readonly byte[] _steps = [.. new[]
    {
        16, 11, 10, 16, 24, 40, 51, 61, 12, 12, 14, 19, 26, 58, 60, 55, 14, 13, 16, 24, 40, 57, 69, 56, 14, 17, 22, 29, 51, 87, 80, 62,
        18, 22, 37, 56, 68, 109, 103, 77, 24, 35, 55, 64, 81, 104, 113, 92, 49, 64, 78, 87, 103, 121, 120, 101, 72, 92, 95, 98, 112, 100, 103, 99,
    }.Select(s => (byte)((s + 1) / 2))];

    /// <summary>The order in which the frequencies are stored, from low to high along the diagonals.</summary>
    private static readonly int[] _order = [.. Enumerable.Range(0, 64).OrderBy(i => i / 8 + i % 8).ThenBy(i => (i / 8 + i % 8) % 2 == 0 ? i % 8 : i / 8)];

    private static readonly float[] _waves = [.. Enumerable.Range(0, 64).Select(i => MathF.Cos((i % 8 * 2 + 1) * (i / 8) * MathF.PI / 16) / (i < 8 ? MathF.Sqrt(8) : 2))];

    // The standard tables of codes: how many codes there are of each length, and what they stand for. A code for a mean tells its size; a code for a value tells the zeros before it and its size.
    private static readonly byte[] _meanLengths = [0, 1, 5, 1, 1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0], _valueLengths = [0, 2, 1, 3, 3, 2, 4, 3, 5, 5, 4, 4, 0, 0, 1, 125];
    private static readonly byte[] _means = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11], _values = ListValues();
    private static readonly (int Code, int Length)[] _meanCodes = Codes(_meanLengths, _means), _valueCodes = Codes(_valueLengths, _values);

    public static byte[] Write(byte[] pixels, int width, int height)
    {
        var file = new List<byte>(pixels.Length / 10 + 1000);
        file.AddRange([0xFF, 0xD8, 0xFF, 0xE0, 0, 16, (byte)'J', (byte)'F', (byte)'I', (byte)'F', 0, 1, 1, 0, 0, 1, 0, 1, 0, 0]);
        file.AddRange([0xFF, 0xDB, 0, 67, 0, .. _order.Select(i => _steps[i])]);
        file.AddRange([0xFF, 0xC0, 0, 17, 8, (byte)(height >> 8), (byte)height, (byte)(width >> 8), (byte)width, 3, 1, 0x11, 0, 2, 0x11, 0, 3, 0x11, 0]);
        file.AddRange([0xFF, 0xC4, 0, (byte)(19 + _means.Length), 0, .. _meanLengths, .. _means]);
        file.AddRange([0xFF, 0xC4, 0, (byte)(19 + _values.Length), 0x10, .. _valueLengths, .. _values]);
        file.AddRange([0xFF, 0xDA, 0, 12, 3, 1, 0, 2, 0, 3, 0, 0, 63, 0]);
        var bits = new Bits(file);
        var blocks = new float[3][] { new float[64], new float[64], new float[64] };
        var means = new int[3];
        for (int top = 0; top < height; top += 8)
            for (int left = 0; left < width; left += 8)
            {
                for (int i = 0; i < 64; i++)
                {
                    // Blocks that reach over the picture's edge repeat the last row and column.
                    int p = ((height - 1 - Math.Min(top + i / 8, height - 1)) * width + Math.Min(left + i % 8, width - 1)) * 4;
                    float r = pixels[p], g = pixels[p + 1], b = pixels[p + 2];
                    blocks[0][i] = 0.299f * r + 0.587f * g + 0.114f * b - 128;
                    blocks[1][i] = -0.168736f * r - 0.331264f * g + 0.5f * b;
                    blocks[2][i] = 0.5f * r - 0.418688f * g - 0.081312f * b;
                }
                for (int c = 0; c < 3; c++)
                    means[c] = Write(blocks[c], means[c], bits);
            }
        bits.End();
        file.AddRange([0xFF, 0xD9]);
        return [.. file];
    }

    /// <summary>Writes a block. Returns its mean, because the next block stores only the difference.</summary>
    private static int Write(float[] block, int before, Bits bits)
    {
        Span<float> half = stackalloc float[64];
        Span<int> levels = stackalloc int[64];
        for (int v = 0; v < 8; v++)
            for (int x = 0; x < 8; x++)
            {
                float sum = 0;
                for (int y = 0; y < 8; y++)
                    sum += block[y * 8 + x] * _waves[v * 8 + y];
                half[v * 8 + x] = sum;
            }
        for (int i = 0; i < 64; i++)
        {
            int at = _order[i];
            float sum = 0;
            for (int x = 0; x < 8; x++)
                sum += half[at / 8 * 8 + x] * _waves[at % 8 * 8 + x];
            levels[i] = (int)MathF.Round(sum / _steps[at]);
        }
        bits.Put(_meanCodes, 0, levels[0] - before);
        int zeros = 0;
        for (int i = 1; i < 64; i++)
        {
            if (levels[i] == 0)
            {
                zeros++;
                continue;
            }
            for (; zeros > 15; zeros -= 16)
                bits.Put(_valueCodes[0xF0]);
            bits.Put(_valueCodes, zeros, levels[i]);
            zeros = 0;
        }
        if (zeros > 0)
            bits.Put(_valueCodes[0]);
        return levels[0];
    }

    /// <summary>What the codes for values stand for: the frequent ones, which have short codes, and then the others in plain order.</summary>
    private static byte[] ListValues()
    {
        byte[] frequent =
        [
            0x01, 0x02, 0x03, 0x00, 0x04, 0x11, 0x05, 0x12, 0x21, 0x31, 0x41, 0x06, 0x13, 0x51, 0x61, 0x07, 0x22, 0x71, 0x14, 0x32, 0x81, 0x91, 0xA1,
            0x08, 0x23, 0x42, 0xB1, 0xC1, 0x15, 0x52, 0xD1, 0xF0, 0x24, 0x33, 0x62, 0x72, 0x82,
        ];
        return [.. frequent, .. Enumerable.Range(0, 256).Where(v => v % 16 is > 0 and <= 10).Select(v => (byte)v).Except(frequent)];
    }

    private static (int, int)[] Codes(byte[] lengths, byte[] symbols)
    {
        var codes = new (int, int)[256];
        for (int length = 1, code = 0, next = 0; length <= 16; length++, code <<= 1)
            for (int i = 0; i < lengths[length - 1]; i++)
                codes[symbols[next++]] = (code++, length);
        return codes;
    }

    private sealed class Bits(List<byte> file)
    {
        private int _held, _count;

        /// <summary>Writes a value and the number of zeros before it; the code tells how many bits the value takes.</summary>
        public void Put((int, int)[] codes, int zeros, int value)
        {
            int size = 32 - BitOperations.LeadingZeroCount((uint)Math.Abs(value));
            Put(codes[zeros * 16 + size]);
            Put((value < 0 ? value + (1 << size) - 1 : value, size));
        }

        public void Put((int Bits, int Length) code)
        {
            _held = _held << code.Length | code.Bits;
            for (_count += code.Length; _count >= 8; _count -= 8)
            {
                byte next = (byte)(_held >> _count - 8);
                file.Add(next);
                if (next == 0xFF)
                    file.Add(0);
            }
            _held &= (1 << _count) - 1;
        }

        public void End() => Put((127, 7));
    }
}
