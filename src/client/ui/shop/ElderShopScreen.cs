/*
 * Buys a player's excess hero shards for a currency and sells products for it. A tap on a hero in
 * the sell tab goes to ViewCommandExecutor, which opens the sell popup with that hero's excess and
 * a pricing function. The popup hands the chosen amount back to the executor, which sells,
 * animates the gain and refreshes the menus. ElderShopProgression supplies the amounts, while
 * FeatureUnlocker keeps the locks and the seen marks that decide whether the entry button, the
 * screen and the unlock popup appear. Init must run before the screen's Show, which reads the
 * player at once.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<ElderShopScreen> elderShop => field ??= navigation.CreateMenu<ElderShopScreen>(it => it.Init(Player));
    public IMenu<ElderShopSellShardsPopup> elderShopSellShardsPopup => field ??= Create<ElderShopSellShardsPopup>();
    public IMenu<ElderShopUnlockedPopup> elderShopUnlockedPopup => field ??= Create<ElderShopUnlockedPopup>();
}

/// <summary>A shop that buys shards which no hero needs any more, and sells products for the currency that they bring.</summary>
[Route(ScreenType.ElderShop)]
public sealed class ElderShopScreen : PageScreen, IOpensAt<ElderShopPlace>, IMerchantRefreshStateListener
{
    public const int BUY_TAB_INDEX = 0, SELL_TAB_INDEX = 1;
    private const string Placement = ShopPlaces.ElderShop;
    /// <summary>
    /// Applies to the count of heroes in the sell tab: 4 still get the text for few heroes, 5 get
    /// the normal one.
    /// </summary>
    private const int ShowFewUnitsAvailabeContainerIfLessUnitsThen = 5;

    private UserProgression _player = null!;
    private UI_Tabs _tabs = null!;
    private TextLabel _note = null!;
    private ScrollRect _goods = null!, _units = null!;
    private StandaloneShopContainer _shelves = null!;
    private LongList<WrappedHeroWidget, HeroWidgetData> _heroes = null!;
    /// <summary>
    /// Set by OpenAt and used up by the next Show. Null leaves the tab that was active before.
    /// </summary>
    private int? _openingTab;

    /// <summary>The product to scroll to when the products are loaded; null for none.</summary>
    private ElderShopPlace? _wanted;
    /// <summary>
    /// Gathers merchant changes until the next OnFrame, so that several of them in one frame cost a
    /// single refresh.
    /// </summary>
    private bool _needsRefresh;

    protected override string Title => "UI/ElderShopScreen_Title";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => PageLayout.IsWide
        ? [ResourceBarContentType.Gold, ResourceBarContentType.ElderShopCurrency, ResourceBarContentType.Stamina, ResourceBarContentType.Gems]
        : [ResourceBarContentType.Gold, ResourceBarContentType.ElderShopCurrency, ResourceBarContentType.Gems];

    public void Init(UserProgression player) => _player = player;

    /// <summary>Called before the page is shown.</summary>
    public void OpenAt(ElderShopPlace place) => (_openingTab, _wanted) = (place.Tab, place);

    /// <summary>
    /// A locked shop sends the player to the hero collection and returns before anything is marked,
    /// fetched or listened to.
    /// </summary>
    public override void Show()
    {
        if (!_player.FeatureUnlocker.HasUnlockedElderShop())
        {
            ViewCommandExecutor.ToHeroCollectionTab(true);
            return;
        }
        // From this mark on, ShowElderShopUnlockedPopupIfNecessary returns false, as the player
        // has found the shop.
        _player.FeatureUnlocker.TryMark(Seen.ElderShopScreenAtLeastOnce);
        _player.productsProgression.FetchMerchantProductsIfNeeded();
        // Paired with the removal in HideInternal and, for a screen destroyed without being
        // hidden, in OnDestroyed.
        _player.productsProgression.AddMerchantStateChangesListener(this);
        if (_openingTab is { } tab) _tabs.SetActiveTab(tab);
        _openingTab = null;
        base.Show();
        // Has to follow base.Show, because it gives up while the page is hidden and keeps the
        // target for later.
        ScrollToWanted();
        // A player who has found the shop does not need the tutorial about the way to it.
        if (_player.ElderShopProgression.GetTutorialIdForAfterSeeingUnlockPopup() is { Length: > 0 } way && !_player.FeatureUnlocker.HasSeenTutorial(way)) _player.FeatureUnlocker.MarkTutorialAsSeen(way);
        if (_player.ElderShopProgression.GetTutorialIdForWhenEnteringGameMode() is { Length: > 0 } tutorial) Menus.TutorialStarter?.TryStartTutorial(tutorial);
    }

    public void SelectTab(int tabIndex) => _tabs.SetActiveTab(tabIndex);
    /// <summary>
    /// Only sets the flag; the merchant's id is not compared, so a change at another merchant
    /// refreshes the page as well.
    /// </summary>
    public void OnMerchantProductStateChanged(string merchantId, ShopCategoryState state) => _needsRefresh = true;

    protected override void Build()
    {
        // A change of tab fills the page first and scrolls afterwards, since the target has to be
        // among the loaded products.
        _tabs = UI_Tabs.Create(Body, _ =>
        {
            Refresh();
            ScrollToWanted();
        }, "UI/ElderShopScreen_BuyTabName", "UI/ElderShopScreen_SellTabName");
        _note = Text("", "body.center", Body);
        // Products and heroes each have one column in the full width of the page.
        var (goods, units) = (Scroll(Body, 4000), Scroll(Body, 4000));
        (_goods, _units) = (goods.GetInParents<ScrollRect>(true)!, units.GetInParents<ScrollRect>(true)!);
        _shelves = new(this, goods, Menus);
        _heroes = new(this, Menus, units, KalnHeroCollectionScreen.CardWidth, KalnHeroCollectionScreen.CardHeight, 16);
    }

    protected override void Fill()
    {
        // Counted before the tabs are told apart, so that the number on the sell tab is also
        // current while the player is buying.
        _tabs.Count(SELL_TAB_INDEX, _player.ElderShopProgression.GetAmountOfEligibleUnitsWithExcessShards());
        var isSelling = _tabs.CurrentTab == SELL_TAB_INDEX;
        _goods.SceneObject.SetActive(!isSelling);
        _units.SceneObject.SetActive(isSelling);
        if (isSelling) ShowUnits();
        else ShowGoods();
    }

    protected override void OnFrame()
    {
        if (!_needsRefresh) return;
        // Cleared before the refresh, so that a change reported during it is kept for the next
        // frame.
        _needsRefresh = false;
        Menus.Refresh();
    }

    protected override void HideInternal()
    {
        _player.productsProgression.RemoveMerchantStateChangesListener(this);
        base.HideInternal();
    }

    protected override void OnDestroyed()
    {
        // The player is still null if the screen is destroyed before Init has run.
        _player?.productsProgression.RemoveMerchantStateChangesListener(this);
        base.OnDestroyed();
    }

    /// <summary>
    /// Scrolls once to the place given to OpenAt. The target waits until the page is visible and
    /// the buy tab is active: if the page opens on the sell tab with a product wanted, the scroll
    /// happens when the player changes to the buy tab.
    /// </summary>
    private void ScrollToWanted()
    {
        if (_wanted is not { } place || _tabs.CurrentTab != BUY_TAB_INDEX || IsHidden()) return;
        _wanted = null;
        // The shelves were just filled, so their positions must be computed before one can be
        // scrolled to.
        Canvas.LayoutAll();
        // The product comes first. If its id is empty or is not found, the shelf of the display
        // location is used, and without that the list stays where it is.
        if ((string.IsNullOrEmpty(place.ProductId) ? null : _shelves.FindProduct(place.ProductId)) is { } product) _goods.ScrollVerticallyIntoViewAnimated(product);
        else if (place.DisplayLocation is { } location && _shelves.Find(location) is { } shelf) _goods.ScrollVerticallyIntoViewAnimated(shelf);
    }

    private void ShowGoods()
    {
        _note.Say("UI/ElderShopScreen_Description");
        _shelves.Show(Placement);
    }

    private void ShowUnits()
    {
        var units = _player.ElderShopProgression.GetEligibleUnitsAndExcessShards();
        // The cases are tried in order: no heroes at all, heroes without any excess, fewer than
        // five heroes, and the rest. Three heroes of whom one has excess shards give the text for
        // few heroes.
        _note.Say(
            units.Count == 0 ? "UI/ElderShopScreen_NoHeroes" : !units.Exists(it => it.ExcessShards.Amount > 0) ? "UI/ElderShopScreen_NothingToSell"
            : units.Count < ShowFewUnitsAvailabeContainerIfLessUnitsThen ? "UI/ElderShopScreen_FewHeroes" : "UI/ElderShopScreen_Sell");
        // Heroes with the most to sell come first. Those with an excess of 0 stay in the list
        // without a green dot, and a tap on them opens the popup in its empty state.
        _heroes.Show(units.OrderByDescending(it => it.ExcessShards.Amount).Select(it => new HeroWidgetData
        {
            unitModel = it.Unit, showShardsAmount = true, onHeroTapped = (_, unit) => ViewCommandExecutor.ShowElderShopSellShardsPopup(unit.Id),
            customGreenDot = new(() => ImprovementState.Green(it.ExcessShards.Amount > 0), () => false),
        }));
    }
}

/// <summary>The button on the collection that leads to this shop. While it is locked it tells what unlocks it.</summary>
public sealed class EnterElderShopButton : Behaviour
{
    private UserProgression _player = null!;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private ITooltipManager? _tooltipManager;

    public static EnterElderShopButton Create(EngineObject parent, UserProgression player, IViewCommandExecutor viewCommandExecutor, ITooltipManager? tooltipManager)
    {
        // Declared before the button, because the tap handler captures the variable and the
        // component is added only afterwards.
        EnterElderShopButton it = null!;
        var button = Act("", "button.icon", parent, () => it.HandleOnButtonTapped(), "store");
        button.NameAtRest("UI/ElderShopScreen_Title").TellWhyNot(() => player.FeatureUnlocker.HasUnlockedElderShop() ? null : TermOf(KalnLocalization.Flyouts.ElderShopLocked));
        it = button.TaughtAs(TutorialType.ElderShopButton).SceneObject.Add<EnterElderShopButton>();
        (it._player, it._viewCommandExecutor, it._tooltipManager) = (player, viewCommandExecutor, tooltipManager);
        ImprovementWidget.SetUp(button, player.ImprovementCalculator.GetForElderShop);
        return it;
    }

    /// <summary>
    /// Has two levels: a shop that is not in use hides the button, while a locked one only dims it
    /// to half, as a tap must still be able to explain the lock.
    /// </summary>
    public void ShowOrHide()
    {
        SceneObject.SetActive(_player.FeatureUnlocker.UseElderShop());
        GetOrAddComponent<CanvasGroup>().Alpha = _player.FeatureUnlocker.HasUnlockedElderShop() ? 1 : 0.5f;
    }

    public void HandleOnButtonTapped()
    {
        if (_player.FeatureUnlocker.HasUnlockedElderShop()) _viewCommandExecutor.GoToElderShop(true);
        else _tooltipManager?.ShowDescription(SceneObject, ArrowPosition.Down, KalnLocalization.Flyouts.ElderShopLocked);
    }
}

/// <summary>Asks how many shards of a hero the player wants to sell.</summary>
[UnloadedWhileLoading]
public sealed class ElderShopSellShardsPopup : PanelPopup
{
    private TextLabel _headline = null!, _amount = null!, _most = null!, _nothing = null!;
    private SceneObject _choice = null!;
    private WidgetList<RewardWidget> _shards = null!;
    private Slider _slider = null!;
    private CostButton _sell = null!;
    private string _unitId = "";
    private Func<int, ResourceAmount> _getRewardCost = null!;
    /// <summary>
    /// Also guards the sale: 0 means that there is nothing to sell or that the sale was already
    /// made.
    /// </summary>
    private int _maxAmountOfShardsToSell;

    /// <summary>
    /// The slider holds a float, so it is rounded to a whole count, with halves going to the even
    /// number: 2.5 gives 2 and 3.5 gives 4.
    /// </summary>
    private int Chosen => (int)MathF.Round(_slider.Value, MidpointRounding.ToEven);

    /// <summary>
    /// Stores its arguments before touching the slider, whose change handler reads them. With a
    /// maximum of 0 the popup still opens, but shows a message in place of the slider.
    /// </summary>
    public void Show(string unitId, int maxAmountOfShardsToSell, Func<int, ResourceAmount> getRewardCost)
    {
        (_unitId, _maxAmountOfShardsToSell, _getRewardCost) = (unitId, maxAmountOfShardsToSell, getRewardCost);
        ReturnAllTrackedInstancesToPool();
        var hasShards = maxAmountOfShardsToSell > 0;
        // Asks for at least one shard so that the hero's reward can be drawn; with none to sell
        // the amount is hidden, so the 1 is not seen.
        _shards.Add().Show(Reward.ForResource(ResourceCategory.Shards, unitId, Math.Max(1, maxAmountOfShardsToSell)), new()
        {
            HideGreenDot = true,
            AmountVisibility = hasShards ? RewardWidget.Options.AmountVisibilityOptions.AlwaysShowAmount : RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount,
        });
        _headline.Say(KalnLocalization.Ui.ElderShop_SellShardsPopup_Headline, unitId);
        _choice.SetActive(hasShards);
        _nothing.SceneObject.SetActive(!hasShards);
        (_slider.Min, _slider.Max, _slider.Whole) = (1, Math.Max(1, maxAmountOfShardsToSell), true);
        _slider.Value = maxAmountOfShardsToSell;
        _most.Text = Numbers.Write(maxAmountOfShardsToSell);
        _sell.GetOrAddComponent<CanvasGroup>().Alpha = hasShards ? 1 : 0.5f;
        // Called directly, so that the amount and the price are updated even if the slider already
        // had this value.
        HandleOnSliderValueChanged();
        AnimateShow();
    }

    public void HandleOnSliderValueChanged()
    {
        // The slider starts at 1, so without this check an empty popup would offer the price of
        // one shard.
        var amount = _maxAmountOfShardsToSell > 0 ? Chosen : 0;
        _amount.Say(KalnLocalization.Ui.ElderShop_SellShardsPopup_AmountGained, amount);
        var gained = _getRewardCost(amount);
        // The button shows what the player gains, not what is paid, so whether the player can
        // afford it is left out.
        _sell.Show(Cost.Of(gained, Menus.Player.resourceProgression) with { CanPay = null });
    }

    public void HandleOnSellTapped()
    {
        // Ignores a tap that arrives right after opening, as a sale cannot be taken back here.
        if (HasJustOpened) return;
        if (_maxAmountOfShardsToSell <= 0)
        {
            FlyoutManager?.ShowGenericMessage(KalnLocalization.Ui.ElderShop_SellShardsPopup_NoShards, _sell.SceneObject);
            return;
        }
        var amount = Chosen;
        // The number is cleared, so that a second tap sells nothing.
        _maxAmountOfShardsToSell = 0;
        ViewCommandExecutor.SellShardsForElderShopCurrency(_unitId, amount);
        AnimateHide();
    }

    /// <summary>The place from which the gained currency flies.</summary>
    public Transform RewardAnimationOrigin() => _sell.Transform;

    protected override void Build()
    {
        _headline = Text("", "title.center", Body);
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        _shards = new(this, place, 200, 210);
        var choice = Stack(Body, 12);
        _choice = choice.SceneObject;
        _amount = Text("", "heading.center", choice);
        _slider = Shape.New<Slider>("Amount", "bar", choice);
        _slider.Changed.Add(_ => HandleOnSliderValueChanged());
        var ends = Row(choice);
        Text(Numbers.Write(1), "caption", ends).Grow();
        _most = Text("", "caption", ends);
        _nothing = Text(KalnLocalization.Ui.ElderShop_SellShardsPopup_NoShards, "body.center", Body);
        // The reason for refusing is read from the visibility of the message that Show sets, so
        // the two agree.
        _sell = CostButton.Create("UI/ElderShopSellPopup_SellFor", "button.green", Body, HandleOnSellTapped)
            .TellWhyNot(() => _nothing.SceneObject.ActiveSelf ? TermOf(KalnLocalization.Ui.ElderShop_SellShardsPopup_NoShards) : null);
        _sell.IsExact = true;
        _sell.SceneObject.Add<GreenAsGold>();
        _sell.SceneObject.Add<Irrevocable>();
    }
}

/// <summary>Tells once that the shop was unlocked.</summary>
public sealed class ElderShopUnlockedPopup : PanelPopup
{
    private Action<bool>? _popupClosed;
    /// <summary>
    /// Stays false unless the shop button is tapped, so closing the popup in another way reports
    /// false.
    /// </summary>
    private bool _wantsToGo;

    protected override string Title => "UI/ElderShopScreen_Title";

    /// <param name="popupClosed">Called with whether the player wants to go to the shop now.</param>
    public void Show(Action<bool>? popupClosed)
    {
        (_popupClosed, _wantsToGo) = (popupClosed, false);
        AnimateShow();
    }

    protected override void Build()
    {
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        Thing("shards", "legendary", place, Align.MiddleCenter, 0, 0, 240).Flow();
        Text("UI/ElderShopUnlockedPopup_Description", "body.center", Body);
        Act(KalnLocalization.Ui.NotEnoughResources_Button_GoToShop, "button.primary", Body, () =>
        {
            _wantsToGo = true;
            HandleOnCloseTapped();
        }).Main().Breathe();
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        // The callback is taken out before it is called, so that it runs once and may itself show
        // the popup again with a new one.
        var popupClosed = _popupClosed;
        _popupClosed = null;
        popupClosed?.Invoke(_wantsToGo);
    }
}

public sealed partial class ViewCommandExecutor
{
    public void ShowElderShopSellShardsPopup(string unitId)
    {
        var shop = menus.Player.ElderShopProgression;
        // The pricing method is passed on, not a price, because the popup needs a new result for
        // each slider position.
        menus.elderShopSellShardsPopup.Get()!.Show(unitId, shop.GetExcessShards(unitId).Amount, shop.ElderCurrencyGainedForSellingShards);
    }

    public void SellShardsForElderShopCurrency(string unitId, int amountToSell)
    {
        var (_, gained) = menus.Player.ElderShopProgression.SellShards(unitId, amountToSell);
        // The currency flies from the popup's sell button, and only if the sale brought something.
        if (gained.Amount > 0) ExecuteManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.ElderShopCurrency, gained.Amount, menus.elderShopSellShardsPopup.Get()!.RewardAnimationOrigin());
        menus.Refresh();
    }

    /// <summary>The popup is shown once, and not at all if the player has been in the shop already.</summary>
    public bool ShowElderShopUnlockedPopupIfNecessary()
    {
        var unlocks = menus.Player.FeatureUnlocker;
        var tutorial = menus.Player.ElderShopProgression.GetTutorialIdForAfterSeeingUnlockPopup() is { Length: > 0 } id ? id : null;
        // Without a tutorial the popup's own type name serves as the key under which it is
        // remembered.
        var told = tutorial ?? nameof(ElderShopUnlockedPopup);
        if (!unlocks.UseElderShop() || !unlocks.HasUnlockedElderShop() || unlocks.Has(Seen.ElderShopScreenAtLeastOnce) || unlocks.HasSeenTutorial(told)) return false;
        // Without a tutorial the popup itself is marked as seen. A tutorial is marked when it begins.
        if (tutorial == null) unlocks.MarkTutorialAsSeen(told);
        menus.elderShopUnlockedPopup.Get()!.Show(wantsToGo =>
        {
            // A tutorial that starts takes over, and the wish to go is not followed here. If there
            // is none, or it does not start, the player's choice decides.
            if ((tutorial == null || menus.TutorialStarter?.TryStartTutorial(tutorial) != true) && wantsToGo) GoToElderShop(true, ElderShopScreen.BUY_TAB_INDEX, null, null);
        });
        // Tells the caller that the popup was opened; the player's answer comes later, through the
        // callback.
        return true;
    }
}
