namespace Engine;

public sealed class Font : Asset
{
    public static Font Default { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Asked in order for glyphs that a label's font lacks.</summary>
    public static List<Font> Fallbacks => throw Missing.Member();
}
