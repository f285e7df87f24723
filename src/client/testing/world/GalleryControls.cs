using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows sliders and switches for a sheet of the gallery, behind a button at its edge.</summary>
internal sealed class GalleryControls : Behaviour
{
    private const int Order = 20_001;
    private const float ButtonWidth = 52, ButtonSize = 84, Width = 720, Edge = 40;

    private SceneObject _button = null!, _panel = null!;
    private DebugElementsListWidget _list = null!;
    private IReadOnlyList<DebugElement> _controls = [];
    private string _sheet = "";
    private bool _hasChanged;

    /// <param name="gallery">The object of the gallery, so that the controls stay when a sheet is turned.</param>
    public static GalleryControls Create(SceneObject gallery)
    {
        var layer = Layer("Gallery controls", Order);
        layer.Transform.SetParent(gallery.Transform, false);
        var it = layer.Add<GalleryControls>();
        it._panel = At(Stack(layer, 12, "sheet"), Align.LowerCenter, 0, Edge, Width, 0).SceneObject;
        it._panel.Add<FitContent>().Height = true;
        it._list = DebugElementsListWidget.Create(it._panel, null, () => it._hasChanged = true);
        // The button lies below the one to the next sheet.
        var button = At(Shape.New<Button>("Controls", "button", layer), Align.MiddleRight, 0, 110, ButtonWidth, ButtonSize);
        Sign("settings", "muted", button, Align.MiddleCenter, 0, 0, 44);
        button.SceneObject.Add<CanvasGroup>().Alpha = 0.55f;
        button.Clicked.Add(it.Toggle);
        it._button = button.SceneObject;
        return it;
    }

    private void Toggle()
    {
        _panel.SetActive(!_panel.ActiveSelf);
        if (_panel.ActiveSelf) Fit();
    }

    /// <summary>Scales the panel, so that all controls fit into the window.</summary>
    private void Fit()
    {
        Canvas.LayoutAll();
        var panel = (RectTransform)_panel.Transform;
        panel.LocalScale = new(MathF.Min(1, (((RectTransform)Transform).Rect.Height - 2 * Edge) / panel.Rect.Height));
    }

    /// <summary>Shows the controls again after a change, as a button may have moved sliders or opened the sheet again with new ones.</summary>
    protected override void OnLateFrame()
    {
        if (!_hasChanged) return;
        _hasChanged = false;
        _list.Show(_controls);
        if (_panel.ActiveSelf) Fit();
    }

    /// <param name="sheet">The name of the sheet. If it is still the same, the controls stay as they are, as a slider may just be in use.</param>
    public void Show(string sheet, IReadOnlyList<DebugElement> controls)
    {
        _controls = controls;
        _button.SetActive(controls.Count > 0);
        if (sheet == _sheet) return;
        _sheet = sheet;
        _panel.SetActive(false);
        _list.Show(controls);
    }
}
