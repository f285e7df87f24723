using Art;
using Engine;
using Engine.Views;
using static KalnClient.Parts;

namespace KalnClient;

/// <summary>Pictures of posts. "hero:A,B@epic" and "thing:chest@rare" are drawn by the game, on the colour of a rarity. Any other name is a file that came with the news.</summary>
internal static class NewsPicture
{
    private const string Hero = "hero:", Thing = "thing:";
    private const float Beside = 0.62f, Edge = 5;

    /// <summary>Makes the place for a picture in a row or stack.</summary>
    public static Image Place(EngineObject parent, float width, float height)
    {
        var place = Shape.New<Image>("Picture", "tile", parent);
        var size = place.GetOrAddComponent<LayoutElement>();
        (size.MinWidth, size.PreferredWidth, size.MinHeight, size.PreferredHeight) = (width, width, height, height);
        return place;
    }

    /// <summary>Shows a picture in a place, which has to be empty. Heroes stand on its lower edge.</summary>
    /// <param name="folder">The folder with the files; null when there are none.</param>
    /// <param name="isSmall">Whether the place is small, so that only the first hero is shown.</param>
    /// <param name="endsTexture">Whether the texture of a file is destroyed together with the place. Otherwise it is freed when it is not used any more.</param>
    /// <returns>False when there is no such picture. The place is unchanged then.</returns>
    public static bool Show(Image place, string? source, string? folder, float width, float height, bool isSmall = false, bool endsTexture = true)
    {
        if (source == null) return false;
        foreach (var child in place.Transform) EngineObject.DestroyNow(child.SceneObject);
        var parts = source.Split('@');
        var rarity = parts.Length > 1 && Theme.Has($"tile.{parts[1]}") ? parts[1] : "rare";
        if (source.StartsWith(Hero, StringComparison.Ordinal))
        {
            string[] heroes = [.. GetHeroes(source)];
            if (heroes.Length == 0) return false;
            var inside = Ground();
            if (isSmall) heroes = heroes[..1];
            // Heroes may be cut off at the shoulders.
            var size = MathF.Min(height - 8, width / (1 + Beside * (heroes.Length - 1)) * (heroes.Length == 1 ? 1 : 1.3f));
            // A single hero stands at the right, as the text is at the left. Of several the first one stands in the middle, in front of the others.
            var aside = heroes.Length == 1 ? (width - size) * 0.4f : 0;
            foreach (var (i, id) in heroes.Index().Reverse())
                Picture(PortraitArt.Get(UnitArt.Look(id), 512, true), inside, Align.LowerCenter, aside + (i + 1) / 2 * (i % 2 == 0 ? 1 : -1) * size * Beside, 0, size, size);
            return true;
        }
        if (source.StartsWith(Thing, StringComparison.Ordinal))
        {
            if (!IsDrawn(source)) return false;
            var inside = Ground();
            Parts.Thing(parts[0][Thing.Length..], rarity, inside, Align.MiddleCenter, 0, 0, height * 0.86f);
            return true;
        }
        if (Read(source, folder) is not { } texture) return false;
        place.Style("tile");
        var seen = Picture(new Sprite(texture, new(0, 0, texture.Width, texture.Height), default), place, Align.MiddleCenter, 0, 0, width - 10, height - 10);
        seen.KeepAspect = true;
        if (endsTexture) seen.SceneObject.Add<OwnTexture>().Texture = texture;
        return true;

        RectTransform Ground()
        {
            place.Style($"tile.{rarity}");
            var inside = Shape.New<RectTransform>("Inside", "", place).Stretch(Edge, Edge, Edge, Edge);
            inside.SceneObject.Add<RectMask>();
            Light($"{rarity}/60", inside, Align.MiddleCenter, 0, 0, width * 0.9f, height * 1.5f);
            return inside;
        }
    }

    /// <summary>Whether the game draws the picture itself.</summary>
    public static bool IsDrawn(string source) => GetHero(source) != null || source.StartsWith(Thing, StringComparison.Ordinal) && ThingArt.Names.Contains(source.Split('@')[0][Thing.Length..]);

    /// <summary>The first hero of the picture; null for other pictures.</summary>
    public static string? GetHero(string? source) => source?.StartsWith(Hero, StringComparison.Ordinal) == true ? GetHeroes(source).FirstOrDefault() : null;

    /// <summary>The heroes of a picture. Unknown ones are left out, as news can be newer than the game.</summary>
    private static IEnumerable<string> GetHeroes(string source) => source.Split('@')[0][Hero.Length..].Split(',').Where(id => Terms.Has($"Units/{id}_Name"));

    private static Texture? Read(string name, string? folder)
    {
        if (folder == null || !ContentFileNames.IsSafe(name)) return null;
        try
        {
            return Texture.Decode(File.ReadAllBytes(Path.Combine(folder, name)));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>Destroys a texture together with the picture that shows it.</summary>
    private sealed class OwnTexture : Behaviour
    {
        public Texture? Texture { private get; set; }

        protected override void OnDestroyed()
        {
            if (Texture != null) EngineObject.Destroy(Texture);
        }
    }
}
