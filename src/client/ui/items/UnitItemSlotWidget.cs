/*
 * Shows one item slot of a hero with its level, lock and green dot, and picks the sign for a free
 * slot. Create builds the parts, Init then supplies slot, calculator and callback, and RefreshSlot
 * sets what depends on the hero. ShowItem and HideItem switch between worn item and empty sign
 * without touching the lock. Init has to come before RefreshSlot, because the dot's update asks
 * the calculator.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>One of the places for items that a hero has, with what is worn there.</summary>
public sealed class UnitItemSlotWidget : Behaviour
{
    private ThingTile _itemWidget = null!;
    private Image _slotBackgroundImage = null!, _lock = null!;
    private TextLabel _level = null!;
    private ImprovementWidget _improvementWidget = null!;
    private IImprovementCalculator _improvementCalculator = null!;
    private Action<ItemSlot>? _onTappedCallback;
    private IItemModel? _item;
    /// <summary>
    /// Names the slot in the tooltip while nothing is worn.
    /// </summary>
    private ItemType _category;

    public ItemSlot ItemSlot { get; private set; }

    public static UnitItemSlotWidget Create(EngineObject parent, float size)
    {
        // The signs scale with the size: at 100, the ring measures 60 and the lock 40.
        var it = Shape.New<RectTransform>("ItemSlot", "", parent).Size(size, size).SceneObject.Add<UnitItemSlotWidget>();
        it._itemWidget = ThingTile.On(it, size);
        it._slotBackgroundImage = Sign("ring", "muted/45", it, Align.MiddleCenter, 0, 0, size * 0.6f);
        it._lock = Sign("lock", "text", it, Align.MiddleCenter, 0, 0, size * 0.4f);
        it._level = Parts.Rim(Text("", "number", it, Align.LowerRight, -10, 4, 80, 38, Align.MiddleRight));
        // Has no calculation yet; RefreshSlot supplies it once the hero is known.
        it._improvementWidget = ImprovementWidget.SetUp(it, null, showNumber: false, x: 12, y: 12);
        it.Tap(it.HandleOnTapped).TellAtRest(it.TellItem);
        return it;
    }

    public UnitItemSlotWidget Init(ItemSlot itemSlot, IImprovementCalculator improvementCalculator, Action<ItemSlot> onTappedCallback)
    {
        (ItemSlot, _improvementCalculator, _onTappedCallback) = (itemSlot, improvementCalculator, onTappedCallback);
        SceneObject.Name = $"ItemWidget_{itemSlot}";
        return this;
    }

    public void ShowItem(IItemModel item)
    {
        _item = item;
        _itemWidget.Show(KalnVisuals.ItemSprite(item), (Rarity)(int)item.Rarity());
        // The sign of the free slot would otherwise stay on together with the item.
        _slotBackgroundImage.SceneObject.SetActive(false);
        _level.Text = $"{item.Level()}";
    }

    public void HideItem()
    {
        _item = null;
        // A rarity has to be passed even though nothing is there.
        _itemWidget.Show(null, Rarity.Common, isThere: false);
        _slotBackgroundImage.SceneObject.SetActive(true);
        _level.Text = "";
    }

    /// <param name="itemCategory">What the hero can wear here.</param>
    public void RefreshSlot(string unitId, ItemType itemCategory, bool isLocked = false)
    {
        _category = itemCategory;
        _slotBackgroundImage.Sprite = KalnVisuals.ItemSlotSprite(itemCategory);
        _lock.SceneObject.SetActive(isLocked);
        // The hero's id is fixed by this call, while slot and calculator are read at each update.
        // Another hero therefore needs another RefreshSlot.
        _improvementWidget.OnUpdateGreenDot = () => _improvementCalculator.GetForUnitItem(unitId, ItemSlot);
        // Hidden before the update, so that it does not start from the former hero's dot.
        _improvementWidget.Hide();
        _improvementWidget.UpdateState();
    }

    /// <summary>
    /// A locked slot hands the rest over to the tap callback. An open one shows a tooltip, provided
    /// that a parent, active or not, offers a manager for it.
    /// </summary>
    private void TellItem()
    {
        // One that is closed only tells when it opens.
        if (_lock.SceneObject.ActiveSelf) HandleOnTapped();
        else if (this.GetInParents<IWidgetOwner>(inactive: true)?.TooltipManager is { } tooltips) tooltips.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, description) =>
        {
            // A worn item gives its own name, an empty slot that of its category.
            title.Show(_item is { } item ? KalnLocalization.Items.ItemNameTerm(item.ConfigId) : KalnLocalization.Ui.ItemSlotNameTerm(_category));
            if (_item != null) KalnLocalization.Tooltips.ItemEquipment_EquippedSlot(description);
            else description.Show("UI/HeroDetailsScreen_EmptyItem_Tooltip");
        });
    }

    /// <summary>
    /// Reports locked and empty slots too, so the owner has to decide what a tap means there.
    /// </summary>
    public void HandleOnTapped() => _onTappedCallback?.Invoke(ItemSlot);
}

public static partial class KalnVisuals
{
    /// <summary>What is worn in a place that is still free.</summary>
    public static Sprite? ItemSlotSprite(ItemType itemType) => Own(_configuration?.ItemSlotSprites, $"{itemType}") ?? Theme.Icon(itemType switch
    {
        // The signs of the values that they raise.
        ItemType.I_Crit or ItemType.I_Booster_Crit => StatChange.LookOf(new("critDmg")).Sign,
        ItemType.I_Block or ItemType.I_Booster_Block or ItemType.Shield_All => StatChange.LookOf(new("blockDmg")).Sign,
        ItemType.I_Defensive or >= ItemType.Armor_Mage and < ItemType.Shield_All => StatChange.LookOf(new("armor")).Sign,
        >= ItemType.Weapon_Warrior and <= ItemType.Weapon_Rogue => StatChange.LookOf(new("dmg")).Sign,
        _ => "ring",
    });
}
