using System.Runtime.InteropServices;

namespace Draw;

/// <summary>A corner of a graphic on its way to the graphics card. At is its place in the cube that the screen shows; Box and Pixel tell where it lies in its graphic.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct Point
{
    public Vector4 At;
    public Vector2 Uv, Uv2;
    public uint Color;

    public static uint Pack(Vector4 c)
    {
        c = Vector4.Clamp(c, Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f);
        return (uint)c.X | (uint)c.Y << 8 | (uint)c.Z << 16 | (uint)c.W << 24;
    }

    public static Point Mix(in Point a, in Point b, float t)
    {
        static Vector4 Open(uint c) => new Vector4(c & 255, c >> 8 & 255, c >> 16 & 255, c >> 24) / 255;
        return new() { At = Vector4.Lerp(a.At, b.At, t), Uv = Vector2.Lerp(a.Uv, b.Uv, t), Uv2 = Vector2.Lerp(a.Uv2, b.Uv2, t), Color = a.Color == b.Color
            ? a.Color : Pack(Vector4.Lerp(Open(a.Color), Open(b.Color), t)) };
    }
}

/// <summary>Quads of the world, with the part of the picture and the colour of the material that they belong to.</summary>
internal sealed class QuadStream : Stream, Engine.IQuads
{
    /// <summary>A quad of this length covers the ground far beyond any board.</summary>
    private const float Wide = 80;
    private Vector4 _window, _tint;

    /// <summary>Whether one of the quads since the last <see cref="Take"/> covers all that is seen.</summary>
    public bool IsWide { get; private set; }

    public void Take(Vector4 window, Engine.Color tint) => (_window, _tint, IsWide) = (window, (Vector4)tint, false);

    public void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector2 ua, Vector2 ub, Vector2 uc, Vector2 ud, Engine.Color ab, Engine.Color cd)
    {
        IsWide |= Vector3.DistanceSquared(a, c) > Wide * Wide;
        var (near, far) = (Point.Pack((Vector4)ab * _tint), Point.Pack((Vector4)cd * _tint));
        Quad(Corner(a, ua, near), Corner(b, ub, near), Corner(c, uc, far), Corner(d, ud, far));
    }

    private Point Corner(Vector3 at, Vector2 uv, uint color) => new() { At = new(at, 1), Uv = uv * new Vector2(_window.X, _window.Y) + new Vector2(_window.Z, _window.W), Color = color };
}

/// <summary>Triangles that are made anew in each frame, sent to the card at once and drawn in pieces.</summary>
internal unsafe class Stream
{
    // Two buffers take turns: the card may still read the last frame's while the next is written.
    private readonly (uint Array, uint Buffer, int Room)[] _buffers = new (uint, uint, int)[2];
    private Point[] _points = new Point[6 * 1024];
    private int _turn;

    public int Count { get; private set; }

    public void Clear() => Count = 0;

    public void Quad(in Point a, in Point b, in Point c, in Point d)
    {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    public void Triangle(in Point a, in Point b, in Point c)
    {
        if (Count + 3 > _points.Length) Array.Resize(ref _points, _points.Length * 2);
        _points[Count++] = a;
        _points[Count++] = b;
        _points[Count++] = c;
    }

    public void Send()
    {
        if (Count == 0) return;
        _turn ^= 1;
        ref var b = ref _buffers[_turn];
        if (b.Array == 0) b.Array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(b.Array);
        if (b.Room < _points.Length)
        {
            if (b.Buffer != 0) Rlgl.UnloadVertexBuffer(b.Buffer);
            b.Buffer = Rlgl.LoadVertexBuffer(null, _points.Length * sizeof(Point), true);
            b.Room = _points.Length;
            Attribute(0, 4, 0x1406, false, 0);
            Attribute(1, 2, 0x1406, false, 16);
            Attribute(5, 2, 0x1406, false, 24);
            Attribute(3, 4, 0x1401, true, 32);
        }
        fixed (Point* p = _points) Rlgl.UpdateVertexBuffer(b.Buffer, p, Count * sizeof(Point), 0);
        Rlgl.DisableVertexArray();

        static void Attribute(uint place, int size, int type, bool normalized, int offset)
        {
            Rlgl.SetVertexAttribute(place, size, type, normalized, sizeof(Point), offset);
            Rlgl.EnableVertexAttribute(place);
        }
    }

    /// <summary>Gives the memory back to the card; the next frame takes it again.</summary>
    public void Free()
    {
        foreach (var (array, buffer, _) in _buffers)
        {
            if (array == 0) continue;
            Rlgl.UnloadVertexArray(array);
            Rlgl.UnloadVertexBuffer(buffer);
        }
        Array.Clear(_buffers);
    }

    /// <summary>Draws with the shader and textures that are set.</summary>
    public void Draw(int first, int count)
    {
        Rlgl.EnableVertexArray(_buffers[_turn].Array);
        Rlgl.DrawVertexArray(first, count);
        Rlgl.DisableVertexArray();
    }
}
