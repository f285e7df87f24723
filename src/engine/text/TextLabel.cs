namespace Engine;

public class TextLabel : Graphic
{
    public string Text { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool RichText { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Bold { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Wrap { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Ellipsis { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Font Font { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float FontSize { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float MinSize { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Above 0, the size adapts itself between the limits.</summary>
    public float MaxSize { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float OutlineWidth { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Color OutlineColor { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Align Alignment { get => throw Missing.Member(); set => throw Missing.Member(); }

    public Vector2 PreferredSize => throw Missing.Member();
    public Vector2 DrawnSize => throw Missing.Member();
    public Vector2 PreferredFor(string text, float width) => throw Missing.Member();

    public IReadOnlyList<TextSpan> Glyphs => throw Missing.Member();
    public IReadOnlyList<TextSpan> Words => throw Missing.Member();
    public IReadOnlyList<TextSpan> Links => throw Missing.Member();
    public TextSpan? LinkAt(Vector2 screen, Camera? camera) => throw Missing.Member();
    protected override void Fill(QuadList q) => throw Missing.Member();
}

/// <summary>The plainer of the two kinds of label; some callers treat them apart.</summary>
public sealed class PlainLabel : TextLabel;

/// <summary>First is the index of its first character; the corners are in the label's space.</summary>
public sealed record TextSpan(string Id, string Text, int First, int Length, Vector2 Min, Vector2 Max);
