/*
 * Fills the featured area of the shop for one product at a time. Create makes the panel and stores
 * the buy callback. Show then builds the content anew from a template, fills in texts, rewards and
 * button, and puts a hero or a modelled thing on the page's stage. OnFrame refreshes the remaining
 * time from a function that Show picks by the type of product. Models arrive later than the call
 * that asks for them, so _shownThing tells whether a finished one is still wanted.
 */
using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The shop's featured product: a hero or thing on the stage, the further rewards and the price. It looks like an offer, even if it is not one.</summary>
public sealed class ShopOfferPanel : Behaviour
{
    /// <summary>
    /// Rewards after the third are left out of the panel without a sign.
    /// </summary>
    private const int MostRewards = 3;

    /// <summary>
    /// Used when the configuration has no view for the product. Show then has to supply both
    /// "title" and "callout", or the placeholders would have no values.
    /// </summary>
    private static readonly ProductViewLayoutConfig _plain = new(new() { HeaderTerm = "{title}", MarketingCallout = "{callout}" }, null, null, null);

    private ComponentBasedOfferWidget _frame = null!;
    private Action<ShopProduct> _onBuy = null!;
    private RectTransform _place = null!;
    private SceneObject? _thing;
    /// <summary>
    /// The key of the wanted thing, such as "book/epic". It is set before the model is ready, and
    /// is empty while a hero is on the stage.
    /// </summary>
    private string _shownThing = "";
    private readonly IntervalScheduler _everySecond = new(1);
    /// <summary>
    /// Null for a product without a time limit.
    /// </summary>
    private Func<TimeSpan>? _timeLeft;

    public ShopProduct? Product { get; private set; }

    public static ShopOfferPanel Create(EngineObject parent, Action<ShopProduct> onBuy)
    {
        var place = At(Shape.New<RectTransform>("Offer", "", parent), Align.UpperLeft, 4, 0, 560, 510);
        var it = place.SceneObject.Add<ShopOfferPanel>();
        (it._place, it._onBuy) = (place, onBuy);
        return it;
    }

    /// <param name="displayLocation">The part of the shop from which the product comes.</param>
    public void Show(ShopProduct? product, string displayLocation, MenuSystems menus, IWidgetOwner owner, PageStage stage)
    {
        Product = product;
        SceneObject.SetActive(product != null);
        if (product == null) return;
        // Showing the offer starts its time, as in the list.
        if (product is OfferProduct found) menus.viewCommandExecutor.UnlockOffer(found.offerProductId, ScreenType.Shop, new(displayLocation, ViewLoggerReporter.Instance));
        OfferSeenTracker.Track(this, product, displayLocation, menus);
        var (player, widgets) = (menus.Player, menus.Widgets);
        // A fixed reward becomes a list of one entry with equal minimum and maximum, so the code
        // below treats fixed and drawn rewards alike. A product with neither gives an empty list.
        List<PossibleReward> rewards = product.TryGetReward() is { } own ? [new() { Reward = own, MinAmount = own.Amount, MaxAmount = own.Amount }]
            : product.TryGetPossibleRewards(player.productsProgression, player.LootProgression) ?? [];
        // A chest is shown as a chest even if a hero can be drawn from it. For other products the
        // first reward with a hero decides.
        var hero = product is ChestShopProduct ? null : rewards.Select(it => it.Reward.HeroOf()).FirstOrDefault(it => it != null);
        var (layout, looks) = LookOf(product, player);
        ShowOnStage(stage, hero, product, looks?.GetParameterValue("picture"));

        var cost = product is OfferProduct offered ? offered.cost : (product as IngameCurrencyShopProduct)?.ToProductCost();
        StringReplaceParameters parameters = new();
        // Only a configured offer without a hero skips this block, which leaves title and callout
        // to its own parameters.
        if (hero != null || looks == null)
        {
            parameters.AddOrReplaceParameter("title", $"[term:{(hero != null ? KalnLocalization.Units.UnitShortNameTerm(hero) : product.localizationKey ?? "UI/Tabs_Shop")}]");
            parameters.AddOrReplaceParameter("callout", hero == null ? "[term:UI/ShopScreen_Offer_Chest]" : product is OfferProduct ? "[term:Offers/SpecialOffer_TitleText]" : "[term:UI/ShopScreen_Offer_Hero]");
        }
        if (product is OfferProduct { purchasesLeft: var left }) parameters.AddOrReplaceParameter("stock", left);
        widgets.GetOfferComposer().SetupCostParameters(parameters, product, cost);
        _place.Clear();
        if (widgets.InstantiateNamedTemplate("offer_stage", _place) is not { } template) return;
        _frame = template.Get<ComponentBasedOfferWidget>()!;
        // The callback holds the product of this call, so the button buys what the panel was built
        // for.
        _frame.Init(() => _onBuy(product), () => { });
        IStringReplaceParameters all = looks == null ? parameters : new CompositeStringReplaceParameters(parameters, looks);
        var locators = widgets.UiComposer.Compose(_place, layout.viewCommandsConfigs, all, owner).GetLocators();
        // For rewards that are drawn by chance there is a button with the chances.
        if (rewards.Exists(it => it.Reward?.IsDropTable() == true) && locators.TryGetLocators("layout_tooltip", out var signs))
            widgets.InstantiateDropTableInspectorWidget(rewards, KalnLocalization.GetCompositeText("{title}", all), DropTablePopupVisualType.Offer, signs[0]);
        if (locators.TryGetLocators("layout_items", out var places))
            foreach (var reward in rewards.Take(MostRewards)) widgets.InstantiateRewardWidget(reward, "", hideAmount: false, places[0], owner);
        // A product without a cost counts as payable.
        var canPay = cost == null || player.resourceProgression.HasResourceAmount(cost.resourceType, cost.amount);
        // The button is gold when the player can pay.
        _frame.Look(canPay ? "button.primary" : "button.info", canPay);
        // The time is computed at each call, so it follows the server clock. If a merchant's goods
        // are replaced at 90,000 ms and the server is at 60,000, the result is 30 seconds; at
        // 95,000 it is held at zero, as it is when no replacement time is known.
        _timeLeft = product switch
        {
            OfferProduct offer => () => player.productsProgression.GetTimeLeftForOffer(offer.offerProductId),
            MerchantShopProduct { merchantId: { } merchant } => () => player.productsProgression.GetReplacementTimeForMerchant(merchant) is { } until
                ? TimeSpan.FromMilliseconds(Math.Max(0, until.ToLong() - player.TimeSource.GetServerTime().ToLong())) : TimeSpan.Zero,
            _ => null,
        };
        _frame.TimeLeftGroup.SetActive(_timeLeft != null);
        // Makes the next check due at once, so the call below writes the time now and not up to a
        // second later.
        _everySecond.Expire();
        OnFrame();
    }

    /// <summary>In a wide window the panel stands at the lower edge, beside the hero.</summary>
    public void Arrange(bool isWide) => this.Place(isWide ? Align.LowerLeft : Align.UpperLeft, 4, isWide ? 12 : 0);

    protected override void OnFrame()
    {
        // _timeLeft is set only after _frame, so a value here also means that there is a frame to
        // write to.
        if (_timeLeft == null || !_everySecond.IsScheduled()) return;
        _frame.TimeLeftText.Text = TimeStringUtil.GetPrimaryTimeLeft(_timeLeft());
    }

    /// <summary>The look of a product. For an offer it is the one that the configuration defines for its place.</summary>
    private static (ProductViewLayoutConfig Layout, IStringReplaceParameters? Looks) LookOf(ShopProduct product, UserProgression player)
    {
        // Only offers are looked up, at the first place where they are visible and can be bought.
        // That place may differ from the displayLocation given to Show. Everything else gets the
        // plain layout and null looks.
        var views = ((ViewsConfig)player.ViewsConfig).ProductViewsConfig;
        var place = product is OfferProduct ? views.GetDisplayLocationsWhereProductIsVisible(product, PurchasableState.IsPurchasable, null).FirstOrDefault() : null;
        return place != null && views.GetProductViewLayoutConfig(product, place, PurchasableState.IsPurchasable, out var layout, out var view) && layout != null
            ? (layout, new CompositeStringReplaceParameters(view!.parameters, layout.parameters)) : (_plain, null);
    }

    /// <param name="picture">The picture that the offer has elsewhere, such as "thing:book/epic".</param>
    private void ShowOnStage(PageStage stage, string? hero, ShopProduct product, string? picture)
    {
        stage.Show(hero != null ? [(hero, false)] : []);
        // With a hero the key is empty. "thing:book/epic" becomes "book/epic", and any other
        // picture, or none, leads to a chest coloured by the product's icon.
        var thing = hero != null ? "" : picture?.StartsWith("thing:", StringComparison.Ordinal) == true ? picture["thing:".Length..] : $"chest/{ChestLook.ColorOf(product.icon)}";
        // The same thing stays on the stage, or goes on loading, when products with equal keys
        // follow each other.
        if (thing == _shownThing) return;
        _shownThing = thing;
        if (_thing != null) Destroy(_thing);
        _thing = null;
        // A key needs exactly two parts. The empty key of a hero splits into one part and ends
        // here, after the old model is gone.
        if (thing.Split('/') is not [var name, var color]) return;
        var made = ThingArt.Prepare(name, Theme.Color(color));
        stage.Bring(made, () =>
        {
            // Another product may be on the stage by now.
            if (thing != _shownThing) return;
            // GetResult would block on an unfinished task, so this relies on Bring calling back
            // only when the task is done.
            _thing = ThingArt.Model(name, made.GetAwaiter().GetResult());
            _thing.Transform.SetParent(stage.Transform, false);
            (_thing.Transform.LocalScale, _thing.Transform.LocalAngles) = (new(1.35f), new(0, ThingArt.TurnOf(name), 0));
        });
    }
}
