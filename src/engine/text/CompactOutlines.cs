/*
 * Turns the glyph programs of a CFF table into lines and curves on a GlyphPath. The constructor
 * walks the table once and keeps only where each glyph program and subroutine starts and ends.
 * Draw then hands a glyph's bytes to Run, which gathers numbers on the stack of a Pen until an
 * operator uses them up. Subroutines run by recursion on that same Pen, so stack, position and
 * hint count carry over between caller and callee. Positions in the programs are relative, and the
 * Pen adds them up into absolute points.
 */
namespace Engine;

/// <summary>Outlines in the compact form of OpenType fonts: a small stack program for each glyph.</summary>
internal sealed class CompactOutlines
{
    /// <summary>
    /// Holds the table alone, because offsets inside it count from its own start and so serve
    /// directly as array positions.
    /// </summary>
    private readonly byte[] _data;
    /// <summary>
    /// Entry i spans from element i to element i + 1, so an array is one longer than its number of
    /// entries. The lone 0 in _own thus means no subroutines.
    /// </summary>
    private readonly int[] _glyphs, _shared, _own = [0];

    public CompactOutlines(byte[] file, int start, int length)
    {
        _data = file[start..(start + length)];
        // The third byte gives the header's length, and the first index follows it. The indexes
        // have no directory, so even unused ones must be read to find the next.
        int at = _data[2];
        Index(ref at);                                         // names
        var top = Index(ref at);
        Index(ref at);                                         // texts
        _shared = Index(ref at);
        var facts = Facts(top[0], top[1]);
        // Operators of two bytes are filed under 1200 plus the second byte, so this is 12 followed
        // by 30.
        if (facts.ContainsKey(1230)) throw new InvalidDataException("fonts ordered by character collection are not supported");
        if (!facts.TryGetValue(17, out var programs)) throw new InvalidDataException("it has no outlines");
        at = (int)programs[0];
        _glyphs = Index(ref at);
        if (!facts.TryGetValue(18, out var area)) return;
        var (size, from) = ((int)area[0], (int)area[1]);
        if (!Facts(from, from + size).TryGetValue(19, out var offset)) return;
        // This offset counts from the start of the private area, not of the table.
        at = from + (int)offset[0];
        _own = Index(ref at);
    }

    public void Draw(int glyph, GlyphPath path)
    {
        // The cast makes negative numbers huge, so one comparison rejects both ends. An empty
        // index has length 1 and rejects every glyph.
        if ((uint)glyph >= (uint)(_glyphs.Length - 1)) return;
        var pen = new Pen(path);
        Run(_glyphs[glyph], _glyphs[glyph + 1], ref pen, 0);
        // Move closes only the contour before it, so the last one is closed here.
        path.Close();
    }

    /// <summary>Reads where each entry of an index starts, and where the last one ends.</summary>
    private int[] Index(ref int at)
    {
        var count = _data[at] << 8 | _data[at + 1];
        at += 2;
        if (count == 0) return [at];
        // Stored offsets begin at 1, hence the minus 1. With 2 entries of size 1 and the first
        // offset at 103, the data starts at 106, body is 105, and offset 1 gives 106.
        int size = _data[at++], body = at + (count + 1) * size - 1;
        var result = new int[count + 1];
        for (var i = 0; i <= count; i++)
        {
            var value = 0;
            for (var b = 0; b < size; b++) value = value << 8 | _data[at++];
            result[i] = body + value;
        }
        at = result[count];
        return result;
    }

    /// <summary>
    /// Values come before their operator, so they are collected until one appears and then filed
    /// under it. A skipped fraction still adds a 0, which keeps the values after it in their
    /// places.
    /// </summary>
    private Dictionary<int, double[]> Facts(int at, int end)
    {
        Dictionary<int, double[]> result = [];
        List<double> values = [];
        while (at < end)
        {
            int b = _data[at++];
            if (b <= 21)
            {
                if (b == 12) b = 1200 + _data[at++];
                result[b] = [.. values];
                values.Clear();
            }
            else if (b == 28) { values.Add((short)(_data[at] << 8 | _data[at + 1])); at += 2; }
            else if (b == 29) { values.Add(_data[at] << 24 | _data[at + 1] << 16 | _data[at + 2] << 8 | _data[at + 3]); at += 4; }
            else if (b == 30) { while ((_data[at] & 15) != 15 && _data[at] >> 4 != 15) at++; at++; values.Add(0); }      // fractions: none is needed
            else if (b <= 246) values.Add(b - 139);
            else if (b <= 250) values.Add((b - 247) * 256 + _data[at++] + 108);
            else values.Add(-(b - 251) * 256 - _data[at++] - 108);
        }
        return result;
    }

    /// <summary>Runs a part of a glyph's program. False once the glyph has ended.</summary>
    private bool Run(int at, int end, ref Pen pen, int depth)
    {
        // Stops subroutines that call themselves without end; the glyph keeps what was drawn so
        // far.
        if (depth > 10) return false;
        while (at < end)
        {
            int b = _data[at++];
            if (b >= 32 || b == 28)
            {
                // Short forms join without gaps: 246 gives 107, and 247 followed by 0 gives 108.
                // The last form has 16 bits of fraction, so the bytes 0, 1, 128, 0 give 1.5.
                if (b == 28) { pen.Push((short)(_data[at] << 8 | _data[at + 1])); at += 2; }
                else if (b <= 246) pen.Push(b - 139);
                else if (b <= 250) pen.Push((b - 247) * 256 + _data[at++] + 108);
                else if (b <= 254) pen.Push(-(b - 251) * 256 - _data[at++] - 108);
                else { pen.Push((_data[at] << 24 | _data[at + 1] << 16 | _data[at + 2] << 8 | _data[at + 3]) / 65536f); at += 4; }
                continue;
            }
            switch (b)
            {
                case 1 or 3 or 18 or 23: pen.Hints(); break;
                // Values still on the stack are hints too and must be counted first, since the
                // mask that follows has one bit per hint. Nine hints take 2 bytes; a wrong count
                // would run mask bytes as operators.
                case 19 or 20: pen.Hints(); at += (pen.HintCount + 7) / 8; break;
                case 21: pen.Start(2); pen.Move(pen[0], pen[1]); pen.Clear(); break;
                case 22: pen.Start(1); pen.Move(pen[0], 0); pen.Clear(); break;
                case 4: pen.Start(1); pen.Move(0, pen[0]); pen.Clear(); break;
                case 5: pen.Lines(0, pen.Count); pen.Clear(); break;
                case 6 or 7: pen.SteppedLines(b == 6); pen.Clear(); break;
                case 8: pen.Curves(0, pen.Count); pen.Clear(); break;
                case 24: pen.Curves(0, pen.Count - 2); pen.Lines(pen.Count - 2, pen.Count); pen.Clear(); break;
                case 25: pen.Lines(0, pen.Count - 6); pen.Curves(pen.Count - 6, pen.Count); pen.Clear(); break;
                case 26 or 27: pen.FlatCurves(b == 27); pen.Clear(); break;
                case 30 or 31: pen.SteppedCurves(b == 31); pen.Clear(); break;
                case 10 or 29:
                    var list = b == 10 ? _own : _shared;
                    var count = list.Length - 1;
                    // Subroutine numbers are stored shifted down, so that small ones fit in one
                    // byte. In a list of 300, a pushed -107 means entry 0.
                    var index = (int)pen.Pop() + (count < 1240 ? 107 : count < 33900 ? 1131 : 32768);
                    // False passes up through all callers, because a glyph may end inside a
                    // subroutine.
                    if (!Run(list[index], list[index + 1], ref pen, depth + 1)) return false;
                    break;
                case 11: return true;
                case 14: return false;
                case 12: pen.Flex(_data[at++]); pen.Clear(); break;
                default: pen.Clear(); break;
            }
        }
        return true;
    }

    /// <summary>
    /// A mutable struct, so Run must take it by reference: a copy would share the stack's array but
    /// lose changes to Count and the position.
    /// </summary>
    private struct Pen(GlyphPath path)
    {
        private readonly float[] _stack = new float[64];
        private Vector2 _at;
        private bool _widthRead;

        public int Count { get; private set; }
        public int HintCount { get; private set; }
        public readonly float this[int i] => _stack[i];

        public void Push(float value) => _stack[Count++] = value;
        public float Pop() => _stack[--Count];
        public void Clear() => Count = 0;

        /// <summary>Handles the first operator, before whose values the glyph's width may stand.</summary>
        public void Start(int expected)
        {
            // A surplus value at the bottom is the width and is dropped by shifting the rest down:
            // 50, 10, 20 before a move by two values becomes 10, 20.
            if (!_widthRead && Count > expected) { Array.Copy(_stack, 1, _stack, 0, Count - 1); Count--; }
            _widthRead = true;
        }

        public void Hints()
        {
            _widthRead = true;
            // Hints come in pairs, so a leading width makes the count odd and the division drops
            // it: 5 values are 2 hints.
            HintCount += Count / 2;
            Count = 0;
        }

        public void Move(float x, float y)
        {
            path.Close();
            // Closing does not move the position back, so this step counts from the last point
            // drawn.
            _at += new Vector2(x, y);
            path.Move(_at);
        }

        public void Lines(int from, int to)
        {
            for (var i = from; i + 1 < to; i += 2) Line(_stack[i], _stack[i + 1]);
        }

        public void SteppedLines(bool horizontal)
        {
            for (var i = 0; i < Count; i++, horizontal = !horizontal) Line(horizontal ? _stack[i] : 0, horizontal ? 0 : _stack[i]);
        }

        public void Curves(int from, int to)
        {
            for (var i = from; i + 5 < to; i += 6) Curve(_stack[i], _stack[i + 1], _stack[i + 2], _stack[i + 3], _stack[i + 4], _stack[i + 5]);
        }

        /// <summary>Adds curves that start and end in the same direction.</summary>
        public void FlatCurves(bool horizontal)
        {
            // One value beyond a multiple of four is a sideways shift at the start, which applies
            // to the first curve only.
            var i = Count % 4 == 0 ? 0 : 1;
            var aside = i == 0 ? 0 : _stack[0];
            for (; i + 3 < Count; i += 4, aside = 0)
                if (horizontal) Curve(_stack[i], aside, _stack[i + 1], _stack[i + 2], _stack[i + 3], 0);
                else Curve(aside, _stack[i], _stack[i + 1], _stack[i + 2], 0, _stack[i + 3]);
        }

        /// <summary>Adds curves that turn from one axis to the other, in alternation.</summary>
        public void SteppedCurves(bool horizontal)
        {
            for (var i = 0; i + 3 < Count; i += 4, horizontal = !horizontal)
            {
                // Only the last curve can have a fifth value, which lets it end off the axis. With
                // 9 values, the curve at 4 takes the one at 8.
                var aside = Count - i == 5 ? _stack[i + 4] : 0;
                if (horizontal) Curve(_stack[i], 0, _stack[i + 1], _stack[i + 2], aside, _stack[i + 3]);
                else Curve(0, _stack[i], _stack[i + 1], _stack[i + 2], _stack[i + 3], aside);
            }
        }

        public void Flex(int kind)
        {
            var s = _stack;
            switch (kind)
            {
                case 35: Curves(0, 12); break;
                // The second curve takes back the height s[2] of the first, so the pair ends level
                // with its start.
                case 34: Curve(s[0], 0, s[1], s[2], s[3], 0); Curve(s[4], 0, s[5], -s[2], s[6], 0); break;
                case 36: Curve(s[0], s[1], s[2], s[3], s[4], 0); Curve(s[5], 0, s[6], s[7], s[8], -(s[1] + s[3] + s[7])); break;
                case 37:
                    var (x, y) = (s[0] + s[2] + s[4] + s[6] + s[8], s[1] + s[3] + s[5] + s[7] + s[9]);
                    // The last value belongs to the axis with the longer way; on the other, the
                    // curve returns to where it began. With sums of 100 and 5, the last step is
                    // s[10] across and -5 in height.
                    var wide = Math.Abs(x) > Math.Abs(y);
                    Curve(s[0], s[1], s[2], s[3], s[4], s[5]);
                    Curve(s[6], s[7], s[8], s[9], wide ? s[10] : -x, wide ? -y : s[10]);
                    break;
            }
        }

        private void Line(float x, float y) => path.Line(_at += new Vector2(x, y));

        private void Curve(float ax, float ay, float bx, float by, float cx, float cy)
        {
            // Each point is relative to the one before it, not to the start of the curve.
            var a = _at + new Vector2(ax, ay);
            var b = a + new Vector2(bx, by);
            path.Curve(a, b, _at = b + new Vector2(cx, cy));
        }
    }
}
