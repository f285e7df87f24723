/*
 * Builds a popup that lists the rewards of an offer and lets the player confirm, ask for details
 * or close. OnCreated makes the panel, the grid and two buy buttons at the same place; Init passes
 * the pool to the grid, so it needs OnCreated to have run. Show then stores the two callbacks,
 * fills in title, price and rewards, and leaves just one of the buy buttons active. Taps come back
 * through the handlers, which call the stored callbacks without hiding the popup themselves.
 */
#nullable disable annotations
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Asks whether to buy an offer with several rewards. Whoever shows it hides it again once the player has agreed.</summary>
public sealed class ConfirmShopPurchaseWithMultipleRewardsPopup : KalnBasePopup
{
    private const int Order = 890;
    private const float PanelWidth = 960, Inner = PanelWidth - 64;

    internal OnlineOfflineButton TextOnlyBuyButton, TextAndImageBuyButton;
    internal Localize Title, TextOnlyButton;
    internal (TextLabel Text, Image Image) TextAndImageButton;
    internal RewardGrid RewardGrid;
    private Action _onConfirmTapped;
    private Action<SceneObject> _onInfoTapped;

    public override void Init(MenuSystems services)
    {
        base.Init(services);
        GuiId = GuiId.ConfirmShopPurchaseWithMultipleRewardsPopup;
        RewardGrid.Init(WidgetPool, GuiId);
        SceneObject.SetActive(false);
    }

    public void Show(string titleLocaTerm, List<PossibleReward> rewards, ProductCost cost, bool isOnlineOnly, Action onConfirmTapped, Action<SceneObject> onInfoTapped)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopChestPurchasePopup] Showing for {0} for {1} {2}", titleLocaTerm, cost.amount, cost.resourceType);
        (_onConfirmTapped, _onInfoTapped) = (onConfirmTapped, onInfoTapped);
        Title.Show(titleLocaTerm);
        // Both buttons get the tap handler, though only one will be active, so that either is
        // ready whichever cost comes.
        foreach (var button in (OnlineOfflineButton[])[TextOnlyBuyButton, TextAndImageBuyButton]) button.Init(HandleOnConfirmTapped, FlyoutManager, WidgetPool);
        // An amount of 0 selects the button with words alone. With an amount of 50 the other
        // button shows "50" beside the picture of the resource.
        var isFree = cost.amount == 0;
        if (isFree) TextOnlyButton.Show("UI/ShopProductWidget_FreeCost");
        else (TextAndImageButton.Text.Text, (TextAndImageButton.Image.Sprite, TextAndImageButton.Image.Color)) = ($"{cost.amount}", RewardWidget.PictureOf(Reward.ForResource(cost.resourceType, cost.amount)));
        // Both are set each time, as the previous offer may have left the other button active.
        TextOnlyBuyButton.SceneObject.SetActive(isFree);
        TextAndImageBuyButton.SceneObject.SetActive(!isFree);
        (isFree ? TextOnlyBuyButton : TextAndImageBuyButton).Show(isOnlineOnly);
        RewardGrid.Show(rewards);
        AnimateShow();
    }

    /// <param name="success">False when the tap counts for nothing; the button has told why.</param>
    public void HandleOnConfirmTapped(bool success)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopPurchaseWithMultipleRewardsPopup] Confirm tapped");
        if (success) _onConfirmTapped?.Invoke();
    }

    public void HandleOnInfoTapped(SceneObject tooltipSource)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopPurchaseWithMultipleRewardsPopup] Info tapped");
        _onInfoTapped?.Invoke(tooltipSource);
    }

    /// <summary>
    /// The rewards are taken away only once the popup has finished hiding, so they stay in view
    /// while it fades.
    /// </summary>
    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        RewardGrid.Hide();
    }

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        var scrim = Shape.New<Image>("Scrim", "scrim", this).Stretch();
        // The scrim catches taps beside the panel, so they don't reach what lies behind. It has no
        // click action, so such a tap doesn't close the popup.
        scrim.RaycastTarget = true;
        var panel = Panel("panel", this, Align.MiddleCenter, 0, 0, PanelWidth, 920);
        Content = panel.RectTransform;
        // Inner is 960 - 64 = 896, so the title is 696 wide. That leaves 132 at each side, enough
        // for the corner buttons, which reach 20 + 84 = 104 inwards.
        Title = LabelExtensions.Term("Title", "title.center", panel, Align.UpperCenter, 0, -28, Inner - 200, 80);
        Title.Label.Color = Theme.Color("gold");
        var close = At(Shape.New<Button>("Close", "button.close", panel), Align.UpperRight, -20, -20, 84, 84);
        Sign("close", "text", close, Align.MiddleCenter, 0, 0, 44);
        close.Clicked.Add(HandleOnCloseTapped);
        var info = At(Shape.New<Button>("Info", "button.icon", panel), Align.UpperLeft, 20, -20, 84, 84);
        Sign("info", "text", info, Align.MiddleCenter, 0, 0, 48);
        // The button passes its own object, so that the receiver knows where the tooltip belongs.
        info.Clicked.Add(() => HandleOnInfoTapped(info.SceneObject));
        RewardGrid = RewardGrid.Create(panel);
        ((RectTransform)RewardGrid.Transform).Stretch(32, 210, 32, 130);

        (TextOnlyBuyButton, var free) = BuyButton();
        TextOnlyButton = LabelExtensions.Term("Words", "heading.center", free, Align.MiddleCenter, 0, 4, 400, 70);
        TextOnlyButton.Label.Color = Theme.Color("goldText");
        (TextAndImageBuyButton, var price) = BuyButton();
        var amount = Text("", "heading", price, Align.MiddleCenter, 104, 4, 200, 70);
        amount.Color = Theme.Color("goldText");
        // Show replaces this sprite and its colour with those of the resource that the offer
        // costs.
        TextAndImageButton = (amount, Sign("gem", "cyan", price, Align.MiddleCenter, -46, 4, 72));

        (OnlineOfflineButton, Button) BuyButton()
        {
            var button = At(Shape.New<Button>("Buy", "button.primary", panel), Align.LowerCenter, 0, 36, 440, 136);
            var it = button.SceneObject.Add<OnlineOfflineButton>();
            it.Button = button;
            return (it, button);
        }
    }
}
