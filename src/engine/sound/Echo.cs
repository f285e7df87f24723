namespace Engine;

/// <summary>The echo of a room: four delays that feed themselves, blurred by two more.</summary>
internal sealed class Echo
{
    private const float Blur = 0.5f, Damping = 0.35f;

    private sealed class Delay(int length)
    {
        private readonly float[] _line = new float[length];
        private int _at;
        private float _dull;

        public float Repeat(float sound, float feedback)
        {
            float back = _line[_at];
            _dull += (back - _dull) * (1 - Damping);
            Put(sound + _dull * feedback);
            return back;
        }

        public float Spread(float sound)
        {
            float back = _line[_at], mixed = sound + back * Blur;
            Put(mixed);
            return back - mixed * Blur;
        }

        private void Put(float sound)
        {
            // Values too small to be heard become 0, since they would slow the processor down.
            _line[_at] = MathF.Abs(sound) < 1e-12f ? 0 : sound;
            _at = _at + 1 < _line.Length ? _at + 1 : 0;
        }
    }

    private readonly Delay[] _echoes, _blurs;

    public Echo(int rate)
    {
        // The lengths share no factor; otherwise the echoes would ring together.
        _echoes = [.. ((float[])[0.0297f, 0.0371f, 0.0411f, 0.0437f]).Select(seconds => new Delay((int)(seconds * rate) | 1))];
        _blurs = [new((int)(0.005f * rate) | 1), new((int)(0.0017f * rate) | 1)];
    }

    public float Next(float sound)
    {
        float sum = 0;
        foreach (var echo in _echoes)
            sum += echo.Repeat(sound, 0.78f);
        foreach (var blur in _blurs)
            sum = blur.Spread(sum);
        return sum * 0.25f;
    }
}
