#nullable disable annotations
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A place where the player can get something, or advice that leads to one.</summary>
public sealed partial class WhereToFindLocationWidget : PoolableWidget
{
    internal Button GoToButton;
    private Image _icon;
    private TextLabel _text;
    private Action _onClose;

    /// <summary>The place that the menus open with next, once the player has chosen one.</summary>
    public static string LinkToOpenInMenus { get; set; }

    /// <param name="onClose">Leaves the screen that shows the tip.</param>
    public void ShowDefeatTip(DefeatTip tip, Action onClose)
    {
        _onClose = () =>
        {
            LinkToOpenInMenus = tip.GoToLink;
            onClose?.Invoke();
        };
        _icon.Sprite = IconArt.Get("item", tip.Icon ?? "");
        _text.Text = HudTexts.Get(tip.Text ?? "");
        GoToButton.SceneObject.SetActive(!string.IsNullOrEmpty(tip.GoToLink));
    }

    protected override void Build()
    {
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        this.Size(width, height);
        Shape.New<Image>("Row", "row", this).Stretch();
        _icon = At(Shape.New<Image>("Icon", "icon", this), Align.MiddleLeft, 14, 0, height - 24, height - 24);
        _text = Text("", "body", this, Align.MiddleLeft, height + 6, 0, width - height - 190, height - 12);
        _text.Wrap = true;
        GoToButton = At(Shape.New<Button>("GoTo", "button.info", this), Align.MiddleRight, -12, 0, 150, 88).Text(HudTexts.Get("UI/WhereToFind_Go").ToUpperInvariant());
        GoToButton.Clicked.Add(() => _onClose());
    }
}
