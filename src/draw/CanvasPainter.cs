using Engine;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>Draws the graphics of all canvases. Neighbouring graphics with the same texture and the usual material are sent to the graphics card together.</summary>
internal sealed class CanvasPainter
{
    private readonly record struct Batch(int First, Texture? Texture, Engine.Material? Material, Canvas Canvas, Vector4 Box);

    private readonly Stream _stream = new();
    private readonly List<Batch> _batches = [];
    private readonly List<GraphicItem> _wanted = [];
    private readonly KeptCanvases _kept = new();
    private RenderTexture2D _layer;
    private bool _isKept, _hadScene;
    private readonly Point[] _cut = new Point[12], _next = new Point[12];

    /// <summary>Draws the canvases of a camera onto the current page, which has this size.</summary>
    public void Paint(List<GraphicItem> items, Vector2 size, Camera camera)
    {
        Collect(items, camera, null);
        Draw(size, null);
    }

    /// <summary>Draws the canvases that no camera shows onto the current page. Graphics that have not changed are kept: on the page itself, or above a scene in a layer of its own.</summary>
    /// <param name="shown">The cameras that have drawn onto the page.</param>
    /// <param name="anew">Whether the page has lost what was on it.</param>
    /// <param name="scene">The picture that the cameras have drawn, where the page still shows the last frame.</param>
    public void PaintAbove(List<GraphicItem> items, Vector2 size, HashSet<Camera> shown, RenderTexture2D page, bool anew, Texture2D? scene)
    {
        Collect(items, null, shown);
        var (width, height, hasScene) = ((int)size.X, (int)size.Y, shown.Count > 0);
        if (_wanted.Exists(static item => item.Canvas.Mode == CanvasMode.World))
        {
            // A canvas that stands in the world moves with the camera, so nothing of it can be kept.
            if (!hasScene) Raylib.ClearBackground(Raylib_cs.Color.Black);
            else if (scene is { } below) Screens.Put(below);
            Draw(size, null);
            _isKept = false;
            return;
        }
        if (hasScene && (_layer.Texture.Width != width || _layer.Texture.Height != height))
        {
            Scratch.Return(ref _layer);
            (_layer, anew) = (Scratch.Take(width, height), true);
        }
        anew |= !_isKept || hasScene != _hadScene;
        (_isKept, _hadScene) = (true, hasScene);
        var changes = _kept.FindChanges(_wanted, size, anew);
        if (hasScene && changes.Count > 0)
        {
            Raylib.EndTextureMode();
            Raylib.BeginTextureMode(_layer);
        }
        foreach (var part in changes)
        {
            Only(part);
            Raylib.ClearBackground(hasScene ? Raylib_cs.Color.Blank : Raylib_cs.Color.Black);
            Draw(size, part);
            Rlgl.DisableScissorTest();
        }
        if (!hasScene) return;
        if (changes.Count > 0)
        {
            Raylib.EndTextureMode();
            Raylib.BeginTextureMode(page);
        }
        if (scene is null) PutLayer();
        else
            foreach (var part in changes)
            {
                Only(part);
                Screens.Put(scene.Value);
                PutLayer();
                Rlgl.DisableScissorTest();
            }
    }

    private static void Only(Rect part)
    {
        Rlgl.EnableScissorTest();
        Rlgl.Scissor((int)part.X, (int)part.Y, (int)part.Width, (int)part.Height);
    }

    private void PutLayer()
    {
        Blending.Layered();
        foreach (var part in _kept.FindFilled())
            Raylib.DrawTexturePro(_layer.Texture, new(part.X, part.Y, part.Width, -part.Height), new(part.X, _layer.Texture.Height - part.Max.Y, part.Width, part.Height), default, 0, Raylib_cs.Color.White);
        Rlgl.DrawRenderBatchActive();
        Blending.Usual();
    }

    private void Collect(List<GraphicItem> items, Camera? camera, HashSet<Camera>? shown)
    {
        _wanted.Clear();
        var (last, isWanted) = ((Canvas?)null, false);
        foreach (var item in items)
        {
            if (!ReferenceEquals(item.Canvas, last)) (last, isWanted) = (item.Canvas, Belongs(item.Canvas, camera, shown));
            if (isWanted) _wanted.Add(item);
        }
    }

    private void Draw(Vector2 size, Rect? part)
    {
        _stream.Clear();
        _batches.Clear();
        foreach (var item in _wanted)
            if (part is not { } p || _kept.Reaches(item.Source, p)) Add(item, size);
        if (_stream.Count == 0) return;
        Rlgl.DrawRenderBatchActive();
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableDepthTest();
        Blending.Layered();
        _stream.Send();
        for (var i = 0; i < _batches.Count; i++)
        {
            var (b, end) = (_batches[i], i + 1 < _batches.Count ? _batches[i + 1].First : _stream.Count);
            if (end == b.First) continue;
            var texture = b.Texture ?? (b.Material is { } m ? CanvasShader.Picture(m) : null);
            CanvasShader.Use(b.Material, size, b.Box, b.Canvas.Transform.WorldScale.X / b.Canvas.ScaleFactor, texture is RenderTexture);
            Rlgl.ActiveTextureSlot(0);
            Rlgl.EnableTexture(Cards.Find(texture));
            _stream.Draw(b.First, end - b.First);
        }
        Rlgl.DisableTexture();
        Rlgl.DisableShader();
        Rlgl.EnableBackfaceCulling();
        Blending.Usual();
    }

    private static bool Belongs(Canvas canvas, Camera? camera, HashSet<Camera>? shown) =>
        camera is not null ? canvas.Mode != CanvasMode.Overlay && ReferenceEquals(canvas.Camera, camera)
        : canvas.Mode == CanvasMode.Overlay || canvas.Camera is not { } own || own == null || own.Target is null && !shown!.Contains(own);

    private void Add(in GraphicItem item, Vector2 size)
    {
        if (item.Tint.A <= 0) return;
        var quads = item.Source.Quads;
        var corners = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(quads.Corners);
        if (corners.Length == 0) return;
        // The transformation from pixels, or from points of the world, to the cube that the screen shows.
        var place = item.Place * (item.Canvas.Mode != CanvasMode.World ? Matrix4x4.CreateScale(2 / size.X, 2 / size.Y, 0) * Matrix4x4.CreateTranslation(-1, -1, 0)
            : item.Canvas.Camera is { } camera ? camera.WorldToCamera * camera.Lens : Camera.Main is { } main ? main.WorldToCamera * main.Lens : default);
        var clip = item.Clip is { } c ? new Vector4(c.X / size.X, c.Y / size.Y, c.Max.X / size.X, c.Max.Y / size.Y) * 2 - Vector4.One : new(-1, -1, 1, 1);
        var cuts = item.Canvas.Mode != CanvasMode.World;
        var (material, tint, run, texture) = (item.Source.Material, item.Tint, 0, (Texture?)null);
        if (material is { } m && CanvasShader.IsUsual(m)) material = null;
        var box = material is null ? default : Box(corners, place);
        Begin(new(_stream.Count, null, material, item.Canvas, box));
        for (var i = 0; i + 3 < corners.Length; i += 4)
        {
            while (run < quads.Runs.Count && quads.Runs[run].First <= i) Begin(new(_stream.Count, texture = quads.Runs[run++].Texture, material, item.Canvas, box));
            Point a = Corner(corners[i]), b = Corner(corners[i + 1]), d = Corner(corners[i + 2]), e = Corner(corners[i + 3]);
            if (texture is not null and not RenderTexture && (Outside(a.Uv) || Outside(d.Uv))) CardTexture.Of(texture)?.Repeat();
            if (!cuts) _stream.Quad(a, b, d, e);
            else Cut(a, b, d, e, clip);
        }

        Point Corner(in Vertex v) => new() { At = Vector4.Transform(v.Position, place), Uv = v.Uv, Uv2 = v.Uv2, Color = Point.Pack((Vector4)(v.Color * tint)) };
        static bool Outside(Vector2 uv) => uv.X is < -0.001f or > 1.001f || uv.Y is < -0.001f or > 1.001f;

    }

    /// <summary>Adds to the last batch where texture, material and canvas are the same. A material other than the usual one needs the box of its graphic, so such a graphic is drawn alone.</summary>
    private void Begin(in Batch b)
    {
        if (_batches.Count > 0)
        {
            var last = _batches[^1];
            if (last.First == b.First) _batches.RemoveAt(_batches.Count - 1);
            else if (last.Texture == b.Texture && last.Material is null && b.Material is null) return;
        }
        _batches.Add(b);
    }

    private static Vector4 Box(ReadOnlySpan<Vertex> corners, in Matrix4x4 place)
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var v in corners)
        {
            var p = Vector4.Transform(v.Position, place);
            var at = new Vector2(p.X, p.Y) / p.W;
            (min, max) = (Vector2.Min(min, at), Vector2.Max(max, at));
        }
        return new(min, max.X, max.Y);
    }

    /// <summary>Adds the part of a quad that lies inside the clipping box; most quads lie inside whole or not at all.</summary>
    private void Cut(in Point a, in Point b, in Point c, in Point d, Vector4 clip)
    {
        var (left, right) = (MathF.Min(MathF.Min(a.At.X, b.At.X), MathF.Min(c.At.X, d.At.X)), MathF.Max(MathF.Max(a.At.X, b.At.X), MathF.Max(c.At.X, d.At.X)));
        var (low, high) = (MathF.Min(MathF.Min(a.At.Y, b.At.Y), MathF.Min(c.At.Y, d.At.Y)), MathF.Max(MathF.Max(a.At.Y, b.At.Y), MathF.Max(c.At.Y, d.At.Y)));
        if (right <= clip.X || left >= clip.Z || high <= clip.Y || low >= clip.W) return;
        if (left >= clip.X && right <= clip.Z && low >= clip.Y && high <= clip.W) { _stream.Quad(a, b, c, d); return; }
        (_cut[0], _cut[1], _cut[2], _cut[3]) = (a, b, c, d);
        var count = 4;
        for (var side = 0; side < 4 && count > 0; side++)
        {
            // How far each corner lies inside this side.
            float In(in Point p) => side switch { 0 => p.At.X - clip.X, 1 => clip.Z - p.At.X, 2 => p.At.Y - clip.Y, _ => clip.W - p.At.Y };
            var kept = 0;
            for (var i = 0; i < count; i++)
            {
                ref var p = ref _cut[i];
                ref var q = ref _cut[(i + 1) % count];
                var (at, then) = (In(p), In(q));
                if (at >= 0) _next[kept++] = p;
                if (at >= 0 != then >= 0) _next[kept++] = Point.Mix(p, q, at / (at - then));
            }
            Array.Copy(_next, _cut, count = kept);
        }
        for (var i = 2; i < count; i++) _stream.Triangle(_cut[0], _cut[i - 1], _cut[i]);
    }
}
