namespace Engine;

/// <summary>Rotations. Axes are left-handed: x right, y up, z away from the viewer, so +90° about y turns to the right.</summary>
public static class Turn
{
    private const float Degrees = 180 / MathF.PI;

    /// <summary>A rotation about z, then x, then y, in degrees.</summary>
    public static Quaternion By(Vector3 angles) =>
        About(Vector3.UnitY, angles.Y) * About(Vector3.UnitX, angles.X) * About(Vector3.UnitZ, angles.Z);
    public static Quaternion By(float x, float y, float z) => By(new Vector3(x, y, z));
    public static Quaternion About(Vector3 axis, float degrees) => Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), degrees / Degrees);

    /// <summary>The angles, from 0 to below 360 degrees, from which <see cref="By(Vector3)"/> makes this rotation.</summary>
    public static Vector3 Angles(Quaternion q)
    {
        q = Quaternion.Normalize(q);
        float sin = 2 * (q.X * q.W - q.Y * q.Z);
        float x, y, z;
        if (MathF.Abs(sin) > 0.99999f)
        {
            x = MathF.CopySign(MathF.PI / 2, sin);
            y = MathF.Atan2(-2 * (q.X * q.Z - q.Y * q.W), 1 - 2 * (q.Y * q.Y + q.Z * q.Z));
            z = 0;
        }
        else
        {
            x = MathF.Asin(sin);
            y = MathF.Atan2(2 * (q.X * q.Z + q.Y * q.W), 1 - 2 * (q.X * q.X + q.Y * q.Y));
            z = MathF.Atan2(2 * (q.X * q.Y + q.Z * q.W), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new Vector3(Positive(x), Positive(y), Positive(z));
    }

    /// <summary>A rotation that turns z towards <paramref name="forward"/>, with y as near to <paramref name="up"/> as possible.</summary>
    public static Quaternion Towards(Vector3 forward, Vector3? up = null)
    {
        if (forward.LengthSquared() < 1e-12f)
            return Quaternion.Identity;
        var z = Vector3.Normalize(forward);
        var x = Vector3.Cross(up ?? Vector3.UnitY, z);
        if (x.LengthSquared() < 1e-10f)
            x = Vector3.Cross(MathF.Abs(z.Y) < 0.9f ? Vector3.UnitY : -MathF.Sign(z.Y) * Vector3.UnitZ, z);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    /// <summary>The shortest turn from one direction to another.</summary>
    public static Quaternion Between(Vector3 from, Vector3 to)
    {
        from = Vector3.Normalize(from);
        to = Vector3.Normalize(to);
        float dot = Vector3.Dot(from, to);
        if (dot < -0.99999f)
            return About(Vector3.Cross(from, MathF.Abs(from.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY), 180);
        return Quaternion.Normalize(new Quaternion(Vector3.Cross(from, to), 1 + dot));
    }

    private static float Positive(float radians)
    {
        float degrees = radians * Degrees;
        // An angle just below zero counts as zero, not as a full circle.
        return degrees < -1e-4f ? degrees + 360 : MathF.Max(0, degrees);
    }
}
