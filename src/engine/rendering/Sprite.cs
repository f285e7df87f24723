namespace Engine;

/// <summary>A part of a texture, in pixels from its lower left corner; the border (left, bottom, right, top) stays unstretched in sliced images.</summary>
public sealed class Sprite(Texture texture, Rect area, Vector4 border) : Asset
{
    public Texture Texture => texture;
    public Rect Area => area;
    public Vector4 Border => border;
}

public sealed class SpriteAtlas : Asset
{
    public Sprite? Get(string name) => throw Missing.Member();
}
