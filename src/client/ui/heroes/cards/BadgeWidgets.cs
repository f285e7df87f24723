/*
 * Draws small badge tiles for what heroes are improved with: a framed picture, a small sign in the
 * corner and an amount at the lower edge. In both widgets Build creates the child objects from the
 * widget's own size, and Show then fills them, so Show needs Build to have run. Show sets each
 * look again, because a pooled badge may still carry that of its last use. LaurelWidget also has a
 * progress bar: Show puts it at its starting value, and OnFullyVisible later moves it on.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A resource of a single hero: shards, laurels or coins.</summary>
public sealed partial class LaurelWidget : PoolableWidget
{
    /// <summary>
    /// Laurel has no case of its own in Show: it shares the default look with undefined values.
    /// </summary>
    public enum BorderType { Laurel = 0, EpicHeroCoin = 1, LegendaryHeroCoin = 2, Shard = 3, LegendaryEventShard = 4 }

    /// <param name="IsAmountVariable">Whether the amount may be higher than the shown one.</param>
    /// <param name="ShowAnimatedProgressBar">The progress bar, which is animated when the badge is fully visible.</param>
    public readonly record struct Options(
        bool HideAmount = false, bool ShowHighlightAnimation = false, bool IsAmountVariable = false, bool ShowProgressBar = false, bool ShowGrey = false,
        ResourceWidget.Options.ProgressBar? ShowAnimatedProgressBar = null, Color? AmountColor = null);

    /// <summary>
    /// Kept from the last Show, because OnFullyVisible gets no arguments and needs the bar's
    /// target.
    /// </summary>
    private Options _options;
    private Image _frame = null!, _unit = null!, _kind = null!;
    private TextLabel _amount = null!;
    private RectProgressBar _progressBar = null!;

    public void Show(string unitId, int amount, BorderType borderType, Options options)
    {
        _options = options;
        _unit.Sprite = KalnVisuals.UnitRoundPortraitSprite(unitId);
        _unit.Color = options.ShowGrey ? new(0.4f, 0.42f, 0.5f) : Color.White;
        // The tile style tells the rarity and the sign tells the kind, so the two legendary types
        // share a tile and a colour but differ in coin and puzzle.
        var (style, sign, color) = borderType switch
        {
            BorderType.EpicHeroCoin => ("tile.epic", "coin", "epic+30"), BorderType.LegendaryHeroCoin => ("tile.legendary", "coin", "gold"), BorderType.Shard => ("tile.rare", "puzzle", "cyan"),
            BorderType.LegendaryEventShard => ("tile.legendary", "puzzle", "gold"), _ => ("tile.uncommon", "leaf", "green"),
        };
        _frame.Style(style);
        (_kind.Sprite, _kind.Color) = (Engine.Views.Theme.Icon(sign), Engine.Views.Theme.Color(color));
        _amount.SceneObject.SetActive(!options.HideAmount);
        // The plus stands behind the number here, while GrandAllianceWidget writes it in front.
        _amount.Text = Numbers.Write(amount) + (options.IsAmountVariable ? "+" : "");
        _amount.Color = options.AmountColor ?? Engine.Views.Theme.Color("text");
        // Hidden first, since ShowProgress only turns the bar on. Without this a reused badge
        // would keep the bar of its last use.
        _progressBar.SceneObject.SetActive(false);
        // An animated bar starts at the old amount. With OldAmount 4, CurrentAmount 12 and
        // NeededAmount 20 it stands at 4 of 20 until OnFullyVisible moves it to 12.
        if (options.ShowAnimatedProgressBar is { } bar) ShowProgress(bar.Animated ? bar.OldAmount : bar.CurrentAmount, bar.NeededAmount);
        if (options.ShowHighlightAnimation) this.Pop(0);
    }

    /// <summary>
    /// Lets the other overload set everything, then replaces its text, so the plus of
    /// IsAmountVariable is lost while HideAmount still holds. ShowProgressBar is read only here,
    /// and its bar overrides the one from ShowAnimatedProgressBar.
    /// </summary>
    public void Show(string unitId, int currentAmount, int neededAmount, BorderType borderType, Options options)
    {
        Show(unitId, currentAmount, borderType, options);
        _amount.Text = $"{Numbers.Write(currentAmount)}/{Numbers.Write(neededAmount)}";
        if (options.ShowProgressBar) ShowProgress(currentAmount, neededAmount);
    }

    /// <summary>Called when the badge has arrived at its place.</summary>
    public void OnFullyVisible()
    {
        // Does nothing for a bar that isn't animated, as Show has already put that one at its
        // current amount.
        if (_options.ShowAnimatedProgressBar is { Animated: true } bar) _progressBar.AnimateToValue(bar.CurrentAmount);
    }

    private void ShowProgress(int amount, int needed)
    {
        _progressBar.SceneObject.SetActive(true);
        // The maximum is at least 1, so a need of 0 still gives the bar a range. Its own text is
        // hidden because _amount writes the numbers in the same place.
        _progressBar.Init(Math.Max(1, needed), hideText: true);
        _progressBar.ImmediatelySetValue(amount);
    }

    protected override void Build()
    {
        // The size must be set before this runs, as the parts are not measured again in Show. A
        // badge of 130 by 140 gets a bar of 116 by 28.
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        _frame = Shape.New<Image>("Frame", "tile", this).Stretch();
        _unit = Shape.New<Image>("Unit", "icon", this).Stretch(5, height * 0.2f, 5, 5);
        _kind = Sign("leaf", "green", this, Align.UpperLeft, -6, 6, height * 0.32f);
        _progressBar = RectProgressBar.Create(this, Align.LowerCenter, 0, 5, width - 14, height * 0.2f);
        _amount = Parts.Rim(Text("", "number.center", this, Align.LowerCenter, 0, 4, width - 10, height * 0.24f, Align.MiddleCenter));
    }
}

/// <summary>A resource for all heroes of an alliance, which improves their abilities or their rarity.</summary>
public sealed partial class GrandAllianceWidget : PoolableWidget
{
    public enum BorderType { AbilityToken = 0, HeroAscensionOrb = 1 }

    /// <summary>
    /// IsAmountVariable wins over SecondAmount when both are set.
    /// </summary>
    public readonly record struct Options(bool HideAmount = false, bool IsAmountVariable = false, int? SecondAmount = null, bool ShowGrey = false, Color? AmountColor = null);

    private Image _frame = null!, _thing = null!, _alliance = null!;
    private TextLabel _amount = null!;

    public void Show(string grandAllianceId, Rarity rarity, int amount, BorderType borderType, Options options)
    {
        // The style name comes from the enum's name, so Rarity.Epic gives "tile.epic". A renamed
        // or new rarity needs a style to match.
        _frame.Style($"tile.{rarity}".ToLowerInvariant());
        _thing.Sprite = borderType == BorderType.AbilityToken ? KalnVisuals.AbilityTokenGrandAllianceSprite(grandAllianceId) : KalnVisuals.HeroAscensionOrbGrandAllianceSprite(grandAllianceId);
        _thing.Color = options.ShowGrey ? new(0.4f, 0.42f, 0.5f) : Color.White;
        _alliance.Sprite = Art.IconArt.Get("faction", grandAllianceId);
        _amount.SceneObject.SetActive(!options.HideAmount);
        // An amount of 3 becomes "+3" when variable, "3/5" with a second amount of 5, and
        // otherwise "3". Only null leaves out the second amount; 0 is written.
        _amount.Text = options.IsAmountVariable ? $"+{Numbers.Write(amount)}" : options.SecondAmount is { } all ? $"{Numbers.Write(amount)}/{Numbers.Write(all)}" : Numbers.Write(amount);
        _amount.Color = options.AmountColor ?? Engine.Views.Theme.Color("text");
    }

    protected override void Build()
    {
        // As in LaurelWidget, the parts take their measures from the size at this moment.
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        _frame = Shape.New<Image>("Frame", "tile", this).Stretch();
        _thing = Shape.New<Image>("Thing", "icon", this).Stretch(12, height * 0.22f, 12, 8);
        _alliance = Sign("flag", "white", this, Align.UpperLeft, -6, 6, height * 0.34f);
        _amount = Parts.Rim(Text("", "number.center", this, Align.LowerCenter, 0, 4, width - 10, height * 0.24f, Align.MiddleCenter));
    }
}
