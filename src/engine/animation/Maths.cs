namespace Engine;

public static class Maths
{
    private static readonly byte[] _mixed = Mix();

    /// <summary>Smooth noise from 0 to 1.</summary>
    public static float Perlin(float x, float y)
    {
        var (fx, fy) = (MathF.Floor(x), MathF.Floor(y));
        var (ix, iy) = ((int)fx & 255, (int)fy & 255);
        (x, y) = (x - fx, y - fy);
        var (u, v) = (x * x * x * (x * (x * 6 - 15) + 10), y * y * y * (y * (y * 6 - 15) + 10));
        int a = _mixed[ix] + iy, b = _mixed[ix + 1 & 255] + iy;
        var low = Lerp(Grade(_mixed[a & 255], x, y), Grade(_mixed[b & 255], x - 1, y), u);
        var high = Lerp(Grade(_mixed[a + 1 & 255], x, y - 1), Grade(_mixed[b + 1 & 255], x - 1, y - 1), u);
        return Math.Clamp(0.5f + Lerp(low, high, v) * 0.7071f, 0, 1);
    }

    /// <summary>Moves a value smoothly towards the goal within about the given time and never beyond it. The caller keeps the velocity.</summary>
    public static float Damp(float now, float goal, ref float velocity, float time, float maxSpeed, float delta)
    {
        if (delta <= 0) return now;
        var rate = 2 / Math.Max(0.0001f, time);
        var x = rate * delta;
        var fade = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        var limit = maxSpeed * Math.Max(0.0001f, time);
        var change = Math.Clamp(now - goal, -limit, limit);
        var pull = (velocity + rate * change) * delta;
        velocity = (velocity - rate * pull) * fade;
        var result = now - change + (change + pull) * fade;
        if (goal > now != result > goal) return result;
        velocity = 0;
        return goal;
    }

    private static float Lerp(float a, float b, float t) => a + (b - a) * t;

    /// <summary>The slope of the noise at a corner: one of eight directions.</summary>
    private static float Grade(int hash, float x, float y) => (hash & 7) switch
    {
        0 => x + y, 1 => x - y, 2 => -x + y, 3 => -x - y, 4 => x * 1.4142f, 5 => -x * 1.4142f, 6 => y * 1.4142f, _ => -y * 1.4142f,
    };

    private static byte[] Mix()
    {
        var result = new byte[256];
        for (var i = 0; i < 256; i++) result[i] = (byte)i;
        var state = 12345u;
        for (var i = 255; i > 0; i--)
        {
            state = state * 1664525 + 1013904223;
            var k = (int)((state >> 8) % (uint)(i + 1));
            (result[i], result[k]) = (result[k], result[i]);
        }
        return result;
    }
}

/// <summary>The shared random numbers for what is only seen. Nothing that matters to the game draws from it.</summary>
public static class Rng
{
    public static void Seed(int seed) => PerWorld<State>.Current.Seed((uint)seed);

    /// <summary>From 0 up to, but not including, 1.</summary>
    public static float Value() => (PerWorld<State>.Current.Next() >> 8) * (1f / 0x1000000);
    public static float Range(float a, float b) => a + (b - a) * Value();

    /// <summary>a when the range is empty.</summary>
    public static int Range(int a, int below) => below <= a ? a : a + (int)((ulong)PerWorld<State>.Current.Next() * (uint)(below - a) >> 32);

    /// <summary>An evenly distributed point in the ball of radius 1.</summary>
    public static Vector3 InSphere()
    {
        while (true)
            if (new Vector3(Range(-1f, 1f), Range(-1f, 1f), Range(-1f, 1f)) is var p && p.LengthSquared() <= 1) return p;
    }

    private sealed class State
    {
        private uint _a, _b, _c, _d;

        // The seed is always the same. A program that wants to look different at each start sets its own.
        public State() => Seed(1);

        public void Seed(uint seed)
        {
            for (var i = 0; i < 4; i++)
            {
                seed = seed * 1664525 + 1013904223;
                (_a, _b, _c, _d) = (_b, _c, _d, seed ^ seed >> 15 | 1);
            }
            for (var i = 0; i < 8; i++) Next();
        }

        public uint Next()
        {
            var t = _a ^ _a << 11;
            (_a, _b, _c) = (_b, _c, _d);
            return _d = _d ^ _d >> 19 ^ t ^ t >> 8;
        }
    }
}
