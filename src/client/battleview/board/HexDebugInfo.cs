#nullable disable annotations
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>What a developer wants to know of a tile, written over it.</summary>
public sealed class HexDebugInfo : Behaviour
{
    [FromView] public TextLabel Entity, OtherInfo;
    [FromView] public RectTransform CanvasRect, ContainerRect;
    private Camera _gameCamera;
    private TileView _tileView;

    public void Init(Camera gameCamera, TileView tileView) => (_gameCamera, _tileView) = (gameCamera, tileView);
    public void ShowEntityText() => Entity?.SceneObject.SetActive(true);

    protected override void OnLateFrame()
    {
        if (_tileView == null) return;
        var at = _tileView.LogicalPosition;
        if (Entity != null) Entity.Text = $"{_tileView.Id} ({at.Column},{at.Row})";
        if (OtherInfo != null)
            OtherInfo.Text = $"{_tileView.TypeId} s:{_tileView.Style} v:{_tileView.Variation} e:{_tileView.Elevation}\n{(_tileView.HasUnitId() ? _tileView.GetUnitId() : "-")}";
        if (_gameCamera == null || CanvasRect == null || ContainerRect == null) return;
        var place = _gameCamera.WorldToViewport(_tileView.Position);
        ContainerRect.AnchoredPosition = new Vector2(place.X, place.Y) * new Vector2(CanvasRect.Rect.Width, CanvasRect.Rect.Height);
    }
}

/// <summary>What moves in the air over one board.</summary>
public sealed class BattleAmbientEffects : Behaviour;
