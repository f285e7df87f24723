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

/// <summary>All that can be done with items: put them on, make them better, melt them down. One leads to the other and back.</summary>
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

    /// <summary>What has become of the item since the popup was opened; none while nothing has.</summary>
    internal IItemModel? Forged { get; private set; }

    /// <param name="onEquippedItem">Returns what is worn now, or nothing when nothing has changed.</param>
    public void ShowForEquipment(ItemSlot slot, IUnitModel currentUnit, Func<ItemSlot, IItemModel, IItemModel?> onEquippedItem, Action<ItemSlot, IItemModel> onUnequippedItem)
    {
        Begin(ItemEquipmentPopupPanelType.EquipmentPanel, null);
        Show(ItemEquipmentPopupPanelType.EquipmentPanel, () => _equipmentPanel.Show(slot, currentUnit, onEquippedItem, onUnequippedItem));
        AnimateShow();
    }

    /// <param name="onClose">Hears whether the player's items have changed.</param>
    public void ShowForItem(IItemModel item, Action<bool>? onClose)
    {
        Begin(ItemEquipmentPopupPanelType.UpgradePanel, onClose);
        ShowUpgradePanel(item);
        AnimateShow();
    }

    /// <inheritdoc cref="ShowForItem"/>
    /// <param name="dustOfPage">Counts the dust behind the popup; none where the bar does.</param>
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

    /// <summary>Opens the melting pot with what the item's next step still lacks.</summary>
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

    /// <summary>Shows what has changed meanwhile.</summary>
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

    /// <param name="explanation">None where the title says it all.</param>
    internal void SetTopBar(Action<Localize> title, ShowTitleDescriptionCallback? explanation = null)
    {
        _title.Say(title);
        _explanation = explanation;
        _info.SceneObject.SetActive(explanation != null);
    }

    /// <summary>That of the page where the popup closes then, or none for its bar.</summary>
    internal ResourceBarWidget? DustAfterBurning => _startPanelType == ItemEquipmentPopupPanelType.ItemBurningPanel ? _dustOfPage : _dust;

    /// <summary>What the player is about to get, beside what there is.</summary>
    internal void ShowActionAmounts(int dust, int gold)
    {
        _dust.ShowActionAmount(dust);
        _gold.ShowActionAmount(gold);
    }

    /// <summary>Counts what an item takes to become one of this rarity.</summary>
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
        // The way out hangs on the corner.
        Shape.New<RectTransform>("Corner", "", bar).Size(50, 10);
        _equipmentPanel = AItemPanel.Create<ItemEquipmentPanel>(this, Body, Menus);
        _upgradePanel = ItemUpgradePanel.Create(this, Body, Menus);
        _itemBurningPanel = AItemPanel.Create<ItemBurningPanel>(this, Body, Menus);

        ResourceBarWidget Counter(ResourceBarContentType type, ResourceType resource, ShowTitleDescriptionCallback explain, Action? onPlusTapped) =>
            Count(type, () => Menus.Player.resourceProgression.GetResourceAmount(resource), explain, onPlusTapped);

        ResourceBarWidget Count(ResourceBarContentType type, Func<int> getAmount, ShowTitleDescriptionCallback explain, Action? onPlusTapped)
        {
            // It stays with the popup.
            var counter = WidgetPool.GetTrackedInstance(bar, GuiId, WidgetPool.GetTemplate<ResourceBarWidget>(0, 0), bar.Transform);
            counter.OnPlusTapped = onPlusTapped;
            counter.OnTapped = () => TooltipManager.ShowTitleDescription(counter.SceneObject, ArrowPosition.Up, explain);
            counter.Init(type, getAmount);
            return counter;
        }
    }

    private void HandleOnDustTapped()
    {
        // Whoever came for one item wants the dust for that.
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

    /// <summary>Lists are as high as their content once that has been laid out.</summary>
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
        // Between the way back and three counters it would be tiny, and the button that led here has just said the same.
        _title.SceneObject.SetActive(!_backButton.SceneObject.ActiveSelf || !_tokens.SceneObject.ActiveSelf);
        if (!IsHidden()) Fit();
        foreach (var counter in (ReadOnlySpan<ResourceBarWidget>)[_dust, _gold, _tokens]) counter.UpdateDisplayedAmount(IsHidden());
        if (isOther) Body.Turn(isForward: type != _startPanelType);
    }
}
