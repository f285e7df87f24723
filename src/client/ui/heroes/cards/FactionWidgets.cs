/*
 * Applies a faction's colours to lists of images, and a rarity to a row of objects of which one is
 * seen. UnitFactionColored pairs each list with one colour of a MultiColor and sets it at once or
 * by a tween. RarityFrames uses the rarity's number as an index into Frames. The lists and Frames
 * must be filled before Show, which only works on what they hold then.
 */
#nullable disable annotations // whoever makes them gives them their parts
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows pictures in the colours of a faction. Each keeps how clear it is, unless the colours say it.</summary>
public sealed class UnitFactionColored
{
    public List<Image> Primary = [], Secondary = [], Tertiary = [], GradientTint = [];
    public bool ApplyAlphaColor;
    public float ColorTweenTime = 0.3f;

    public void Show(string factionId, bool tween) => Show(KalnVisuals.FactionColor(factionId), tween);

    public void Show(MultiColor colors, bool tween)
    {
        // A list that is null counts as empty, so an owner can leave out colours it doesn't use.
        foreach (var (images, color) in (ReadOnlySpan<(List<Image>, Color)>)[(Primary, colors.Primary), (Secondary, colors.Secondary), (Tertiary, colors.Tertiary), (GradientTint, colors.GradientTint)])
            foreach (var image in images ?? [])
            {
                if (image == null) continue;
                // Without ApplyAlphaColor an image at alpha 0.5 stays at 0.5, whatever alpha the
                // faction's colour has.
                var to = ApplyAlphaColor ? color : color.WithAlpha(image.Color.A);
                if (tween) Tween.To(image, () => image.Color, value => image.Color = value, to, ColorTweenTime, Ease.Linear);
                else image.Color = to;
            }
    }
}

/// <summary>Shows the one object that stands for a rarity, and hides the others.</summary>
public sealed class RarityFrames : Behaviour
{
    /// <summary>
    /// The order must follow the numbers of UnitRarity and Rarity, which are cast to an index.
    /// </summary>
    public SceneObject[] Frames = [];

    public void Show(UnitRarity rarity, bool? enableChildren = null) => ShowFrame((int)rarity, enableChildren);
    public void Show(Rarity rarity, bool? enableChildren = null) => ShowFrame((int)rarity, enableChildren);

    /// <param name="enableChildren">None leaves what lies below them alone.</param>
    public void ShowFrame(int index, bool? enableChildren = null)
    {
        if (index < 0 || index >= Frames.Length) KalnViewLogger.Log($"Invalid rarity frame: {index}", LogLevel.Warning);
        // A wrong index still shows a frame: with six frames, 9 shows the last and -1 the first.
        // The inner Max keeps the upper bound at 0 for an empty array, since Clamp throws when it
        // lies below the lower one.
        var chosen = Math.Clamp(index, 0, Math.Max(0, Frames.Length - 1));
        for (var i = 0; i < Frames.Length; i++)
        {
            Frames[i].SetActive(i == chosen);
            if (enableChildren is { } areSeen)
                foreach (var child in Frames[i].Transform) child.SceneObject.SetActive(i == chosen && areSeen);
        }
    }
}
