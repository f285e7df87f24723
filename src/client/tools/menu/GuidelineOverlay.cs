/*
 * Puts ten thin images on a layer of their own, an upright and a level one at each of five shares
 * of the screen: the two edges, the two thirds and the middle. Toggle searches the scene for the
 * overlay, so its presence is the whole state and no flag has to be kept in step.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Draws lines over all pages, so that developers can check the layout.</summary>
internal sealed class GuidelineOverlay : Behaviour
{
    private const int Order = 20_000;
    private const float Thickness = 5;

    /// <summary>The margin that pages leave at their edges.</summary>
    private const float Edge = 24;

    public static void Toggle()
    {
        if (SceneObject.FindAll<GuidelineOverlay>() is [var overlay, ..]) DestroyNow(overlay.SceneObject);
        else Create();
    }

    private static void Create()
    {
        var layer = Layer("Guidelines", Order);
        layer.KeepAcrossScenes = true;
        layer.Add<GuidelineOverlay>();
        foreach (var share in (float[])[0, 1f / 3, 0.5f, 2f / 3, 1])
        {
            // Lines at share 0 move in by 24 and those at share 1 by -24, so they mark the page
            // margin; the thirds and the middle stay where they are.
            var (color, inwards) = (share == 0.5f ? "gold" : "muted", share == 0 ? Edge : share == 1 ? -Edge : 0);
            Draw(new(share, 0), new(share, 1), new(inwards, 0), new(Thickness, 0));
            Draw(new(0, share), new(1, share), new(0, inwards), new(0, Thickness));

            void Draw(Vector2 from, Vector2 to, Vector2 place, Vector2 size)
            {
                var line = Shape.New<Image>("Line", "", layer);
                (line.Sprite, line.Color, line.KeepAspect, line.RaycastTarget) = (Sprite.White, Theme.Color(color), false, false);
                (line.RectTransform.AnchorMin, line.RectTransform.AnchorMax) = (from, to);
                (line.RectTransform.AnchoredPosition, line.RectTransform.SizeDelta) = (place, size);
            }
        }
    }
}
