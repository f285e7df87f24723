/*
 * Shows an experience book as a tile with an amount, a selection frame and a dimmed state, and is
 * reused through the widget pool. Init sets the tap callback and Show fills the tile; only the
 * overload that takes a model stores it, and taps and the tooltip need that stored model.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A book that gives experience to heroes, with its amount.</summary>
public sealed partial class XpBookWidget : PoolableWidget
{
    /// <remarks>By default the number is hidden for a single book.</remarks>
    [Flags]
    public enum Options { None = 0, HideAmount = 1, AlwaysShowAmount = 2, DoNotShowAmountPrefix = 4 }

    private ThingTile _tile = null!;
    private TextLabel _amount = null!;
    private Image _selection = null!;
    private CanvasGroup _group = null!;
    private Action<IXpBookModel>? _xpBookTappedCallback;
    private IXpBookModel? _xpBookModel;

    public XpBookWidget Init(Action<IXpBookModel>? xpBookTappedCallback)
    {
        _xpBookTappedCallback = xpBookTappedCallback;
        return this;
    }

    public void Show(IXpBookModel xpBook, Options options)
    {
        _xpBookModel = xpBook;
        Show(xpBook.Id, xpBook.GetAmount(), xpBook.GetRarity(), options);
    }

    /// <summary>
    /// Leaves the stored model untouched. On a widget that has had no model since it was pooled,
    /// taps and the tooltip therefore do nothing.
    /// </summary>
    public void Show(string xpBookId, int amount, XpBookRarity rarity, Options options)
    {
        SceneObject.SetActive(true);
        SceneObject.Name = $"ButtonBook_{xpBookId}";
        // A reused book may still carry the selection of its last use.
        Deselect();
        // The lower-case rarity name is part of the art key. The cast goes by number, so the
        // values of both rarity enums must stay aligned.
        _tile.Show(ThingArt.Get("book", $"{rarity}".ToLowerInvariant()), (Rarity)(int)rarity);
        // With no options, 1 shows nothing and 2 shows "x2". HideAmount hides the 2 as well, but
        // AlwaysShowAmount wins over it and shows even 0 or 1.
        var isAmountShown = options.HasFlag(Options.AlwaysShowAmount) || amount >= 2 && !options.HasFlag(Options.HideAmount);
        _tile.Lift(isAmountShown);
        _amount.Text = isAmountShown ? (options.HasFlag(Options.DoNotShowAmountPrefix) ? "" : "x") + Numbers.Write(amount) : "";
    }

    public void Hide() => SceneObject.SetActive(false);
    public void Select() => _selection.SceneObject.SetActive(true);
    public void Deselect() => _selection.SceneObject.SetActive(false);

    /// <summary>Makes the book look disabled. It can still be tapped, and then tells why it cannot be used.</summary>
    public void Disable() => _group.Alpha = 0.45f;
    public void Enable() => _group.Alpha = 1;

    public void HandleOnTapped()
    {
        if (_xpBookModel != null) _xpBookTappedCallback?.Invoke(_xpBookModel);
    }

    /// <summary>Explains what the book gives.</summary>
    public void Describe()
    {
        if (_xpBookModel != null) TooltipManager?.ShowDynamicTooltip(SceneObject, ArrowPosition.Down, KalnLocalization.Tooltips.Inventory_XpBook(_xpBookModel), replaceExistingTooltip: true);
    }

    public override void ReturnToPool()
    {
        (_xpBookModel, _xpBookTappedCallback) = (null, null);
        // Show clears the selection but not the dimming, so the opacity has to be restored before
        // the next use.
        Enable();
        base.ReturnToPool();
    }

    protected override void Build()
    {
        // The tile and the label are sized from this width once, so the widget must have its size
        // before it is built.
        var width = RectTransform.SizeDelta.X;
        _group = SceneObject.Add<CanvasGroup>();
        _tile = ThingTile.On(this, width);
        _amount = Text("", "number.center", this, Align.LowerCenter, 0, 4, width - 10, width * 0.3f, Align.MiddleCenter).Rim();
        _selection = Shape.New<Image>("Selection", "frame.highlight", this).Stretch(-5, -5, -5, -5);
        // The frame lies over the tile and must not catch the taps meant for the book.
        _selection.RaycastTarget = false;
        this.TellAtRest(Describe);
        this.Tap(HandleOnTapped);
    }
}
