namespace Engine;

public struct Particle
{
    public Vector3 Position, Velocity;

    /// <summary>The seconds that the particle has left.</summary>
    public float Life;
    public float StartLife, Size;
    public Color Color;
    public uint Seed;
}

public enum ParticleSpace
{
    Local,
    World,
    Custom,
}

/// <summary>
/// Where particles begin and where they head: "Point" and "Sphere" in all directions, "Dome" upwards only, "Circle" outwards along the ground, "Ring" from a
/// circle upwards, "Cone" upwards within Angle, "Mesh" from the surface of Mesh along its normals.
/// </summary>
public sealed class EmitShape
{
    public string Kind { get; set; } = "Point";
    public float Radius { get; set; }

    /// <summary>The largest angle between a particle's direction and the axis, in degrees.</summary>
    public float Angle { get; set; } = 25;

    /// <summary>The direction of particles from a "Ring" or "Disc", such as along the ground.</summary>
    public Vector3 Ahead { get; set; } = Vector3.UnitY;

    /// <summary>How far from the surface particles appear.</summary>
    public float NormalOffset { get; set; }
    public Renderer? Mesh { get; set; }
}

/// <summary>Emits particles. When Emitting is switched off, or after Stop, living particles finish. The same seed gives the same particles.</summary>
[StepIn(Phase.Particles)]
public sealed class ParticleSystem : QuadRenderer
{
    private enum State { Stopped, Playing, Paused }

    /// <summary>The number of particles on the screen beyond which all systems emit fewer.</summary>
    private const int Crowd = 800;
    private const float LongestStep = 1 / 20f, LowHeight = 0.25f;

    private sealed class Total { public int Alive; }

    private Particle[] _particles = [];
    private State _state;
    private float _time, _owed;
    private uint _dice;
    private int _lastCount;
    private Vector3 _lastPlace;

    /// <summary>For how many seconds the system emits; it starts again if it loops.</summary>
    public float Duration { get; set; } = 1;
    public float StartDelay { get; set; }

    /// <summary>Acceleration downwards, in units a second for each second.</summary>
    public float Gravity { get; set; }

    /// <summary>Above 0, particles are stretched along their way, by the distance that they cover in this many seconds.</summary>
    public float Stretch { get; set; }

    /// <summary>The part of its speed that a particle loses in its first second.</summary>
    public float Drag { get; set; }

    /// <summary>The particle's rotation at birth in degrees, to the left, and how far it turns in a second.</summary>
    public (float Min, float Max) Angle { get; set; }
    public (float Min, float Max) Spin { get; set; }

    /// <summary>Draws particles this much nearer to the camera than they are, so that they are seen before the body that they surround.</summary>
    public float Ahead { get; set; }

    /// <summary>Draws particles as if they were on the ground behind them, so that units standing there hide them.</summary>
    public bool Low { get; set; }

    /// <summary>Lets particles bounce on the ground on which the system's parent stands, and come to rest there. Only for particles that move in local space.</summary>
    public bool Lands { get; set; }

    /// <summary>Lays particles on the ground instead of turning them to the camera.</summary>
    public bool Flat { get; set; }
    public bool Loop { get; set; }
    public bool PlayOnEnable { get; set; } = true;
    public bool Emitting { get; set; } = true;

    /// <summary>Whether each start takes a new seed.</summary>
    public bool AutoSeed { get; set; } = true;
    public uint Seed { get; set; }
    public int Max { get; set; } = 1000;

    /// <summary>The number of particles that come at once when the system begins, and at each loop.</summary>
    public int Burst { get; set; }

    /// <summary>The number of particles that come in a second.</summary>
    public (float Min, float Max) Rate { get; set; } = (10, 10);
    public (float Min, float Max) Life { get; set; } = (1, 1);
    public (float Min, float Max) Speed { get; set; } = (1, 1);
    public (float Min, float Max) Size { get; set; } = (1, 1);
    public (Color Min, Color Max) Color { get; set; } = (Engine.Color.White, Engine.Color.White);

    /// <summary>A factor for a particle's size, over the part of its life that has passed.</summary>
    public Curve? SizeOverLife { get; set; }
    public Gradient? ColorOverLife { get; set; }
    public EmitShape Shape { get; set; } = new();

    /// <summary>The space in which particles move.</summary>
    public ParticleSpace Space { get; set; }
    public Transform? CustomSpace { get; set; }

    /// <summary>Columns and rows of the picture when it holds several frames. Start, from 0 to 1, chooses the frame that all particles show; below 0, each shows one of its own.</summary>
    public (int X, int Y, float Start) Sheet { get; set; } = (1, 1, 0);

    /// <summary>A factor for the width alone.</summary>
    public float WidthFactor { get; set; } = 1;

    public bool Playing => _state == State.Playing;
    public int Count { get; private set; }

    // This and the next three methods also act on the particle systems below this one.
    public void Play() => All(static (s, _) => s.Begin(), 0);
    public void Pause() => All(static (s, _) => s._state = s._state == State.Playing ? State.Paused : s._state, 0);
    public void Stop() => All(static (s, _) => s._state = State.Stopped, 0);

    public void Emit(int count)
    {
        if (_dice == 0) Roll();
        for (var i = 0; i < count; i++) Bring(0);
    }

    /// <summary>Whether there are particles now, or will be.</summary>
    public bool Alive(bool children)
    {
        if (Count > 0 || _state != State.Stopped && Emitting && (Loop || _time < StartDelay + Duration)) return true;
        if (children)
            foreach (var below in GetInChildren<ParticleSystem>())
                if (below != this && below.Alive(false)) return true;
        return false;
    }

    /// <summary>Moves the system on by some seconds, from the beginning if wanted, and pauses it there.</summary>
    public void Simulate(float time, bool children, bool restart)
    {
        if (children) All((s, t) => s.Jump(t, restart), time);
        else Jump(time, restart);
    }

    public int Read(Particle[] buffer)
    {
        var count = Math.Min(Count, buffer.Length);
        _particles.AsSpan(0, count).CopyTo(buffer);
        return count;
    }

    public void Write(Particle[] buffer, int count)
    {
        Fit(count = Math.Min(count, buffer.Length));
        buffer.AsSpan(0, count).CopyTo(_particles);
        Count = count;
    }

    private void All(Action<ParticleSystem, float> act, float value)
    {
        if (Transform.ChildCount == 0) { act(this, value); return; }
        foreach (var system in GetInChildren<ParticleSystem>()) act(system, value);
    }

    private void Begin()
    {
        if (_state == State.Paused) { _state = State.Playing; return; }
        if (_state == State.Playing && Alive(false)) return;
        Restart();
        _state = State.Playing;
    }

    private void Restart()
    {
        (_time, _owed, Count) = (0, 0, 0);
        _lastPlace = Transform.Position;
        Roll();
    }

    private void Roll()
    {
        if (AutoSeed) Seed = (uint)Rng.Range(1, int.MaxValue);
        _dice = Seed * 747796405 + 2891336453;
        if (_dice == 0) _dice = 1;
    }

    private void Jump(float by, bool restart)
    {
        if (restart) Restart();
        else if (_dice == 0) Roll();
        // Moves in steps of equal length, so that one long jump and many short ones give nearly the same picture.
        _state = State.Playing;
        for (; by > 1e-5f; by -= LongestStep) Advance(MathF.Min(by, LongestStep));
        _state = State.Paused;
    }

    internal override void EngineEnabled()
    {
        if (PlayOnEnable) Begin();
    }

    internal override void EngineDisabled()
    {
        (_state, Count) = (State.Stopped, 0);
        Tell();
    }

    internal override void EngineStep()
    {
        if (_state != State.Paused)
            for (var left = Clock.Delta; left > 1e-6f; left -= LongestStep) Advance(MathF.Min(left, LongestStep));
        if (_state == State.Playing && !Loop && _time >= StartDelay + Duration && Count == 0) _state = State.Stopped;
        Tell();
    }

    private void Tell()
    {
        SceneObject.World.Part<Total>().Alive += Count - _lastCount;
        _lastCount = Count;
    }

    private void Advance(float delta)
    {
        Move(delta);
        var before = _time;
        _time += delta;
        if (_state == State.Stopped || !Emitting || _time < StartDelay || !Loop && before >= StartDelay + Duration)
        {
            _lastPlace = Transform.Position;
            return;
        }
        if (Burst > 0 && (before <= StartDelay || Loop && Lap(before) != Lap(_time)))
            for (var i = Burst; i > 0; i--) Bring(0);
        var alive = SceneObject.World.Part<Total>().Alive;
        var lasts = Loop ? delta : MathF.Min(_time, StartDelay + Duration) - MathF.Max(before, StartDelay);
        _owed += lasts * Between(Rate) * (alive > Crowd ? Crowd / (float)alive : 1);
        var count = (int)_owed;
        _owed -= count;
        // New particles are spread over the way that the emitter has moved since the last step; otherwise a quick one would leave heaps.
        for (var i = 0; i < count; i++) Bring(delta * (i + 0.5f) / count);
        _lastPlace = Transform.Position;

        int Lap(float at) => (int)((at - StartDelay) / MathF.Max(Duration, 0.01f));
    }

    private void Move(float delta)
    {
        var kept = 0;
        var slower = Drag > 0 ? MathF.Exp(-Drag * delta) : 1;
        // Speeds are measured in the emitter's scale, also when particles move through the world.
        var fall = Gravity == 0 ? default : Down() * (Gravity * delta * (Space == ParticleSpace.Local ? 1 : Scale(Way())));
        for (var i = 0; i < Count; i++)
        {
            ref var p = ref _particles[i];
            if ((p.Life -= delta) <= 0) continue;
            p.Velocity = p.Velocity * slower + fall;
            p.Position += p.Velocity * delta;
            if (Lands && -Transform.LocalPosition.Y + p.Size / 3 is var ground && p.Position.Y < ground)
                (p.Position.Y, p.Velocity) = (ground, p.Velocity * new Vector3(0.45f, -0.3f, 0.45f));
            if (kept != i) _particles[kept] = p;
            kept++;
        }
        Count = kept;
    }

    /// <summary>The direction of gravity in the space of the particles: always towards the ground of the world.</summary>
    private Vector3 Down() => Gravity == 0 ? default : Home() is { } home ? Vector3.Transform(-Vector3.UnitY, Quaternion.Inverse(home.Rotation)) : -Vector3.UnitY;

    private Transform? Home() => Space == ParticleSpace.Local ? Transform : Space == ParticleSpace.Custom && CustomSpace != null ? CustomSpace : null;

    /// <summary>The transformation from the emitter's space to that of the particles.</summary>
    private Matrix4x4 Way()
    {
        if (Space == ParticleSpace.Local) return Matrix4x4.Identity;
        var place = Transform.LocalToWorld;
        return Home() is { } home && Matrix4x4.Invert(home.LocalToWorld, out var inward) ? place * inward : place;
    }

    private static float Scale(in Matrix4x4 way) => new Vector3(way.M11, way.M12, way.M13).Length();

    private void Bring(float age)
    {
        if (Count >= Max) return;
        Fit(Count + 1);
        var way = Way();
        var seed = Next();
        var (from, ahead) = Start();
        var life = Between(Life);
        var scale = Space == ParticleSpace.Local ? 1 : Scale(way);
        var velocity = Vector3.TransformNormal(ahead, way) is var v && v.LengthSquared() > 1e-12f ? Vector3.Normalize(v) * Between(Speed) * scale : default;
        var p = new Particle
        {
            Position = Vector3.Transform(from, way), Velocity = velocity, Life = life - age, StartLife = life, Size = Between(Size) * scale,
            Color = Engine.Color.Lerp(Color.Min, Color.Max, Share()), Seed = seed,
        };
        if (Space == ParticleSpace.World && age > 0 && Clock.Delta > 0) p.Position += (_lastPlace - Transform.Position) * MathF.Min(1, age / Clock.Delta);
        p.Position += velocity * age;
        if (p.Life > 0) _particles[Count++] = p;
    }

    private (Vector3 From, Vector3 Ahead) Start()
    {
        var (turn, radius) = (Share() * MathF.Tau, Shape.Radius);
        var (sin, cos) = MathF.SinCos(turn);
        var flat = new Vector3(cos, 0, sin);
        switch (Shape.Kind)
        {
            case "Circle": return (flat * radius, flat);
            case "Ring": return (flat * radius, Shape.Ahead);
            case "Disc": return (flat * radius * MathF.Sqrt(Share()), Shape.Ahead);
            case "Cone":
                var (lean, out_) = (Shape.Angle * MathF.PI / 180 * MathF.Sqrt(Share()), radius * MathF.Sqrt(Share()));
                return (flat * out_, new(cos * MathF.Sin(lean), MathF.Cos(lean), sin * MathF.Sin(lean)));
            case "Mesh" when Shape.Mesh is { Drawn: { Triangles.Length: > 0 } mesh } body:
                return OnSurface(mesh, body);
            default:
                var high = Shape.Kind == "Dome" ? Share() : Share() * 2 - 1;
                var round = new Vector3(cos * MathF.Sqrt(1 - high * high), high, sin * MathF.Sqrt(1 - high * high));
                return (round * radius * MathF.Cbrt(Share()), round);
        }
    }

    private (Vector3, Vector3) OnSurface(Mesh mesh, Renderer body)
    {
        var i = (int)(Share() * (mesh.Triangles.Length / 3)) * 3;
        var (a, b, c) = (mesh.Triangles[i], mesh.Triangles[i + 1], mesh.Triangles[i + 2]);
        var (u, v) = (Share(), Share());
        if (u + v > 1) (u, v) = (1 - u, 1 - v);
        var at = mesh.Vertices[a] * (1 - u - v) + mesh.Vertices[b] * u + mesh.Vertices[c] * v;
        var normal = a < mesh.Normals.Length ? mesh.Normals[a] : Vector3.UnitY;
        var place = body is SkinnedMeshRenderer skin && mesh.Bones is { } bones && bones[a] < skin.Bones.Length ? skin.Bones[bones[a]].LocalToWorld : body.Transform.LocalToWorld;
        var ahead = Vector3.TransformNormal(normal, place) is var n && n.LengthSquared() > 1e-12f ? Vector3.Normalize(n) : Vector3.UnitY;
        at = Vector3.Transform(at, place) + ahead * Shape.NormalOffset;
        return (Transform.ToLocal(at), Vector3.Transform(ahead, Quaternion.Inverse(Transform.Rotation)));
    }

    private uint Next()
    {
        _dice ^= _dice << 13; _dice ^= _dice >> 17; _dice ^= _dice << 5;
        return _dice;
    }

    private float Share() => (Next() >> 8) * (1f / 0x1000000);
    private float Between((float Min, float Max) range) => range.Min == range.Max ? range.Min : range.Min + (range.Max - range.Min) * Share();

    private void Fit(int count)
    {
        if (count > _particles.Length) Array.Resize(ref _particles, Math.Max(count, Math.Max(16, _particles.Length * 2)));
    }

    internal override Mesh? Drawn => Count > 0 ? Something : null;

    internal override void Fill(IQuads to, in Eye eye, bool textured)
    {
        var home = Home();
        var (place, scale) = home is null ? (Matrix4x4.Identity, 1) : (home.LocalToWorld, MathF.Abs(home.WorldScale.X));
        var (columns, rows) = (Math.Max(1, Sheet.X), Math.Max(1, Sheet.Y));
        for (var i = 0; i < Count; i++)
        {
            ref var p = ref _particles[i];
            var gone = Math.Clamp(1 - p.Life / p.StartLife, 0, 1);
            var size = p.Size * scale * (SizeOverLife?.At(gone) ?? 1) / 2;
            var color = ColorOverLife is { } fade ? p.Color * fade.At(gone) : p.Color;
            if (size <= 0 || color.A <= 0.004f) continue;
            var at = Vector3.Transform(p.Position, place);
            if (Ahead != 0 && !Flat) at -= Vector3.Normalize(eye.To(at)) * Ahead;
            if (Low && eye.To(at) is { Y: < 0 } ray && at.Y > LowHeight) at -= ray * ((at.Y - LowHeight) / ray.Y);
            Vector3 x, y;
            if (Stretch > 0 && Vector3.TransformNormal(p.Velocity, place) is var v && Vector3.Cross(v, eye.To(at)) is var side && side.LengthSquared() > 1e-8f)
            {
                x = Vector3.Normalize(side) * size * WidthFactor;
                y = Vector3.Normalize(v) * (size + v.Length() * Stretch / 2);
            }
            else
            {
                (x, y) = Flat ? (eye.Ground == Vector3.UnitZ ? Vector3.UnitX : eye.Right, eye.Ground) : (eye.Right, eye.Up);
                if (Angle != default || Spin != default)
                {
                    var turn = Angle.Min + (Angle.Max - Angle.Min) * ((p.Seed & 0xFFFF) / 65536f) + (Spin.Min + (Spin.Max - Spin.Min) * ((p.Seed >> 16) / 65536f)) * (p.StartLife - p.Life);
                    var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
                    (x, y) = (x * cos + y * sin, y * cos - x * sin);
                }
                (x, y) = (x * size * WidthFactor, y * size);
            }
            Vector2 low = new(textured ? 0 : -1), high = Vector2.One;
            if (textured && columns * rows > 1)
            {
                var frame = Sheet.Start < 0 ? (int)(p.Seed % (uint)(columns * rows)) : Math.Min((int)(Sheet.Start * columns * rows), columns * rows - 1);
                var cell = new Vector2(1f / columns, 1f / rows);
                // Frames are numbered in reading order, from the upper left.
                low = new Vector2(frame % columns, rows - 1 - frame / columns) * cell;
                high = low + cell;
            }
            to.Add(at - x - y, at - x + y, at + x + y, at + x - y, low, new(low.X, high.Y), high, new(high.X, low.Y), color, color);
        }
    }
}
