using System.Globalization;
using Art;
using Engine;

namespace KalnClient;

/// <summary>The bubble around a unit with a shield. It stays for rounds, so the figure inside has to remain clearly visible.</summary>
internal static class ShieldArt
{
    private const string Family = "shield:";
    private const float Middle = 1.75f, Width = 4.9f;

    static ShieldArt() => Recipes.Family(Family, name => name.Split('/') is [var size, var isFriendly] ? Create(float.Parse(size, CultureInfo.InvariantCulture), bool.Parse(isFriendly)).SceneObject : null);

    /// <summary>The template that all units with such a shield share.</summary>
    /// <param name="isFriendly">A friendly shield protects its bearer, any other holds him captive.</param>
    public static ShieldView Get(bool isMultiTile, bool isFriendly) => BuiltIn.Load<SceneObject>($"{Family}{(isMultiTile ? 2 : 1)}/{isFriendly}")!.Get<ShieldView>()!;

    private static ShieldView Create(float size, bool isFriendly)
    {
        var color = Palette.Of(isFriendly ? Element.Plasma : Element.Blood);
        SceneObject root = new("Shield");
        var shield = root.Add<ShieldView>();
        Add(Spot.Ring, false, Width, color.WithAlpha(0.6f), 1.5f);
        Add(Spot.Ring, true, Width, color.WithAlpha(0.6f), 1.6f);
        Add(Spot.Glow, true, Width * 1.15f, color.WithAlpha(0.2f), -1.5f);
        return shield;

        void Add(Spot spot, bool glows, float width, Color tone, float ahead)
        {
            SceneObject part = new(spot.ToString());
            part.Transform.SetParent(root.Transform, false);
            part.Transform.LocalPosition = new(0, Middle * size, 0);
            var particles = part.Add<ParticleSystem>();
            (particles.SharedMaterial, particles.Max, particles.Speed, particles.Shape, particles.Color, particles.Ahead) = (EffectPictures.Get(spot, glows), 1, default, new(), (tone, tone), ahead);
            (particles.Burst, particles.Rate, particles.Duration, particles.Life, particles.Size) = (1, default, 0.05f, (StateSign.Stays, StateSign.Stays), (width * size, width * size));
        }
    }
}
