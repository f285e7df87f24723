using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;

namespace KalnClient;

/// <summary>The picture of a thing before a glow in the colour of its rarity, for widgets that are used again for other things.</summary>
internal sealed class ThingTile : Behaviour
{
    private static readonly Color _grey = new(0.42f, 0.45f, 0.56f);

    private Image _frame = null!, _light = null!, _picture = null!;

    public static ThingTile On(Component widget, float size)
    {
        var it = widget.SceneObject.Add<ThingTile>();
        it._frame = Shape.New<Image>("Frame", "tile", widget).Stretch();
        it._light = Shape.New<Image>("Light", "", widget).Stretch(6, 6, 6, 6);
        (it._light.Sprite, it._light.KeepAspect) = (SoftArt.Get("spot"), false);
        it._picture = Picture(null, widget, Align.MiddleCenter, 0, 0, size * 0.78f, size * 0.78f);
        foreach (var image in (ReadOnlySpan<Image>)[it._frame, it._light]) image.RaycastTarget = false;
        return it;
    }

    public void Show(Sprite? picture, Rarity rarity, bool isThere = true)
    {
        var name = $"{rarity}".ToLowerInvariant();
        _frame.Style(isThere ? $"tile.{name}" : "slot");
        _light.Color = isThere ? Theme.Color($"{name}+20/60") : Color.Clear;
        (_picture.Sprite, _picture.Color) = (picture, isThere ? Color.White : _grey);
    }

    public void Show(IUpgradeModel upgrade, bool isThere = true) => Show(KalnVisuals.UpgradeSprite(upgrade), (Rarity)(int)upgrade.GetRarity(), isThere);

    /// <summary>Greys out the picture of a thing that exists but cannot be had.</summary>
    public void Grey() => _picture.Color = _grey;

    /// <summary>Darkens the picture to its outline.</summary>
    public void Darken() => _picture.Color = new(0.08f, 0.05f, 0.10f);

    public void Fade(float alpha) => _picture.Color = _picture.Color with { A = alpha };

    /// <summary>Moves the picture up, to make room for a number below it.</summary>
    public void Lift(bool hasNumber) => _picture.RectTransform.AnchoredPosition = new(0, hasNumber ? _picture.RectTransform.SizeDelta.Y * 0.1f : 0);
}

public static partial class KalnVisuals
{
    public static Sprite UpgradeSprite(IUpgradeModel upgrade) => ThingArt.Get(RewardKinds.ThingOf(upgrade.Id), $"{upgrade.GetRarity()}".ToLowerInvariant());
}
