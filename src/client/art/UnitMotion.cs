using static Art.UnitBuilder;

namespace Art;

/// <summary>The motions of all units. Time runs from 0 to 1 over a motion; repeated ones end as they began.</summary>
internal static class UnitMotion
{
    /// <summary>The shares of an attack's time at which its weapon strikes or fires first and last.</summary>
    public const float Release = 0.45f, Last = 0.75f;

    /// <summary>How often an idle unit sways in one round of its clip, in which it looks about once.</summary>
    public const int Sways = 5;

    /// <summary>The unit sways, and looks about once in a while, each at a moment of its own.</summary>
    public static void Idle(UnitRig r, float time)
    {
        if (time < 0.1f) r.FindMoment();
        var from = 0.2f + 0.6f * r.Moment;
        // Neighbours of one kind would be one picture twice, so that each has a stance of its own on the board.
        var own = r.Stance;
        // Common enemies often stand beside their likes, so that they differ more.
        var bold = r.Look is { Trade: not Trade.None } ? 1.8f * own : own;
        var more = bold - own;
        var (t, look) = (time * Sways + own, Ramp(time, from, from + 0.03f) - Ramp(time, from + 0.11f, from + 0.15f));
        var (breath, slow, side) = (Wave(t * 2) * r.Liveliness * (1 + 0.4f * own), Wave(t) * r.Liveliness, r.Moment < 0.5f ? -look : look);
        if (r.Floats) r.Move(Root, 0.10f * Wave(t + 0.2f));
        r.Turn(Chest, 1.4f * breath, 1.5f * slow + 5 * side + 10 * bold, 6 * more);
        r.Move(Chest, 0.015f * breath + 0.10f * more);
        r.Turn(Skull, -1.2f * breath, 5 * Wave(t + 0.1f) + 20 * side + 8 * own, 6 * bold);
        // Whoever aims follows something with the barrel, which never rises before the face, and a fencer feints.
        var feint = MathF.Max(0, Wave(t * 2)) is var w && r.Aside < 0 ? w * w : 0;
        r.Turn(RightArm, (r.Aside > 0 ? 0.6f : 2.4f) * r.Liveliness * Wave(t * 2 + 0.15f) - 7 * look - 9 * feint + 6 * bold + (r.Aside > 0 ? 0 : 12 * more), r.Aside > 0 ? 7 * Wave(t) - 15 * own : -10 * feint, 1.2f * slow);
        r.Turn(LeftArm, 2.0f * r.Liveliness * Wave(t * 2 + 0.3f) + 14 * feint - 6 * own - 16 * more);
        r.Turn(Back, 3.5f * Wave(t * 2 + 0.4f));
        r.Swing = 5 * Wave(t + 0.3f);
        if (r.IsCaptive) r.HoldIn();
    }

    /// <summary>The unit is ready for a prepared ability: the weapon is drawn back, and the arm trembles.</summary>
    public static void Ready(UnitRig r, float t)
    {
        var (breath, strain) = (Wave(t * 2), Wave(t * 14));
        r.Move(Root, r.Floats ? 0.08f * Wave(t) : -0.05f, -0.14f);
        r.Turn(Chest, -9 + 2 * breath, 22);
        r.Turn(Skull, 4, -18);
        r.Turn(RightArm, -66 + 1.5f * strain, 0, 4);
        r.Turn(LeftArm, 30 + 2 * breath);
        r.Turn(RightLeg, 14);
        r.Turn(LeftLeg, -16);
        r.Turn(Back, 12 + 3 * breath);
    }

    /// <summary>The weapon follows a target far away.</summary>
    public static void Aim(UnitRig r, float t)
    {
        var (breath, slow) = (Wave(t * 2), Wave(t));
        r.Move(Root, r.Floats ? 0.08f * slow : -0.10f);
        r.Turn(Chest, 6 + 0.8f * breath, 3 * slow);
        r.Turn(Skull, 8, 0, 8);
        r.Turn(RightArm, Levelled(r, -8) + 0.8f * breath, r.Aside);
        if (r.Points && r.Aims) r.Point(breath, 1);
        r.Turn(LeftArm, -14 + 0.8f * breath);
        r.Turn(LeftLeg, -14);
        r.Turn(RightLeg, 14);
        r.Turn(Back, 3 * breath);
    }

    /// <summary>The unit crouches behind its left arm, which holds the shield if there is one.</summary>
    public static void Guard(UnitRig r, float t)
    {
        var breath = Wave(t * 2);
        r.Move(Root, r.Floats ? 0.08f * Wave(t) : -0.12f);
        r.Turn(Chest, 13 + 1.5f * breath, -14);
        r.Turn(Skull, -8, 12);
        r.Turn(RightArm, -28 + 2 * breath);
        r.Turn(LeftArm, -46 + 2 * breath, 0, -18);
        r.Turn(RightLeg, 18);
        r.Turn(LeftLeg, -18);
        r.Turn(Back, 6 + 3 * breath);
    }

    public static void Move(UnitRig r, float t)
    {
        var step = Wave(t);
        r.Move(Root, r.Floats ? 0.08f * Wave(t) : 0.09f * MathF.Abs(step));
        r.Turn(Root, r.Floats ? 14 : 5);
        r.Turn(RightLeg, r.Floats ? 22 : 34 * step);
        r.Turn(LeftLeg, r.Floats ? 26 : -34 * step);
        r.Turn(Chest, 4, -5 * step);
        r.Turn(RightArm, -9 * step);
        r.Turn(LeftArm, 12 * step);
        r.Turn(Back, 22 + 7 * Wave(t * 2));
        r.Swing = -14 + 12 * Wave(t + 0.2f);
    }

    public static void Strike(UnitRig r, float t)
    {
        if (r.Points)
        {
            Swing(r, t);
            return;
        }
        // The weapon is drawn back, comes down at the release, is held for a moment, and taken back.
        var (back, hit) = (Ramp(t, 0, 0.30f) - Ramp(t, 0.33f, Release), Ramp(t, 0.33f, Release) - Ramp(t, 0.7f, 1));
        r.Move(Root, -0.16f * back - 0.1f * hit, 0.8f * hit - 0.8f * back);
        r.Turn(Root, 20 * hit - 18 * back);
        if (r.Mows)
        {
            r.Turn(Chest, 18 * hit + 4 * back, 50 * back - 72 * hit);
            r.Turn(RightArm, 58 * hit + 30 * back, 20 * back - 20 * hit);
        }
        else
        {
            r.Turn(Chest, 20 * hit - 14 * back, 48 * back - 42 * hit);
            r.Turn(RightArm, (62 + r.Raised) * hit - 100 * back, r.Aside * hit, -14 * hit);
        }
        r.Turn(LeftArm, -16 * back + 10 * hit);
        r.Turn(RightLeg, 26 * hit);
        r.Turn(LeftLeg, -34 * hit);
        r.Turn(Skull, -18 * hit, -14 * back + 14 * hit);
        r.Turn(Back, 18 * hit);
        // The part that hangs from the weapon goes around once and comes down from above.
        r.Swing = -30 * Ramp(t, 0, 0.30f) + 310 * Ramp(t, 0.33f, Release) + 80 * Ramp(t, 0.55f, 0.9f);
    }

    /// <summary>The unit leaps at its enemy and lets the weapon pass through him from above, and back if it strikes again. It stays there until the last hit.</summary>
    private static void Swing(UnitRig r, float t)
    {
        var (back, hit) = (Ramp(t, 0, 0.26f) - Ramp(t, 0.32f, 0.42f), Ramp(t, 0.30f, 0.42f) - Ramp(t, 0.88f, 1));
        var again = r.Blows > 1 ? Ramp(t, 0.52f, 0.63f) : 0;
        r.Lunge(0.10f * back, 1.0f * hit - 0.5f * back);
        r.Turn(Root, 6 * hit - 10 * back);
        r.Turn(Chest, 4 * hit - 8 * back, 16 * back - 14 * hit);
        r.Turn(LeftArm, -16 * back + 10 * hit);
        r.Turn(RightLeg, 26 * hit);
        r.Turn(LeftLeg, -34 * hit);
        r.Turn(Skull, -6 * hit, -8 * back + 8 * hit);
        r.Turn(Back, 18 * hit);
        var share = Ramp(t, 0.04f, 0.26f) - Ramp(t, 0.88f, 1);
        if (r.Pierces) r.Point(0, share, 0.7f * hit - 0.5f * back - (r.Blows > 1 ? 0.6f * Arc(t, 0.48f, 0.62f) : 0));
        else r.Point(float.Lerp(120, -30, Ramp(t, 0.33f, 0.47f)) + 46 * again + r.Hooked, share, hit);
    }

    public static void Shoot(UnitRig r, float t)
    {
        if (r.Throws)
        {
            Strike(r, t);
            return;
        }
        var aim = Ramp(t, 0, 0.25f) - Ramp(t, 0.85f, 1);
        var kick = Kick(t, Release) + Kick(t, 0.60f) * 0.8f + Kick(t, Last) * 0.8f;
        r.Move(Root, 0, -0.10f * kick);
        r.Turn(Chest, 3 * aim - 7 * kick);
        r.Turn(RightArm, Levelled(r, -4) * aim - 9 * kick, r.Aside * aim);
        if (r.Points && r.Aims) r.Point(3 * kick, aim, -0.3f * kick);
        r.Turn(LeftArm, -4 * aim - 9 * kick);
        r.Turn(LeftLeg, -8 * aim);
        r.Turn(RightLeg, 8 * aim);
        r.Turn(Skull, 4 * kick);
    }

    public static void Cast(UnitRig r, float t)
    {
        var (raise, burst) = (Ramp(t, 0, 0.35f) - Ramp(t, 0.80f, 1), Kick(t, Release) + 0.5f * Kick(t, Last));
        r.Move(Root, 0.14f * raise);
        r.Turn(Chest, -9 * raise + 14 * burst);
        // Abilities of those with guns mostly are shots.
        if (r.Points && r.Aims) r.Point(3 * burst, raise, -0.3f * burst);
        else r.Turn(RightArm, -34 * raise + 40 * burst, 0, 10 * raise);
        r.Turn(LeftArm, -58 * raise + 24 * burst);
        r.Turn(Skull, -8 * raise);
        r.Turn(Back, 12 * raise + 12 * burst);
    }

    public static void Hit(UnitRig r, float t)
    {
        // The unit bends at once, and straightens slowly. A blow also throws it off its place.
        var hurt = Ramp(t, 0, 0.14f) - Ramp(t, 0.35f, 1);
        r.Reel(Root, 20 * hurt);
        r.Turn(Chest, 0, 10 * hurt);
        r.Reel(Chest, 18 * hurt);
        r.Turn(Skull, -8 * hurt);
        r.Turn(RightArm, -30 * hurt, 0, 14 * hurt);
        r.Turn(LeftArm, -34 * hurt, 0, -14 * hurt);
        r.Turn(RightLeg, 16 * hurt);
        r.Turn(LeftLeg, -6 * hurt);
    }

    /// <summary>The unit is thrown over, and lies there for the second half of the time, across the picture and with its face to the player, so that he sees who has fallen.</summary>
    public static void Die(UnitRig r, float t)
    {
        var (fall, limp) = (Ramp(t, 0, 0.42f) is var f ? f * MathF.Sqrt(f) : 0, Ramp(t, 0.1f, 0.55f));
        // A crate or a stone has no back to lie on, and only tips over.
        if (r.Look is { Plan: >= Plan.Crate and < Plan.Beast }) fall *= 0.35f;
        var up = r.Rest[Root].Y;
        r.Move(Root, (0.34f - up) * fall + 0.5f * Arc(t, 0, 0.36f) + 0.16f * Arc(t, 0.4f, 0.54f));
        r.Lie(fall);
        r.Turn(Chest, -5 * limp);
        r.Turn(Skull, -6 * limp, 10 * limp);
        r.Turn(RightArm, -30 * limp, 0, 20 * limp);
        r.Turn(LeftArm, -24 * limp, 0, -26 * limp);
        r.Turn(RightLeg, 12 * limp);
        r.Turn(LeftLeg, -9 * limp);
        r.Rests = limp;
    }

    public static void Arrive(UnitRig r, float t)
    {
        var (above, squat) = (1 - Ramp(t, 0, 0.5f) is var a ? a * a : 0, Ramp(t, 0.42f, 0.55f) - Ramp(t, 0.60f, 0.95f));
        r.Move(Root, 2.4f * above - 0.16f * squat);
        r.Turn(Chest, 18 * squat);
        r.Turn(RightArm, -30 * above + 14 * squat);
        r.Turn(LeftArm, -40 * above + 14 * squat);
        r.Turn(RightLeg, 16 * above - 12 * squat);
        r.Turn(LeftLeg, -10 * above + 12 * squat);
        r.Turn(Back, 40 * above);
    }

    /// <summary>The unit jumps twice, with the weapon high in the air.</summary>
    public static void Cheer(UnitRig r, float t)
    {
        var (up, hop) = (Ramp(t, 0, 0.18f) - Ramp(t, 0.80f, 1), Hop(t, 0.14f) + Hop(t, 0.46f));
        r.Move(Root, 0.45f * hop);
        r.Turn(Chest, -9 * up, 8 * up);
        r.Turn(Skull, -12 * up, -8 * up);
        r.Turn(RightArm, -26 * up - 10 * hop, 0, -14 * up);
        r.Turn(LeftArm, -34 * up - 26 * hop, 0, -14 * up);
        r.Turn(RightLeg, 14 * hop);
        r.Turn(LeftLeg, -18 * hop);
        r.Turn(Back, 26 * hop);
    }

    /// <summary>Returns the angle by which the arm turns to point at a target. A staff stays upright, or the head would hide the end from which its shots come.</summary>
    private static float Levelled(UnitRig r, float gun) => r.Aside > 0 ? gun + r.Raised : r.Raised > 0 ? 12 : gun;

    private static float Hop(float t, float from) => Arc(t, from, from + 0.28f);

    /// <summary>Returns the height of a leap between two times.</summary>
    private static float Arc(float t, float from, float to) => t > from && t < to ? MathF.Sin((t - from) / (to - from) * MathF.PI) : 0;

    private static float Wave(float t) => MathF.Sin(t * MathF.Tau);

    /// <summary>Returns a smooth rise from 0 to 1 between two times.</summary>
    private static float Ramp(float t, float from, float to) => Math.Clamp((t - from) / (to - from), 0, 1) is var x ? x * x * (3 - 2 * x) : 0;

    /// <summary>Returns a value that jumps to 1 at a time and then falls slowly to 0.</summary>
    private static float Kick(float t, float at) => t < at ? 0 : MathF.Max(0, 1 - (t - at) * 7) is var x ? x * x : 0;
}
