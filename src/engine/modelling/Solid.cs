namespace Engine;

/// <summary>One surface: colour, gloss (0 cloth, 1 polished metal) and glow (0 none, 1 lamp).</summary>
public readonly record struct Paint(Color Color, float Gloss = 0.1f, float Glow = 0);

/// <summary>A cross-section of a loft: height, half width, half depth, squareness (2 round, 6 nearly square), shift, cloth folds, and how long the points of a zigzag edge are.</summary>
public readonly record struct Ring(float Y, float X, float Z, float Square = 2, float Dx = 0, float Dz = 0, float Fold = 0, float Zigzag = 0);

/// <summary>
/// What a painter knows of a corner: its colour, whose alpha is the part of the sky that is free above it, its paint, the direction of the edge that it is on, how sharp that edge is (0 flat, 1 a point, below 0 a groove), how high it is in its part (0 to 1), how large that part is,
/// and the light (above 0) or dark side of a brush mark.
/// </summary>
public readonly record struct Dab(Color Color, Paint Paint, Vector3 Way, float Edge, float High, float Size, float Mark);

/// <summary>
/// Builds one mesh from simple parts. Its colours hold in their alpha how much of the sky is free above a corner; its texture coordinates
/// hold gloss, glow and, folded into two numbers, the direction in which an outline grows (<see cref="Fold"/>).
/// </summary>
public sealed class Solid(float detail = 1)
{
    private readonly record struct Tri(Vector3 A, Vector3 B, Vector3 C, int Part, int Bone, Paint Paint, Vector3 Marks)
    {
        public Vector3 Face { get; } = Vector3.Normalize(Vector3.Cross(B - A, C - A));
        public Vector3 Middle => (A + B + C) / 3;
    }
    private const float Tiny = 0.1f;

    /// <summary>The half width from which on a part has room for brush marks.</summary>
    private const float Broad = 0.34f;

    private readonly List<Tri> _tris = [];
    private readonly Stack<Matrix4x4> _places = new([Matrix4x4.Identity]);
    private int _part;

    public readonly struct Scope(Stack<Matrix4x4> places) : IDisposable { public void Dispose() => places.Pop(); }

    /// <summary>Places everything that is built inside the scope. Angles are in degrees.</summary>
    public Scope At(Vector3 position, float yaw = 0, float pitch = 0, float roll = 0, float scale = 1) =>
        In(Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromYawPitchRoll(Rad(yaw), Rad(pitch), Rad(roll)) * Matrix4x4.CreateTranslation(position));
    public Scope In(Matrix4x4 place) { _places.Push(place * _places.Peek()); return new(_places); }

    /// <summary>Builds a part twice, on the right and mirrored on the left. The argument of the callback is 1 or -1.</summary>
    public void Both(Action<int> build)
    {
        build(1);
        using (In(Matrix4x4.CreateScale(-1, 1, 1))) build(-1);
    }

    public void Loft(Paint paint, int sides, params ReadOnlySpan<Ring> rings)
    {
        _part++;
        sides = sides == 6 ? 6 : Math.Max(6, (int)MathF.Round(sides * detail / 2) * 2);
        Vector3 P(in Ring r, int i)
        {
            var (s, c) = MathF.SinCos((i + 0.5f) * MathF.Tau / sides);
            var (e, f) = (2 / r.Square, 1 - (i % 2) * r.Fold);
            return new(r.Dx + r.X * f * MathF.Sign(c) * MathF.Pow(MathF.Abs(c), e), r.Y - i % 2 * r.Zigzag, r.Dz + r.Z * f * MathF.Sign(s) * MathF.Pow(MathF.Abs(s), e));
        }
        var isMarked = Painter != null && IsBroad(rings);
        for (var k = 0; k + 1 < rings.Length; k++)
            for (var i = 0; i < sides; i++)
            {
                // A brush mark is crisp along a line from ring to ring, light on one side and dark on the other, and fades out on both.
                var (right, left) = isMarked ? (IsCrease(i) ? 1 : 0, IsCrease((i + 1) % sides) ? -1 : 0) : (0, 0);
                var (a, b, c, d) = (P(rings[k], i), P(rings[k + 1], i), P(rings[k + 1], i + 1), P(rings[k], i + 1));
                Add(a, b, c, paint, new(right, right, left));
                Add(a, c, d, paint, new(right, left, left));
            }
        var (low, top) = (rings[0], rings[^1]);
        for (var i = 0; i < sides; i++)
        {
            Add(new(low.Dx, low.Y, low.Dz), P(low, i), P(low, i + 1), paint);
            Add(new(top.Dx, top.Y, top.Dz), P(top, i + 1), P(top, i), paint);
        }
    }

    private bool IsCrease(int column) => (column + _part) % 3 == 0;

    private bool IsBroad(ReadOnlySpan<Ring> rings)
    {
        var widest = 0f;
        foreach (var ring in rings) widest = MathF.Max(widest, MathF.Min(ring.X, ring.Z));
        return widest * Vector3.TransformNormal(Vector3.UnitX, _places.Peek()).Length() > Broad;
    }

    /// <summary>A surface through closed lines, each with equally many corners and lying inside the one before.</summary>
    public void Skin(Paint paint, params ReadOnlySpan<Vector3[]> lines)
    {
        _part++;
        for (var k = 0; k + 1 < lines.Length; k++)
            for (var i = 0; i < lines[k].Length; i++)
            {
                var next = (i + 1) % lines[k].Length;
                Quad(lines[k][i], lines[k + 1][i], lines[k + 1][next], lines[k][next], paint);
            }
    }

    /// <summary>A surface between two open lines with equally many corners.</summary>
    public void Strip(Paint paint, Vector3[] from, Vector3[] to)
    {
        _part++;
        for (var i = 0; i + 1 < from.Length; i++) Quad(from[i], to[i], to[i + 1], from[i + 1], paint);
    }

    public void Ball(Paint paint, Vector3 at, float x, float y, float z, int sides = 10)
    {
        using var place = At(at);
        // From afar tiny balls, such as rivets and eyes, need fewer corners.
        if (detail < 1 && MathF.Max(x, MathF.Max(y, z)) < Tiny) Loft(paint, 6, new(-y, x * 0.45f, z * 0.45f), new(0, x, z), new(y, x * 0.45f, z * 0.45f));
        else Loft(paint, sides, new(-y, x * 0.3f, z * 0.3f), new(-y * 0.7f, x * 0.72f, z * 0.72f), new(0, x, z), new(y * 0.7f, x * 0.72f, z * 0.72f), new(y, x * 0.28f, z * 0.28f));
    }

    /// <summary>A box with bevelled edges that stands on its place. Its top may be smaller than its foot.</summary>
    public void Block(Paint paint, Vector3 at, float w, float h, float d, float bevel = 0.06f, float taper = 1)
    {
        using (At(at)) Loft(paint, 8, new(0, w / 2 - bevel, d / 2 - bevel, 9), new(bevel, w / 2, d / 2, 9), new(h - bevel, w / 2 * taper, d / 2 * taper, 9), new(h, w / 2 * taper - bevel, d / 2 * taper - bevel, 9));
    }

    /// <summary>A tapered limb with rounded ends.</summary>
    public void Limb(Paint paint, Vector3 a, Vector3 b, float ra, float rb, int sides = 8)
    {
        var length = (b - a).Length();
        using (In(Along(a, b)))
            Loft(paint, sides, new(-ra * 0.6f, ra * 0.5f, ra * 0.5f), new(0, ra, ra), new(length, rb, rb), new(length + rb * 0.6f, rb * 0.5f, rb * 0.5f));
    }

    /// <summary>A bent tube that ends in a point or a blunt end: horns, cables, tentacles.</summary>
    public void Horn(Paint paint, float thick, float thin, params ReadOnlySpan<Vector3> path)
    {
        _part++;
        const int sides = 6;
        var rings = new Vector3[path.Length, sides];
        for (var k = 0; k < path.Length; k++)
        {
            var dir = Vector3.Normalize(path[Math.Min(k + 1, path.Length - 1)] - path[Math.Max(k - 1, 0)]);
            var u = Vector3.Normalize(Vector3.Cross(dir, MathF.Abs(dir.Z) < 0.9f ? Vector3.UnitZ : Vector3.UnitX));
            var v = Vector3.Cross(dir, u);
            var r = thick + (thin - thick) * k / (path.Length - 1);
            for (var i = 0; i < sides; i++) { var (s, c) = MathF.SinCos(i * MathF.Tau / sides); rings[k, i] = path[k] + (u * c + v * s) * r; }
        }
        for (var k = 0; k + 1 < path.Length; k++)
            for (var i = 0; i < sides; i++) Quad(rings[k, (i + 1) % sides], rings[k + 1, (i + 1) % sides], rings[k + 1, i], rings[k, i], paint);
        for (var i = 0; i < sides; i++)
        {
            Add(path[0], rings[0, (i + 1) % sides], rings[0, i], paint);
            Add(path[^1], rings[path.Length - 1, i], rings[path.Length - 1, (i + 1) % sides], paint);
        }
    }

    /// <summary>A flat piece with a bevelled edge in the XY plane (points counter-clockwise): blades, plates, wings, crests.</summary>
    public void Plate(Paint paint, float thick, float bevel, float ridge, params ReadOnlySpan<Vector2> points)
    {
        _part++;
        var centre = Vector2.Zero;
        foreach (var p in points) centre += p / points.Length;
        for (var i = 0; i < points.Length; i++)
        {
            var (a, b) = (points[i], points[(i + 1) % points.Length]);
            var (c, d) = (Vector2.Lerp(a, centre, bevel), Vector2.Lerp(b, centre, bevel));
            // One half is lighter than the other, as if the piece were ground or folded along its middle.
            var half = Painter == null ? default : new Vector3(i * 2 < points.Length ? 0.6f : -0.5f);
            for (var s = 1; s >= -1; s -= 2)
            {
                Vector3 F(Vector2 p, float z) => new(p.X, p.Y, z * s);
                if (s > 0) { Quad(F(a, 0), F(b, 0), F(d, thick / 2), F(c, thick / 2), paint); Add(F(c, thick / 2), F(d, thick / 2), F(centre, thick / 2 + ridge), paint, half); }
                else { Quad(F(b, 0), F(a, 0), F(c, thick / 2), F(d, thick / 2), paint); Add(F(d, thick / 2), F(c, thick / 2), F(centre, thick / 2 + ridge), paint, half); }
            }
        }
    }

    /// <summary>A slab in the XY plane of any outline without holes (points counter-clockwise), its front towards +Z with a bevelled edge: letters, emblems.</summary>
    public void Slab(Paint face, Paint rim, float thick, float bevel, params ReadOnlySpan<Vector2> outline)
    {
        _part++;
        var n = outline.Length;
        var inner = new Vector2[n];
        for (var i = 0; i < n; i++)
        {
            // Moves a corner inwards from both neighbouring edges, by the width of the bevel.
            Vector2 p = outline[i], a = Vector2.Normalize(p - outline[(i + n - 1) % n]), b = Vector2.Normalize(outline[(i + 1) % n] - p);
            Vector2 left = new(-a.Y, a.X), next = new(-b.Y, b.X);
            inner[i] = p + (left + next) * (bevel / (1 + Vector2.Dot(left, next)));
        }
        static Vector3 At(Vector2 p, float z) => new(p, z);
        for (var i = 0; i < n; i++)
        {
            var j = (i + 1) % n;
            Quad(At(outline[i], 0), At(outline[j], 0), At(outline[j], thick - bevel), At(outline[i], thick - bevel), rim);
            Quad(At(outline[i], thick - bevel), At(outline[j], thick - bevel), At(inner[j], thick), At(inner[i], thick), rim);
        }
        // Cuts the outline into triangles, one corner after the other, the fullest first: thin slivers would leave cracks.
        var open = Enumerable.Range(0, n).ToList();
        static float Turn(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
        while (open.Count > 2)
        {
            var (best, most) = (-1, 0f);
            for (var k = 0; k < open.Count; k++)
            {
                var (x, y, z) = (open[(k + open.Count - 1) % open.Count], open[k], open[(k + 1) % open.Count]);
                var (a, b, c) = (inner[x], inner[y], inner[z]);
                var full = Turn(a, b, c) / MathF.Max((a - c).LengthSquared(), MathF.Max((a - b).LengthSquared(), (b - c).LengthSquared()));
                if (full > most && !open.Any(j => j != x && j != y && j != z && inner[j] is var p && Turn(a, b, p) >= 0 && Turn(b, c, p) >= 0 && Turn(c, a, p) >= 0)) (best, most) = (k, full);
            }
            if (best < 0) break;
            var (i, m, o) = (open[(best + open.Count - 1) % open.Count], open[best], open[(best + 1) % open.Count]);
            Add(At(inner[i], thick), At(inner[m], thick), At(inner[o], thick), face);
            Add(At(outline[i], 0), At(outline[o], 0), At(outline[m], 0), rim);
            open.RemoveAt(best);
        }
    }

    /// <summary>A thin surface with two sides, given by a function of u and v from 0 to 1: capes, flags, wings.</summary>
    public void Sheet(Paint front, Paint back, int nu, int nv, float thick, Func<float, float, Vector3> at)
    {
        _part++;
        Vector3 N(float u, float v)
        {
            const float e = 0.02f;
            return Vector3.Normalize(Vector3.Cross(at(u + e, v) - at(u - e, v), at(u, v + e) - at(u, v - e)));
        }
        Vector3 P(int i, int j, float side) { var (u, v) = ((float)i / nu, (float)j / nv); return at(u, v) + N(u, v) * (side * thick / 2); }
        for (var i = 0; i < nu; i++)
            for (var j = 0; j < nv; j++)
            {
                Quad(P(i, j, 1), P(i + 1, j, 1), P(i + 1, j + 1, 1), P(i, j + 1, 1), front);
                Quad(P(i, j, -1), P(i, j + 1, -1), P(i + 1, j + 1, -1), P(i + 1, j, -1), back);
            }
        for (var i = 0; i < nu; i++) { Quad(P(i, 0, -1), P(i + 1, 0, -1), P(i + 1, 0, 1), P(i, 0, 1), front); Quad(P(i, nv, 1), P(i + 1, nv, 1), P(i + 1, nv, -1), P(i, nv, -1), front); }
        for (var j = 0; j < nv; j++) { Quad(P(0, j, 1), P(0, j + 1, 1), P(0, j + 1, -1), P(0, j, -1), front); Quad(P(nu, j, -1), P(nu, j + 1, -1), P(nu, j + 1, 1), P(nu, j, 1), front); }
    }

    /// <summary>A transformation whose Y axis runs from a to b.</summary>
    public static Matrix4x4 Along(Vector3 a, Vector3 b)
    {
        var y = Vector3.Normalize(b - a);
        var x = Vector3.Normalize(Vector3.Cross(y, MathF.Abs(y.Z) < 0.95f ? Vector3.UnitZ : -Vector3.UnitY));
        var z = Vector3.Cross(x, y);
        return Axes(a, x, y, z);
    }

    /// <summary>A transformation to a place with these axes.</summary>
    public static Matrix4x4 Axes(Vector3 at, Vector3 x, Vector3 y, Vector3 z) => new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, at.X, at.Y, at.Z, 1);

    private void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Paint paint) { Add(a, b, c, paint); Add(a, c, d, paint); }

    private void Add(Vector3 a, Vector3 b, Vector3 c, Paint paint, Vector3 marks = default)
    {
        var m = _places.Peek();
        (a, b, c) = (Vector3.Transform(a, m), Vector3.Transform(b, m), Vector3.Transform(c, m));
        if (Vector3.Cross(b - a, c - a).LengthSquared() < 1e-12f) return;
        _tris.Add(m.GetDeterminant() < 0 ? new(a, c, b, _part, Bone, paint, new(marks.X, marks.Z, marks.Y)) : new(a, b, c, _part, Bone, paint, marks));
    }

    /// <summary>How much colours darken towards the ground. Below 1 the feet are darker, which leads the eye to heads and hands.</summary>
    public float Foot { get; set; } = 1;

    /// <summary>The lightness from which on colours are dimmed, so that light parts keep their form and their colour where a strong light falls on them.</summary>
    public float Dimmed { get; set; } = 1;

    /// <summary>The cosine of the angle from which on an edge is seen as one. Smoother forms are lit like one round surface.</summary>
    public float Crease { get; set; } = 0.72f;

    /// <summary>Gives each corner its last colour. With a painter, broad parts have brush marks.</summary>
    public Func<Dab, Color>? Painter { get; set; }

    /// <summary>The colour that darkened places turn to.</summary>
    public Color Ink { get; set; } = Color.Rgb(0x0A0F1E);

    /// <summary>The number of the rigid part to which everything built next belongs; it is also the number of the part's pivot.</summary>
    public int Bone { get; set; }

    public bool Empty => _tris.Count == 0;

    /// <summary>Where a point of the current scope lies in the whole solid.</summary>
    public Vector3 Here(Vector3 point) => Vector3.Transform(point, _places.Peek());

    /// <summary>Moves all corners that are there. The function gets a corner and the number of its rigid part.</summary>
    public void Bend(Func<Vector3, int, Vector3> place)
    {
        for (var i = 0; i < _tris.Count; i++)
            if (_tris[i] is var t) _tris[i] = new(place(t.A, t.Bone), place(t.B, t.Bone), place(t.C, t.Bone), t.Part, t.Bone, t.Paint, t.Marks);
    }

    /// <summary>Leaves out all parts whose longest extent is smaller than this.</summary>
    public void Simplify(float size)
    {
        var boxes = Boxes();
        _tris.RemoveAll(t => boxes[t.Part] is var box && Vector3.Distance(box.Min, box.Max) < size);
    }

    private Dictionary<int, (Vector3 Min, Vector3 Max)> Boxes()
    {
        Dictionary<int, (Vector3 Min, Vector3 Max)> boxes = [];
        foreach (var t in _tris)
        {
            var (min, max) = boxes.GetValueOrDefault(t.Part, (t.A, t.A));
            boxes[t.Part] = (Vector3.Min(Vector3.Min(min, t.A), Vector3.Min(t.B, t.C)), Vector3.Max(Vector3.Max(max, t.A), Vector3.Max(t.B, t.C)));
        }
        return boxes;
    }

    /// <summary>
    /// Makes the mesh, on any thread. Reach is how far the ambient shade looks for neighbours; ownShade replaces it, as for the ground. With pivots, each vertex is stored relative to the pivot of its bone. Triangles that their own part always hides are left out of a small mesh.
    /// </summary>
    public Mesh Bake(string name, float reach = 1.2f, Func<Vector3, float>? ownShade = null, IReadOnlyList<Vector3>? pivots = null, float? small = null)
    {
        var (corners, index) = Corners();
        if (small is { } outline)
        {
            var (seen, kept) = (Seen(corners, index, outline), 0);
            for (var i = 0; i < index.Length; i++) if (seen[i / 3]) index[kept++] = index[i];
            Array.Resize(ref index, kept);
        }
        var place = new int[corners.Count];
        Array.Fill(place, -1);
        List<Corner> used = [];
        for (var i = 0; i < index.Length; i++)
        {
            if (place[index[i]] < 0) { place[index[i]] = used.Count; used.Add(corners[index[i]]); }
            index[i] = place[index[i]];
        }
        Mesh mesh = new()
        {
            Name = name, Triangles = index,
            Vertices = [.. used.Select(c => pivots is null ? c.At : c.At - pivots[c.Bone])],
            Normals = [.. used.Select(c => c.Normal)],
            Colors = [.. used.Select(c => Tone(c).WithAlpha(ownShade?.Invoke(c.At) ?? 1))],
            Uv = [.. used.Select(c => new Vector4(c.Paint.Gloss, c.Paint.Glow, Fold(c.Hull).X, Fold(c.Hull).Y))],
            Bones = pivots is null ? null : [.. used.Select(c => (byte)c.Bone)],
        };
        if (ownShade is null) mesh.ColorBy(Shade(mesh.Colors, used, corners, Triangles(), reach, Painter is { } painter ? Painted(painter, Boxes()) : (_, color) => color));
        return mesh;
    }

    /// <summary>Returns a baked mesh as a mirror shows it that faces along X. It takes far less time than to bake the mirrored solid. The function gets a corner's colour and gloss, and returns the colour that it has in the mirror.</summary>
    public static Mesh Mirror(Mesh baked, Func<Color, float, Color> paint)
    {
        var corners = baked.Triangles.ToArray();
        for (var i = 0; i < corners.Length; i += 3) (corners[i + 1], corners[i + 2]) = (corners[i + 2], corners[i + 1]);
        Mesh mesh = new()
        {
            Name = baked.Name, Triangles = corners, Bones = baked.Bones, Vertices = [.. baked.Vertices.Select(at => at with { X = -at.X })],
            Normals = [.. baked.Normals.Select(way => way with { X = -way.X })], Uv = [.. baked.Uv.Select(uv => uv with { Z = -uv.Z })],
        };
        mesh.ColorBy(() => [.. baked.Colors.Select((color, i) => paint(color, baked.Uv[i].X))]);
        return mesh;
    }

    /// <summary>Computes the colours with their ambient shade later. Until then it keeps only what it needs of the solid.</summary>
    private static Func<Color[]> Shade(Color[] tones, List<Corner> used, List<Corner> corners, (Vector3, Vector3, Vector3)[] triangles, float reach, Func<Corner, Color, Color> paint) => () =>
    {
        var open = OpenSky(corners, triangles, reach);
        return [.. used.Select((c, i) => paint(c, tones[i].WithAlpha(open[c.Number])))];
    };

    private static Func<Corner, Color, Color> Painted(Func<Dab, Color> painter, Dictionary<int, (Vector3 Min, Vector3 Max)> boxes) => (c, color) =>
    {
        var (min, max) = boxes[c.Part];
        return painter(new(color, c.Paint, c.Hull, -Vector3.Dot(c.Ways, c.Hull) / c.Faces, (c.At.Y - min.Y) / MathF.Max(0.01f, max.Y - min.Y), Vector3.Distance(min, max), c.Mark)).WithAlpha(color.A);
    };

    /// <summary>A direction in two numbers from -1 to 1: the octahedron around the origin, unfolded into a square.</summary>
    public static Vector2 Fold(Vector3 d)
    {
        d /= MathF.Abs(d.X) + MathF.Abs(d.Y) + MathF.Abs(d.Z);
        return d.Y >= 0 ? new(d.X, d.Z) : new((1 - MathF.Abs(d.Z)) * (d.X < 0 ? -1 : 1), (1 - MathF.Abs(d.X)) * (d.Z < 0 ? -1 : 1));
    }

    /// <summary>Turns the two numbers of <see cref="Fold"/> back into a direction.</summary>
    public static Vector3 Unfold(Vector2 p)
    {
        var y = 1 - MathF.Abs(p.X) - MathF.Abs(p.Y);
        if (y < 0) p = new((1 - MathF.Abs(p.Y)) * (p.X < 0 ? -1 : 1), (1 - MathF.Abs(p.X)) * (p.Y < 0 ? -1 : 1));
        return Vector3.Normalize(new(p.X, y, p.Y));
    }

    /// <summary>Outer edges catch a little light, as if painted by hand; colours darken towards the feet.</summary>
    private Color Tone(Corner c)
    {
        var edge = c.Paint.Glow > 0 || Vector3.Dot(c.Inwards, c.Hull) >= 0 ? 0 : Math.Clamp(1 - Vector3.Dot(c.Normal, c.Hull), 0, 0.4f) * 0.45f;
        return Color.Lerp(Color.Lerp(Dim(c.Paint), Color.White, edge), Ink, (1 - Foot) * Math.Clamp(1 - c.At.Y / 1.9f, 0, 1));
    }

    private Color Dim(Paint paint)
    {
        var c = paint.Color;
        var light = c.R * 0.3f + c.G * 0.59f + c.B * 0.11f;
        if (paint.Glow > 0 || light <= Dimmed) return c;
        // Strong colours are still colours in full light; white is not.
        var grey = MathF.Min(c.R, MathF.Min(c.G, c.B)) / MathF.Max(c.R, MathF.Max(c.G, c.B));
        return Color.Lerp(c, Color.Black.WithAlpha(c.A), (light - Dimmed) / light * (0.15f + 0.5f * grey));
    }

    /// <summary>Directions from which the camera may see a unit while it turns, leans and falls.</summary>
    private static readonly Vector3[] _views = [.. Enumerable.Range(0, 48).Select(i =>
    {
        var ((y, flat), (z, x)) = (MathF.SinCos(Rad(-10 + i % 4 * 25)), MathF.SinCos(i * MathF.Tau / 48));
        return new Vector3(x * flat, y, z * flat);
    })];

    /// <summary>The triangles of one bone, or of all, in the form that Rays takes: a corner and two edges each.</summary>
    private (Vector3, Vector3, Vector3)[] Triangles(int? bone = null)
    {
        // The array has the exact size, because a growing list would leave large arrays in the shared pool.
        var (result, count) = (new (Vector3, Vector3, Vector3)[bone is null ? _tris.Count : _tris.Count(t => t.Bone == bone)], 0);
        foreach (var t in _tris) if (bone is null || t.Bone == bone) result[count++] = (t.A, t.B - t.A, t.C - t.A);
        return result;
    }

    /// <summary>
    /// For each triangle whether it can be seen from any direction, by its outer side or by its inner side, which the outline moves outwards. Only triangles of the same bone can hide it, since other bones may move away.
    /// </summary>
    private bool[] Seen(List<Corner> corners, int[] index, float outline)
    {
        const float far = 9;
        var seen = new bool[_tris.Count];
        foreach (var bone in _tris.Select(t => t.Bone).Distinct().ToArray())
        {
            var (own, last) = (new int[_tris.Count(t => t.Bone == bone) * 3], 0);
            for (var i = 0; i < index.Length; i++) if (_tris[i / 3].Bone == bone) own[last++] = i;
            var (points, free) = (new Vector3[own.Length], new float[own.Length]);
            var rays = new Rays(Triangles(bone), own.Length);
            foreach (var d in _views)
            {
                for (var i = 0; i < own.Length; i++)
                {
                    var (t, c) = (_tris[own[i] / 3], corners[index[own[i]]]);
                    points[i] = Vector3.Dot(t.Face, d) > 0 ? Vector3.Lerp(c.At, t.Middle, 0.15f) + t.Face * 0.01f : c.At + c.Hull * outline;
                    free[i] = seen[own[i] / 3] ? 0 : far;
                }
                rays.Cast(d, points, free);
                for (var i = 0; i < own.Length; i++) if (free[i] == far) seen[own[i] / 3] = true;
            }
        }
        return seen;
    }

    /// <summary>Faces that meet in a corner share it, unless the edge between them is sharper than <see cref="Crease"/>.</summary>
    private sealed class Corner(Vector3 at, Tri tri, float mark, Corner? next)
    {
        public readonly Vector3 At = at; public readonly int Bone = tri.Bone, Part = tri.Part; public readonly Paint Paint = tri.Paint; public readonly float Mark = mark; public readonly Corner? Next = next;
        public Vector3 Normal, Hull, Inwards, Ways; public int Number, Faces;

        /// <summary>The same corner on another side of a brush mark.</summary>
        public Corner? Twin;
    }

    private (List<Corner>, int[]) Corners()
    {
        static (int, int, int) Key(Vector3 p) => ((int)MathF.Round(p.X * 2000), (int)MathF.Round(p.Y * 2000), (int)MathF.Round(p.Z * 2000));
        var (first, all, index) = (new Dictionary<((int, int, int), int), Corner>(), new List<Corner>(), new int[_tris.Count * 3]);
        for (var i = 0; i < index.Length; i++)
        {
            var t = _tris[i / 3];
            var p = i % 3 == 0 ? t.A : i % 3 == 1 ? t.B : t.C;
            var key = (Key(p), t.Part);
            first.TryGetValue(key, out var known);
            var c = known;
            while (c != null && (c.Paint != t.Paint || Vector3.Dot(Vector3.Normalize(c.Normal), t.Face) < Crease)) c = c.Next;
            var mark = t.Marks[i % 3];
            if (c == null) { all.Add(first[key] = c = new(known?.At ?? p, t, mark, known) { Number = all.Count }); }
            c.Normal += Vector3.Cross(t.B - t.A, t.C - t.A); c.Inwards += t.Middle - c.At; c.Ways += Vector3.Normalize(t.Middle - c.At); c.Faces++;
            while (c.Mark != mark)
            {
                if (c.Twin == null) all.Add(c.Twin = new(c.At, t, mark, null) { Number = all.Count });
                c = c.Twin;
            }
            index[i] = c.Number;
        }
        foreach (var top in first.Values)
        {
            var sum = Vector3.Zero;
            for (var c = top; c != null; c = c.Next) { c.Normal = Vector3.Normalize(c.Normal); sum += c.Normal * c.Faces; }
            for (var c = top; c != null; c = c.Next)
            {
                c.Hull = sum.LengthSquared() > 1e-6f ? Vector3.Normalize(sum) : c.Normal;
                for (var twin = c.Twin; twin != null; twin = twin.Twin) (twin.Normal, twin.Hull, twin.Inwards, twin.Ways, twin.Faces) = (c.Normal, c.Hull, c.Inwards, c.Ways, c.Faces);
            }
        }
        return (all, index);
    }

    /// <summary>Directions spread evenly over a sphere.</summary>
    private static readonly Vector3[] _sphere = [.. Enumerable.Range(0, 48).Select(i =>
    {
        var (y, (z, x)) = (1 - (i + 0.5f) / 24, MathF.SinCos(i * 2.399963f));
        var flat = MathF.Sqrt(1 - y * y);
        return new Vector3(x * flat, y, z * flat);
    })];

    /// <summary>For each corner the part of the sky that no neighbour within reach covers.</summary>
    private static float[] OpenSky(List<Corner> corners, (Vector3, Vector3, Vector3)[] triangles, float reach)
    {
        Vector3[] points = [.. corners.Select(c => c.At + c.Inwards * (0.04f / c.Faces) + c.Normal * 0.012f)];
        // Large solids use all cores; the parts are added in order, so that the result is always the same.
        var parts = _sphere.Chunk(6).AsParallel().AsOrdered().WithDegreeOfParallelism(corners.Count > 8_000 ? 8 : 1).Select(directions =>
        {
            var (rays, free, sums) = (new Rays(triangles, points.Length), new float[points.Length], new Vector2[points.Length]);
            foreach (var d in directions)
            {
                // Downwards the ground ends the ray.
                for (var i = 0; i < points.Length; i++) free[i] = Vector3.Dot(corners[i].Normal, d) <= 0 ? 0 : d.Y < -0.05f ? Math.Min(reach, Math.Max(0, points[i].Y) / -d.Y) : reach;
                rays.Cast(d, points, free);
                for (var i = 0; i < points.Length; i++) sums[i] += Math.Max(0, Vector3.Dot(corners[i].Normal, d)) * new Vector2(1 - free[i] / reach, 1);
            }
            return sums;
        }).ToArray();
        var open = new float[corners.Count];
        for (var i = 0; i < open.Length; i++)
        {
            var sum = Vector2.Zero;
            foreach (var part in parts) sum += part[i];
            open[i] = Math.Clamp(1.08f - 1.15f * sum.X / sum.Y, 0.12f, 1);
        }
        return open;
    }

    private static float Rad(float degrees) => degrees * MathF.PI / 180;
}
