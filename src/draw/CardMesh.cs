using System.Runtime.InteropServices;
using Mesh = Engine.Mesh;

namespace Draw;

/// <summary>How much of a figure has to be drawn.</summary>
internal enum Detail
{
    All,

    /// <summary>Only its shape: corners that differ in nothing but their light are one.</summary>
    Shape,

    /// <summary>What is needed to draw its shadow.</summary>
    Shade,
}

/// <summary>The card's copy of a mesh, sent again when the mesh has changed.</summary>
internal sealed unsafe class CardMesh : CardMemory
{
    /// <summary>Outline holds the direction in which an outline grows, and the number of the bone.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct Corner
    {
        public Vector3 At;
        public short NormalX, NormalY, NormalZ, Spare, OutlineX, OutlineY, OutlineZ, Bone;
        public uint Color;
        public Vector4 Uv;
    }

    private const int Float = 0x1406, Byte = 0x1401, Short = 0x1402;

    /// <summary>The usual number of corners. Only a board has more, and there is one board in a battle.</summary>
    private const int Usual = 1 << 14;

    /// <summary>Large meshes without bones, such as boards, are divided into pieces of so many corners, so that those out of sight can be left out.</summary>
    private const int Piece = 1536;

    /// <summary>A mesh with fewer corners is not worth simplifying.</summary>
    private const int Least = 900;
    private static Corner[] _corners = [];
    private static ushort[] _indices = [], _merged = [];

    /// <summary>For each <see cref="Detail"/>, into how many cells the figure's size is divided; corners in one cell become one.</summary>
    private static readonly float[] _finest = [0, 2000, 14];

    private readonly uint _array = Rlgl.LoadVertexArray();
    private uint _buffer, _elements;
    private readonly (int First, int Count)[] _parts = new (int, int)[_finest.Length];
    private int _room, _elementRoom, _count, _version = -1;
    private bool _shared;
    private Engine.Box[] _pieces = [];

    public static CardMesh Of(Mesh mesh)
    {
        if (mesh.OnCard is not CardMesh { Lost: false } card) mesh.OnCard = card = new();
        if (card._version != mesh.Version)
        {
            card.Send(mesh);
            mesh.Sent();
        }
        return card;
    }

    /// <returns>How many corners the card gets.</returns>
    public int Draw(Detail detail = Detail.All)
    {
        Rlgl.EnableVertexArray(_array);
        if (_shared) Rlgl.DrawVertexArrayElements(_parts[(int)detail].First, _parts[(int)detail].Count, null);
        else Rlgl.DrawVertexArray(0, _count);
        Rlgl.DisableVertexArray();
        return _shared ? _parts[(int)detail].Count : _count;
    }

    /// <summary>Draws all of the mesh but the pieces that are out of sight.</summary>
    /// <param name="sight">The way from the mesh to the picture.</param>
    /// <returns>How many corners the card gets.</returns>
    public int DrawWithin(in Matrix4x4 sight)
    {
        if (_pieces.Length == 0) return Draw();
        var drawn = 0;
        Rlgl.EnableVertexArray(_array);
        for (var i = 0; i < _pieces.Length; i++)
        {
            var first = i;
            while (i < _pieces.Length && !Sight.Misses(_pieces[i], sight)) i++;
            if (i == first) continue;
            var (start, count) = (first * Piece, Math.Min(i * Piece, _count) - first * Piece);
            if (_shared) Rlgl.DrawVertexArrayElements(start, count, null);
            else Rlgl.DrawVertexArray(start, count);
            drawn += count;
        }
        Rlgl.DisableVertexArray();
        return drawn;
    }

    /// <summary>The boxes around the pieces. Neighbours in a joined mesh are mostly neighbours on the board, too.</summary>
    private static Engine.Box[] Divide(Mesh mesh)
    {
        var (triangles, vertices) = (mesh.Triangles, mesh.Vertices);
        var pieces = new Engine.Box[(triangles.Length + Piece - 1) / Piece];
        for (var i = 0; i < pieces.Length; i++)
        {
            var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
            foreach (var corner in triangles.AsSpan(i * Piece, Math.Min(Piece, triangles.Length - i * Piece))) (min, max) = (Vector3.Min(min, vertices[corner]), Vector3.Max(max, vertices[corner]));
            pieces[i] = new((min + max) / 2, max - min);
        }
        return pieces;
    }

    private void Send(Mesh mesh)
    {
        // A mesh that has changed once may change in each frame, so the card is told to expect it.
        var isNew = _version < 0;
        _version = mesh.Version;
        var (triangles, vertices) = (mesh.Triangles, mesh.Vertices);
        // More corners than 16 bits can number are sent once for each triangle.
        _shared = vertices.Length <= ushort.MaxValue;
        var size = _shared ? vertices.Length : triangles.Length;
        _count = triangles.Length;
        _pieces = isNew && mesh.Bones is null && _count > 2 * Piece ? Divide(mesh) : [];
        if (_corners.Length < size) _corners = new Corner[Math.Max(size, _corners.Length * 2)];
        for (var i = 0; i < size; i++) _corners[i] = Make(mesh, _shared ? i : triangles[i]);
        Rlgl.EnableVertexArray(_array);
        if (size > _room)
        {
            if (_buffer != 0) Rlgl.UnloadVertexBuffer(_buffer);
            fixed (Corner* data = _corners) _buffer = Rlgl.LoadVertexBuffer(data, size * sizeof(Corner), true);
            _room = size;
            Attribute(0, 3, Float, false, 0);
            Attribute(2, 3, Short, true, 12);
            Attribute(4, 4, Short, true, 20);
            Attribute(3, 4, Byte, true, 28);
            Attribute(1, 4, Float, false, 32);
        }
        else fixed (Corner* data = _corners) Rlgl.UpdateVertexBuffer(_buffer, data, size * sizeof(Corner), 0);
        if (_shared)
        {
            if (_indices.Length < _count * _parts.Length) _indices = new ushort[Math.Max(_count * _parts.Length, _indices.Length * 2)];
            for (var i = 0; i < _count; i++) _indices[i] = (ushort)triangles[i];
            Array.Fill(_parts, (0, _count));
            var all = _count;
            if (_count >= Least && (mesh.Bones is not null || isNew && size <= Usual))
                // A mesh without bones is no figure and is always drawn in full; only its shadow is simplified.
                for (var i = mesh.Bones is null ? (int)Detail.Shade : 1; i < _parts.Length; i++)
                {
                    _parts[i] = (all, Simplify(mesh, _finest[i], all));
                    all += _parts[i].Count;
                }
            fixed (ushort* data = _indices)
                if (all > _elementRoom)
                {
                    if (_elements != 0) Rlgl.UnloadVertexBuffer(_elements);
                    _elements = Rlgl.LoadVertexBufferElement(data, all * sizeof(ushort), true);
                    _elementRoom = all;
                }
                else Rlgl.UpdateVertexBufferElements(_elements, data, all * sizeof(ushort), 0);
        }
        Rlgl.DisableVertexArray();
        if (size > Usual) (_corners, _indices, _merged) = ([], [], []);

        static void Attribute(uint place, int parts, int type, bool normalized, int offset)
        {
            Rlgl.SetVertexAttribute(place, parts, type, normalized, sizeof(Corner), offset);
            Rlgl.EnableVertexAttribute(place);
        }
    }

    /// <summary>Appends the triangles that are left when close corners of a bone become one. Returns the number of their corners.</summary>
    private int Simplify(Mesh mesh, float parts, int at)
    {
        var (cell, vertices, bones, start) = (parts / MathF.Max(mesh.Box.Size.X, MathF.Max(mesh.Box.Size.Y, mesh.Box.Size.Z)), mesh.Vertices, mesh.Bones, at);
        if (_merged.Length < vertices.Length) _merged = new ushort[vertices.Length];
        Dictionary<(int, int, int, int), ushort> first = new(vertices.Length);
        for (var i = 0; i < vertices.Length; i++)
        {
            var place = vertices[i] * cell;
            var key = ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Y), (int)MathF.Floor(place.Z), bones?[i] ?? 0);
            _merged[i] = first.TryAdd(key, (ushort)i) ? (ushort)i : first[key];
        }
        for (var i = 0; i + 2 < _count; i += 3)
        {
            var (a, b, c) = (_merged[_indices[i]], _merged[_indices[i + 1]], _merged[_indices[i + 2]]);
            if (a == b || b == c || a == c) continue;
            (_indices[at], _indices[at + 1], _indices[at + 2]) = (a, b, c);
            at += 3;
        }
        return at - start;
    }

    private static Corner Make(Mesh mesh, int i)
    {
        var c = new Corner { At = mesh.Vertices[i], Color = uint.MaxValue };
        var normal = i < mesh.Normals.Length ? mesh.Normals[i] : default;
        (c.NormalX, c.NormalY, c.NormalZ) = Shorts(normal);
        if (i < mesh.Uv.Length) c.Uv = mesh.Uv[i];
        // In a mesh with normals the second pair of texture coordinates holds the direction in which the outline grows.
        (c.OutlineX, c.OutlineY, c.OutlineZ) = Shorts(normal == default || i >= mesh.Uv.Length ? normal : Engine.Solid.Unfold(new(c.Uv.Z, c.Uv.W)));
        if (mesh.Bones is { } bones && i < bones.Length) c.Bone = bones[i];
        if (i < mesh.Colors.Length) c.Color = Point.Pack((Vector4)mesh.Colors[i]);
        return c;

        static (short, short, short) Shorts(Vector3 v) => ((short)(v.X * 32767), (short)(v.Y * 32767), (short)(v.Z * 32767));
    }

    protected override void Free()
    {
        Rlgl.UnloadVertexArray(_array);
        if (_buffer != 0) Rlgl.UnloadVertexBuffer(_buffer);
        if (_elements != 0) Rlgl.UnloadVertexBuffer(_elements);
    }
}
