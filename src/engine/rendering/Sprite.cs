namespace Engine;

/// <summary>A part of a texture, in pixels from its lower left corner; the border (left, bottom, right, top) stays unstretched in sliced images.</summary>
public sealed class Sprite(Texture texture, Rect area, Vector4 border) : Asset
{
    public Texture Texture => texture;
    public Rect Area => area;
    public Vector4 Border => border;

    /// <summary>How many pixels on each side, such as a shadow, lie outside the graphic that shows the sprite.</summary>
    internal float Overhang { get; init; }

    /// <summary>A white sprite for plain areas.</summary>
    public static Sprite White => PerWorld<Plain>.Current.Sprite;

    private sealed class Plain
    {
        public readonly Sprite Sprite;

        public Plain()
        {
            var texture = new Texture(4, 4) { Name = "White" };
            texture.Fill(Color.White);
            Sprite = new Sprite(texture, new Rect(1, 1, 2, 2), default) { Name = "White" };
        }
    }
}

/// <summary>Sprites by name, each made when it is first asked for.</summary>
public sealed class SpriteAtlas(Func<string, Sprite?> make) : Asset
{
    private readonly Dictionary<string, Sprite?> _sprites = [];

    /// <summary>None for an unknown name.</summary>
    public Sprite? Get(string name) => _sprites.TryGetValue(name, out var known) ? known : _sprites[name] = make(name);
}
