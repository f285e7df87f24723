using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>Pictures that were made because somebody asked. The last ones stay for whoever comes next, older ones only as long as somebody shows them.</summary>
sealed class Album<TKey> where TKey : notnull
{
    /// <summary>In pixels: a page full of portraits.</summary>
    const int Room = 6 << 20;

    static readonly ConditionalWeakTable<World, Album<TKey>> all = [];

    readonly Dictionary<TKey, WeakReference<Sprite>> known = [];
    readonly List<Sprite> last = [];
    int taken;

    /// <summary>Pictures belong to a world, as the theme does.</summary>
    public static Album<TKey> Of(World world) => all.GetValue(world, _ => new());

    public Sprite? Find(TKey key)
    {
        if (!known.TryGetValue(key, out var place) || !place.TryGetTarget(out var sprite) || sprite.Texture == null) return null;
        Touch(sprite);
        return sprite;
    }

    public Sprite Add(TKey key, Sprite sprite)
    {
        known[key] = new(sprite);
        Touch(sprite);
        return sprite;
    }

    public void Forget(Func<TKey, bool> isMeant)
    {
        foreach (var key in known.Keys.Where(isMeant).ToArray())
            if (known.Remove(key, out var place) && place.TryGetTarget(out var sprite) && last.Remove(sprite)) taken -= SizeOf(sprite);
    }

    void Touch(Sprite sprite)
    {
        if (last.Count > 0 && ReferenceEquals(last[^1], sprite)) return;
        if (!last.Remove(sprite)) taken += SizeOf(sprite);
        last.Add(sprite);
        while (taken > Room && last.Count > 1)
        {
            taken -= SizeOf(last[0]);
            last.RemoveAt(0);
        }
    }

    static int SizeOf(Sprite sprite) => (int)(sprite.Area.Width * sprite.Area.Height);
}
