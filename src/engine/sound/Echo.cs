namespace Engine;

/// <summary>What walls give back of a sound: four echoes that feed themselves, blurred by two more.</summary>
sealed class Echo
{
    const float Blur = 0.5f, Damping = 0.35f;

    sealed class Delay(int length)
    {
        readonly float[] line = new float[length];
        int at;
        float dull;

        public float Repeat(float sound, float feedback)
        {
            float back = line[at];
            dull += (back - dull) * (1 - Damping);
            Put(sound + dull * feedback);
            return back;
        }

        public float Spread(float sound)
        {
            float back = line[at], mixed = sound + back * Blur;
            Put(mixed);
            return back - mixed * Blur;
        }

        void Put(float sound)
        {
            // Numbers too small to hear would slow the processor down.
            line[at] = MathF.Abs(sound) < 1e-12f ? 0 : sound;
            at = at + 1 < line.Length ? at + 1 : 0;
        }
    }

    readonly Delay[] echoes, blurs;

    public Echo(int rate)
    {
        // No two lengths share a factor, or they would ring together.
        echoes = [.. ((float[])[0.0297f, 0.0371f, 0.0411f, 0.0437f]).Select(seconds => new Delay((int)(seconds * rate) | 1))];
        blurs = [new((int)(0.005f * rate) | 1), new((int)(0.0017f * rate) | 1)];
    }

    public float Next(float sound)
    {
        float sum = 0;
        foreach (var echo in echoes)
            sum += echo.Repeat(sound, 0.78f);
        foreach (var blur in blurs)
            sum = blur.Spread(sum);
        return sum * 0.25f;
    }
}
