namespace Engine;

public class Texture(int width, int height) : Asset
{
    public int Width => width;
    public int Height => height;
    public Color[] Read() => throw Missing.Member();
    public void Write(Color[] pixels) => throw Missing.Member();

    /// <summary>As PNG or JPEG.</summary>
    public byte[] Encode(bool jpeg = false) => throw Missing.Member();
}

public sealed class RenderTexture(int width, int height, bool depth = false) : Texture(width, height)
{
    internal bool Depth => depth;
    public void Create() => throw Missing.Member();
    public void Release() => throw Missing.Member();
}
