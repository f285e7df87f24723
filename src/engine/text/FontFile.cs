/*
 * Parses a font once, in the constructor, and then answers questions about characters, distances
 * and outlines from what it kept. The constructor finds the tables, fills the character map and
 * the pen advances, and takes pair distances from GPOS or else from kern. Outlines are not kept:
 * Outline decodes a glyph from the same bytes at each call, through CompactOutlines or through
 * DrawGlyph, which calls itself for glyphs built of others. Reads past the end of the data throw,
 * and the constructor and Outline turn that into an InvalidDataException or an empty path.
 */
using System.Buffers.Binary;

namespace Engine;

/// <summary>The tables of a TrueType or OpenType font: which glyph a character has, how far it moves the pen, and its outline.</summary>
internal sealed class FontFile
{
    public readonly int UnitsPerEm, Glyphs;
    /// <summary>Distances from the baseline, in font units; Descent is positive.</summary>
    public readonly int Ascent, Descent, CapHeight;

    /// <summary>
    /// Held without a copy and read again by Outline, so the array must not change while the font
    /// is in use.
    /// </summary>
    private readonly byte[] _data;
    private readonly Dictionary<string, (int Start, int Length)> _tables = [];
    /// <summary>
    /// _characters is indexed directly by characters below 0x10000, with 0 for a missing glyph;
    /// _advances may be shorter than the number of glyphs.
    /// </summary>
    private readonly ushort[] _advances, _characters = new ushort[0x10000];
    private readonly Dictionary<int, ushort> _rareCharacters = [];
    /// <summary>
    /// The key is left &lt;&lt; 16 | right, so glyphs 3 and 5 give 0x30005. A left glyph from
    /// 0x8000 up makes the key negative, but it stays unique.
    /// </summary>
    private readonly Dictionary<int, short> _pairs = [];
    /// <summary>
    /// Kept in reading order, because Kern stops at the first table that applies to the left glyph.
    /// </summary>
    private readonly List<ClassPairs> _classPairs = [];
    private readonly bool _longOffsets;
    private readonly CompactOutlines? _compact;

    /// <summary>Reads a font. Throws an <see cref="InvalidDataException"/> that says what is wrong with the file.</summary>
    public FontFile(byte[] file)
    {
        _data = file;
        try
        {
            // A file too short for the header gets kind 0, which the next check rejects.
            var kind = file.Length < 12 ? 0 : U32(0);
            if (kind is not (0x00010000 or 0x4F54544F or 0x74727565)) throw new InvalidDataException("not a TrueType or OpenType font");
            for (int i = 0, count = U16(4); i < count; i++)
            {
                var at = 12 + i * 16;
                var (start, length) = (checked((int)U32(at + 8)), checked((int)U32(at + 12)));
                // The sum is taken as a long, since two large ints could overflow and slip under
                // the file's length.
                if (start + (long)length > file.Length) throw new InvalidDataException("the file is cut off");
                _tables[System.Text.Encoding.ASCII.GetString(file, at, 4)] = (start, length);
            }
            var head = Table("head");
            UnitsPerEm = U16(head + 18);
            if (UnitsPerEm == 0) throw new InvalidDataException("the size of its em square is 0");
            _longOffsets = U16(head + 50) != 0;
            Glyphs = U16(Table("maxp") + 4);
            var hhea = Table("hhea");
            (Ascent, Descent) = (S16(hhea + 4), -S16(hhea + 6));
            _advances = ReadAdvances(Table("hmtx"), U16(hhea + 34));
            ReadCharacters(Table("cmap"));
            // The cap height lies at bytes 88 and 89 and exists only from version 2 of the table
            // on. Without a positive one, three quarters of the ascent serve: 1900 gives 1425.
            CapHeight = _tables.TryGetValue("OS/2", out var os2) && U16(os2.Start) >= 2 && os2.Length >= 90 ? S16(os2.Start + 88) : 0;
            if (CapHeight <= 0) CapHeight = Ascent * 3 / 4;
            if (_tables.TryGetValue("GPOS", out var gpos)) ReadPositions(gpos.Start);
            // The older table is only a fallback; reading both could mix two sets of distances.
            if (_pairs.Count == 0 && _classPairs.Count == 0 && _tables.TryGetValue("kern", out var kern)) ReadKern(kern.Start);
            // Without compact outlines, both outline tables are demanded here. DrawGlyph looks
            // them up later, and Outline does not catch the exception that Table throws for a
            // missing one.
            if (_tables.TryGetValue("CFF ", out var cff)) _compact = new CompactOutlines(file, cff.Start, cff.Length);
            else if (Glyphs > 0) _ = (Table("glyf"), Table("loca"));
        }
        catch (Exception e) when (e is IndexOutOfRangeException or ArgumentException or OverflowException)
        {
            throw new InvalidDataException("its tables are damaged", e);
        }
    }

    /// <summary>The glyph of a character; 0 when the font lacks it.</summary>
    public int Glyph(int character) => (uint)character < 0x10000 ? _characters[character] : _rareCharacters.GetValueOrDefault(character);

    /// <summary>
    /// Glyphs past the end of the list share its last advance, which is how fonts shorten the table
    /// for glyphs of equal width.
    /// </summary>
    public int Advance(int glyph) => _advances.Length == 0 ? 0 : _advances[Math.Min(glyph, _advances.Length - 1)];

    /// <summary>By how much the distance between two neighbouring glyphs changes.</summary>
    public int Kern(int left, int right)
    {
        // A single pair goes before the class tables, even when its value is 0; that is how a font
        // exempts one pair from its classes.
        if (_pairs.TryGetValue(left << 16 | right, out var value)) return value;
        foreach (var p in _classPairs)
            if ((uint)left < (uint)p.Left.Length && p.Left[left] != ClassPairs.None) return p.Values[p.Left[left] * p.Rights + p.Right[right]];
        return 0;
    }

    /// <summary>Adds the glyph's contours, in font units times the path's scale. A damaged glyph stays empty.</summary>
    public void Outline(int glyph, GlyphPath path)
    {
        try
        {
            // Contours are added to what the path already holds, but a failure clears the whole
            // path, including what was there before the call.
            if (_compact != null) _compact.Draw(glyph, path);
            else DrawGlyph(glyph, path, Matrix3x2.Identity, 0);
        }
        catch (Exception e) when (e is IndexOutOfRangeException or ArgumentException or OverflowException) { path.Clear(); }
    }

    private int Table(string name) => _tables.TryGetValue(name, out var t) ? t.Start : throw new InvalidDataException($"its table '{name.TrimEnd()}' is missing");
    /// <summary>
    /// The span throws an ArgumentException of some kind when the position is negative or too few
    /// bytes are left. The table readers rely on this instead of checking each offset.
    /// </summary>
    private int U16(int at) => BinaryPrimitives.ReadUInt16BigEndian(_data.AsSpan(at));
    private int S16(int at) => BinaryPrimitives.ReadInt16BigEndian(_data.AsSpan(at));
    private uint U32(int at) => BinaryPrimitives.ReadUInt32BigEndian(_data.AsSpan(at));

    private ushort[] ReadAdvances(int at, int count)
    {
        // Each record has four bytes: the advance, then a side bearing that is skipped.
        var result = new ushort[count];
        for (var i = 0; i < count; i++) result[i] = (ushort)U16(at + i * 4);
        return result;
    }

    private void ReadCharacters(int cmap)
    {
        int best = -1, rank = 0;
        for (int i = 0, count = U16(cmap + 2); i < count; i++)
        {
            var (platform, encoding, at) = (U16(cmap + 4 + i * 8), U16(cmap + 6 + i * 8), cmap + checked((int)U32(cmap + 8 + i * 8)));
            // Format 12 reaches beyond 0xFFFF and so outranks format 4; within a format, platform
            // 3 goes before 0. Rank 0 means unusable, and of equal ranks the first stays.
            var value = (platform, encoding, U16(at)) switch { (3, 10, 12) => 4, (0, _, 12) => 3, (3, 1, 4) => 2, (0, _, 4) => 1, _ => 0 };
            if (value > rank) (best, rank) = (at, value);
        }
        if (best < 0) throw new InvalidDataException("it maps no Unicode characters");
        if (rank >= 3)
            for (int i = 0, count = checked((int)U32(best + 12)), next = 0; i < count; i++)
            {
                var at = best + 16 + i * 12;
                // Capping the end bounds the loop below. A start too large for an int turns
                // negative in the cast, and InOrder rejects it.
                var (first, last, glyph) = (U32(at), Math.Min(U32(at + 4), 0x10FFFF), U32(at + 8));
                // After the range 10 to 20, next is 21: a range from 21 is accepted, one from 20
                // throws.
                next = InOrder((int)first, (int)last, next);
                for (var c = first; c <= last; c++) Map((int)c, (int)(glyph + c - first));
            }
        else
            for (int i = 0, segments = U16(best + 6) / 2; i < segments; i++)
            {
                // Format 4 stores four parallel arrays: ends, starts, deltas, offsets. With 10
                // segments they begin at 14, 36, 56 and 76; the extra 2 bytes before the starts
                // are padding.
                var ends = best + 14 + i * 2;
                var starts = ends + segments * 2 + 2;
                var (first, last, delta, offset) = (U16(starts), U16(ends), U16(starts + segments * 2), U16(starts + segments * 4));
                for (var c = first; c <= last && c != 0xFFFF; c++)
                {
                    // A nonzero offset counts from the place where it is stored itself, hence the
                    // address of that entry in the sum.
                    var glyph = offset == 0 ? c : U16(starts + segments * 4 + offset + (c - first) * 2);
                    // The sum wraps at 16 bits, so deltas can act as negative: character 65 with
                    // delta 65507 gives 65572, which becomes glyph 36. A listed glyph 0 means
                    // missing and must not be shifted.
                    if (offset == 0 || glyph != 0) Map(c, glyph + delta & 0xFFFF);
                }
            }
    }

    private void Map(int character, int glyph)
    {
        // A glyph that the font does not have is dropped, so the character keeps what it had,
        // normally 0.
        if (glyph >= Glyphs) return;
        if (character < 0x10000) _characters[character] = (ushort)glyph;
        else _rareCharacters[character] = (ushort)glyph;
    }

    private void ReadKern(int at)
    {
        if (U16(at) != 0) return;
        var table = at + 4;
        for (int i = 0, count = U16(at + 2); i < count; table += U16(table + 2), i++)
        {
            if ((U16(table + 4) & 0xFF07) != 1) continue;      // horizontal distances in the ordered form only
            for (int p = 0, total = U16(table + 6); p < total; p++)
                _pairs[U16(table + 14 + p * 6) << 16 | U16(table + 16 + p * 6)] = (short)S16(table + 18 + p * 6);
        }
    }

    /// <summary>Reads the distances between pairs of glyphs (feature "kern"). Scripts share their tables, so each table is read once.</summary>
    private void ReadPositions(int gpos)
    {
        var (features, lookups) = (gpos + U16(gpos + 6), gpos + U16(gpos + 8));
        // Sorted, since lookups apply in the order of their index and the first distance found for
        // a pair wins.
        SortedSet<int> used = [];
        for (int i = 0, count = U16(features); i < count; i++)
        {
            if (U32(features + 2 + i * 6) != 0x6B65726E) continue;
            var feature = features + U16(features + 6 + i * 6);
            for (int k = 0, total = U16(feature + 2); k < total; k++) used.Add(U16(feature + 4 + k * 2));
        }
        foreach (var index in used)
        {
            var lookup = lookups + U16(lookups + 2 + index * 2);
            for (int i = 0, count = U16(lookup + 4); i < count; i++)
            {
                var (kind, at) = (U16(lookup), lookup + U16(lookup + 6 + i * 2));
                // Kind 9 only wraps another table: it names the real kind and a 32-bit offset,
                // counted from the wrapper.
                if (kind == 9) (kind, at) = (U16(at + 2), at + checked((int)U32(at + 4)));
                if (kind == 2) ReadPairs(at);
            }
        }
    }

    private void ReadPairs(int at)
    {
        var (left, right) = (U16(at + 4), U16(at + 6));
        if ((left & 4) == 0) return;                           // moves no pen
        // Each set bit stands for one 2-byte field, stored in bit order. Left 5 and right 0 give
        // records of 4 bytes, with the advance 2 bytes in, after the one field before it.
        var (advance, size) = (BitOperations.PopCount((uint)left & 3) * 2, (BitOperations.PopCount((uint)left) + BitOperations.PopCount((uint)right)) * 2);
        var first = Coverage(at + U16(at + 2));
        if (U16(at) == 1)
            for (var i = 0; i < first.Count; i++)
            {
                // The sets are stored in the order of the coverage, so the position in first picks
                // the set.
                var set = at + U16(at + 10 + i * 2);
                for (int p = 0, count = U16(set); p < count; p++)
                {
                    var record = set + 2 + p * (size + 2);
                    _pairs.TryAdd(first[i] << 16 | U16(record), (short)S16(record + 2 + advance));
                }
            }
        else if (U16(at) == 2)
        {
            var (lefts, rights) = (U16(at + 12), U16(at + 14));
            // Classes gives 0 to glyphs it does not list, and 0 is also a real class. Only the
            // coverage tells which glyphs the table applies to, so the others are marked None.
            ushort[] leftClasses = Classes(at + U16(at + 8)), leftOf = new ushort[Glyphs];
            Array.Fill(leftOf, ClassPairs.None);
            foreach (var glyph in first) leftOf[glyph] = leftClasses[glyph];
            // One row for each left class: with 4 right classes, left class 2 and right class 1
            // meet at index 9.
            var values = new short[lefts * rights];
            for (var i = 0; i < values.Length; i++) values[i] = (short)S16(at + 16 + i * size + advance);
            _classPairs.Add(new(leftOf, Classes(at + U16(at + 10)), values, rights));
        }
    }

    /// <summary>Ranges must rise: a damaged table could otherwise keep the reader busy for minutes.</summary>
    private static int InOrder(int first, int last, int next) => first >= next ? Math.Max(first, last + 1) : throw new ArgumentException("ranges out of order");

    /// <summary>
    /// The order of the result matters: ReadPairs matches it by position with the pair sets.
    /// </summary>
    private List<int> Coverage(int at)
    {
        List<int> result = [];
        for (int i = 0, count = U16(at + 2), next = 0; i < count; i++)
            if (U16(at) == 1) result.Add(U16(at + 4 + i * 2));
            else
            {
                var (first, last) = (U16(at + 4 + i * 6), U16(at + 6 + i * 6));
                next = InOrder(first, last, next);
                for (var g = first; g <= last; g++) result.Add(g);
            }
        return result;
    }

    private ushort[] Classes(int at)
    {
        var result = new ushort[Glyphs];
        if (U16(at) == 1)
            for (int i = 0, first = U16(at + 2), count = U16(at + 4); i < count; i++) result[first + i] = (ushort)U16(at + 6 + i * 2);
        else
            for (int i = 0, count = U16(at + 2), next = 0; i < count; i++)
            {
                var (first, last) = (U16(at + 4 + i * 6), U16(at + 6 + i * 6));
                next = InOrder(first, last, next);
                for (var g = first; g <= last; g++) result[g] = (ushort)U16(at + 8 + i * 6);
            }
        return result;
    }

    private void DrawGlyph(int glyph, GlyphPath path, Matrix3x2 place, int depth)
    {
        // The depth limit ends the recursion when a damaged glyph contains itself.
        if ((uint)glyph >= (uint)Glyphs || depth > 6) return;
        var (loca, glyf) = (Table("loca"), Table("glyf"));
        // A glyph ends where the next one starts. Short offsets are stored halved, so 500 means
        // byte 1000.
        var (start, end) = _longOffsets ? (U32(loca + glyph * 4), U32(loca + glyph * 4 + 4)) : ((uint)U16(loca + glyph * 2) * 2, (uint)U16(loca + glyph * 2 + 2) * 2);
        // No bytes means no outline, as for a space.
        if (end <= start) return;
        var at = glyf + checked((int)start);
        var contours = S16(at);
        // A negative count marks a glyph built from others. The 10 bytes skipped are the count and
        // the bounding box.
        if (contours < 0) DrawParts(at + 10, path, place, depth);
        else if (contours > 0) DrawContours(at + 10, contours, path, place);
    }

    private void DrawParts(int at, GlyphPath path, Matrix3x2 place, int depth)
    {
        // Bit 0x20 says that another part follows; starting with it set gets the first part read.
        for (int flags = 0x20; (flags & 0x20) != 0;)
        {
            flags = U16(at);
            var part = U16(at + 2);
            at += 4;
            var offset = (flags & 1) != 0 ? new Vector2(S16(at), S16(at + 2)) : new Vector2((sbyte)_data[at], (sbyte)_data[at + 1]);
            at += (flags & 1) != 0 ? 4 : 2;
            if ((flags & 2) == 0) offset = Vector2.Zero;       // placed by points, which shipped fonts do not use
            var m = Matrix3x2.Identity;
            // Scales are fixed-point numbers with 14 fraction bits: 8192 is 0.5. Each form must
            // move at past its own fields, or the next part is read from the wrong place.
            if ((flags & 0x08) != 0) { m.M11 = m.M22 = S16(at) / 16384f; at += 2; }
            else if ((flags & 0x40) != 0) { (m.M11, m.M22) = (S16(at) / 16384f, S16(at + 2) / 16384f); at += 4; }
            else if ((flags & 0x80) != 0)
            {
                (m.M11, m.M12, m.M21, m.M22) = (S16(at) / 16384f, S16(at + 2) / 16384f, S16(at + 4) / 16384f, S16(at + 6) / 16384f);
                at += 8;
            }
            m.Translation = offset;
            // The part's own matrix comes first in the product, so it applies before the placement
            // of the glyph around it.
            DrawGlyph(part, path, m * place, depth + 1);
        }
    }

    private void DrawContours(int at, int contours, GlyphPath path, Matrix3x2 place)
    {
        var ends = at;
        // Each contour stores the index of its last point, so the last entry plus one is the
        // number of points.
        var points = U16(at + contours * 2 - 2) + 1;
        at += contours * 2;
        at += 2 + U16(at);                                     // hints
        var flags = new byte[points];
        for (var i = 0; i < points; i++)
        {
            var flag = flags[i] = _data[at++];
            // The next byte tells how often the flag repeats. Too many repeats run off the array,
            // and Outline then empties the path.
            if ((flag & 8) != 0)
                for (var repeat = _data[at++]; repeat > 0; repeat--) flags[++i] = flag;
        }
        var place2 = new Vector2[points];
        var x = 0;
        // All x steps are stored before the first y step, so the two loops cannot be merged. Steps
        // are relative, hence the running sums.
        for (var i = 0; i < points; i++) place2[i].X = x += Step(flags[i], 2, 16, ref at);
        var y = 0;
        for (var i = 0; i < points; i++) place2[i].Y = y += Step(flags[i], 4, 32, ref at);
        for (var i = 0; i < points; i++) place2[i] = Vector2.Transform(place2[i], place);

        for (int c = 0, first = 0; c < contours; c++)
        {
            var last = U16(ends + c * 2);
            if (last - first >= 1) DrawContour(place2.AsSpan(first, last - first + 1), flags.AsSpan(first, last - first + 1), path);
            first = last + 1;
        }
    }

    private int Step(byte flag, int isShort, int same, ref int at)
    {
        // For a one-byte step the second bit is the sign: 20 means +20 when it is set and -20 when
        // not. For a long step the same bit means no movement and no stored bytes.
        if ((flag & isShort) != 0) return (flag & same) != 0 ? _data[at++] : -_data[at++];
        if ((flag & same) != 0) return 0;
        at += 2;
        return S16(at - 2);
    }

    /// <summary>Between two control points the curve passes through the point halfway.</summary>
    private static void DrawContour(ReadOnlySpan<Vector2> points, ReadOnlySpan<byte> flags, GlyphPath path)
    {
        var n = points.Length;
        var begin = 0;
        while (begin < n && (flags[begin] & 1) == 0) begin++;
        var start = begin < n ? points[begin] : (points[0] + points[n - 1]) / 2;
        // Without a point on the curve, the start lies halfway between the last and first points.
        // Beginning at n - 1 makes the loop take point 0 first.
        if (begin == n) begin = n - 1;
        path.Move(start);
        Vector2? control = null;
        // Running to n inclusive comes back to the beginning, which draws the closing piece. If
        // the last point is a control point, the curve after the loop leads back to the start.
        for (var i = 1; i <= n; i++)
        {
            var k = (begin + i) % n;
            if ((flags[k] & 1) != 0)
            {
                if (control is { } c) path.Curve(c, points[k]); else path.Line(points[k]);
                control = null;
            }
            else
            {
                if (control is { } c) path.Curve(c, (c + points[k]) / 2);
                control = points[k];
            }
        }
        if (control is { } rest) path.Curve(rest, start);
        path.Close();
    }

    /// <summary>Distances between classes of glyphs. <see cref="None"/> in Left marks glyphs to which the table does not apply.</summary>
    private sealed record ClassPairs(ushort[] Left, ushort[] Right, short[] Values, int Rights)
    {
        /// <summary>
        /// Can't be a row of Values: the count of left classes is at most 65535, so the highest row
        /// is 65534.
        /// </summary>
        public const ushort None = 0xFFFF;
    }
}
