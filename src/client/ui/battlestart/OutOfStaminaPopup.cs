/*
 * Offers an energy refill for a price or, under some conditions, for a video, and links to heroes
 * and quests as other things to do. Init must run before Show, because the shop and the energy are
 * read through the player. Show draws the offers and the time, and OnFixedStep then keeps the time
 * current while redrawing the offers only when refills have come back. Both ways to buy end in
 * PurchaseStamina, which closes the popup.
 */
using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<OutOfStaminaPopup> outOfStaminaPopup => field ??= Create<OutOfStaminaPopup>(it => it.Init(Player));
}

public sealed partial class ViewCommandExecutor
{
    public void ShowStaminaProductPopup() => menus.outOfStaminaPopup.Get()!.Show();
}

/// <summary>Sells energy for more battles and shows what the player can do without energy.</summary>
public sealed class OutOfStaminaPopup : PanelPopup
{
    private const float Picture = 200;

    private UserProgression _player = null!;
    private TextLabel _amount = null!, _wait = null!, _description = null!, _refillsBack = null!;
    private RectProgressBar _bar = null!;
    private CostButton _purchase = null!;
    private Button _video = null!;
    private SceneObject _heroes = null!, _quests = null!;
    /// <summary>
    /// _steps counts fixed steps for the slower update. _refills is the number of refills left when
    /// the offers were last drawn, which OnFixedStep compares with the current one.
    /// </summary>
    private int _steps, _refills;

    protected override string Title => "UI/OutOfStaminaPopup_Title";
    protected override float Width => 880;

    private IStaminaShopProgression Shop => _player.StaminaShopProgression;

    public void Init(UserProgression player) => _player = player;

    public void Show()
    {
        ShowOffers();
        // During a battle the player can't go to the heroes.
        _heroes.SetActive(!RunningBattle.IsActive);
        _quests.SetActive(_player.FeatureUnlocker.HasUnlockedQuests());
        ShowTime();
        AnimateShow();
    }

    private void ShowOffers()
    {
        // Remembering the number here makes a rise in refills cause one redraw, not one at every
        // later check.
        _refills = Shop.GetRemainingRefills();
        var product = Shop.GetCurrentProduct();
        // The first refill of a day may be free for watching a video.
        var isFree = product != null && _player.adsProgression.IsAdAvailable() && Shop.GetRemainingRefills() == Shop.GetMaxRefills() && Shop.CanPurchaseCurrentProductWithAds();
        // The video needs a product, an available ad, a product that ads can buy, and no refill
        // used yet: with 2 of 3 left, the button stays hidden.
        _video.SceneObject.SetActive(isFree);
        _description.Say(KalnLocalization.OutOfStaminaPopupLoca.Description, Shop.GetRemainingRefills(), isFree);
        _purchase.SceneObject.SetActive(product != null);
        // Without a product the purchase button is hidden and its old words and price remain
        // unread, so nothing below may run with null.
        if (product != null)
        {
            _purchase.Words.Say("UI/OutOfStaminaPopup_Refill", ("AMOUNT", product.reward?.Amount ?? 0));
            _purchase.Show(Cost.Of(product.costType, (int)product.costAmount, () => Shop.CanAffordCurrentProduct(out _)));
            // Half opacity marks a product that can't be bought now. The button stays visible, and
            // a tap on it is answered by a message in OnPurchaseButtonClicked.
            _purchase.GetOrAddComponent<CanvasGroup>().Alpha = Shop.CanPurchaseCurrentProduct() ? 1 : 0.5f;
        }
    }

    protected override void Build()
    {
        var head = Row(Body, 28);
        Light("green/45", head, Align.MiddleLeft, -70, 0, 340, 340);
        // The tooltip's function reads the amounts when it is called, so it does not repeat those
        // from the time of building.
        Thing("energy", "uncommon", head, Align.MiddleCenter, 0, 0, Picture).Flow().Explain(
            (title, text) => KalnLocalization.Tooltips.ResourceBar_Stamina(title, text, _player.staminaProgression.GetCurrentAmount(), _player.staminaProgression.GetMaxAmount()));
        var state = Stack(head, 12).Grow();
        _amount = Text("", "title", state);
        _bar = Progress(state, "bar.fill.green");
        _wait = Text("", "body", state).In("muted+30");
        _description = Text("", "body.center", Body);
        _refillsBack = Text("", "caption.center", Body);
        _video = Act("UI/OutOfStaminaPopup_Video", "button.green", Body, OnPurchaseWithAdsButtonClicked, "play").Main();
        _purchase = CostButton.Create("UI/OutOfStaminaPopup_Refill", "button.primary", Body, OnceRead(OnPurchaseButtonClicked));
        var heroes = Stack(Body, 12);
        // Holds the caption and both buttons, so hiding it during a battle hides the quests too.
        // _quests is just the one button inside.
        _heroes = heroes.SceneObject;
        Text("UI/OutOfStaminaPopup_Meanwhile", "caption.center", heroes);
        var ways = Row(heroes);
        Act("UI/OutOfStaminaPopup_Heroes", "button", ways, () => LeavePage(() => ViewCommandExecutor.ToHeroCollectionTab(true)), "people").Grow();
        _quests = Act("UI/Home_Quests", "button", ways, () => LeavePage(() => ViewCommandExecutor.ToQuests(true)), "quest").Grow().SceneObject;
    }

    protected override void OnFixedStep()
    {
        // Lets through steps 30, 60, 90 and so on. Show has already drawn the first state, so
        // nothing is missing until then.
        if (++_steps % 30 != 0) return;
        ShowTime();
        // On a new day all refills are back, beginning with the cheapest.
        if (Shop.GetRemainingRefills() > _refills) ShowOffers();
    }

    private void ShowTime()
    {
        var stamina = _player.staminaProgression;
        var (now, all) = (stamina.GetCurrentAmount(), stamina.GetMaxAmount());
        _amount.Text = $"{now}/{all}";
        _bar.Init(all, updateText: false);
        // Energy may exceed the maximum, for example after a refill. At 130 of 100 the text says
        // 130/100, while the bar stops at 100.
        _bar.ImmediatelySetValue(Math.Min(now, all));
        if (stamina.IsRegenerating())
            _wait.Say("UI/OutOfStaminaPopup_Wait", ("NEXT", TimeStringUtil.GetPrimaryTimeLeft(stamina.TimeUntilNextIncrease())), ("FULL", TimeStringUtil.GetPrimaryTimeLeft(stamina.TimeUntilNextFullStamina())));
        else _wait.Say("UI/OutOfStaminaPopup_Full");
        // After buying refills, the player reads when all of them are available again.
        _refillsBack.SceneObject.SetActive(Shop.GetRemainingRefills() < Shop.GetMaxRefills());
        _refillsBack.Say("UI/OutOfStaminaPopup_RefillsBack", ("TIME", TimeStringUtil.GetPrimaryTimeLeft(Shop.GetTimeTilReset())));
    }

    /// <summary>
    /// Checks in order whether the product can be bought at all, then whether the player can pay.
    /// If only the resource is lacking, this popup closes before the one about missing resources
    /// opens.
    /// </summary>
    public void OnPurchaseButtonClicked()
    {
        if (!Shop.CanPurchaseCurrentProduct()) FlyoutManager?.ShowGenericMessage(KalnLocalization.OutOfStaminaPopupLoca.OutOfTokensFlyout, _purchase.SceneObject);
        else if (Shop.CanAffordCurrentProduct(out var missing)) PurchaseStamina(isAdRefresh: false, _purchase.Transform);
        else Leave(() => ViewCommandExecutor.ShowNotEnoughResourcesPopup(missing ?? default));
    }

    /// <summary>
    /// The purchase sits in the first callback. The second does nothing, so the offer stays as it
    /// was.
    /// </summary>
    public void OnPurchaseWithAdsButtonClicked() => ViewCommandExecutor.ShowAdForPurchase(_video.Transform, () => PurchaseStamina(isAdRefresh: true, _video.Transform), () => { });

    private void PurchaseStamina(bool isAdRefresh, Transform from)
    {
        // The reward animation starts from the button that was used, and a missing reward counts
        // as 0.
        Shop.PurchaseCurrentProduct(
            new("stamina", ViewLoggerReporter.Instance), isAdRefresh, reward => ViewCommandExecutor.ExecuteManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.Stamina, reward?.Amount ?? 0, from));
        // Closing saves redrawing the offers here, as the next Show reads them anew. The refresh
        // lets the other menus pick up the new energy.
        AnimateHide();
        Menus.Refresh();
    }

    /// <summary>Closes all popups first: they belong to the page that the player leaves.</summary>
    private void LeavePage(Action then)
    {
        Menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        then();
    }

    /// <summary>
    /// Closes this popup alone, unlike LeavePage, because the player stays on the same page.
    /// </summary>
    private void Leave(Action then)
    {
        AnimateHide();
        then();
    }
}
