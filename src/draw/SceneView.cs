using Engine;
using Camera = Engine.Camera;
using Material = Engine.Material;
using Shader = Raylib_cs.Shader;
using Texture = Engine.Texture;

namespace Draw;

/// <summary>
/// What one camera sees. Things that stand still are drawn once, into a still layer that is used again until one of them changes. Things that move are drawn for each frame into a second layer. They are hidden by what stands in front of them in the still layer, and cast shadows on its ground. Both layers have twice the picture's size, for smooth edges.
/// </summary>
internal sealed unsafe class SceneView
{
    /// <summary>How much the still layer is larger than the picture on each side, so that the camera can move a little.</summary>
    private const float Margin = 0.12f;

    /// <summary>How many pixels standing things may be displaced before the layer is drawn again.</summary>
    private const float Slack = 2.5f;

    /// <summary>How much of a frame's time a menu spends on a layer that isn't finished.</summary>
    private static readonly TimeSpan _share = TimeSpan.FromMilliseconds(12), _largeShare = TimeSpan.FromMilliseconds(60);

    /// <summary>How many pixels a frame adds to a layer of which only a coarse version exists: less work than the rest of the frame.</summary>
    private const int PartOfLayer = 1_300_000;

    /// <summary>How much of the layer's width and height may be drawn alone when only that part has changed.</summary>
    private const float LargestPart = 0.4f;

    /// <summary>How far figures and things that stand still throw their shade, in their heights, and over which distance that of the latter is blurred.</summary>
    private const float Thrown = 0.5f, Blurred = 0.75f;

    /// <summary>How far other things that move throw their shade. That of cages and weapons would look like a stain on the next tile.</summary>
    private const float ThrownByLoose = 0.32f;

    /// <summary>How many corners of a menu's scene are given to the other cores at once. Those of a whole landscape take tens of megabytes, and the cores would wait for the last one.</summary>
    private const int CornersAtOnce = 50_000;

    private const float WideLand = 26;

    /// <summary>The outline around a whole figure: how wide it is compared to that of a thing, and how far behind the figure it is drawn. A figure's own limbs and blades reach nearly as far back.</summary>
    private const float SideWidth = 0.86f, BehindFigure = 1.6f;

    /// <summary>How far lines are moved towards the camera before the ground can hide them. Below the soles of figures they would be broken otherwise.</summary>
    private const float AboveGround = 0.4f;

    /// <summary>Figures on a board get darker from this height above their tile downwards, by so much for each unit of it, and their colours are richer by so much.</summary>
    private const float LitFrom = 1.2f, DarkBelow = 0.25f, Rich = 1.28f;

    /// <summary>How far from the middle of a pixel the layer's points are mixed where figures stand, in pixels.</summary>
    private const float Near = 0.5f;

    /// <summary>How far a figure and its outline reach from its bones.</summary>
    private const float AroundBone = 1.3f;

    /// <summary>The height up to which things stand on a raised tile. What is higher jumps or flies.</summary>
    private const float HighestTile = 1.2f;

    /// <summary>The last order of marks on the ground. What is flat and comes later hovers, such as the way of a blow.</summary>
    private const int HighestMark = 5;
    private const float VeilStep = 0.1f, Anywhere = 1e6f;
    private const int ShadeSize = 384, StillShadeSize = 1024, ShadeStep = 128, CalmShadeSize = 512, FramesOfRest = 8, SolidQueues = 2500;

    private enum Kind { Solid, Ground, Water, Flat, Glow }

    /// <summary>Transparent items that are drawn at once: from Start up to End, with corners from First on.</summary>
    private readonly record struct Run(int Start, int End, int First, Texture? Texture, bool Glows, bool IsWide);

    /// <summary>Pixels of a page, counted from below.</summary>
    private readonly record struct Part(int Left, int Low, int Right, int High)
    {
        public Part With(in Part other) => new(Math.Min(Left, other.Left), Math.Min(Low, other.Low), Math.Max(Right, other.Right), Math.Max(High, other.High));
    }

    private sealed class Known
    {
        public Matrix4x4 Place;
        public Box Box;
        public (int Id, int Version) Mesh, Material;
        public int Seen, Moved;
        public bool Still, Floor;
    }

    private static readonly int _shines = Id("_Use_Fresnel"), _shineInverted = Id("_FresnelInvert"), _shineLeast = Id("_FresnelBias"), _shineMore = Id("_FresnelScale"), _shinePower = Id("_FresnelPower"), _shineColor = Id("_FresnelColor");
    private static readonly int _tint = Id("_Color"), _alpha = Id("_Alpha"), _grey = Id("_Lumins"), _flash = Id("_Overbright"), _outline = Id("_Multiple"), _casts = Id("_Shade"), _side = Id("_SideColor"), _through = Id("_Through"), _picture = Id("_MainTex");
    private static readonly string[] _stillWay = ["uStillX", "uStillY", "uStill0"], _groundWay = ["uGroundX", "uGroundY", "uGround0"];
    private static int Id(string name) => Engine.Shader.Id(name);

    private readonly Dictionary<Renderer, Known> _known = [];
    private readonly List<DrawItem> _still = [], _floor = [], _moving = [], _clear = [];
    private readonly List<Renderer> _gone = [];
    private readonly Stream _spots = new();
    private readonly QuadStream _quads = new();
    private readonly List<Run> _runs = [];
    private readonly Matrix4x4[] _bones = new Matrix4x4[SceneShaders.MostBones];
    private RenderTexture2D _stillPage, _barePage, _stillShade, _movingPage, _shade, _dusk;
    private Vector3 _area = new(0, 0, 20);
    private Matrix4x4 _view, _stillView, _lastView;
    private Vector3 _eye;
    private (int Width, int Height) _picturePoints;
    private int _frame, _rest, _shadeOf, _stillOf, _shadeSize, _corners;
    private bool _hasHadDusk, _hasMarks, _isCalm, _isPatient, _isCoarse, _isEmpty = true, _hasShownSky;
    private float _veil, _stillMargin = 1;
    private IEnumerator<bool>? _drawing;

    /// <summary>The room in which things of the still layer have come, moved or gone in this frame.</summary>
    private Box _changed;

    /// <summary>The room in which marks have come, moved or gone in this frame.</summary>
    private Box? _marked;
    private (int Width, int Height) _layer;
    private long _began;
    private Camera? _camera;
    private (Mood, Engine.Color, Engine.Color) _air;

    /// <summary>Draws the scene into a place of the current page, in pixels from its upper left corner.</summary>
    /// <param name="resume">Opens the page again after drawing elsewhere; without it only the still layer is drawn.</param>
    public void Draw(Camera camera, Rectangle to, Action? resume, bool slowCard)
    {
        _frame++;
        Look(camera);
        var (width, height) = (to.Width * RenderSettings.Scale, to.Height * RenderSettings.Scale);
        var (changed, marked) = Sort(camera.Collect(), keep: true);
        _rest = _view == _lastView ? _rest + 1 : 0;
        _lastView = _view;
        _isCalm = slowCard && camera.Calm;
        // The cameras of menus hardly ever move, so their layer needs no margin.
        var (margin, fresh) = (_isCalm ? 1 : 1 + 2 * Margin, false);
        // Without a graphics card each pixel is expensive. The figures of a battle, small and full of edges, are mixed from more points instead (ComposeFigures), which costs less.
        var (sharp, smooth) = (RenderSettings.IsSmooth ? RenderSettings.Quality : 0) switch { 0 => (1, 1), 1 => (1.4f, 1.5f), _ => _isCalm ? (1.5f, 1.5f) : slowCard ? (1.75f, 2) : (2, 2) };
        if (!RenderSettings.HasFineUnits) smooth = 1;
        var (wide, high) = (Math.Max(1, (int)(width * sharp * margin)), Math.Max(1, (int)(height * sharp * margin)));
        if (_layer != (wide, high) || _stillPage.Id == 0) (_layer, fresh) = ((wide, high), true);
        _movingPage = Scratch.Take((int)(width * smooth), (int)(height * smooth), depth: true);
        _picturePoints = ((int)width, (int)height);
        // The ground of a menu is not looked at closely, so its shadows can be coarser.
        _shadeSize = _isCalm ? CalmShadeSize : StillShadeSize;
        // A page may change its light while everything in it stands still.
        var air = (RenderSettings.Mood, RenderSettings.Ambient, camera.Background);
        changed |= _isCalm && air != _air;
        if (changed)
        {
            // A battle that is restarted puts the same things in the same places, so the layer still fits.
            var signature = Signature();
            (changed, marked, _stillOf) = (signature != _stillOf, true, signature);
        }
        // Marks on the ground hardly ever change in menus, so the ground below them isn't kept: the whole layer is drawn again.
        changed |= marked && _isCalm;
        // On a slow card the layer is mapped to the camera's new view as well as possible, and drawn again when the camera rests or has moved too far.
        var wanted = _view * Matrix4x4.CreateScale(1 / margin, 1 / margin, 1);
        var isAside = !fresh && _drawing is null && wanted != _stillView && (!slowCard || !Covers() || _rest == FramesOfRest && Error(to.Height) > Slack);
        var isBegun = false;
        if (changed && !fresh && !isAside && !_isCalm && _drawing is null && air == _air && DrawPart(_changed, _marked)) marked = false;
        else if (_isCoarse && !changed && !fresh)
        {
            // The whole layer is already being drawn.
            if (marked || _view != _stillView && !Covers()) DrawCoarse(width, height, wanted);
        }
        else if (changed || fresh || isAside)
        {
            // Things that have stopped moving join the still layer when it is drawn again anyway.
            Settle(_moving, _still);
            (_stillOf, _air) = (Signature(), air);
            _drawing?.Dispose();
            fresh |= _isCoarse;
            // A menu that has just opened can take several frames for its layer.
            _isCoarse = fresh && slowCard && Pace.IsSpread && !Pace.IsUnseen && _still.Count > 0 && !(_isCalm && _isEmpty);
            _isPatient = Pace.IsSpread && _isCalm && !_isCoarse;
            if (_isCoarse)
            {
                DrawCoarse(width, height, wanted);
                isBegun = true;
            }
            // The old layer is shown until the new one is finished.
            else if (fresh && (!_isPatient || _stillPage.Id == 0))
            {
                // As long as nothing has been drawn, a tiny layer with the sky is enough.
                Scratch.Return(ref _stillPage);
                _stillPage = _isPatient ? Scratch.Take(8, 8, depth: true) : Scratch.Take(wide, high, depth: true);
                if (_isPatient)
                {
                    Clear(_stillPage, camera.Background);
                    End();
                }
                (_stillView, _stillMargin) = (wanted, margin);
            }
            _drawing = DrawStill(wanted, margin, _isPatient || _isCoarse);
        }
        if (_drawing is not null && !isBegun)
        {
            _began = System.Diagnostics.Stopwatch.GetTimestamp();
            if (!_drawing.MoveNext())
            {
                (_drawing, _isCoarse) = (null, false);
                // Landscape that took a while to draw fades in instead of appearing at once.
                if (_isPatient && _isEmpty && _hasShownSky && _still.Count > 0 && !Pace.IsUnseen) _veil = 1;
                (_isEmpty, _hasShownSky) = (_still.Count == 0, false);
                DrawFloor(again: false);
            }
        }
        else if (marked && !_isCoarse) DrawFloor(again: true, _marked is { } box && Seen(box) is var (from, end) ? PartOf(_stillPage, from, end) : null);
        if (_drawing is not null) Pace.Owe();
        if (resume is null)
        {
            Scratch.Return(ref _movingPage);
            Scratch.Return(ref _shade);
            return;
        }
        _hasShownSky |= _isEmpty;
        // Units are left out while the ground is still being drawn: they would stand in the sky.
        if (_isEmpty && _drawing is not null)
        {
            _moving.Clear();
            _clear.Clear();
        }
        DrawMoving(cutOut: false);
        resume();
        Compose(to, _view * Matrix4x4.CreateScale(1 / _stillMargin, 1 / _stillMargin, 1) == _stillView ? _stillMargin : 0);
        if (_veil > 0)
        {
            var sky = camera.Background;
            Raylib.DrawRectangleRec(to, new Raylib_cs.Color((byte)(sky.R * 255), (byte)(sky.G * 255), (byte)(sky.B * 255), (byte)(_veil * 255)));
            _veil -= VeilStep;
        }
        Scratch.Return(ref _movingPage);
        Scratch.Return(ref _shade);
        Scratch.Return(ref _dusk);
    }

    /// <summary>
    /// Draws a scene without surroundings into a place of the page that the call opens: portraits, small stages, and cameras that add to a finished picture. False when the camera sees nothing.
    /// </summary>
    public bool DrawAlone(Camera camera, Rectangle to, Action open, bool distance = false)
    {
        _frame++;
        Look(camera);
        Sort(camera.Collect(), keep: false);
        if (_moving.Count + _clear.Count == 0) return false;
        _movingPage = Scratch.Take((int)to.Width * 2, (int)to.Height * 2, depth: true);
        if (distance) DrawDistance(); else DrawMoving(cutOut: true);
        open();
        Blending.Layered();
        if (!distance) Raylib.BeginShaderMode(SceneShaders.CutOut);
        Raylib.DrawTexturePro(_movingPage.Texture, new(0, 0, _movingPage.Texture.Width, -_movingPage.Texture.Height), to, default, 0, Raylib_cs.Color.White);
        if (!distance) Raylib.EndShaderMode();
        Blending.Usual();
        Scratch.Return(ref _movingPage);
        return true;
    }

    /// <summary>Whether the still layer is still being drawn or faded in.</summary>
    public bool IsDrawing => _drawing is not null || _veil > 0;

    /// <summary>Gives the layer's memory to another view, because this one was not shown for long. It is drawn again when it is needed.</summary>
    public void GiveLayer()
    {
        _drawing?.Dispose();
        _drawing = null;
        Scratch.Return(ref _stillPage);
        Scratch.Return(ref _barePage);
        (_hasMarks, _isCoarse, _isEmpty, _hasShownSky, _veil) = (false, false, true, false, 0);
    }

    public void Free()
    {
        GiveLayer();
        if (_stillShade.Id != 0) Raylib.UnloadRenderTexture(_stillShade);
        _stillShade = default;
        _spots.Free();
        _quads.Free();
    }

    private void Look(Camera camera)
    {
        _camera = camera;
        _view = camera.WorldToCamera * camera.Lens;
        _eye = camera.Transform.Position;
        // Reflections and rims need a point from which the scene is seen, which an orthographic camera does not have.
        if (camera.Orthographic) _eye -= camera.Transform.Forward * 1000;
    }

    private static bool Fit(ref RenderTexture2D page, int width, int height, bool depth)
    {
        (width, height) = (Math.Max(1, width), Math.Max(1, height));
        if (page.Texture.Width == width && page.Texture.Height == height) return false;
        if (page.Id != 0) Raylib.UnloadRenderTexture(page);
        page = Page.New(width, height, depth);
        return true;
    }

    /// <summary>Sorts the items into standing and moving ones. Returns whether the still layer, or only the marks on it, have to be drawn again.</summary>
    private (bool Still, bool Marks) Sort(IReadOnlyList<DrawItem> items, bool keep)
    {
        _still.Clear(); _floor.Clear(); _moving.Clear(); _clear.Clear();
        var (changed, marked) = (false, false);
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        var (low, high) = (min, max);
        void Change(Known k)
        {
            if (k.Floor)
            {
                marked = true;
                Cover(k.Box, k.Place, ref low, ref high);
            }
            else
            {
                changed = true;
                Cover(k.Box, k.Place, ref min, ref max);
            }
        }
        for (var i = 0; i < items.Count; i++)
        {
            var item = items[i];
            var mark = item.Material.Queue > SolidQueues;
            var loose = mark ? _clear : _moving;
            if (!keep || item.Source is not MeshRenderer || item.Source.Block.Count > 0 || mark && !IsFloor(item)) { loose.Add(item); continue; }
            // Only marks take another form in their place; land that is exchanged is drawn anew as a whole.
            ((int Id, int Version) mesh, (int Id, int Version) material) = ((mark ? item.Mesh.Id : 0, item.Mesh.Version), (mark ? item.Material.Id : 0, item.Material.Version));
            if (!_known.TryGetValue(item.Source, out var k)) Change(_known[item.Source] = k = new() { Still = true, Floor = mark, Place = item.Place, Box = item.Mesh.Box, Mesh = mesh, Material = material });
            // Several materials of a renderer share an entry, so only the first one in each frame is compared.
            else if (k.Seen != _frame && (k.Place != item.Place || k.Mesh != mesh || k.Material != material))
            {
                if (k.Still) Change(k);
                // A tile in reach gets another form with each hero that is chosen, and stands as still as before.
                var stays = k.Still && k.Place == item.Place && (k.Mesh.Id != mesh.Id || k.Material.Id != material.Id);
                (k.Still, k.Moved, k.Place, k.Box, k.Mesh, k.Material) = (stays, stays ? k.Moved : _frame, item.Place, item.Mesh.Box, mesh, material);
                if (stays) Change(k);
            }
            k.Seen = _frame;
            (k.Still ? mark ? _floor : _still : loose).Add(item);
        }
        foreach (var (source, k) in _known)
            if (k.Seen != _frame)
            {
                if (k.Still) Change(k);
                _gone.Add(source);
            }
        foreach (var source in _gone) _known.Remove(source);
        _gone.Clear();
        if (changed) _changed = new((min + max) / 2, max - min);
        if (changed || marked)
        {
            var old = _floor.Count;
            Settle(_clear, _floor);
            for (var i = old; i < _floor.Count; i++) Cover(_floor[i].Mesh.Box, _floor[i].Place, ref low, ref high);
        }
        _marked = low.X <= high.X ? new((low + high) / 2, high - low) : null;
        return (changed, marked);
    }

    /// <summary>Extends a room by a box that lies there after a change of view or place.</summary>
    private static void Cover(Box box, in Matrix4x4 way, ref Vector3 min, ref Vector3 max)
    {
        for (var i = 0; i < 8; i++)
        {
            var at = Vector4.Transform(Sight.Corner(box, i), way);
            // What reaches behind the camera may be anywhere in its picture.
            if (at.W <= 0)
            {
                (min, max) = (new(-Anywhere), new(Anywhere));
                return;
            }
            var corner = new Vector3(at.X, at.Y, at.Z) / at.W;
            (min, max) = (Vector3.Min(min, corner), Vector3.Max(max, corner));
        }
    }

    /// <summary>Where the still layer shows a box, from -1 to 1.</summary>
    private (Vector2 From, Vector2 End) Seen(Box box)
    {
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        Cover(box, _stillView, ref min, ref max);
        return (new(min.X, min.Y), new(max.X, max.Y));
    }

    /// <summary>A number that is the same for the same standing things in any order.</summary>
    private int Signature()
    {
        var sum = HashCode.Combine(RenderSettings.Mood, RenderSettings.Ambient, RenderSettings.AmbientIntensity, _camera!.Background);
        foreach (var item in _still)
            sum += HashCode.Combine(item.Mesh.Id, item.Mesh.Version, item.Place, item.Material.Id, item.Material.Version);
        return sum;
    }

    private void Settle(List<DrawItem> items, List<DrawItem> rest)
    {
        for (var i = 0; i < items.Count; i++)
            if (_known.TryGetValue(items[i].Source, out var k) && _frame - k.Moved > 30) { k.Still = true; rest.Add(items[i]); items.RemoveAt(i--); }
    }

    /// <summary>Whether an item is a mark on the ground. Marks lie below everything that moves, so they can be part of the still layer.</summary>
    private static bool IsFloor(in DrawItem item) => item.Mesh.Box is var box && item.Place.M42 + box.Max.Y * MathF.Abs(item.Place.M22) < 0.3f && box.Size.Y < 0.2f;

    private static Kind KindOf(Material material)
    {
        var name = material.Shader.Name.AsSpan();
        return name[(name.LastIndexOf('/') + 1)..] switch { "Ground" => Kind.Ground, "Water" => Kind.Water, "Glow" => Kind.Glow, "Mark" or "Flat" or "Default" => Kind.Flat, _ => Kind.Solid };
    }

    private static T Value<T>(in DrawItem item, int id, T or) => item.Source.Block.TryGetValue(id, out var own) && own is T value ? value : item.Material.Has(id) && item.Material.Value(id) is T set ? set : or;

    /// <summary>Whether an item belongs to a side of a battle.</summary>
    private static bool IsFigure(in DrawItem item) => Value(item, _side, default(Engine.Color)).A > 0;

    /// <summary>Sets the glow of a solid, which depends on how far each part of it turns away from the camera.</summary>
    private static void SetShine(Shader s, in DrawItem item)
    {
        var isOn = Value(item, _shines, 0) != 0;
        Shaders.Set(s, "uShineColor", isOn ? (Vector4)Value(item, _shineColor, Engine.Color.White) with { W = 1 } : default);
        if (!isOn) return;
        var (least, more) = (Value(item, _shineLeast, 0f), Value(item, _shineMore, 0f));
        Shaders.Set(s, "uShine", Value(item, _shineInverted, 0) != 0 ? new Vector3(1 - least, -more, Value(item, _shinePower, 1f)) : new(least, more, Value(item, _shinePower, 1f)));
    }

    private static void SetTint(Shader s, in DrawItem item)
    {
        Shaders.Set(s, "uColor", (Vector4)Value(item, _tint, Engine.Color.White));
        Shaders.Set(s, "uGrey", Value(item, _grey, 0f)); Shaders.Set(s, "uFlash", Math.Clamp(Value(item, _flash, 0f), -1, 1));
    }

    private void Illuminate(Shader s, in Matrix4x4 view)
    {
        var mood = RenderSettings.Mood;
        var sky = RenderSettings.Ambient;
        Shaders.Set(s, "uView", view); Shaders.Set(s, "uEye", _eye); Shaders.Set(s, "uKey", Vector3.Normalize(mood.Key)); Shaders.Set(s, "uKeyColor", mood.KeyColor);
        Shaders.Set(s, "uSky", new Vector3(sky.R, sky.G, sky.B) * RenderSettings.AmbientIntensity); Shaders.Set(s, "uBounce", mood.Bounce); Shaders.Set(s, "uRim", mood.Rim);
    }

    /// <summary>Whether an item lies outside the picture, as most of a wide landscape does.</summary>
    private static bool IsOutside(in DrawItem item, in Matrix4x4 view)
    {
        if (item.Source is SkinnedMeshRenderer) return false;
        return Sight.Misses(item.Mesh.Box, item.Place * view);
    }

    /// <summary>Sets the places of the item's parts and draws it.</summary>
    /// <param name="sight">What of the world is seen, if parts of the item may lie outside.</param>
    private void Put(Shader s, in DrawItem item, Detail detail = Detail.All, in Matrix4x4? sight = null)
    {
        var count = 1;
        if (item.Source is SkinnedMeshRenderer { Bones.Length: > 0 } skin)
        {
            count = Math.Min(skin.Bones.Length, _bones.Length);
            for (var i = 0; i < count; i++) _bones[i] = skin.Bones[i] is { } bone ? Matrix4x4.Transpose(bone.LocalToWorld) : default;
        }
        else _bones[0] = Matrix4x4.Transpose(item.Place);
        Rlgl.EnableShader(s.Id);
        fixed (Matrix4x4* b = _bones) Rlgl.SetUniformMatrices(Shaders.Place(s, "uBones"), b, count);
        var mesh = CardMesh.Of(item.Mesh);
        _corners += sight is { } seen ? mesh.DrawWithin(item.Place * seen) : mesh.Draw(detail);
        if (!_isCalm || _corners < CornersAtOnce) return;
        _corners = 0;
        Flush();
    }

    /// <summary>Lets the graphics driver start with the work that it has; with a software driver, which uses the other cores, that saves time.</summary>
    [System.Runtime.InteropServices.DllImport("libGL.so.1", EntryPoint = "glFlush")]
    private static extern void Flush();

    private static void Bind(int slot, uint texture)
    {
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture(texture);
        Rlgl.ActiveTextureSlot(0);
    }

    /// <summary>Whether the frame's time is used up. Menus go on while a large layer is drawn over several frames.</summary>
    private bool IsFrameSpent() => _isPatient && System.Diagnostics.Stopwatch.GetElapsedTime(_began) > (Pace.IsUnseen ? _largeShare : _share);

    /// <summary>Draws the shadows of everything that stands still onto the ground. Each step ends with a frame.</summary>
    /// <param name="changed">The only place where they have changed.</param>
    private IEnumerator<bool> CastStill(Box? changed = null)
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var item in _still)
        {
            if (KindOf(item.Material) is not (Kind.Ground or Kind.Water)) continue;
            var b = item.Source.Bounds;
            (min, max) = (Vector2.Min(min, new(b.Min.X, b.Min.Z)), Vector2.Max(max, new(b.Max.X, b.Max.Z)));
        }
        if (min.X > max.X) yield break;
        var (middle, size) = ((min + max) / 2, (max - min) / 2);
        var area = new Vector3(middle, Math.Clamp(MathF.Max(size.X, size.Y), 2, WideLand));
        if (area != _area || _stillShade.Id == 0) changed = null;
        _area = area;
        // After a restart of a battle, or when only the ground has changed, the things that cast shadows are the same and need no new ones.
        var casting = HashCode.Combine(_area, RenderSettings.Mood.Key, RenderSettings.HasShade);
        foreach (var item in _still) if (KindOf(item.Material) == Kind.Solid) casting += HashCode.Combine(item.Mesh.Id, item.Mesh.Version, item.Place);
        if (_stillShade.Id != 0 && casting == _shadeOf) yield break;
        // Taking memory for whole pages would cost more than all else where only a part has changed.
        var (place, seen) = changed is { } room ? Around(room) : (new(0, 0, _shadeSize, _shadeSize), _area);
        var wide = place.Right - place.Left;
        var (sharp, across) = (Scratch.Take(wide * 3 / 2, wide * 3 / 2), Scratch.Take(wide, wide * 3 / 2));
        try
        {
            Open(isNew: true);
            for (var contact = 0; contact < 2; contact++)
            {
                Shaders.Set(SceneShaders.Shade, "uContact", (float)contact);
                for (var i = 0; i < _still.Count && RenderSettings.HasShade; i++)
                {
                    if (KindOf(_still[i].Material) != Kind.Solid || changed is { } spot && !Reaches(_still[i].Source.Bounds, spot)) continue;
                    // In a wide landscape a single thing covers only a few pixels of the shadow page, so its simplest form is enough.
                    Put(SceneShaders.Shade, _still[i], _area.Z >= WideLand ? Detail.Shade : Detail.All);
                    if (!IsFrameSpent()) continue;
                    Close();
                    yield return true;
                    Open(isNew: false);
                    Shaders.Set(SceneShaders.Shade, "uContact", (float)contact);
                }
            }
            Close();
            Fit(ref _stillShade, _shadeSize, _shadeSize, false);
            Shaders.Set(SceneShaders.Blur, "uReach", new Vector2(0.13f, Blurred));
            var perUnit = 1 / (seen.Z * 2);
            Screens.Pass(SceneShaders.Blur, sharp.Texture, across, "uStep", new Vector2(perUnit, 0));
            if (changed is { } box) Limit(PartOf(_stillShade, OnShade(box.Min), OnShade(box.Max)));
            Screens.Pass(SceneShaders.Blur, across.Texture, _stillShade, "uStep", new Vector2(0, perUnit), new(place.Left, _shadeSize - place.High, wide, wide));
            _shadeOf = casting;
        }
        finally
        {
            Scratch.Return(ref sharp);
            Scratch.Return(ref across);
            if (changed is not null) Rlgl.DisableScissorTest();
        }

        void Open(bool isNew)
        {
            Raylib.BeginTextureMode(sharp);
            if (isNew) Raylib.ClearBackground(Raylib_cs.Color.Black);
            Rlgl.DrawRenderBatchActive();
            Rlgl.DisableBackfaceCulling(); Rlgl.DisableDepthTest();
            Blending.Largest();
            Illuminate(SceneShaders.Shade, _view); Shaders.Set(SceneShaders.Shade, "uArea", seen); Shaders.Set(SceneShaders.Shade, "uFloor", Vector3.Zero); Shaders.Set(SceneShaders.Shade, "uThrow", Thrown);
        }

        static bool Reaches(Box thing, Box place) =>
            Vector3.Abs(thing.Center - place.Center) - (thing.Size + place.Size) / 2 is var gap && MathF.Max(gap.X, gap.Z) < Blurred + Thrown * thing.Size.Y;

        static void Close()
        {
            Rlgl.DisableShader();
            Rlgl.EnableBackfaceCulling();
            Blending.Usual();
            Raylib.EndTextureMode();
        }
    }

    /// <summary>Where a point lies on the page with the shade of standing things, from -1 to 1.</summary>
    private Vector2 OnShade(Vector3 at) => (new Vector2(at.X, at.Z) - new Vector2(_area.X, _area.Y)) / _area.Z;

    /// <summary>A square part of the page with the shade of standing things: a room and all whose shade may be blurred into it. Also tells which area of the ground that is.</summary>
    private (Part Place, Vector3 Area) Around(Box room)
    {
        var more = new Vector3(Blurred, 0, Blurred);
        var part = PartOf(_stillShade, OnShade(room.Min - more), OnShade(room.Max + more));
        // Few sizes let other parts use the same pages, and even places keep the pixels where they are on the whole page.
        var wide = Math.Min(_shadeSize, (Math.Max(part.Right - part.Left, part.High - part.Low) + 1 + ShadeStep) / ShadeStep * ShadeStep);
        var (left, low) = (Math.Min(part.Left, _shadeSize - wide) & ~1, Math.Min(part.Low, _shadeSize - wide) & ~1);
        var half = _shadeSize / 2f;
        return (new(left, low, left + wide, low + wide), new(_area.X + ((left + wide / 2f) / half - 1) * _area.Z, _area.Y + ((low + wide / 2f) / half - 1) * _area.Z, wide / (half * 2) * _area.Z));
    }

    /// <summary>
    /// After the window's shape has changed, draws a coarse layer with one pixel for each of the picture's and no margin. The full one takes five times as long and follows in the next frames.
    /// </summary>
    private void DrawCoarse(float width, float height, in Matrix4x4 wanted)
    {
        Scratch.Return(ref _stillPage);
        _stillPage = Scratch.Take((int)width, (int)height, depth: true);
        using (var drawn = DrawStill(_view, 1, isApart: false, WidthOfLines(wanted))) drawn.MoveNext();
        DrawMarks();
        _isEmpty = false;
    }

    /// <summary>The pixels of a page between two corners, which are from -1 to 1.</summary>
    private static Part PartOf(RenderTexture2D page, Vector2 from, Vector2 end)
    {
        var size = new Vector2(page.Texture.Width, page.Texture.Height);
        (from, end) = ((Vector2.Clamp(from, -Vector2.One, Vector2.One) + Vector2.One) / 2 * size, (Vector2.Clamp(end, -Vector2.One, Vector2.One) + Vector2.One) / 2 * size);
        return new((int)from.X, (int)from.Y, (int)Math.Min(size.X, MathF.Floor(end.X) + 1), (int)Math.Min(size.Y, MathF.Floor(end.Y) + 1));
    }

    /// <summary>Lets only a part of a page be drawn.</summary>
    private static void Limit(in Part part)
    {
        Rlgl.EnableScissorTest();
        Rlgl.Scissor(part.Left, part.Low, part.Right - part.Left, part.High - part.Low);
    }

    /// <summary>Draws only the part of the still layer again in which something has changed: a tenth of the work for the whole layer. Plants move whenever a unit comes or goes, and the fallen leave relics.</summary>
    /// <param name="marks">Where marks have changed as well.</param>
    /// <returns>False if that part is too large.</returns>
    private bool DrawPart(Box changed, Box? marks)
    {
        var reach = 2 * (Blurred + Thrown * changed.Size.Y);
        changed = changed with { Size = changed.Size + new Vector3(reach, 0, reach) };
        var (from, end) = Seen(changed);
        var (size, middle) = (end - from, from + end);
        if (MathF.Max(size.X, size.Y) > 2 * LargestPart) return false;
        for (var cast = CastStill(changed); cast.MoveNext();) { }
        var place = PartOf(_stillPage, from, end);
        Part? touched = _hasMarks ? marks is { } box && Seen(box) is var (low, high) ? place.With(PartOf(_stillPage, low, high)) : place : null;
        if (touched is { } old) Copy(_barePage, _stillPage, old);
        var part = _stillView * new Matrix4x4(2 / size.X, 0, 0, 0, 0, 2 / size.Y, 0, 0, 0, 0, 1, 0, -middle.X / size.X, -middle.Y / size.Y, 0, 1);
        // The frame needs the list for nothing else.
        _still.RemoveAll(item => IsOutside(item, part));
        Limit(place);
        using (var drawn = DrawStill(_stillView, _stillMargin, isApart: false, part: part)) drawn.MoveNext();
        DrawFloor(again: false, touched);
        return true;
    }

    /// <summary>Draws the still layer again. Each step ends with a frame; until the last step the old layer is shown.</summary>
    /// <param name="line">The width of outlines, if it is not that of the view.</param>
    /// <param name="part">The view of the only part to which the page is limited. Its shade has been cast.</param>
    private IEnumerator<bool> DrawStill(Matrix4x4 from, float margin, bool isApart, float line = 0, Matrix4x4? part = null)
    {
        var page = isApart ? Scratch.Take(_layer.Width, _layer.Height, depth: true) : _stillPage;
        try
        {
            if (part is null) for (var cast = CastStill(); cast.MoveNext();) yield return true;
            Clear(page, _camera!.Background);
            // A few things may cover the whole layer, so it is drawn in stripes.
            var (wide, high) = (page.Texture.Width, page.Texture.Height);
            var stripe = isApart && !_isPatient ? Math.Max(1, PartOfLayer / wide) : high;
            for (var y = 0; y < high; y += stripe)
            {
                if (y > 0)
                {
                    End();
                    yield return true;
                    Open(page);
                }
                if (stripe < high)
                {
                    Rlgl.EnableScissorTest();
                    Rlgl.Scissor(0, y, wide, stripe);
                }
                var lit = 0;
                for (var i = 0; i < _still.Count; i++)
                {
                    if (KindOf(_still[i].Material) is not (< Kind.Flat and var kind) || IsOutside(_still[i], from)) continue;
                    Shader s = SceneShaders.Still[(int)kind];
                    if ((lit & 1 << (int)kind) == 0) SetStill(s, from);
                    lit |= 1 << (int)kind;
                    Shaders.Set(s, "uColor", (Vector4)Value(_still[i], _tint, Engine.Color.White));
                    Put(s, _still[i], sight: part ?? from);
                    if (!IsFrameSpent()) continue;
                    End();
                    yield return true;
                    Open(page);
                    lit = 0;
                }
                for (var i = 0; i < _still.Count; i++) if (KindOf(_still[i].Material) is >= Kind.Flat and var kind) Flat(_still[i], from, kind, hide: false, layer: false);
                for (var i = 0; i < _still.Count;)
                {
                    i = Outlines(_still, from, hide: false, 0, i, line, part ?? from);
                    if (i == _still.Count) break;
                    End();
                    yield return true;
                    Open(page);
                }
                Rlgl.DisableScissorTest();
            }
            End();
            if (isApart) (_stillPage, page) = (page, _stillPage);
            (_stillView, _stillMargin) = (from, margin);
        }
        finally
        {
            if (isApart) Scratch.Return(ref page);
        }
    }

    private static void Clear(RenderTexture2D page, Engine.Color back)
    {
        Raylib.BeginTextureMode(page);
        Raylib.ClearBackground(new((byte)(back.R * 255), (byte)(back.G * 255), (byte)(back.B * 255), (byte)0));
        Set();
    }

    private static void Open(RenderTexture2D page)
    {
        Raylib.BeginTextureMode(page);
        Set();
    }

    private static void Set()
    {
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableDepthTest(); Rlgl.EnableDepthMask(); Rlgl.DisableColorBlend(); Rlgl.EnableBackfaceCulling(); Rlgl.SetCullFace(0);
    }

    private void SetStill(Shader s, in Matrix4x4 from)
    {
        Illuminate(s, from);
        Shaders.Set(s, "uHaze", RenderSettings.Mood.Haze); Shaders.Set(s, "uArea", _area);
        Bind(0, _stillShade.Id != 0 ? _stillShade.Texture.Id : Rlgl.GetTextureIdDefault());
    }

    /// <summary>Draws the marks on the ground. They change with each tap of the player, so the ground below them is kept and only they are drawn again.</summary>
    /// <param name="part">Where something has changed, if not everywhere.</param>
    private void DrawFloor(bool again, Part? part = null)
    {
        // Without marks the layer itself is that ground.
        var isBare = !again || !_hasMarks;
        if (isBare && _floor.Count == 0) { _hasMarks = false; return; }
        if (!_hasMarks) part = null;
        if (!_isCalm)
        {
            if (Fit(ref _barePage, _stillPage.Texture.Width, _stillPage.Texture.Height, false)) part = null;
            Copy(isBare ? _stillPage : _barePage, isBare ? _barePage : _stillPage, part);
        }
        _hasMarks = _floor.Count > 0;
        if (!_hasMarks) return;
        if (part is { } place) Limit(place);
        DrawMarks();
        Rlgl.DisableScissorTest();
    }

    private void DrawMarks()
    {
        Raylib.BeginTextureMode(_stillPage);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableDepthTest();
        foreach (var item in _floor) Flat(item, _stillView, KindOf(item.Material) == Kind.Glow ? Kind.Glow : Kind.Flat, hide: false, layer: false);
        End();
    }

    /// <summary>Copies one page to another of the same size. On a slow card that is much faster than drawing it.</summary>
    private static void Copy(RenderTexture2D from, RenderTexture2D to, Part? part = null)
    {
        const int readFrom = 0x8CA8, drawTo = 0x8CA9, colors = 0x4000;
        var it = part ?? new(0, 0, from.Texture.Width, from.Texture.Height);
        Rlgl.DrawRenderBatchActive();
        Rlgl.BindFramebuffer(readFrom, from.Id);
        Rlgl.BindFramebuffer(drawTo, to.Id);
        CopyPart(it.Left, it.Low, it.Right, it.High, it.Left, it.Low, it.Right, it.High, colors);
        Rlgl.DisableFramebuffer();
    }

    /// <summary>Declared here because the library's binding lacks the arguments.</summary>
    [System.Runtime.InteropServices.DllImport("raylib", EntryPoint = "rlBlitFramebuffer")]
    private static extern void CopyPart(int fromX, int fromY, int fromWidth, int fromHeight, int toX, int toY, int toWidth, int toHeight, int what);

    /// <summary>Draws the outlines of items from an index on. Returns how far it got before the frame's time was used up.</summary>
    private int Outlines(List<DrawItem> items, in Matrix4x4 from, bool hide, float cover, int first = 0, float line = 0, in Matrix4x4? sight = null)
    {
        Shader s = SceneShaders.Outline;
        Illuminate(s, from); SetBehind(s, hide); SetSight(s);
        Rlgl.SetCullFace(1);
        var wide = line > 0 ? line : WidthOfLines(from);
        var i = first;
        while (i < items.Count)
        {
            var item = items[i++];
            // Invisible units get no outline: it would cut a hole into whatever stands there. Figures with a side get one around the whole of them: lines within such small forms would cut them into pieces.
            if (KindOf(item.Material) != Kind.Solid || Value(item, _outline, 0f) is not (> 0 and var multiple) || Value(item, _alpha, 1f) is not (> 0 and var shown) || IsOutside(item, from) || IsFigure(item)) continue;
            Shaders.Set(s, "uWidth", wide * multiple);
            Shaders.Set(s, "uAlpha", shown); Shaders.Set(s, "uCover", cover);
            // The lines around things that stand still are thinner than a pixel, and dark ones would look like stitches.
            Shaders.Set(s, "uSoft", items == _still ? 1f : 0.5f);
            SetTint(s, item);
            // Without blending the line of a faint figure would cut into whoever stands behind it.
            if (shown < 1) Rlgl.EnableColorBlend();
            Put(s, item, Detail.Shape, sight);
            if (shown < 1) Rlgl.DisableColorBlend();
            if (items == _still && IsFrameSpent()) break;
        }
        Rlgl.SetCullFace(0);
        return i;
    }

    /// <summary>The width of an outline, which is the same on a picture of any height; the lens tells how much of the world that is.</summary>
    private static float WidthOfLines(in Matrix4x4 from) => 0.00494f / MathF.Sqrt(from.M12 * from.M12 + from.M22 * from.M22 + from.M32 * from.M32);

    /// <summary>Draws the outline around each whole figure.</summary>
    private void Surround(bool hide)
    {
        Shader s = SceneShaders.Around;
        var line = WidthOfLines(_view);
        Shaders.Set(s, "uView", _view); Shaders.Set(s, "uEye", _eye); SetBehind(s, hide);
        SetSight(s); Shaders.Set(s, "uAway", BehindFigure);
        var axes = _camera!.Transform;
        Shaders.Set(s, "uShaded", Vector3.Normalize(axes.Right - axes.Up));
        Rlgl.SetCullFace(1);
        foreach (var item in _moving)
        {
            if (KindOf(item.Material) != Kind.Solid || Value(item, _outline, 0f) is not (> 0 and var multiple) || Value(item, _side, default(Engine.Color)) is not { A: > 0 } color || Value(item, _alpha, 1f) is not (> 0 and var shown)) continue;
            Shaders.Set(s, "uWidth", line * multiple * SideWidth); Shaders.Set(s, "uColor", (Vector4)color); Shaders.Set(s, "uAlpha", shown); Shaders.Set(s, "uGrey", Value(item, _grey, 0f));
            if (shown < 1) Rlgl.EnableColorBlend();
            Put(s, item, Detail.Shape);
            if (shown < 1) Rlgl.DisableColorBlend();
        }
        Rlgl.SetCullFace(0);
    }

    /// <summary>Draws the shadows of moving things, with hard edges.</summary>
    private RenderTexture2D CastMoving()
    {
        var cast = Scratch.Take(ShadeSize, ShadeSize);
        Raylib.BeginTextureMode(cast);
        Raylib.ClearBackground(Raylib_cs.Color.Black);
        Rlgl.DrawRenderBatchActive();
        // Solids are closed, so the sides that face down cast the whole shadow.
        Rlgl.SetCullFace(1); Rlgl.DisableDepthTest();
        Blending.Largest();
        Illuminate(SceneShaders.Shade, _view); Shaders.Set(SceneShaders.Shade, "uArea", _area);
        Shaders.Set(SceneShaders.Shade, "uContact", 0f);
        if (RenderSettings.HasShade)
            foreach (var item in _moving)
            {
                if (KindOf(item.Material) != Kind.Solid || Value(item, _alpha, 1f) <= 0.4f || Value(item, _casts, 1f) <= 0) continue;
                Shaders.Set(SceneShaders.Shade, "uFloor", FloorOf(item));
                Shaders.Set(SceneShaders.Shade, "uThrow", IsFigure(item) ? Thrown : ThrownByLoose);
                Put(SceneShaders.Shade, item, Detail.Shade);
            }
        Rlgl.DisableShader();
        Rlgl.EnableBackfaceCulling();
        Blending.Usual();
        Raylib.EndTextureMode();
        return cast;
    }

    /// <summary>The height of the tile on which something stands, and how far from there the camera sees the same point on low ground, where shadows are drawn.</summary>
    private Vector3 FloorOf(in DrawItem item)
    {
        var at = item.Source.Transform.Position;
        // Whoever flies or jumps higher than that does so above a tile.
        var high = Math.Clamp(at.Y, 0, HighestTile);
        var way = (at - _eye) * (high / MathF.Max(1, _eye.Y - high));
        return new(way.X, high, way.Z);
    }

    private void SoftenShade(RenderTexture2D cast)
    {
        _shade = Scratch.Take(ShadeSize, ShadeSize);
        Screens.Pass(SceneShaders.Soften, cast.Texture, _shade, "uStep", new Vector2(2.4f / ShadeSize));
        Scratch.Return(ref cast);
        Spots();
    }

    /// <summary>Draws a soft dark spot below each thing: it looks as good as a real contact shadow and needs four corners instead of thousands.</summary>
    private void Spots()
    {
        _spots.Clear();
        if (!RenderSettings.HasShade) return;
        var shaded = _camera!.Transform.Right - _camera.Transform.Up;
        foreach (var item in _moving)
        {
            if (KindOf(item.Material) != Kind.Solid || Value(item, _alpha, 1f) is not (> 0 and var shown)) continue;
            var (at, size) = (item.Source.Transform.Position, item.Mesh.Box.Size * item.Source.Transform.WorldScale);
            var floor = FloorOf(item);
            // Figures would seem to float without a dark spot at their soles. It lies to their lower right, so that boots stand out from the plate. Below loose things it would look like a stain.
            var (reach, dark, away) = IsFigure(item) ? (0.24f, 0.9f, 0.4f) : (0.38f, 0.74f, 0f);
            var r = Math.Clamp((size.X + size.Z) * reach, 0.3f, 3f) / _area.Z;
            var (x, y) = ((at.X + floor.X - _area.X) / _area.Z + shaded.X * away * r, (at.Z + floor.Z - _area.Y) / _area.Z + shaded.Z * away * r);
            var high = Math.Clamp(1 - (at.Y - floor.Y) * 0.6f, 0, 1);
            if (high <= 0) continue;
            Point Corner(float u, float v) => new() { At = new(x + u * r, y + v * r, 0, 1), Uv = new(u, v), Color = Point.Pack(new(0, 1, 0, shown * high * dark)) };
            _spots.Quad(Corner(-1, -1), Corner(-1, 1), Corner(1, 1), Corner(1, -1));
        }
        if (_spots.Count == 0) return;
        Raylib.BeginTextureMode(_shade);
        Rlgl.DrawRenderBatchActive();
        Rlgl.DisableBackfaceCulling();
        Blending.Light(adds: true);
        _spots.Send();
        Rlgl.EnableShader(((Shader)SceneShaders.Spot).Id);
        _spots.Draw(0, _spots.Count);
        Rlgl.DisableShader();
        Rlgl.EnableBackfaceCulling();
        Blending.Usual();
        Raylib.EndTextureMode();
    }

    /// <summary>Draws moving things and, unless the scene is cut out, their shadows. The two take turns, because a software driver only begins with a page when the next one is started.</summary>
    private void DrawMoving(bool cutOut)
    {
        var (hide, cast) = (!cutOut && _still.Count > 0, default(RenderTexture2D));
        Clear(_movingPage, default);
        if (hide) Bind(1, _stillPage.Depth.Id);
        Shader s = SceneShaders.Moving;
        Illuminate(s, _view); SetBehind(s, hide);
        Blending.Layered();
        foreach (var item in _moving)
        {
            if (KindOf(item.Material) >= Kind.Flat || Value(item, _alpha, 1f) is not (> 0 and var shown)) continue;
            // Blending costs as much as the light itself, so it is off for opaque things.
            if (shown >= 1) Rlgl.DisableColorBlend(); else Rlgl.EnableColorBlend();
            Shaders.Set(s, "uAlpha", shown);
            SetTint(s, item);
            var stands = !cutOut && IsFigure(item);
            Shaders.Set(s, "uStand", stands ? new Vector3(FloorOf(item).Y + LitFrom, DarkBelow, Rich) : Vector3.UnitZ);
            Shaders.Set(s, "uRound", stands ? new Vector4(0.75f, 0.42f, 1.5f, -0.5f) : new(0.75f, 0.45f, 0.35f, 0.95f));
            SetShine(s, item);
            Put(s, item);
        }
        if (!cutOut)
        {
            End();
            cast = CastMoving();
            Open(_movingPage);
            if (hide) Bind(1, _stillPage.Depth.Id);
        }
        Blending.Layered();
        Rlgl.DisableColorBlend();
        Outlines(_moving, _view, hide, 1);
        var lying = FillQuads();
        if (!cutOut)
        {
            End();
            SoftenShade(cast);
            DrawDusk(lying, hide);
            Open(_movingPage);
            if (hide) Bind(1, _stillPage.Depth.Id);
        }
        // Transparent things on the ground must not hide the figures that stand on it.
        DrawClear(hide, 0, lying, lying: true, cutOut);
        Blending.Layered();
        Rlgl.DisableColorBlend();
        Surround(hide);
        Rlgl.EnableColorBlend();
        foreach (var item in _moving) if (KindOf(item.Material) is >= Kind.Flat and var kind) Flat(item, _view, kind, hide, layer: true);
        DrawClear(hide, lying, _runs.Count, lying: false, wide: true);
        End();
    }

    /// <summary>Draws what darkens or lights the whole ground onto a page of its own. It is soft, so a point for each of the picture's is enough, which takes a quarter of the time.</summary>
    private void DrawDusk(int lying, bool hide)
    {
        // The first picture of a battle has an empty one, so that the driver knows its shaders before the fight.
        var isNeeded = !_hasHadDusk && !_isCalm;
        for (var i = 0; i < lying; i++) isNeeded |= _runs[i].IsWide;
        if (!isNeeded) return;
        _hasHadDusk = true;
        _dusk = Scratch.Take(_picturePoints.Width, _picturePoints.Height);
        Clear(_dusk, default);
        if (hide) Bind(1, _stillPage.Depth.Id);
        for (var i = 0; i < lying; i++) if (_runs[i].IsWide) Draw(i, hide);
        End();
    }

    /// <summary>Whether something transparent lies on the ground, a hill or a bridge: figures and their outlines stand on it.</summary>
    private static bool IsLying(in DrawItem item) => item.Source is ParticleSystem { Flat: true }
        || item.Source is MeshRenderer { SortingOrder: <= HighestMark } && item.Place is var at && item.Mesh.Box.Size is var size && MathF.Abs(at.M12) * size.X + MathF.Abs(at.M22) * size.Y + MathF.Abs(at.M32) * size.Z < 0.2f;

    /// <summary>Sends all quads to the card at once. Neighbours that look alike are drawn together.</summary>
    /// <returns>How many of the groups lie on the ground; these come first.</returns>
    private int FillQuads()
    {
        _quads.Clear();
        _runs.Clear();
        Fill(lying: true);
        var first = _runs.Count;
        Fill(lying: false);
        if (_quads.Count > 0) _quads.Send();
        return first;
    }

    private void Fill(bool lying)
    {
        var first = _runs.Count;
        var axes = _camera!.Transform;
        var from = new Eye(axes.Position, axes.Right, axes.Up, axes.Forward, _camera.Orthographic, Vector3.UnitZ);
        for (var i = 0; i < _clear.Count; i++)
        {
            if (_clear[i].Source is not QuadRenderer source || IsLying(_clear[i]) != lying) continue;
            var item = _clear[i];
            var texture = Value<Texture?>(item, _picture, null);
            var shade = Value(item, _tint, Engine.Color.White);
            _quads.Take(item.Material.Window(_picture), shade.WithAlpha(shade.A * Value(item, _alpha, 1f)));
            var start = _quads.Count;
            source.Fill(_quads, from, texture is not null);
            var run = new Run(i, i + 1, start, texture, KindOf(item.Material) == Kind.Glow, lying && _quads.IsWide);
            if (_runs.Count > first && _runs[^1] is var last && last with { Start = i, End = i + 1, First = start } == run && last.End == i) _runs[^1] = last with { End = i + 1 };
            else _runs.Add(run);
        }
    }

    /// <summary>Draws transparent things that lie, or those that stand or fly, from the back to the front.</summary>
    /// <param name="run">The first of their groups of quads.</param>
    /// <param name="wide">Whether groups that cover the whole ground are among them.</param>
    private void DrawClear(bool hide, int run, int end, bool lying, bool wide)
    {
        for (var i = 0; i < _clear.Count; i++)
            if (run < end && _runs[run].Start == i)
            {
                i = _runs[run].End - 1;
                if (wide || !_runs[run].IsWide) Draw(run, hide);
                run++;
            }
            else if (_clear[i].Source is not QuadRenderer && IsLying(_clear[i]) == lying) Flat(_clear[i], _view, KindOf(_clear[i].Material) == Kind.Glow ? Kind.Glow : Kind.Flat, hide, layer: true);
    }

    private void Draw(int index, bool hide)
    {
        var run = _runs[index];
        var count = (index + 1 < _runs.Count ? _runs[index + 1].First : _quads.Count) - run.First;
        if (count <= 0) return;
        Shader s = SceneShaders.Quads;
        Shaders.Set(s, "uView", _view); SetBehind(s, hide);
        Shaders.Set(s, "uColor", Vector4.One); Shaders.Set(s, "uAlpha", 1f); Shaders.Set(s, "uWindow", new Vector4(1, 1, 0, 0)); Shaders.Set(s, "uTextured", run.Texture is null ? 0f : 1f);
        if (run.Texture is not null) Bind(0, Cards.Find(run.Texture));
        Rlgl.EnableColorBlend(); Rlgl.DisableDepthMask(); Rlgl.DisableBackfaceCulling();
        Blending.Light(run.Glows);
        Rlgl.EnableShader(s.Id);
        _quads.Draw(run.First, count);
        Rlgl.EnableBackfaceCulling(); Rlgl.EnableDepthMask();
    }

    private void DrawDistance()
    {
        Raylib.BeginTextureMode(_movingPage);
        Raylib.ClearBackground(Raylib_cs.Color.White);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableDepthTest(); Rlgl.EnableDepthMask(); Rlgl.DisableColorBlend(); Rlgl.EnableBackfaceCulling(); Rlgl.SetCullFace(0);
        Shaders.Set(SceneShaders.Distance, "uView", _view);
        foreach (var item in _moving) if (KindOf(item.Material) < Kind.Flat) Put(SceneShaders.Distance, item);
        End();
    }

    /// <summary>Sets where the still layer shows the same places, from 0 to 1 like its picture and depth.</summary>
    private void SetBehind(Shader s, bool hide)
    {
        Shaders.Set(s, "uStill", _stillView * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f));
        Shaders.Set(s, "uHide", hide ? 1f : 0f);
        Shaders.SetSlot(s, "texture1", 1);
    }

    private void SetSight(Shader s)
    {
        Shaders.Set(s, "uSight", _camera!.Transform.Forward); Shaders.Set(s, "uLift", AboveGround);
    }

    private void Flat(in DrawItem item, in Matrix4x4 from, Kind kind, bool hide, bool layer)
    {
        if (Value(item, _alpha, 1f) is not (> 0 and var shown)) return;
        Shader s = SceneShaders.Flat;
        // Some marks are seen through the ground in front of them.
        var isThrough = Value(item, _through, 0f) > 0;
        Shaders.Set(s, "uView", from); SetBehind(s, hide && !isThrough);
        Shaders.Set(s, "uColor", (Vector4)Value(item, _tint, Engine.Color.White)); Shaders.Set(s, "uAlpha", shown);
        var texture = item.Source.Picture ?? Value<Texture?>(item, _picture, null);
        Shaders.Set(s, "uTextured", texture is null ? 0f : 1f);
        if (texture is not null) { Shaders.Set(s, "uWindow", item.Material.Window(_picture)); Bind(0, Cards.Find(texture)); }
        Rlgl.EnableColorBlend(); Rlgl.DisableDepthMask(); Rlgl.DisableBackfaceCulling();
        if (layer) Blending.Light(kind == Kind.Glow); else Blending.OnSolid(kind == Kind.Glow);
        if (isThrough && !layer) Rlgl.DisableDepthTest();
        Put(s, item);
        Rlgl.EnableDepthTest();
        Rlgl.EnableBackfaceCulling(); Rlgl.EnableDepthMask();
        if (!layer) Rlgl.DisableColorBlend();
    }

    private static void End()
    {
        Rlgl.DisableShader();
        Bind(1, 0); Bind(0, 0);
        Rlgl.SetCullFace(1); Rlgl.EnableBackfaceCulling(); Rlgl.EnableColorBlend(); Rlgl.DisableDepthTest(); Rlgl.EnableDepthMask();
        Blending.Usual();
        Raylib.EndTextureMode();
    }

    /// <summary>Combines the layers into the picture. Margin tells how much larger the still layer is if it was drawn for this very view, and 0 if it was drawn for another.</summary>
    private void Compose(Rectangle to, float margin)
    {
        var has = _dusk.Id != 0 ? 1 : 0;
        Compose(SceneShaders.Compose[has], to, margin, onlyFigures: false);
        if (_movingPage.Texture.Width > to.Width * RenderSettings.Scale) Compose(SceneShaders.ComposeFigures[has], to, margin, onlyFigures: true);
    }

    private void Compose(Shader s, Rectangle to, float margin, bool onlyFigures)
    {
        Plane.Set(s, _stillWay, margin > 0 ? Plane.Scale(1 / margin) : Plane.ToPicture(Plane.Ground(_stillView) * Plane.Ground(_view).Inverse));
        Plane.Set(s, _groundWay, Plane.ToArea(_area) * Plane.Ground(_view).Inverse * Plane.FromPicture);
        Shaders.Set(s, "uEffects", RenderSettings.HasPostEffects ? 1f : 0f);
        if (onlyFigures)
        {
            Shaders.Set(s, "uNear", new Vector2(Near / to.Width, Near / to.Height) / RenderSettings.Scale);
            Shaders.Set(s, "uDeep", DepthOfUnit());
        }
        Rlgl.DisableColorBlend();
        Raylib.BeginShaderMode(s);
        Shaders.Set(s, "uMoving", _movingPage.Texture); Shaders.Set(s, "uShade", _shade.Texture);
        if (onlyFigures) Shaders.Set(s, "uDepth", _movingPage.Depth);
        if (_dusk.Id != 0) Shaders.Set(s, "uDusk", _dusk.Texture);
        if (!onlyFigures) Part(Vector2.Zero, new(to.Width, to.Height));
        else
            foreach (var item in _moving)
                if (item.Source is SkinnedMeshRenderer { Bones.Length: > 0 } skin && IsFigure(item) && Covered(skin, to) is var (from, end) && from.X < end.X && from.Y < end.Y) Part(from, end);
        Raylib.EndShaderMode();
        Rlgl.EnableColorBlend();

        void Part(Vector2 from, Vector2 end)
        {
            var (size, point) = (end - from, new Vector2(_stillPage.Texture.Width / to.Width, _stillPage.Texture.Height / to.Height));
            Raylib.DrawTexturePro(_stillPage.Texture, new(from.X * point.X, (to.Height - end.Y) * point.Y, size.X * point.X, -size.Y * point.Y), new(to.X + from.X, to.Y + from.Y, size.X, size.Y), default, 0, Raylib_cs.Color.White);
        }
    }

    /// <summary>By how much the depth of the moving layer grows over one unit of the world in the middle of the ground.</summary>
    private float DepthOfUnit()
    {
        var at = new Vector3(_area.X, 0, _area.Y);
        float Depth(Vector3 p) => Vector4.Transform(p, _view) is var seen ? seen.Z / seen.W / 2 : 0;
        return Depth(at) - Depth(at - _camera!.Transform.Forward);
    }

    /// <summary>The part of the picture that a figure covers, in whole pixels from the picture's corner.</summary>
    private (Vector2 From, Vector2 End) Covered(SkinnedMeshRenderer figure, Rectangle to)
    {
        var (from, end, half, lens) = (new Vector2(float.MaxValue), new Vector2(float.MinValue), new Vector2(to.Width, to.Height) / 2, new Vector3(_view.M12, _view.M22, _view.M32).Length());
        foreach (var bone in figure.Bones)
        {
            if (bone is null || Vector4.Transform(bone.Position, _view) is not { W: > 0 } at) continue;
            var (middle, reach) = (new Vector2(at.X / at.W + 1, 1 - at.Y / at.W) * half, new Vector2(AroundBone * lens / at.W * half.Y));
            (from, end) = (Vector2.Min(from, middle - reach), Vector2.Max(end, middle + reach));
        }
        return (Vector2.Max(new(MathF.Floor(from.X), MathF.Floor(from.Y)), Vector2.Zero), Vector2.Min(new(MathF.Ceiling(end.X), MathF.Ceiling(end.Y)), half * 2));
    }

    /// <summary>How far the still layer displaces the top of something in the middle of the ground, in pixels.</summary>
    private float Error(float height)
    {
        var top = new Vector4(_area.X, 2, _area.Y, 1);
        static Vector2 Flat(Vector4 p) => new Vector2(p.X, p.Y) / MathF.Max(p.W, 1e-6f);
        var (real, shown) = (Flat(Vector4.Transform(top, _view)), Flat(Vector4.Transform(top, _stillView)));
        return (Plane.Ground(_view) * Plane.Ground(_stillView).Inverse).Map(shown.X, shown.Y) is { } p ? (p - real).Length() * height / 2 : float.MaxValue;
    }

    /// <summary>Whether the still layer, drawn for another view, still covers the corners of this one.</summary>
    private bool Covers()
    {
        var way = Plane.Ground(_stillView) * Plane.Ground(_view).Inverse;
        foreach (var (x, y) in ((float, float)[])[(-1, -1), (1, -1), (-1, 1), (1, 1)])
            if (way.Map(x, y) is not { } p || MathF.Abs(p.X) > 1 || MathF.Abs(p.Y) > 1) return false;
        return true;
    }
}
