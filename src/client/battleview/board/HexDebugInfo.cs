/*
 * Shows a tile's id, place, type and unit as text that follows the tile on the screen. Make builds
 * the layer with its two labels, Init then supplies the camera and the tile, and OnLateFrame
 * rewrites the texts and moves their container every frame. The upper label stays hidden until
 * ShowEntityText is called.
 */
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>A text over a tile with details for developers.</summary>
public sealed class HexDebugInfo : Behaviour
{
    public TextLabel Entity = null!, OtherInfo = null!;
    public RectTransform CanvasRect = null!, ContainerRect = null!;
    private Camera? _gameCamera;
    private TileView? _tileView;

    internal static SceneObject Make()
    {
        var layer = Pieces.Layer("HexDebugInfo");
        // The text lies over the board, so it must not catch the pointer.
        layer.Get<Raycaster>()!.Enabled = false;
        var info = layer.Add<HexDebugInfo>();
        info.CanvasRect = layer.Get<RectTransform>()!;
        // The container hangs from the lower left corner, because OnLateFrame measures its
        // position from there.
        info.ContainerRect = Pieces.At(Shape.New<RectTransform>("Container", "", layer), Align.LowerLeft, 0, 0, 0, 0);
        (info.Entity, info.OtherInfo) = (Line(16, 20), Line(-16, 15));
        info.Entity.SceneObject.SetActive(false);
        return layer;

        TextLabel Line(float y, float size)
        {
            var label = Pieces.Text("", "caption", info.ContainerRect, Align.MiddleCenter, 0, y, 200, 40, Align.MiddleCenter);
            (label.FontSize, label.Color, label.OutlineColor, label.OutlineWidth) = (size, Color.White, Art.Palette.Ink, 2);
            return label;
        }
    }

    public void Init(Camera gameCamera, TileView tileView) => (_gameCamera, _tileView) = (gameCamera, tileView);
    public void ShowEntityText() => Entity?.SceneObject.SetActive(true);

    protected override void OnLateFrame()
    {
        // Nothing is written or moved until Init has supplied a tile.
        if (_tileView == null) return;
        var at = _tileView.LogicalPosition;
        if (Entity != null) Entity.Text = $"{_tileView.Id} ({at.Column},{at.Row})";
        if (OtherInfo != null)
            OtherInfo.Text = $"{_tileView.TypeId} s:{_tileView.Style} v:{_tileView.Variation} e:{_tileView.Elevation}\n{(_tileView.HasUnitId() ? _tileView.GetUnitId() : "-")}";
        if (_gameCamera == null || CanvasRect == null || ContainerRect == null) return;
        var place = _gameCamera.WorldToViewport(_tileView.Position);
        // The viewport runs from 0 to 1, so it is scaled by the canvas: (0.5, 0.25) on 1600 × 900
        // gives (800, 225).
        ContainerRect.AnchoredPosition = new Vector2(place.X, place.Y) * new Vector2(CanvasRect.Rect.Width, CanvasRect.Rect.Height);
    }
}
