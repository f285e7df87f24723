using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public enum ItemEquipmentPopupPanelType { None = 0, EquipmentPanel = 1, UpgradePanel = 2, ItemBurningPanel = 3 }

public sealed partial class MenuSystems
{
    public IMenu<ItemEquipmentPopup> itemEquipment => field ??= Create<ItemEquipmentPopup>();
}

/// <summary>The popup for equipping, improving and melting down items. Its panels lead to each other and back.</summary>
public sealed class ItemEquipmentPopup : PanelPopup
{
    private ItemEquipmentPanel _equipmentPanel = null!;
    private ItemUpgradePanel _upgradePanel = null!;
    private ItemBurningPanel _itemBurningPanel = null!;
    private TextLabel _title = null!;
    private Image _info = null!;
    private ShowTitleDescriptionCallback? _explanation;
    private Button _backButton = null!;
    private ResourceBarWidget _gold = null!, _dust = null!, _tokens = null!;
    private ResourceBarWidget? _dustOfPage;
    private ItemRarity _nextRarity;
    private ItemEquipmentPopupPanelType _startPanelType;
    private Action<bool>? _onClose;
    private bool _itemsChanged;

    public ItemEquipmentPopupPanelType ActivePanelType { get; private set; }

    /// <summary>The item as it was last improved since the popup was opened; null when nothing has changed.</summary>
    internal IItemModel? Forged { get; private set; }

    /// <param name="onEquippedItem">Equips the item and returns it as it is worn now; null when nothing has changed.</param>
    public void ShowForEquipment(ItemSlot slot, IUnitModel currentUnit, Func<ItemSlot, IItemModel, IItemModel?> onEquippedItem, Action<ItemSlot, IItemModel> onUnequippedItem)
    {
        Begin(ItemEquipmentPopupPanelType.EquipmentPanel, null);
        Show(ItemEquipmentPopupPanelType.EquipmentPanel, () => _equipmentPanel.Show(slot, currentUnit, onEquippedItem, onUnequippedItem));
        AnimateShow();
    }

    /// <param name="onClose">Called with whether the player's items have changed.</param>
    public void ShowForItem(IItemModel item, Action<bool>? onClose)
    {
        Begin(ItemEquipmentPopupPanelType.UpgradePanel, onClose);
        ShowUpgradePanel(item);
        AnimateShow();
    }

    /// <inheritdoc cref="ShowForItem"/>
    /// <param name="dustOfPage">The page's counter for dust, to which the gained dust flies; null for that of the resource bar.</param>
    public void ShowForBurn(int? dustNeeded, IItemModel? forItem, Action<bool>? onClose, ResourceBarWidget? dustOfPage = null)
    {
        Begin(ItemEquipmentPopupPanelType.ItemBurningPanel, onClose);
        _dustOfPage = dustOfPage;
        ShowBurnPanel(BurnItemUiSource.Inventory, dustNeeded, forItem);
        AnimateShow();
    }

    public void HandleOnBackButtonTapped()
    {
        if (ActivePanelType == ItemEquipmentPopupPanelType.ItemBurningPanel && _startPanelType == ItemEquipmentPopupPanelType.UpgradePanel) ShowUpgradePanelAgain();
        else if (ActivePanelType != _startPanelType) ShowEquipmentPanelAgain();
    }

    internal void HandleOnUpgradeItemTapped(IItemModel item) => ShowUpgradePanel(item);

    internal void HandleOnUpgradeItem(IItemModel item)
    {
        if (ViewCommandExecutor.UpgradeItem(item) is not { } upgraded) return;
        (_itemsChanged, Forged) = (true, upgraded);
        ShowUpgradePanel(upgraded);
        _upgradePanel.PlayUpgradeTimeline();
    }

    internal void HandleOnAscendedItem(IItemModel? chosen)
    {
        (_itemsChanged, Forged) = (true, chosen);
        HandleOnCloseTapped();
    }

    /// <summary>Opens the melting pot with the amount of dust that the item's next level still needs.</summary>
    internal void HandleOnDustingRequested(IItemModel item)
    {
        var cost = !item.IsMaxLevel() ? item.DustUpgradeCost() : item.IsMaxRarity() ? 0 : item.AscensionCosts_Global().FindLast(it => it.GetResourceType() == ResourceType.dust).Amount;
        var missing = cost - Menus.Player.resourceProgression.GetResourceAmount(ResourceType.dust);
        ShowBurnPanel(BurnItemUiSource.Forge, missing > 0 ? missing : null, item);
    }

    internal void HandleOnItemsDusted()
    {
        _itemsChanged = true;
        switch (_startPanelType)
        {
            case ItemEquipmentPopupPanelType.EquipmentPanel: ShowEquipmentPanelAgain(); break;
            case ItemEquipmentPopupPanelType.ItemBurningPanel: AnimateHide(); break;
            default: ShowUpgradePanelAgain(); break;
        }
    }

    /// <summary>Shows changes that were made meanwhile.</summary>
    public void Refresh()
    {
        if (IsHidden()) return;
        switch (ActivePanelType)
        {
            case ItemEquipmentPopupPanelType.EquipmentPanel: ShowEquipmentPanelAgain(); break;
            case ItemEquipmentPopupPanelType.UpgradePanel: ShowUpgradePanelAgain(); break;
            case ItemEquipmentPopupPanelType.ItemBurningPanel: Show(ActivePanelType, _itemBurningPanel.ShowAgain); break;
        }
    }

    /// <param name="explanation">The explanation of the panel; null for none.</param>
    internal void SetTopBar(Action<Localize> title, ShowTitleDescriptionCallback? explanation = null)
    {
        _title.Say(title);
        _explanation = explanation;
        _info.SceneObject.SetActive(explanation != null);
    }

    /// <summary>The counter to which the dust flies: that of the page when the popup closes after melting, null for the resource bar, otherwise the popup's own.</summary>
    internal ResourceBarWidget? DustAfterBurning => _startPanelType == ItemEquipmentPopupPanelType.ItemBurningPanel ? _dustOfPage : _dust;

    /// <summary>Shows beside the counters how much dust and gold the player is about to get.</summary>
    internal void ShowActionAmounts(int dust, int gold)
    {
        _dust.ShowActionAmount(dust);
        _gold.ShowActionAmount(gold);
    }

    /// <summary>Shows the counter of the resource that is needed to raise an item to this rarity.</summary>
    internal void ShowTokens(ItemRarity rarity)
    {
        _nextRarity = rarity;
        _tokens.Show(KalnVisuals.ItemAscensionResourceSprite($"{rarity}"));
    }

    private int CountTokens() => Menus.Player.resourceProgression.GetResourceAmount(ResourceCategory.ItemAscensionResource, $"{_nextRarity}");

    protected override void Build()
    {
        var bar = Row(Body, 12);
        _backButton = Act("", "button.icon", bar, HandleOnBackButtonTapped, "left");
        _title = Text("", "title", bar);
        _info = Sign("info", "muted+20", bar, 48);
        _info.Tell(() => TooltipManager.ShowTitleDescription(_info.SceneObject, ArrowPosition.Up, _explanation));
        Shape.New<RectTransform>("Space", "", bar).Size(0, 10).Grow();
        _dust = Counter(ResourceBarContentType.Dust, ResourceType.dust, KalnLocalization.Tooltips.Dust, HandleOnDustTapped);
        _gold = Counter(ResourceBarContentType.Gold, ResourceType.gold, KalnLocalization.Tooltips.Gold, null);
        _tokens = Count(ResourceBarContentType.ItemAscension, CountTokens, (title, text) => KalnLocalization.Tooltips.ResourceBar_ItemAscensionResource(title, text, $"{_nextRarity}", CountTokens()), null);
        // Keeps the corner free for the button to close.
        Shape.New<RectTransform>("Corner", "", bar).Size(50, 10);
        _equipmentPanel = AItemPanel.Create<ItemEquipmentPanel>(this, Body, Menus);
        _upgradePanel = ItemUpgradePanel.Create(this, Body, Menus);
        _itemBurningPanel = AItemPanel.Create<ItemBurningPanel>(this, Body, Menus);

        ResourceBarWidget Counter(ResourceBarContentType type, ResourceType resource, ShowTitleDescriptionCallback explain, Action? onPlusTapped) =>
            Count(type, () => Menus.Player.resourceProgression.GetResourceAmount(resource), explain, onPlusTapped);

        ResourceBarWidget Count(ResourceBarContentType type, Func<int> getAmount, ShowTitleDescriptionCallback explain, Action? onPlusTapped)
        {
            // The counter is kept as long as the popup, and is not returned with its widgets.
            var counter = WidgetPool.GetTrackedInstance(bar, GuiId, WidgetPool.GetTemplate<ResourceBarWidget>(0, 0), bar.Transform);
            counter.OnPlusTapped = onPlusTapped;
            counter.OnTapped = () => TooltipManager.ShowTitleDescription(counter.SceneObject, ArrowPosition.Up, explain);
            counter.Init(type, getAmount);
            return counter;
        }
    }

    private void HandleOnDustTapped()
    {
        // If the popup was opened for an item, the melting pot shows the dust for that item.
        if (_startPanelType == ItemEquipmentPopupPanelType.UpgradePanel) HandleOnDustingRequested(_upgradePanel.Item);
        else ShowBurnPanel(BurnItemUiSource.Forge, null, null);
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        var onClose = _onClose;
        _onClose = null;
        onClose?.Invoke(_itemsChanged);
    }

    /// <summary>The lists can only be sized now that the content has its final layout.</summary>
    protected override void OnStartedShowing()
    {
        base.OnStartedShowing();
        Fit();
    }

    protected override void Fit()
    {
        UpgradeSources.Fit(Body, ActivePanelType != ItemEquipmentPopupPanelType.UpgradePanel);
        if (ActivePanelType == ItemEquipmentPopupPanelType.EquipmentPanel) _equipmentPanel.Fit();
        if (ActivePanelType == ItemEquipmentPopupPanelType.ItemBurningPanel) _itemBurningPanel.Fit();
    }

    private void Begin(ItemEquipmentPopupPanelType startPanelType, Action<bool>? onClose) =>
        (_startPanelType, ActivePanelType, _onClose, _itemsChanged, Forged) = (startPanelType, ItemEquipmentPopupPanelType.None, onClose, false, null);

    private void ShowEquipmentPanelAgain() => Show(ItemEquipmentPopupPanelType.EquipmentPanel, _equipmentPanel.ShowWithLastUnit);
    private void ShowUpgradePanelAgain() => Show(ItemEquipmentPopupPanelType.UpgradePanel, _upgradePanel.ShowWithLastItem);
    private void ShowUpgradePanel(IItemModel item) => Show(ItemEquipmentPopupPanelType.UpgradePanel, () => _upgradePanel.Show(item));
    private void ShowBurnPanel(BurnItemUiSource source, int? dustNeeded, IItemModel? forItem) =>
        Show(ItemEquipmentPopupPanelType.ItemBurningPanel, () => _itemBurningPanel.Show(source, dustNeeded, forItem));

    private void Show(ItemEquipmentPopupPanelType type, Action show)
    {
        ReturnAllTrackedInstancesToPool();
        var isOther = ActivePanelType != type && ActivePanelType != ItemEquipmentPopupPanelType.None;
        ActivePanelType = type;
        _equipmentPanel.Hide();
        _upgradePanel.Hide();
        _itemBurningPanel.Hide();
        _backButton.SceneObject.SetActive(type != _startPanelType);
        _dust.OnPlusTapped = type == ItemEquipmentPopupPanelType.ItemBurningPanel ? null : HandleOnDustTapped;
        _tokens.Hide();
        UpgradeSources.Fit(Body, type != ItemEquipmentPopupPanelType.UpgradePanel);
        show();
        // The title is hidden when there is no room between the back button and three counters. The button that led here has told the same.
        _title.SceneObject.SetActive(!_backButton.SceneObject.ActiveSelf || !_tokens.SceneObject.ActiveSelf);
        if (!IsHidden()) Fit();
        foreach (var counter in (ReadOnlySpan<ResourceBarWidget>)[_dust, _gold, _tokens]) counter.UpdateDisplayedAmount(IsHidden());
        if (isOther) Body.Turn(isForward: type != _startPanelType);
    }
}
