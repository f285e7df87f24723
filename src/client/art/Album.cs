using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>Keeps the pictures that were made on demand. The latest ones stay for the next page that asks for them, older ones only as long as a page shows them.</summary>
internal sealed class Album<TKey> where TKey : notnull
{
    /// <summary>The number of pixels that are kept: enough for a page full of portraits.</summary>
    private const int Room = 6 << 20;

    private static readonly ConditionalWeakTable<World, Album<TKey>> _all = [];

    private readonly Dictionary<TKey, WeakReference<Sprite>> _known = [];
    private readonly List<Sprite> _last = [];
    private int _taken;

    /// <summary>Returns the album of a world: pictures belong to a world, as the theme does.</summary>
    public static Album<TKey> Of(World world) => _all.GetValue(world, _ => new());

    public Sprite? Find(TKey key)
    {
        if (!_known.TryGetValue(key, out var place) || !place.TryGetTarget(out var sprite) || sprite.Texture == null) return null;
        Touch(sprite);
        return sprite;
    }

    public Sprite Add(TKey key, Sprite sprite)
    {
        _known[key] = new(sprite);
        Touch(sprite);
        return sprite;
    }

    private void Touch(Sprite sprite)
    {
        if (_last.Count > 0 && ReferenceEquals(_last[^1], sprite)) return;
        if (!_last.Remove(sprite)) _taken += SizeOf(sprite);
        _last.Add(sprite);
        while (_taken > Room && _last.Count > 1)
        {
            _taken -= SizeOf(_last[0]);
            _last.RemoveAt(0);
        }
    }

    private static int SizeOf(Sprite sprite) => (int)(sprite.Area.Width * sprite.Area.Height);
}
