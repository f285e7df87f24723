using Engine;

namespace Art;

/// <summary>Paints the figures of the board as if by hand: light edges, rich dark joints, a warm top and a deep foot of each form, and a few broad brush marks. It costs nothing later, as all of it is in the colours of their corners.</summary>
internal static class FigurePaint
{
    /// <summary>The gloss, too faint to be seen, by which the paints of faces and of all else that stays clean are known.</summary>
    internal const float Clean = 0.049f;

    /// <param name="rich">How strong brush marks and the shade at the foot of each form are.</param>
    internal static Color Touch(Dab dab, float rich)
    {
        if (dab.Paint.Glow > 0) return dab.Color;
        var (broad, joint) = (Brushwork.Smooth(0.4f, 1.3f, dab.Size), Brushwork.Smooth(0.75f, 0.25f, dab.Color.A));
        if (dab.Paint.Gloss == Clean) return Deep(dab.Color, 0.3f * joint);
        var mark = rich * dab.Mark;
        var (foot, top) = (rich * broad * Brushwork.Smooth(0.55f, 0, dab.High), broad * Brushwork.Smooth(0.5f, 1, dab.High));
        // Tiny parts, such as brows, have no room for an edge.
        var edge = Brushwork.Smooth(0.36f, 0.58f, dab.Edge) * Brushwork.Smooth(-0.2f, 0.4f, dab.Way.Y) * Brushwork.Smooth(0.35f, 0.7f, dab.Size);
        var color = Deep(Deep(dab.Color, MathF.Max(0.85f * joint, 0.65f * foot)), MathF.Max(0, -0.95f * mark));
        return Lit(color, MathF.Max(edge, MathF.Max(0.6f * mark, 0.45f * top)));
    }

    /// <summary>Lightens a colour and keeps it as strong as it is, with a trace of the sun.</summary>
    private static Color Lit(Color color, float much)
    {
        var more = MathF.Min(1.5f, 1 / MathF.Max(0.01f, MathF.Max(color.R, MathF.Max(color.G, color.B))));
        // White would lose its form.
        much *= 1 - 0.75f * Brushwork.Smooth(0.5f, 0.85f, MathF.Min(color.R, MathF.Min(color.G, color.B)));
        return color.Mix(new(color.R * more * 0.88f + 0.12f, color.G * more * 0.90f + 0.09f, color.B * more * 0.94f + 0.04f), much);
    }

    /// <summary>Darkens a colour and makes it richer, with a trace of purple.</summary>
    private static Color Deep(Color color, float much)
    {
        var most = MathF.Max(0.01f, MathF.Max(color.R, MathF.Max(color.G, color.B)));
        return color.Mix(new(color.R * (0.3f + 0.4f * color.R / most), color.G * (0.25f + 0.4f * color.G / most), color.B * (0.32f + 0.4f * color.B / most)), much);
    }
}
