/*
 * Turns elapsed time into progress along a curve. At settles the ends and special cases, then
 * splits the number of the Ease value into a group, whose curve In computes, and a direction,
 * which mirrors or halves that curve. The order of Ease must therefore match the cases of In.
 */
namespace Engine;

public static class Easing
{
    /// <summary>How far an eased movement is after this fraction of its time. <see cref="Ease.Punch"/> ends where it began.</summary>
    public static float At(this Ease ease, float t)
    {
        if (ease is Ease.Linear) return t;
        // The ends are set exactly because some curves miss them: group 5 would give 2^-10, about
        // 0.001, at 0.
        if (t <= 0) return 0;
        if (t >= 1) return ease == Ease.Punch ? 0 : 1;
        if (ease == Ease.Punch) return MathF.Pow(2, -10 * t) * MathF.Sin(t * MathF.Tau / 0.3f);
        // The others come in groups of three: in, out, in and out. Punch stands between two groups.
        var number = (int)ease - (ease > Ease.Punch ? 2 : 1);
        var group = number / 3;
        // For group 1 and t = 0.25, in gives 0.0625, out 1 - 0.75² = 0.4375, and both 0.5² / 2 =
        // 0.125.
        return (number % 3) switch
        {
            0 => In(group, t, false),
            1 => 1 - In(group, 1 - t, false),
            _ => t < 0.5f ? In(group, t * 2, true) / 2 : 1 - In(group, 2 - t * 2, true) / 2,
        };
    }

    private static float In(int group, float t, bool half)
    {
        switch (group)
        {
            case 0: return 1 - MathF.Cos(t * MathF.PI / 2);
            case 1: return t * t;
            case 2: return t * t * t;
            case 3: return t * t * t * t;
            case 4: return t * t * t * t * t;
            case 5: return MathF.Pow(2, 10 * (t - 1));
            case 6: return 1 - MathF.Sqrt(1 - t * t);
            case 7:
                var period = half ? 0.45f : 0.3f;
                return -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1 - period / 4) * MathF.Tau / period);
            case 8:
                // The larger figure dips to -0.2 instead of -0.1, because At halves the result.
                var over = half ? 1.70158f * 1.525f : 1.70158f;
                return t * t * ((over + 1) * t - over);
            default:
                t = 1 - t;
                if (t < 1 / 2.75f) return 1 - 7.5625f * t * t;
                if (t < 2 / 2.75f) return 1 - (7.5625f * (t -= 1.5f / 2.75f) * t + 0.75f);
                if (t < 2.5f / 2.75f) return 1 - (7.5625f * (t -= 2.25f / 2.75f) * t + 0.9375f);
                return 1 - (7.5625f * (t -= 2.625f / 2.75f) * t + 0.984375f);
        }
    }
}
