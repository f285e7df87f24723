/*
 * Draws one shop offer as a panel and passes a tap on its price button to the purchase command.
 * Build creates the labels, reward tiles and button once. Show then stores the offer with its
 * context, arranges the unlock and calls LoadOffer, which fills those pieces. From then on OnFrame
 * keeps the remaining time current.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An offer of a live event. Its time begins to run when the player comes upon it.</summary>
public abstract class BaseShopOfferWidget : PoolableWidget
{
    private ScreenType _screenType;
    private string _displayLocation = "";
    private Action? _onPurchaseClicked;

    /// <summary>
    /// Null until the first Show, despite its type, so OnFrame checks it.
    /// </summary>
    public OfferProduct CurrentOfferProduct { get; private set; } = null!;

    /// <param name="onPurchaseClicked">Comes before the purchase, such as to close a popup.</param>
    public void Show(OfferProduct offerProduct, ScreenType screenType, string displayLocation, Action? onPurchaseClicked = null)
    {
        (CurrentOfferProduct, _screenType, _displayLocation, _onPurchaseClicked) = (offerProduct, screenType, displayLocation, onPurchaseClicked);
        // Not while it waits below the end of the window.
        SeenWatcher.Watch(this, offerProduct.onlyUnlockWhenSeen ? Unlock : null);
        if (!offerProduct.onlyUnlockWhenSeen) Unlock();
        LoadOffer();

        // Uses the arguments of Show, not the fields, so a late call from the watcher still
        // unlocks the offer it was made for, even if the widget has since been given another.
        void Unlock() => ViewCommandExecutor.UnlockOffer(offerProduct.offerProductId, screenType, new(displayLocation, null));
    }

    public void OnPurchaseOffer()
    {
        _onPurchaseClicked?.Invoke();
        ViewCommandExecutor.BuyShopProductIfPossible(CurrentOfferProduct, new(_displayLocation, null), flyoutPosition: Transform);
    }

    protected abstract void LoadOffer();
}

/// <summary>The usual offer: what is in it, how long it is there, how many are left, and its price.</summary>
public sealed class ComponentBasedOfferWidget : BaseShopOfferWidget
{
    private const float TileWidth = 132, TileHeight = 140;
    private const int MostRewards = 4;

    private TextLabel _title = null!, _scarcity = null!;
    private Fact _time = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private CostButton _buy = null!;
    private double _next;

    protected override void LoadOffer()
    {
        var offer = CurrentOfferProduct;
        var term = $"Offers/SpecialOffer_TitleText_{offer.offerConfigId.GetStringValue()}";
        _title.Say(Terms.Has(term) ? term : "Offers/SpecialOffer_TitleText");
        // With 3 left the count is shown; with 1 it is hidden.
        _scarcity.SceneObject.SetActive(offer.purchasesLeft > 1);
        _scarcity.Say("Offers/OfferTemplate_Stockpile_text", ("AMOUNT", offer.purchasesLeft));
        foreach (var reward in (offer.TryGetPossibleRewards(Player.productsProgression, Player.LootProgression) ?? []).Take(MostRewards)) _rewards.Add().Show(reward, default);
        if (offer.cost is { amount: > 0 } cost) _buy.Show(Cost.Of(new(cost.resourceType, cost.amount), Player.resourceProgression));
        else _buy.Show();
        // Words and price exclude each other: a cost of 50 shows the price and hides the words, a
        // cost of 0 does the reverse.
        _buy.Words.SceneObject.SetActive(offer.cost is not { amount: > 0 });
        // Opens the gate in OnFrame, so the call below writes this offer's time at once instead of
        // leaving the previous offer's text until the next update.
        _next = 0;
        OnFrame();
    }

    protected override void Build()
    {
        this.AsStack(12, "line.gold");
        var head = Row(this);
        _title = Text("", "heading", head).Grow();
        _scarcity = Text("", "body", head).In("gold");
        _time = Fact.Create("clock", "gold", head).Explain("UI/ShopScreen_Offer_Tooltip_Title", "UI/ShopScreen_Offer_Tooltip_Description");
        var row = Row(this, 14);
        row.ChildAlignment = Align.MiddleLeft;
        var tiles = Row(row, 12).Grow();
        _rewards = new(this, tiles, TileWidth, TileHeight);
        // The handler reads CurrentOfferProduct when tapped, so one button serves each offer shown
        // later.
        _buy = CostButton.Create("UI/ShopProductWidget_FreeCost", "button.primary", row, OnPurchaseOffer, 260, 108);
    }

    protected override void OnFrame()
    {
        // Limits the update: after one at 100.0, the next comes at 101.0 or later.
        if (CurrentOfferProduct == null || Clock.RealNow < _next) return;
        _next = Clock.RealNow + 1;
        var left = Player.productsProgression.GetTimeLeftForOffer(CurrentOfferProduct.offerProductId);
        _time.SceneObject.SetActive(left > TimeSpan.Zero);
        _time.Say(false, TimeStringUtil.GetPrimaryTimeLeft(left));
    }
}
